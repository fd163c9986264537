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

    // Finds the groups of every state whose camera asks for batching, and notes in each item how it will be
    // merged: damage depends on that.
    void findGroups(std::span<DrawState* const> states);
    // Replaces the items of each of these groups by one.
    void batch(RenderOpenGL& render);

private:
    using Members = std::span<const MergeMember>;
    // A range of `members`; the first leads.
    struct Group {
        DrawState* state = nullptr;
        std::size_t begin = 0;
        std::size_t end = 0;
    };

    struct Merged {
        std::uint32_t groupId = 0;
        std::size_t place = 0; // in its frame: several cameras may draw one group
        std::unique_ptr<MergedDrawable> drawable;
    };

    void findMembers(DrawState& state);
    void formGroups(DrawState& state, std::size_t firstMember);
    void batchGroup(RenderOpenGL& render, const Group& group);
    // The material is the leader's, whether it is among those to merge or not.
    void merge(RenderOpenGL& render, const DrawState& state, const MergeMember& leader, Members group);
    void replaceMergedItems(DrawState& state);
    [[nodiscard]] MergedDrawable& obtainDrawable(RenderOpenGL& render, const MergeMember& leader,
                                                 Members group);
    [[nodiscard]] const System::SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>&
    getTransformFeedbackProgram();

    // The merged drawables of this frame, kept until the next one has taken over those that it still needs.
    std::vector<Merged> batchDrawables;
    std::vector<Merged> lastDrawables; // by group; empty ones were taken over
    System::SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder> transformFeedbackProgram;

    // Of this frame; kept for their memory.
    std::vector<MergeMember> members;
    std::vector<Group> groups;         // state after state, each in ascending order
    std::vector<DrawItem> mergedItems; // of the state being batched
};

} // namespace Mirath::GraphicsEngine
