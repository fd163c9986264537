#pragma once

// What caches with one model object have in common: `Base` is RenderCacheMix or a family's class derived from
// it. The model object owns the cache; the cache only points back.

#include "renderer/caches/render_cache.h"

#include <utility>

namespace Mirath::GraphicsEngine {

template <typename Model, typename Base = RenderCacheMix<>>
class ModelCache : public Base {
public:
    template <typename... BaseArguments>
    ModelCache(RenderOpenGL& render, Model& model, BaseArguments... baseArguments)
        : Base(render, baseArguments...), model(&model) {}

    void release(RenderOpenGL& render) override {
        this->detachFrom(model);
        Base::release(render);
    }

    void onDetach() override {
        model = nullptr;
        Base::onDetach();
    }

protected:
    // Runs `build` unless the cache is valid. The cache counts as valid from the start: what other threads
    // change while `build` reads the model object makes it invalid again.
    template <typename Build>
    void validateWith(Build build) {
        if (model == nullptr || !this->invalid.exchange(false))
            return;
        try {
            build();
        } catch (...) {
            this->invalid = true;
            throw;
        }
    }

    Model* model; // null once it let go of this cache
};

} // namespace Mirath::GraphicsEngine
