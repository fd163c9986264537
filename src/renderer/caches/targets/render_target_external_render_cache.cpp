/*
 * Hands a framebuffer of this renderer to drawing code that the application supplies. drawExternal
 * first follows the model to its present object, then asks that object whether it wants to draw,
 * and binds the target just before it does.
 */
#include "renderer/caches/targets/render_target_external_render_cache.h"

#include "renderer/opengl/render_opengl.h"
#include "scene_model/textures/hold_reference.h"

namespace Mirath::GraphicsEngine {

void RenderTargetExternalRenderCache::forgetObjects() {
    // With nothing held, the next drawExternal finds a difference to the model and calls init()
    // again, even on the same object.
    externalRender.reset();
    RenderTargetCache::forgetObjects();
}

void RenderTargetExternalRenderCache::release(RenderOpenGL& render) {
    RenderTargetCache::release(render);
    externalRender.reset();
}

// The application gets a colour and a depth attachment, with the samples that they have.
void RenderTargetExternalRenderCache::attach(RenderOpenGL& render,
                                             const EngineModel::RenderTarget::Contents& contents) {
    framebuffer.attach(render, contents, EngineModel::DepthAttachment + 1, std::nullopt);
}

void RenderTargetExternalRenderCache::followExternalRender() {
    if (model == nullptr || model->getExternalRenderInterface() == externalRender.get())
        return;
    // The old object is released before the new one is initialised; there may be no new one, and
    // then nothing is held.
    if (externalRender)
        externalRender->release();
    externalRender = EngineModel::holdReference(model->getExternalRenderInterface());
    if (externalRender)
        externalRender->init();
}

bool RenderTargetExternalRenderCache::drawExternal(RenderOpenGL& render) {
    followExternalRender();
    if (!externalRender || !externalRender->needRedraw())
        return false;
    bindFramebuffer(render);
    externalRender->draw();
    return true;
}

} // namespace Mirath::GraphicsEngine
