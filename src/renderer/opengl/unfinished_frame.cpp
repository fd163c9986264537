// Lets programs link while the steps of a frame are being written: each of these gives way to the real
// function once that exists. To be removed with the last of them.

#include "renderer/opengl/render_opengl.h"
#include "scene_model/drawable.h"

#define UNFINISHED __attribute__((weak))

namespace Mirath::GraphicsEngine {

UNFINISHED Batcher::Batcher() = default;
UNFINISHED Batcher::~Batcher() = default;
UNFINISHED void Batcher::batch(RenderOpenGL&, std::span<DrawState* const>) {}

} // namespace Mirath::GraphicsEngine
