#pragma once

// The render cache of a texture filled from client memory: levels, compressed data and patches. Once they are
// uploaded, the property may let its pixels go. Render thread or a builder's thread, its context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/render_texture_cache.h"
#include "renderer/caches/textures/texture_upload.h"

namespace Mirath::EngineModel {
class Texture2DProperty;
}

namespace Mirath::GraphicsEngine {

class RenderTexture2DCache final : public ModelCache<EngineModel::Texture2DProperty, RenderTextureCache> {
public:
    RenderTexture2DCache(RenderOpenGL& render, EngineModel::Texture2DProperty& property);

    void validateAt(RenderOpenGL& render, std::uint32_t unit) override;

private:
    void uploadPatches(RenderOpenGL& render);

    TextureLevels levels; // as last uploaded
};

template <>
struct CacheOf<EngineModel::Texture2DProperty> : SharedCacheKind<RenderTexture2DCache> {};

} // namespace Mirath::GraphicsEngine
