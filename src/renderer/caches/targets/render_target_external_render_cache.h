#pragma once

// The framebuffer that the application's own renderer draws into. Render thread, context current.

#include "renderer/caches/targets/render_target_cache.h"

namespace Mirath::GraphicsEngine {

class RenderTargetExternalRenderCache final
    : public RenderTargetCache<EngineModel::RenderTargetExternalRender> {
public:
    using RenderTargetCache::RenderTargetCache;

    void forgetObjects() override;
    void release(RenderOpenGL& render) override;

    // Lets the application draw if it wants to, and answers whether it did. The target then stays bound, and
    // the application may have changed any state of the context.
    bool drawExternal(RenderOpenGL& render);

private:
    void attach(RenderOpenGL& render, const EngineModel::RenderTarget::Contents& contents) override;
    void followExternalRender();

    // Holds a reference of the application's object, which it may have let go of.
    System::SmartPtr<EngineModel::ExternalRenderInterface> externalRender;
};

// The renderer finds these targets, and makes their caches, while they are locked; validation locks them too.
template <>
struct CacheOf<EngineModel::RenderTargetExternalRender> : CacheKind<RenderTargetExternalRenderCache, false> {
};

} // namespace Mirath::GraphicsEngine
