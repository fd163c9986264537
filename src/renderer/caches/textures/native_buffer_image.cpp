/*
 * Wraps a platform buffer in an EGL image and makes it the content of the bound texture, reporting
 * failure as an error code.
 */
#include "renderer/caches/textures/native_buffer_image.h"

#include "renderer/gl_loader/gl_errors.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

// Must stand before eglext.h, which declares the extension functions only when this is defined.
#define EGL_EGLEXT_PROTOTYPES 1
#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <utility>

namespace Mirath::GraphicsEngine {

std::int32_t NativeBufferImage::create(const EngineModel::GraphicBuffer& buffer) {
    reset();
    constexpr EGLint attributes[] = {EGL_IMAGE_PRESERVED_KHR, EGL_TRUE, EGL_NONE};
    image = eglCreateImageKHR(eglGetDisplay(EGL_DEFAULT_DISPLAY), EGL_NO_CONTEXT, EGL_NATIVE_BUFFER_ANDROID,
                              reinterpret_cast<EGLClientBuffer>(buffer.getNativeBuffer()), attributes);
    return image != nullptr ? EGL_SUCCESS : eglGetError();
}

void NativeBufferImage::reset() {
    if (void* const old = std::exchange(image, nullptr))
        eglDestroyImageKHR(eglGetDisplay(EGL_DEFAULT_DISPLAY), old);
}

std::int32_t NativeBufferImage::showIn(std::uint32_t target) const {
    // Errors left over from earlier calls would otherwise be taken for this one's.
    clearGLErrors();
    glEGLImageTargetTexture2DOES(target, image);
    const EGLint eglError = eglGetError();
    const GLenum glError = glGetError();
    // An EGL error wins; with EGL_SUCCESS and GL_INVALID_OPERATION, the latter is returned.
    return eglError != EGL_SUCCESS || glError == GL_NO_ERROR ? eglError : static_cast<std::int32_t>(glError);
}

} // namespace Mirath::GraphicsEngine
