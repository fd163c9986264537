#pragma once

// The framebuffer that a camera draws into when its pictures are textures. Render thread, context current.

#include "renderer/caches/targets/render_target_cache.h"

namespace Mirath::GraphicsEngine {

class RenderTargetToTextureCache final : public RenderTargetCache<EngineModel::RenderTargetToTexture> {
public:
    using RenderTargetCache::RenderTargetCache;

    // What is drawn next goes into the target.
    void bind(RenderOpenGL& render);

private:
    void attach(RenderOpenGL& render, const EngineModel::RenderTarget::Contents& contents) override;
};

template <>
struct CacheOf<EngineModel::RenderTargetToTexture> : CacheKind<RenderTargetToTextureCache> {};

} // namespace Mirath::GraphicsEngine
