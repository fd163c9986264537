#include "platform/gles/functions.h"

#include <iterator>
#include <sstream>
#include <string>
#include <vector>

#include "platform/egl/driver_settings.h"

namespace platform {

namespace {

constexpr GLenum MAX_SAMPLES_IMG = 0x9135;
constexpr GLenum NO_SUCH_VALUE = 0;

const GLubyte* toGlText(const std::string& text) {
    return reinterpret_cast<const GLubyte*>(keepForever(text));
}

std::string extensions() {
    const auto* own = reinterpret_cast<const char*>(mesa()->gl.glGetString(GL_EXTENSIONS));
    return own ? announcedExtensions(own, driverSettings().additional) : std::string();
}

std::vector<std::string> extensionNames() {
    std::istringstream words(extensions());
    return {std::istream_iterator<std::string>(words), {}};
}

const GLubyte* GL_APIENTRY getString(GLenum name) {
    const DriverSettings settings = driverSettings();
    const std::string& text = name == GL_VENDOR     ? settings.glVendor
                              : name == GL_RENDERER ? settings.glRenderer
                              : name == GL_VERSION  ? settings.glVersion
                                                    : std::string();
    const GLubyte* own = mesa()->gl.glGetString(name);
    if (!own)
        return nullptr;
    if (name == GL_EXTENSIONS)
        return toGlText(extensions());
    return text.empty() ? own : toGlText(text);
}

const GLubyte* GL_APIENTRY getIndexedString(GLenum name, GLuint index) {
    if (name != GL_EXTENSIONS)
        return mesa()->gl.glGetStringi(name, index);
    const std::vector<std::string> names = extensionNames();
    return index < names.size() ? toGlText(names[index]) : mesa()->gl.glGetStringi(name, ~0u);
}

// An extension that a test adds answers with the test's value, and with an error where it knows none.
void getSampleLimit(GLenum name, int samples, GLint* value) {
    *value = samples;
    if (samples == 0)
        mesa()->gl.glGetIntegerv(NO_SUCH_VALUE, value);
}

void GL_APIENTRY getInteger(GLenum name, GLint* value) {
    switch (name) {
    case GL_NUM_EXTENSIONS:
        *value = GLint(extensionNames().size());
        return;
    case GL_MAX_SAMPLES_EXT:
        if (driverSettings().additional.contains("GL_EXT_multisampled_render_to_texture"))
            return getSampleLimit(name, driverSettings().maxSamplesExt, value);
        break;
    case MAX_SAMPLES_IMG:
        return getSampleLimit(name, driverSettings().maxSamplesImg, value);
    }
    mesa()->gl.glGetIntegerv(name, value);
}

// Multisampled render-to-texture resolves its samples by itself: without them the same call sequence draws
// the same picture, with hard edges.
void GL_APIENTRY renderbufferStorage(GLenum target, GLsizei, GLenum format, GLsizei width, GLsizei height) {
    mesa()->gl.glRenderbufferStorage(target, format, width, height);
}

void GL_APIENTRY framebufferTexture(GLenum target, GLenum attachment, GLenum textureTarget, GLuint texture,
                                    GLint level, GLsizei) {
    mesa()->gl.glFramebufferTexture2D(target, attachment, textureTarget, texture, level);
}

GlFunctions replaceFunctions(GlFunctions functions) {
    functions.glGetString = getString;
    functions.glGetStringi = getIndexedString;
    functions.glGetIntegerv = getInteger;
    functions.glRenderbufferStorageMultisampleEXT = renderbufferStorage;
    functions.glRenderbufferStorageMultisampleIMG = renderbufferStorage;
    functions.glFramebufferTexture2DMultisampleEXT = framebufferTexture;
    functions.glFramebufferTexture2DMultisampleIMG = framebufferTexture;
    return functions;
}

} // namespace

const GlFunctions& glFunctions() {
    static const GlFunctions functions = mesa() ? replaceFunctions(mesa()->gl) : GlFunctions{};
    return functions;
}

} // namespace platform
