/*
 * Binds the framebuffer that holds a camera's textures, with the multisample mode that the
 * renderer gives for the target's antialiasing.
 */
#include "renderer/caches/targets/render_target_to_texture_cache.h"

#include "renderer/exception.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void RenderTargetToTextureCache::bind(RenderOpenGL& render) {
    bindFramebuffer(render);
    // Asked after the binding, which may have rebuilt the framebuffer with other attachments.
    if (framebuffer.rendersToEGLImage())
        render.requestFence();
}

void RenderTargetToTextureCache::attach(RenderOpenGL& render,
                                        const EngineModel::RenderTarget::Contents& contents) {
    const int mode = render.getMultisampleSupport().getMode(static_cast<int>(contents.antiAliasingType));
    // Zero attachments end the validation here, before checkStatus runs.
    if (framebuffer.attach(render, contents, contents.attachments.size(), mode) == 0)
        throw Exception(Exception::IllegalState, "RenderTarget incomplete: there are no attachments");
}

} // namespace Mirath::GraphicsEngine
