#pragma once

// Uploads textures for a surface's renderer through a second renderer, which a worker thread uses in a
// context of its own. The worker owns it and ends before the surface's renderer.

#include "renderer/opengl/dedicated_render_cache_builder.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

class PairedShadowRenderCacheBuilder final : public DedicatedRenderCacheBuilder {
public:
    explicit PairedShadowRenderCacheBuilder(const RenderOpenGL& render)
        : shadowRender(render.getRenderDataProvider()) {}

    void prepare() override { shadowRender.initInContext(); }
    void build(const System::SmartPtr<EngineModel::Texture2DProperty>& texture) override;
    void finish() override { glFinish(); }

private:
    RenderOpenGL shadowRender;
};

} // namespace Mirath::GraphicsEngine
