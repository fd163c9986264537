/*
 * Keeps one renderbuffer that matches a wanted size and sample count. A new size or mode is
 * recorded and invalidates the cache; attachRenderbuffer then validates, which makes the storage
 * anew, and hooks the result into the bound framebuffer. Set the multisample mode before
 * attaching, since the storage is made with the mode that holds then.
 */
#include "renderer/caches/targets/stub_attachment_cache.h"

#include "renderer/caches/textures/gl_texture_codes.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/textures/texture_attachment.h"

namespace Mirath::GraphicsEngine {

void StubAttachmentCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    if (renderbuffer != 0)
        glDeleteRenderbuffers(1, &renderbuffer);
    // Zero marks that there is no name, so a later validation does not delete this one again.
    renderbuffer = 0;
}

void StubAttachmentCache::validate(RenderOpenGL& render) {
    validateWith(render, [&] {
        // A name whose storage is replaced keeps what a context that has ended had of it; drivers crash then.
        if (renderbuffer != 0)
            glDeleteRenderbuffers(1, &renderbuffer);
        glGenRenderbuffers(1, &renderbuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, renderbuffer);
        const std::uint32_t format = getGLInternalFormat(model->getInternalFormat());
        const auto w = static_cast<GLsizei>(width);
        const auto h = static_cast<GLsizei>(height);
        const MultisampleSupport& multisampling = render.getMultisampleSupport();
        if (const int samples = MultisampleSupport::getSampleCount(multisampleMode))
            multisampling.renderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, w, h);
        else
            glRenderbufferStorage(GL_RENDERBUFFER, format, w, h);
        model->setStorageSize(width, height);
    });
}

void StubAttachmentCache::setMultisampleMode(int mode) {
    // The exchange yields the old mode: going from 0 to 2 invalidates, setting 2 again does not.
    if (std::exchange(multisampleMode, mode) != mode)
        invalidate();
}

void StubAttachmentCache::attachRenderbuffer(RenderOpenGL& render, std::uint32_t attachmentPoint,
                                             std::uint32_t newWidth, std::uint32_t newHeight) {
    if (newWidth != width || newHeight != height) {
        width = newWidth;
        height = newHeight;
        invalidate();
    }
    // Comes before the attaching because a rebuild deletes the old name and generates another.
    validate(render);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachmentPoint, GL_RENDERBUFFER, renderbuffer);
}

} // namespace Mirath::GraphicsEngine
