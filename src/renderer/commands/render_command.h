#pragma once

// One prepared step of drawing a drawable. A drawable's cache owns its commands and replays them each frame;
// what a command refers to outlives it. Render thread, context current.

namespace Mirath::GraphicsEngine {

class RenderOpenGL;

class RenderCommand {
public:
    virtual ~RenderCommand() = default;
    virtual void execute(RenderOpenGL& render) = 0;
};

} // namespace Mirath::GraphicsEngine
