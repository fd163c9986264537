#pragma once

// Copies what was drawn last into a buffer that the processor can read (`Render::getFrameBuffer`). Which
// buffers can take it is known without a context, on any thread.

#include "scene_model/fwd.h"

namespace Mirath::GraphicsEngine {

// Throws unless the buffer holds RGBA bytes or 5-6-5 pixels, in rows that are long enough.
void requireReadBackLayout(const EngineModel::GraphicBuffer& buffer);

} // namespace Mirath::GraphicsEngine
