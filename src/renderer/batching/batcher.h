#pragma once

// Merges many small drawables into one draw call for each batching group. Vertices are moved to world space
// by the GPU, or while they are copied where the GPU can't or the group is too large. Part of the renderer.

#include "core/system/smart_ptr.h"
#include "renderer/batching/merged_geometry.h"

#include <memory>
#include <span>
#include <vector>

namespace Mirath::EngineModel {
class TransformFeedbackProgramPropertyHolder;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class MergedDrawable;
class RenderOpenGL;
struct DrawItem;
struct DrawState;

class Batcher {
public:
    Batcher();
    ~Batcher();

    // Replaces the batchable items of every state whose camera asks for it by one item a group.
    void batch(RenderOpenGL& render, std::span<DrawState* const> states);

private:
    using Members = std::span<const MergeMember>;

    void batchState(RenderOpenGL& render, DrawState& state);
    void findMembers(RenderOpenGL& render, DrawState& state);
    // The material is the leader's, whether it is among those to merge or not.
    void merge(RenderOpenGL& render, const DrawState& state, const MergeMember& leader, Members group);
    [[nodiscard]] MergedDrawable& obtainDrawable(RenderOpenGL& render, const MergeMember& leader,
                                                 Members group);
    [[nodiscard]] const System::SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>&
    getTransformFeedbackProgram();

    // The merged drawables of this frame, kept until the next one has taken over those that it still needs.
    std::vector<std::unique_ptr<MergedDrawable>> batchDrawables;
    std::vector<std::unique_ptr<MergedDrawable>> lastDrawables; // empty ones were taken over
    System::SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder> transformFeedbackProgram;

    // Of the state being batched; kept for their memory.
    std::vector<MergeMember> members;
    std::vector<DrawItem> mergedItems;
};

} // namespace Mirath::GraphicsEngine
