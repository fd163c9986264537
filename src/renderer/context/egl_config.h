/*
 * A single table pairs EGL's size attributes with the configuration fields that hold their values.
 * The attribute list is built by walking it, and a context walks it again to read a config back,
 * so a new entry takes effect in both.
 */
#pragma once

// What a context's configuration asks of EGL. Part of the contexts.

#include "renderer/context/context.h"

#include <EGL/egl.h>

#include <vector>

namespace Mirath::GraphicsEngine {

struct ConfigSize {
    EGLint attribute;
    const char* name;
    // A pointer to member, so one entry can read or fill that field in any ContextConfiguration.
    std::int32_t ContextConfiguration::*requested;
};

inline constexpr ConfigSize configSizes[] = {
    {EGL_RED_SIZE, "EGL_RED_SIZE", &ContextConfiguration::redSize},
    {EGL_GREEN_SIZE, "EGL_GREEN_SIZE", &ContextConfiguration::greenSize},
    {EGL_BLUE_SIZE, "EGL_BLUE_SIZE", &ContextConfiguration::blueSize},
    {EGL_ALPHA_SIZE, "EGL_ALPHA_SIZE", &ContextConfiguration::alphaSize},
    {EGL_DEPTH_SIZE, "EGL_DEPTH_SIZE", &ContextConfiguration::depthSize},
    {EGL_STENCIL_SIZE, "EGL_STENCIL_SIZE", &ContextConfiguration::stencilSize},
    {EGL_SAMPLE_BUFFERS, "EGL_SAMPLE_BUFFERS", &ContextConfiguration::sampleBuffers},
    {EGL_SAMPLES, "EGL_SAMPLES", &ContextConfiguration::samples},
};

// The attribute list for eglChooseConfig.
[[nodiscard]] inline std::vector<EGLint> getConfigAttributes(const ContextConfiguration& configuration,
                                                             EGLint surfaceType) {
    // Attributes and values alternate: 2 entries, 8 pairs from the table and 3 closing entries
    // make 21. EGL stops reading at EGL_NONE, so it must stay last.
    std::vector<EGLint> attributes{EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT};
    for (const ConfigSize& size : configSizes)
        attributes.insert(attributes.end(), {size.attribute, configuration.*size.requested});
    attributes.insert(attributes.end(), {EGL_SURFACE_TYPE, surfaceType, EGL_NONE});
    return attributes;
}

} // namespace Mirath::GraphicsEngine
