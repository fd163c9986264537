#pragma once

// The render cache of a cube map: its six faces as one texture. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/render_texture_cache.h"

namespace Mirath::EngineModel {
class CubeMapTextureProperty;
}

namespace Mirath::GraphicsEngine {

class RenderCubeMapTextureCache final
    : public ModelCache<EngineModel::CubeMapTextureProperty, RenderTextureCache> {
public:
    RenderCubeMapTextureCache(RenderOpenGL& render, EngineModel::CubeMapTextureProperty& property);

    void validateAt(RenderOpenGL& render, std::uint32_t unit) override;

private:
    [[nodiscard]] bool uploadFace(RenderOpenGL& render, std::uint32_t face);
};

template <>
struct CacheOf<EngineModel::CubeMapTextureProperty> : SharedCacheKind<RenderCubeMapTextureCache> {};

} // namespace Mirath::GraphicsEngine
