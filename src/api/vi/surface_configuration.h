#pragma once

// What the application asks of a surface and of its drawing context. A plain value.

#include "renderer/context/context.h"

#include <cstdint>

namespace Qenx {

struct SurfaceConfiguration {
    // Read when the surface is attached.
    Mirath::GraphicsEngine::ContextConfiguration context;

    // Read when it is made.
    std::int32_t backgroundThreadCount = 0;
    bool separateThreads = true;
    bool vSync = true;
};

} // namespace Qenx
