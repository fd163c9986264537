#pragma once

// Logs how fast the process presents frames, once in 20 of them. All windows share one count; any thread may
// add to it.

namespace Mirath::GraphicsEngine {

void countSwap();

} // namespace Mirath::GraphicsEngine
