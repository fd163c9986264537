#include "platform/gles/functions.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <string>
#include <vector>

#include "platform/egl/driver_settings.h"
#include "platform/egl/native_images.h"

namespace platform {

namespace {

constexpr GLenum maxSamplesCode = 0x9135;
constexpr GLenum noSuchValue = 0;

// GL callers may keep the pointer, while the strings here are temporary copies.
const GLubyte* toGlText(const std::string& text) {
    return reinterpret_cast<const GLubyte*>(keepForever(text));
}

std::string extensions() {
    const auto* own = reinterpret_cast<const char*>(mesa()->gl.glGetString(GL_EXTENSIONS));
    // The driver gives null when no context is bound, and then no extension is announced.
    return own ? announcedExtensions(own, driverSettings().additional) : std::string();
}

// The count and the indexed names both come from this split, so they agree with the whole string.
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
    // The driver is asked even where a setting replaces its text: without a context, or for an
    // unknown name, the caller gets null and the driver's error. An empty setting keeps the
    // driver's text.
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
    // The driver's own list may be longer than this one, so an index past the end is passed on as
    // the largest number, which makes the driver report the error.
    return index < names.size() ? toGlText(names[index]) : mesa()->gl.glGetStringi(name, ~0u);
}

// The count query and the list query share this result, so an array sized by the first fits the
// second. With 10 formats of which 2 are missing, both speak of 8.
std::vector<GLint> compressedTextureFormats() {
    const GlFunctions& driver = mesa()->gl;
    GLint count = 0;
    driver.glGetIntegerv(GL_NUM_COMPRESSED_TEXTURE_FORMATS, &count);
    std::vector<GLint> codes(size_t(count), 0);
    driver.glGetIntegerv(GL_COMPRESSED_TEXTURE_FORMATS, codes.data());
    std::erase_if(codes, [missing = driverSettings().missingTextureFormats](GLint code) {
        return missing.contains(code);
    });
    return codes;
}

// An extension that a test adds answers with the test's value, and with an error where it knows none.
void getSampleLimit(GLenum name, int samples, GLint* value) {
    *value = samples;
    // Zero is no name that glGetIntegerv knows, so the driver records an invalid enum error and
    // the value stays 0.
    if (samples == 0)
        mesa()->gl.glGetIntegerv(noSuchValue, value);
}

void GL_APIENTRY getInteger(GLenum name, GLint* value) {
    switch (name) {
    case GL_NUM_EXTENSIONS:
        *value = GLint(extensionNames().size());
        return;
    case GL_NUM_COMPRESSED_TEXTURE_FORMATS:
        *value = GLint(compressedTextureFormats().size());
        return;
    case GL_COMPRESSED_TEXTURE_FORMATS:
        std::ranges::copy(compressedTextureFormats(), value);
        return;
    case GL_MAX_SAMPLES_EXT:
        // Without the added extension the question goes to the driver, below.
        if (driverSettings().additional.contains("GL_EXT_multisampled_render_to_texture"))
            return getSampleLimit(name, driverSettings().maxSamplesExt, value);
        break;
    // Answered from the settings whether or not an extension was added; a limit of 0 gives the
    // error.
    case maxSamplesCode:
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
                                    GLint level) {
    // Noted so that a later processor lock fetches what was drawn. Textures that show no image
    // change nothing.
    NativeImages::instance().noteRenderTarget(texture);
    mesa()->gl.glFramebufferTexture2D(target, attachment, textureTarget, texture, level);
}

void GL_APIENTRY multisampledFramebufferTexture(GLenum target, GLenum attachment, GLenum textureTarget,
                                                GLuint texture, GLint level, GLsizei) {
    // Goes through the plain replacement, so that these render targets are noted too.
    framebufferTexture(target, attachment, textureTarget, texture, level);
}

void GL_APIENTRY textureOfImage(GLenum target, GLeglImageOES image) {
    mesa()->gl.glEGLImageTargetTexture2DOES(target, image);
    GLint texture = 0;
    // The call names the target, not the texture, so the bound texture's name is asked from the
    // driver. The binding read is that of GL_TEXTURE_2D, hence the test of the target.
    mesa()->gl.glGetIntegerv(GL_TEXTURE_BINDING_2D, &texture);
    if (target == GL_TEXTURE_2D)
        NativeImages::instance().noteTexture(image, GLuint(texture));
}

// A function that draws or reads first sees what the processor wrote into graphic buffers.
template <auto FUNCTION>
struct AfterRefresh;

// A GL function pointer carries no state, so the member to call is a template argument, and each
// function gets a static wrapper with its own signature.
template <typename Result, typename... Arguments, Result (*GlFunctions::*FUNCTION)(Arguments...)>
struct AfterRefresh<FUNCTION> {
    static Result GL_APIENTRY call(Arguments... arguments) {
        NativeImages::instance().refresh();
        return (mesa()->gl.*FUNCTION)(arguments...);
    }
};

template <auto... FUNCTIONS>
void refreshBefore(GlFunctions& functions) {
    ((functions.*FUNCTIONS = AfterRefresh<FUNCTIONS>::call), ...);
}

// Works on a copy: if Mesa's table itself were changed, each wrapper would call itself without
// end.
GlFunctions replaceFunctions(GlFunctions functions) {
    functions.glGetString = getString;
    functions.glGetStringi = getIndexedString;
    functions.glGetIntegerv = getInteger;
    functions.glRenderbufferStorageMultisampleEXT = renderbufferStorage;
    functions.glRenderbufferStorageMultisampleIMG = renderbufferStorage;
    functions.glFramebufferTexture2DMultisampleEXT = multisampledFramebufferTexture;
    functions.glFramebufferTexture2DMultisampleIMG = multisampledFramebufferTexture;
    functions.glFramebufferTexture2D = framebufferTexture;
    functions.glEGLImageTargetTexture2DOES = textureOfImage;
    // A drawing function left out of this list keeps the driver's pointer and shows graphic
    // buffers as last uploaded.
    refreshBefore<&GlFunctions::glClear, &GlFunctions::glClearBufferfv, &GlFunctions::glDrawArrays,
                  &GlFunctions::glDrawArraysInstanced, &GlFunctions::glDrawElements,
                  &GlFunctions::glDrawElementsInstanced, &GlFunctions::glDrawRangeElements,
                  &GlFunctions::glBlitFramebuffer, &GlFunctions::glReadPixels>(functions);
    return functions;
}

} // namespace

const GlFunctions& glFunctions() {
    // Built once, at the first call from any thread. Without a driver every entry is null. The
    // settings are read at each query instead, so later changes still take effect.
    static const GlFunctions functions = mesa() ? replaceFunctions(mesa()->gl) : GlFunctions{};
    return functions;
}

} // namespace platform
