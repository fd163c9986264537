#pragma once

// What the OpenGL ES driver reported about itself. The renderer fills it once, in its context; the shader
// generator reads a copy.

#include <cstdint>
#include <set>
#include <string>

namespace Mirath::GraphicsEngine {

struct GLConnectionInfo {
    std::string vendor;
    std::string renderer;
    std::string version;
    std::string shadingLanguageVersion;
    std::set<std::string> extensions; // of OpenGL ES and of EGL together
    std::int32_t maxTextureSize = 0;
};

} // namespace Mirath::GraphicsEngine
