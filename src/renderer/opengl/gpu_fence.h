#pragma once

// Lets the processor wait for the GPU, for pictures that others read right after they were drawn.

namespace Mirath::GraphicsEngine {

class Render;

// Returns when everything is done that the current context was told so far. Whether the device has fences is
// asked once in the process, of the first renderer.
void waitForGPU(Render& render);

} // namespace Mirath::GraphicsEngine
