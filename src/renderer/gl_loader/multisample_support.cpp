/*
 * Looks up the multisampling functions under their EXT names, then under their IMG names, and
 * derives a mode for each anti-aliasing type from the driver's sample limit. Without the feature,
 * both functions of a pair or a limit, the members stay at null and 0, and getMode() answers 0.
 */
#include "renderer/gl_loader/multisample_support.h"

#include "renderer/gl_loader/gl_errors.h"
#include "renderer/opengl/render.h"

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

namespace {

constexpr GLenum maxSamplesEXT = 0x8D57;
constexpr GLenum maxSamplesIMG = 0x9135;

// 0 when the driver does not know the limit; the error of that query must not be taken for a later one's.
std::int32_t getMaxSamples(GLenum name) {
    std::int32_t samples = 0;
    glGetIntegerv(name, &samples);
    if (samples == 0)
        clearGLErrors();
    return samples;
}

} // namespace

void MultisampleSupport::init(Render& render) {
    if (!render.isFeatureSupported(MultisampledRenderToTexture))
        return;

    const auto findFunctions = [this](const char* storage, const char* attach) {
        renderbufferStorageMultisample =
            reinterpret_cast<PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC>(eglGetProcAddress(storage));
        framebufferTexture2DMultisample =
            reinterpret_cast<PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC>(eglGetProcAddress(attach));
        return renderbufferStorageMultisample != nullptr && framebufferTexture2DMultisample != nullptr;
    };

    bool found = findFunctions("glRenderbufferStorageMultisampleEXT", "glFramebufferTexture2DMultisampleEXT");
    if (found) {
        maxSamples = getMaxSamples(maxSamplesEXT);
        if (maxSamples == 0)
            maxSamples = getMaxSamples(maxSamplesIMG);
    } else {
        found = findFunctions("glRenderbufferStorageMultisampleIMG", "glFramebufferTexture2DMultisampleIMG");
        maxSamples = getMaxSamples(maxSamplesIMG);
    }
    // eglGetProcAddress may return an address for a function that the driver does not support, so
    // a limit must be known too. The reset also clears a pair of which only one was found.
    if (!found || maxSamples == 0) {
        *this = {};
        return;
    }

    // With a limit of 4 or more, type 1 gets mode 2, four samples, and type 2 gets mode 1, two
    // samples. A limit of 2 or 3 gives two samples to each type; a limit of 1 leaves them at mode
    // 0.
    if (maxSamples >= 4)
        modeByType = {2, 1, 2, 1, 2};
    else if (maxSamples >= 2)
        modeByType = {1, 1, 1, 1, 1};
}

int MultisampleSupport::getMode(int antiAliasingType) const {
    return antiAliasingType >= 1 && antiAliasingType <= 5
               ? modeByType[static_cast<std::size_t>(antiAliasingType - 1)]
               : 0;
}

} // namespace Mirath::GraphicsEngine
