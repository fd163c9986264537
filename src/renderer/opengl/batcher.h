#pragma once

// Merges many small drawables into one draw call for each batching group. Vertices are moved to world space
// by the GPU, or while they are copied where the GPU can't or the group is too large. Part of the renderer.

#include "core/system/smart_ptr.h"

#include <span>
#include <vector>

namespace Mirath::EngineModel {
class Drawable;
class TransformFeedbackProgramPropertyHolder;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class RenderOpenGL;
struct DrawState;

class Batcher {
public:
    Batcher();
    ~Batcher();

    // Replaces the batchable items of every state whose camera asks for it by one item a group.
    void batch(RenderOpenGL& render, std::span<DrawState* const> states);

private:
    void batchState(RenderOpenGL& render, DrawState& state);

    // The merged drawables of this frame, kept until the next one has taken over.
    std::vector<System::SmartPtr<EngineModel::Drawable>> batchDrawables;
    System::SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder> transformFeedbackProgram;
};

} // namespace Mirath::GraphicsEngine
