/*
 * Asks the driver for its names, limits and extensions while a small offscreen context is current,
 * and keeps the answers for the getters. gather() makes that context, runs queryAll() and sets the
 * valid flag from its result. The getters pass through require(), which reads the flag before it
 * hands out a field.
 */
#include "renderer/context/gl_info.h"

#include "renderer/context/context.h"
#include "renderer/context/egl_binding.h"
#include "renderer/exception.h"
#include "renderer/gl_loader/gl.h"

#include <memory>

namespace Mirath::GraphicsEngine {

namespace {

class KeepBinding {
public:
    KeepBinding() = default;
    KeepBinding(const KeepBinding&) = delete;
    KeepBinding& operator=(const KeepBinding&) = delete;
    ~KeepBinding() {
        // With no former context there is nothing to bring back: the temporary context's
        // destructor has already unbound itself by then.
        if (binding.context != EGL_NO_CONTEXT)
            (void)binding.bind(display);
    }

private:
    EGLDisplay display = eglGetCurrentDisplay();
    EGLBinding binding = EGLBinding::ofThisThread();
};

std::string toString(const void* text) {
    // The queries return null on failure, and a std::string must not be built from null.
    return text != nullptr ? static_cast<const char*>(text) : "";
}

} // namespace

bool GLInfo::gather() {
    valid = false;
    // Declared outside the try block, so that the temporary context is destroyed first and the
    // former binding comes back after it.
    const KeepBinding keepBinding;
    try {
        const std::unique_ptr<Context> context(createOffscreen(16, 16, ContextConfiguration(), nullptr));
        context->makeCurrent();
        // Stored after the fields are written, so that a thread which reads true here also sees
        // their values.
        valid = queryAll();
    } catch (const std::exception&) {
        // The getters tell of it; the next request asks again.
    }
    return valid;
}

bool GLInfo::queryAll() {
    bool good = true;
    // Once good is false it stays so, and the short circuit leaves later errors unread. They go
    // with the temporary context.
    const auto check = [&good] { good = good && glGetError() == GL_NO_ERROR; };
    const auto queryGL = [&check](GLenum name, std::string& value) {
        value = toString(glGetString(name));
        check();
    };

    maxTextureSize = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxTextureSize);
    check();
    queryGL(GL_VENDOR, glVendor);
    queryGL(GL_RENDERER, glRenderer);
    queryGL(GL_VERSION, glVersion);

    std::int32_t formatCount = 0;
    glGetIntegerv(GL_NUM_COMPRESSED_TEXTURE_FORMATS, &formatCount);
    // The vector gets its size before the next query, which writes that many values through the
    // bare pointer.
    compressedTextureFormats.assign(static_cast<std::size_t>(formatCount), 0);
    glGetIntegerv(GL_COMPRESSED_TEXTURE_FORMATS, compressedTextureFormats.data());
    check();
    queryGL(GL_EXTENSIONS, glExtensions);

    const EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    eglVendor = toString(eglQueryString(display, EGL_VENDOR));
    eglVersion = toString(eglQueryString(display, EGL_VERSION));
    eglExtensions = toString(eglQueryString(display, EGL_EXTENSIONS));
    return good;
}

template <typename T>
const T& GLInfo::require(const T& value, const char* message) const {
    // The result refers to the member itself and not to a copy, so it must not outlive this
    // object, and another gather() would overwrite what it shows.
    if (!valid)
        throw Exception(Exception::ErrorCreateContext, message);
    return value;
}

std::int32_t GLInfo::getMaxTextureSize() const {
    return require(maxTextureSize, "Can't get max texture size due to invalid context.");
}

const std::string& GLInfo::getVersion() const {
    return require(glVersion, "Can't get OpenGL version due to invalid context.");
}

const std::string& GLInfo::getVendor() const {
    return require(glVendor, "Can't get OpenGL vendors name due to invalid context.");
}

const std::string& GLInfo::getRenderer() const {
    return require(glRenderer, "Can't get OpenGL renderer description ");
}

const std::vector<std::int32_t>& GLInfo::getCompressedTextureFormats() const {
    return require(compressedTextureFormats,
                   "Can't list supported formats of compressed textures due to invalid context.");
}

const std::string& GLInfo::getExtensions() const {
    return require(glExtensions, "Can'tlist supported OpenGL extensions due to invalid context.");
}

const std::string& GLInfo::getEGLVersion() const {
    return require(eglVersion, "Can't get EGL version due to invalid context.");
}

const std::string& GLInfo::getEGLVendor() const {
    return require(eglVendor, "Can't get EGL vendors name due to invalid context.");
}

const std::string& GLInfo::getEGLExtensions() const {
    return require(eglExtensions, "Can'tlist supported EGL extensions due to invalid context.");
}

} // namespace Mirath::GraphicsEngine
