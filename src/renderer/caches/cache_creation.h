#pragma once

// Gives a model object its render cache when the renderer first needs it. Include the header of the cache
// class as well: it says through CacheOf which model class it serves. Render thread, context current.

#include "renderer/caches/render_cache.h"
#include "renderer/opengl/render_opengl.h"

#include <concepts>
#include <cstdint>

namespace Mirath::GraphicsEngine {

// Makes a cache, which replaces the one that the model object may have. A texture is uploaded through the
// texture unit `unit`. When the cache can't be validated, the model object has it all the same: its next use
// tries again.
template <typename Model, std::same_as<std::uint32_t>... Unit>
typename CacheOf<Model>::Type& createCache(RenderOpenGL& render, Model& model, Unit... unit) {
    using CacheClass = typename CacheOf<Model>::Type;
    const System::SmartPtr<CacheClass> cache(new CacheClass(render, model));
    render.getCaches().registerCache(cache);
    model.setCache(cache);

    if constexpr (CacheOf<Model>::isValidatedWhenCreated) {
        if constexpr (sizeof...(Unit) == 0)
            cache->validate(render);
        else
            cache->validateAt(render, unit...);
    }
    return *cache;
}

// The model object's cache, or a new one. It lives at least until the next frame begins. Throws when it
// is that of a renderer whose context shares nothing with this one: an object has one cache only.
template <typename Model, std::same_as<std::uint32_t>... Unit>
typename CacheOf<Model>::Type& obtainCache(RenderOpenGL& render, Model& model, Unit... unit) {
    const System::SmartPtr<EngineModel::Cache>& attached = model.getCache();
    if (!attached)
        return createCache(render, model, unit...);
    auto& cache = static_cast<typename CacheOf<Model>::Type&>(*attached);
    if (cache.isOrphaned())
        return createCache(render, model, unit...);
    render.getCaches().admit(cache);
    return cache;
}

} // namespace Mirath::GraphicsEngine
