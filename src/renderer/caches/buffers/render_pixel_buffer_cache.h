#pragma once

// The render cache of a texture of one level, which has storage even when its property has no pixels. Render
// thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/render_texture_cache.h"

namespace Mirath::EngineModel {
class PixelBufferProperty;
}

namespace Mirath::GraphicsEngine {

class RenderPixelBufferCache final : public ModelCache<EngineModel::PixelBufferProperty, RenderTextureCache> {
public:
    RenderPixelBufferCache(RenderOpenGL& render, EngineModel::PixelBufferProperty& property);

    void validateAt(RenderOpenGL& render, std::uint32_t unit) override;
};

template <>
struct CacheOf<EngineModel::PixelBufferProperty> : SharedCacheKind<RenderPixelBufferCache> {};

} // namespace Mirath::GraphicsEngine
