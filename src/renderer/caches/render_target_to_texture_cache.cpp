/*
 * Keeps a framebuffer for drawing into a target's textures. bind is the way in for drawing: it
 * rebuilds when the attached textures have been exchanged or the cache is invalid, and leaves the
 * framebuffer bound. validate only builds ahead of time.
 */
#include "renderer/caches/render_target_to_texture_cache.h"

#include "renderer/exception.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void RenderTargetToTextureCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    framebuffer.release();
}

void RenderTargetToTextureCache::validate(RenderOpenGL& render) {
    if (isValid())
        return;
    build(render);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void RenderTargetToTextureCache::build(RenderOpenGL& render) {
    validateWith([&] {
        const EngineModel::RenderTarget::Contents contents = model->getContents();
        const int mode = render.getMultisampleSupport().getMode(static_cast<int>(contents.antiAliasingType));
        if (framebuffer.attach(render, contents, contents.attachments.size(), mode) == 0)
            throw Exception(Exception::IllegalState, "RenderTarget incomplete: there are no attachments");
        Framebuffer::checkStatus();
    });
}

void RenderTargetToTextureCache::bind(RenderOpenGL& render) {
    if (!framebuffer.isCurrent())
        invalidate();
    // Both branches end with the framebuffer bound, since attach binds it during build.
    if (isValid())
        framebuffer.bind();
    else
        build(render);
    framebuffer.contentChanges();
    // An EGL image can be read outside this context, where the order of GL commands here
    // guarantees nothing about finished drawing.
    if (framebuffer.rendersToEGLImage())
        render.requestFence();
}

} // namespace Mirath::GraphicsEngine
