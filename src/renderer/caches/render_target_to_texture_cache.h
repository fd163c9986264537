#pragma once

// The framebuffer that a camera draws into when its pictures are textures. Render thread, context current.

#include "renderer/caches/framebuffer.h"
#include "renderer/caches/model_cache.h"

namespace Mirath::GraphicsEngine {

class RenderTargetToTextureCache final : public ModelCache<EngineModel::RenderTargetToTexture> {
public:
    using ModelCache::ModelCache;

    // Leaves the window's framebuffer bound.
    void validate(RenderOpenGL& render) override;
    void forgetObjects() override { framebuffer.forget(); }
    void release(RenderOpenGL& render) override;

    // What is drawn next goes into the target.
    void bind(RenderOpenGL& render);

private:
    void build(RenderOpenGL& render);

    Framebuffer framebuffer;
};

template <>
struct CacheOf<EngineModel::RenderTargetToTexture> : CacheKind<RenderTargetToTextureCache> {};

} // namespace Mirath::GraphicsEngine
