/*
 * Tells the kinds of render targets apart by visiting them, without casts, and binds the one that
 * a camera draws into. The two free functions each send a small visitor into the target and read
 * what it noted. The renderer's own callbacks act on the target instead: they bind a framebuffer
 * or refuse the target.
 */
#include "renderer/opengl/render_target_kinds.h"

#include "renderer/caches/cache_creation.h"
#include "renderer/caches/targets/render_target_to_texture_cache.h"
#include "renderer/exception.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/textures/render_target.h"

namespace Mirath::GraphicsEngine {

namespace {

struct IsRenderOnScreen final : EngineModel::RenderTargetVisitor {
    void onRenderTarget(EngineModel::RenderTarget&) override { onScreen = true; }
    void onScreenRenderTarget(EngineModel::RenderTarget&) override { onScreen = true; }

    bool onScreen = false;
};

struct ExternalRenderTargetFinder final : EngineModel::RenderTargetVisitor {
    void onRenderTargetExternalRender(EngineModel::RenderTargetExternalRender& target) override {
        found = &target;
    }

    EngineModel::RenderTargetExternalRender* found = nullptr;
};

} // namespace

bool drawsOnScreen(const EngineModel::Camera& camera) {
    // A camera without a target draws on the surface.
    if (!camera.getRenderTarget())
        return true;
    IsRenderOnScreen kind;
    camera.getRenderTarget()->accept(kind);
    return kind.onScreen;
}

EngineModel::RenderTargetExternalRender* toExternalRenderTarget(EngineModel::RenderTarget& target) {
    ExternalRenderTargetFinder finder;
    target.accept(finder);
    return finder.found;
}

void RenderOpenGL::onRenderTargetExternalRender(EngineModel::RenderTargetExternalRender&) {
    // The application fills such a target and the walk only validates it for the textures that
    // show it, so no camera can draw into it.
    throw Exception(Exception::IllegalState, "At this moment EngineModel::RenderTargetExternalRender "
                                             "instance can not be set as render target for camera");
}

void RenderOpenGL::onRenderTargetToTexture(EngineModel::RenderTargetToTexture& target) {
    obtainCache(*this, target).bind(*this);
}

void RenderOpenGL::onScreenRenderTarget(EngineModel::RenderTarget&) {
    // Framebuffer 0 is the surface that is current in the context.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

} // namespace Mirath::GraphicsEngine
