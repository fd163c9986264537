/*
 * Prepares a texture for two uses, as a framebuffer attachment and as something to sample. Both
 * attachTexture and bind go through validateAt, which picks the source: a lent name first, then a
 * platform buffer, then storage allocated here. Drawing is announced by contentChanges, and the
 * next bind then renews the mipmaps if they are wanted. A new size comes in through attachTexture
 * and drops the storage; a new multisample mode keeps it.
 */
#include "renderer/caches/targets/texture_2d_attachment_cache.h"

#include "core/logging/log_always.h"
#include "renderer/caches/textures/gl_texture_codes.h"
#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/texture_2d_attachment_property.h"

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

namespace {

constexpr char logTag[] = "RenderRenderTargetCache";

} // namespace

void Texture2DAttachmentCache::forgetObjects() {
    ownTexture = 0;
    isAllocated = false;
    hasMipmaps = false;
}

void Texture2DAttachmentCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    image.reset();
    graphicBuffer.reset();
    // A lent texture is the application's to delete, so just the own name goes.
    if (ownTexture != 0)
        render.deleteTextures(1, &ownTexture);
    forgetObjects();
}

// A framebuffer asks for what it holds, which the application may have detached and destroyed meanwhile.
std::uint32_t Texture2DAttachmentCache::getTextureName() const {
    const auto lock = lockModel();
    const std::uint32_t lent = model != nullptr ? model->getExternalId() : 0;
    return lent != 0 ? lent : ownTexture;
}

void Texture2DAttachmentCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    if (model == nullptr)
        return;
    const std::uint32_t lent = model->getExternalId();
    // Going from no lent texture to name 7 reruns the setup with 7 bound and nothing allocated;
    // going back to 0 takes up the own texture again.
    if (std::exchange(lentTexture, lent) != lent)
        invalidate();
    validateWith(render, [&] {
        if (lent == 0 && ownTexture == 0)
            glGenTextures(1, &ownTexture);
        render.bindTexture(unit, GL_TEXTURE_2D, lent != 0 ? lent : ownTexture);
        if (lent == 0)
            allocate(render);
        setFilters(render, GL_TEXTURE_2D, *model, lent != 0 || model->isGenerateMipmapsEnabled());
        setWrapModes(GL_TEXTURE_2D, model->getWrapS(), model->getWrapT());
    });
}

// What was drawn stays when only the sampler changed.
void Texture2DAttachmentCache::allocate(RenderOpenGL& render) {
    // The buffer is looked at first, even with storage present, because the property may have been
    // given another one since.
    if (showGraphicBuffer() || isAllocated)
        return;
    const std::uint32_t format = getGLDataFormat(model->getDataFormat());
    // OpenGL ES 2 wants the internal format of packed depth and stencil to equal the data format,
    // so the model's internal format is passed over then.
    const std::uint32_t internalFormat =
        format == GL_DEPTH_STENCIL_OES ? format : getGLInternalFormat(model->getInternalFormat());
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(internalFormat), static_cast<GLsizei>(width),
                 static_cast<GLsizei>(height), 0, format, getGLDataType(model->getDataType()), nullptr);
    model->setStorageSize(width, height);
    isAllocated = true;
    hasMipmaps = false;
    setLastLevel(render, GL_TEXTURE_2D, 0);
    updateMipmaps(render);
}

// False when the texture needs storage of its own.
bool Texture2DAttachmentCache::showGraphicBuffer() {
    const System::SmartPtr<EngineModel::GraphicBuffer> buffer = model->getGraphicBuffer();
    // A failed attempt leaves eglImageBound false, so the next validation tries the same buffer
    // again.
    if (eglImageBound && buffer == graphicBuffer)
        return true;
    eglImageBound = false;
    image.reset();
    graphicBuffer = buffer;
    if (!buffer || buffer->getNativeBuffer() == nullptr)
        return false;
    if (const std::int32_t error = image.create(*buffer); error != EGL_SUCCESS) {
        Logging::logAlways(Logging::Priority::Debug, logTag, "::eglCreateImageKHR() failed: error code %d",
                           error);
        return false;
    }
    if (const std::int32_t error = image.showIn(GL_TEXTURE_2D); error != EGL_SUCCESS) {
        Logging::logAlways(Logging::Priority::Debug, logTag,
                           "Texture2DAttachmentCache::validate(): glEGLImageTargetTexture2DOES() failed: "
                           "error code %d",
                           error);
        return false;
    }
    eglImageBound = true;
    // The image has replaced the texture's storage, so a later return to own storage must allocate
    // again.
    isAllocated = false;
    return true;
}

void Texture2DAttachmentCache::bind(RenderOpenGL& render, std::uint32_t unit) {
    validateAt(render, unit);
    // A valid cache skips the binding in validateAt, and updateMipmaps works on the bound texture.
    render.bindTexture(unit, GL_TEXTURE_2D, getTextureName());
    updateMipmaps(render);
}

// The texture is bound.
void Texture2DAttachmentCache::updateMipmaps(RenderOpenGL& render) {
    if (!std::exchange(mipmapsPending, false) || model == nullptr)
        return;
    // When generation was switched off after levels had been made, level 0 becomes the last one,
    // so that the outdated smaller levels are not sampled.
    const bool isWanted = model->isGenerateMipmapsEnabled();
    if (isWanted)
        generateMipmaps(render, GL_TEXTURE_2D);
    else if (hasMipmaps)
        setLastLevel(render, GL_TEXTURE_2D, 0);
    hasMipmaps = isWanted;
}

void Texture2DAttachmentCache::setMultisampleMode(int mode) {
    if (std::exchange(multisampleMode, mode) != mode)
        invalidate();
}

void Texture2DAttachmentCache::attachTexture(RenderOpenGL& render, std::uint32_t attachmentPoint,
                                             std::uint32_t newWidth, std::uint32_t newHeight,
                                             std::uint64_t level) {
    if (newWidth != width || newHeight != height) {
        width = newWidth;
        height = newHeight;
        // From 1 by 1 to 1024 by 512, say, the old storage is useless; the pending flag makes
        // allocate give the new one its mipmaps, if they are wanted.
        isAllocated = false;
        mipmapsPending = true;
        invalidate();
    }
    validateAt(render, 0);
    const auto glLevel = static_cast<GLint>(level);
    // The samples belong to the attachment; the texture's own storage stays single-sampled. A
    // count of 0 takes the plain call.
    if (const int samples = MultisampleSupport::getSampleCount(multisampleMode))
        render.getMultisampleSupport().framebufferTexture2DMultisample(
            GL_FRAMEBUFFER, attachmentPoint, GL_TEXTURE_2D, getTextureName(), glLevel, samples);
    else
        glFramebufferTexture2D(GL_FRAMEBUFFER, attachmentPoint, GL_TEXTURE_2D, getTextureName(), glLevel);
}

} // namespace Mirath::GraphicsEngine
