#pragma once

// The render cache of a texture whose image the renderer's data provider finds by name, each time the texture
// is validated. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/render_texture_cache.h"

namespace Mirath::EngineModel {
class ExternalTexture2DProperty;
}

namespace Mirath::GraphicsEngine {

class RenderExternalTexture2DCache final
    : public ModelCache<EngineModel::ExternalTexture2DProperty, RenderTextureCache> {
public:
    RenderExternalTexture2DCache(RenderOpenGL& render, EngineModel::ExternalTexture2DProperty& property);

    void validateAt(RenderOpenGL& render, std::uint32_t unit) override;
};

template <>
struct CacheOf<EngineModel::ExternalTexture2DProperty> : SharedCacheKind<RenderExternalTexture2DCache> {};

} // namespace Mirath::GraphicsEngine
