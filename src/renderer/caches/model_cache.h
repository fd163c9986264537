#pragma once

// What caches with one model object have in common: `Base` is RenderCacheMix or a family's class derived from
// it. The model object owns the cache, which only points back and may be let go on any thread.

#include "renderer/caches/fill_turn.h"
#include "renderer/caches/render_cache.h"
#include "renderer/caches/validation.h"

namespace Mirath::GraphicsEngine {

template <typename Model, typename Base = RenderCacheMix<>>
class ModelCache : public Base {
public:
    template <typename... BaseArguments>
    ModelCache(RenderOpenGL& render, Model& model, BaseArguments... baseArguments)
        : Base(render, baseArguments...), model(&model) {}

    void release(RenderOpenGL& render) override {
        this->forget(model);
        Base::release(render);
    }

    void onDetach() override {
        this->forget(model);
        Base::onDetach();
    }

protected:
    // Runs `build` unless the cache is valid.
    template <typename Build>
    void validateWith(RenderOpenGL& render, Build build) {
        if (model == nullptr || this->isReady())
            return;
        FillTurn turn(*this, render);
        if (model == nullptr || this->isValid())
            return;
        turn.begin();
        Validation validation(this->invalid);
        build();
        validation.succeed();
        turn.finish();
    }

    Model* model; // null once it let go of this cache
};

} // namespace Mirath::GraphicsEngine
