#pragma once

// Multisampled rendering into textures: two functions that the driver may offer, and the number of samples
// for each anti-aliasing type of a render target. Part of the renderer, filled in its context.

#include "renderer/gl_loader/gl.h"

#include <array>
#include <cstdint>

namespace Mirath::GraphicsEngine {

class Render;

class MultisampleSupport {
public:
    void init(Render& render);

    // 0 no multisampling, 1 two samples, 2 four samples.
    [[nodiscard]] int getMode(int antiAliasingType) const;
    // Of a mode; 0 for none.
    [[nodiscard]] static constexpr int getSampleCount(int mode) { return 2 * mode; }

    PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC renderbufferStorageMultisample = nullptr;
    PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC framebufferTexture2DMultisample = nullptr;
    std::int32_t maxSamples = 0;

private:
    std::array<std::int32_t, 5> modeByType{}; // of the types 1 to 5
};

} // namespace Mirath::GraphicsEngine
