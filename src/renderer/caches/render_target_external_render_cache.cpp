/*
 * Lets a renderer supplied by the application draw into the target's own framebuffer. drawExternal
 * takes up the model's current external renderer, asks it whether a redraw is needed, and only
 * then binds or rebuilds the framebuffer and calls draw. validate can build the framebuffer ahead
 * of that, but leaves framebuffer 0 bound.
 */
#include "renderer/caches/render_target_external_render_cache.h"

#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

namespace {

using EngineModel::ExternalRenderInterface;

// The reference taken here is dropped by the pointer's deleter, so the two stay balanced however
// the pointer is reset or replaced. Null gives an empty pointer.
System::SmartPtr<ExternalRenderInterface> hold(ExternalRenderInterface* renderer) {
    if (renderer == nullptr)
        return {};
    renderer->takeReference();
    return {renderer, [](ExternalRenderInterface* held, void*) { held->dropReference(); }};
}

} // namespace

void RenderTargetExternalRenderCache::forgetObjects() {
    externalRender.reset();
    framebuffer.forget();
}

void RenderTargetExternalRenderCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    externalRender.reset();
    framebuffer.release();
}

void RenderTargetExternalRenderCache::validate(RenderOpenGL& render) {
    if (isValid())
        return;
    build(render);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// The application gets a colour and a depth attachment, as they are.
void RenderTargetExternalRenderCache::build(RenderOpenGL& render) {
    validateWith([&] {
        constexpr std::size_t pointCount = EngineModel::DEPTH_ATTACHMENT + 1;
        framebuffer.attach(render, model->getContents(), pointCount, std::nullopt);
        Framebuffer::checkStatus();
    });
}

void RenderTargetExternalRenderCache::followExternalRender() {
    if (model == nullptr || model->getExternalRenderInterface() == externalRender.get())
        return;
    // Called while the held reference still exists. The assignment below may drop the last one.
    if (externalRender)
        externalRender->release();
    externalRender = hold(model->getExternalRenderInterface());
    if (externalRender)
        externalRender->init();
}

bool RenderTargetExternalRenderCache::drawExternal(RenderOpenGL& render) {
    followExternalRender();
    if (!externalRender || !externalRender->needRedraw())
        return false;
    // A texture name has changed since attach, so the framebuffer still points at the former
    // texture. Invalidating leads to the rebuild below.
    if (!framebuffer.isCurrent())
        invalidate();
    if (isValid())
        framebuffer.bind();
    else
        build(render);
    framebuffer.contentChanges();
    externalRender->draw();
    return true;
}

} // namespace Mirath::GraphicsEngine
