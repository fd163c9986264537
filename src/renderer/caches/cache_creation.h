#pragma once

// Gives a model object its render cache when the renderer first needs it. Include the header of the cache
// class as well: it says through CacheOf which model class it serves. Render thread, context current.

#include "renderer/caches/render_cache.h"
#include "renderer/exception.h"
#include "renderer/opengl/render_opengl.h"

#include <concepts>
#include <cstdint>

namespace Mirath::GraphicsEngine {

namespace CacheCreation {

template <typename Model>
using Class = typename CacheOf<Model>::Type;

template <typename Model>
const System::SmartPtr<CacheRegistry>& getHome(const RenderOpenGL& render) {
    if constexpr (CacheOf<Model>::isShared)
        return render.getSharedCaches();
    else
        return render.getOwnCaches();
}

template <typename Model>
Class<Model>& attach(RenderOpenGL& render, Model& model) {
    const auto cache = System::SmartPtr<Class<Model>>::make(render, model);
    const System::SmartPtr<CacheRegistry>& home = getHome<Model>(render);
    cache->setHome(home);
    cache->meet(render);
    home->registerCache(cache);
    model.setCache(cache);
    return *cache;
}

template <typename Model, typename... Unit>
Class<Model>& setUp(RenderOpenGL& render, Class<Model>& cache, Unit... unit) {
    if constexpr (CacheOf<Model>::isValidatedWhenCreated) {
        if constexpr (sizeof...(Unit) == 0)
            cache.validate(render);
        else
            cache.validateAt(render, unit...);
    }
    return cache;
}

// Null when the object has none for this renderer.
template <typename Model>
Class<Model>* find(RenderOpenGL& render, Model& model) {
    const CacheRegistry* const home = getHome<Model>(render).get();
    const System::SmartPtr<EngineModel::Cache>& first = model.getCache();
    for (EngineModel::Cache* one = first.get(); one != nullptr; one = one->getNext()) {
        auto* const cache = static_cast<Class<Model>*>(one);
        if (cache->getHome() == home) {
            if constexpr (CacheOf<Model>::isShared)
                cache->meet(render);
            return cache;
        }
        if (CacheOf<Model>::isOnlyOne && cache->getHome() != nullptr)
            throw Exception(Exception::IllegalState,
                            CacheOf<Model>::isShared ? "It uses an object that is shown on another surface, "
                                                       "whose context shares nothing with this one"
                                                     : "It uses a video that is shown on another surface");
    }
    return nullptr;
}

} // namespace CacheCreation

// Makes a cache, which replaces the one that the model object may have. A texture is uploaded through the
// texture unit `unit`. When the cache can't be validated, the model object has it all the same: its next use
// tries again.
template <typename Model, std::same_as<std::uint32_t>... Unit>
typename CacheOf<Model>::Type& createCache(RenderOpenGL& render, Model& model, Unit... unit) {
    return CacheCreation::setUp<Model>(render, CacheCreation::attach(render, model), unit...);
}

// The model object's cache for this renderer, or a new one. It lives at least until the next frame begins.
// Throws for an object that has only one, which this renderer can't use.
template <typename Model, std::same_as<std::uint32_t>... Unit>
typename CacheOf<Model>::Type& obtainCache(RenderOpenGL& render, Model& model, Unit... unit) {
    // Every frame asks for every drawable, which only one thread at a time may touch anyway.
    if constexpr (std::same_as<Model, EngineModel::Drawable>) {
        if (auto* const cache = CacheCreation::find(render, model))
            return *cache;
    }
    typename CacheOf<Model>::Type* cache = nullptr;
    {
        const auto lock = lockCacheCreation();
        if ((cache = CacheCreation::find(render, model)) != nullptr)
            return *cache;
        cache = &CacheCreation::attach(render, model);
    }
    return CacheCreation::setUp<Model>(render, *cache, unit...);
}

} // namespace Mirath::GraphicsEngine
