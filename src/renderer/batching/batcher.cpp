/*
 * Joins the draw items of each batching group into one item, in two passes over a frame. The first
 * pass, findGroups, collects mergeable items state by state, sorts them by group and notes the
 * leader in each item. The second, batch, builds or reuses a merged drawable for each group and
 * replaces its items in the state. Both share the lists of members and groups, whose plain
 * pointers lead into the states' items, so those must not move between the passes. The second pass
 * reorders the members, so each call of it needs a new findGroups.
 */
#include "renderer/batching/batcher.h"

#include "renderer/batching/merged_drawable.h"
#include "renderer/caches/render_drawable_cache.h"
#include "renderer/context/gles_library.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/properties/program_property.h"

#include <algorithm>
#include <tuple>

namespace Mirath::GraphicsEngine {

using System::SmartPtr;

namespace {

constexpr std::size_t maxMatrices = 60; // as in the shader

const std::string versionLine = "#version 300 es \n";
// The position stands to the left of the matrix and so counts as a row vector. The matrix index
// arrives as a float and is cast before it selects one of the array's matrices.
const std::string vertexShaderBody =
    "const int MAX_MATRICES = 60;\n"
    "in vec3 QEInPositions; \n"
    "in float QEMatrixIndexes; \n"
    "uniform mat4 QEWorldMatrixes[MAX_MATRICES]; \n"
    "out vec3 QEPositions; \n"
    "void main() \n"
    "{ \n"
    "    QEPositions = vec3(vec4(QEInPositions, 1.0) * QEWorldMatrixes[int(QEMatrixIndexes)]); \n"
    "} \n";
// An OpenGL ES 3.0 program does not link without a fragment shader; only the vertex shader's
// output is wanted.
const std::string fragmentShaderBody = "precision mediump float;\n"
                                       "out lowp vec4 oColour;\n"
                                       "void main()\n"
                                       "{\n"
                                       "oColour = vec4(1.0);\n"
                                       "}";

// The version directive must come before everything else in the source, so it is put in front of
// the body here.
SmartPtr<EngineModel::ShaderProperty> makeShader(std::uint32_t type, const std::string& body) {
    return SmartPtr<EngineModel::ShaderProperty>(
        new EngineModel::StringShaderProperty(type, versionLine + body));
}

// Each step reads what an earlier one has fetched. For item 10 the cache is requested at index 4,
// its merge source at index 6 and the source's model at index 8, so that all are near when the
// loop arrives.
[[gnu::always_inline]] inline void prefetchForMerging(const DrawState& state, std::size_t index) {
    prefetch(state.lookAhead(index, 6).drawableCache, sizeof(RenderDrawableCache));
    if (const MergeSource* const source = state.lookAhead(index, 4).drawableCache->getLastMergeSource())
        source->prefetchSelf();
    if (const MergeSource* const source = state.lookAhead(index, 2).drawableCache->getLastMergeSource())
        source->prefetchModel();
}

} // namespace

// Defined here and not in the header, where MergedDrawable and DrawItem are incomplete and their
// containers could not be destroyed.
Batcher::Batcher() = default;
Batcher::~Batcher() = default;

void Batcher::findGroups(std::span<DrawState* const> states) {
    members.clear();
    groups.clear();
    for (DrawState* const state : states) {
        if (!state->camera->isBatchingEnabled())
            continue;
        // Only the members from here on belong to this state; formGroups shortens this tail and
        // leaves the ranges of earlier states as they are.
        const std::size_t firstMember = members.size();
        findMembers(*state);
        formGroups(*state, firstMember);
    }
}

void Batcher::findMembers(DrawState& state) {
    const std::string& technicName = state.camera->getTechnicName();
    for (std::size_t i = 0; i < state.items.size(); ++i) {
        prefetchForMerging(state, i);
        DrawItem& item = state.items[i];
        // Clipped items, clip markers and those with a transformation entry of their own stay in
        // the state and are drawn one by one.
        if (item.clipIndex >= 0 || item.transformationEntryIndex != 0 || item.isClipMarker)
            continue;
        const MergeSource& source = item.drawableCache->getMergeSource(technicName);
        if (source.isMergeable())
            members.push_back({source.getGroupId(), &item, &source, source.getOutline()});
    }
}

// Those that do not fit the first of their group are drawn one by one.
void Batcher::formGroups(DrawState& state, std::size_t firstMember) {
    const std::span found = std::span(members).subspan(firstMember);
    // Often the order is right already and the sort is saved. Otherwise the item's address breaks
    // ties: the items lie in one vector, so a group keeps its drawing order.
    if (!std::ranges::is_sorted(found, {}, &MergeMember::groupId))
        std::ranges::sort(found, {},
                          [](const MergeMember& member) { return std::tuple(member.groupId, member.item); });

    std::size_t end = firstMember;
    const MergeMember* leader = nullptr;
    for (const MergeMember member : found) {
        if (leader == nullptr || member.groupId != leader->groupId) {
            groups.push_back({&state, end, end});
            // Points to the slot that this member is about to take. It is filled below before the
            // leader's item is read from it.
            leader = &members[end];
        } else if (!member.fits(*leader)) {
            continue;
        }
        // Closes the gaps left by members that did not fit. With groups 5, 5, 7 and a misfit in
        // second place, the third member moves to slot 1 and the ranges are 0 to 1 and 1 to 2.
        // Writing never overtakes reading.
        members[end++] = member;
        groups.back().end = end;
        member.item->leader = leader->item->drawableCache;
        member.item->groupId = member.groupId;
    }
    members.resize(end);
}

void Batcher::batch(RenderOpenGL& render) {
    lastDrawables.clear();
    // Last frame's drawables become those to take over, and the emptied list collects this
    // frame's.
    lastDrawables.swap(batchDrawables);
    const auto getRank = [](const Merged& merged) { return std::tuple(merged.groupId, merged.place); };
    if (!std::ranges::is_sorted(lastDrawables, {}, getRank))
        std::ranges::sort(lastDrawables, {}, getRank);
    for (auto group = groups.begin(); group != groups.end();) {
        DrawState& state = *group->state;
        mergedItems.clear();
        for (; group != groups.end() && group->state == &state; ++group)
            batchGroup(render, *group);
        // Waits for the last group of the state, because erasing and inserting items breaks the
        // members' pointers to them.
        replaceMergedItems(state);
    }
    lastDrawables.clear();
}

// What is drawn again looks as in the whole picture, where all follow the same leader.
void Batcher::batchGroup(RenderOpenGL& render, const Group& group) {
    const std::span all = std::span(members).subspan(group.begin, group.end - group.begin);
    // A copy, since the removal below may overwrite the first slot when the leader itself lies
    // outside the area.
    const MergeMember leader = all.front();
    const WindowBounds area = render.getDrawnArea(*group.state);
    const auto isLeftAsItIs = [&area](const MergeMember& member) {
        return !member.item->bounds.touches(area);
    };
    const auto end =
        area == WindowBounds::everything() ? all.end() : std::remove_if(all.begin(), all.end(), isLeftAsItIs);
    // Those of a group that can't be merged are drawn one by one.
    if (end != all.begin())
        render.tryStep("A batching group",
                       [&] { merge(render, *group.state, leader, Members(all.begin(), end)); });
}

void Batcher::replaceMergedItems(DrawState& state) {
    std::erase_if(state.items, [](const DrawItem& item) { return item.drawableCache == nullptr; });
    state.items.insert(state.items.end(), mergedItems.begin(), mergedItems.end());
}

void Batcher::merge(RenderOpenGL& render, const DrawState& state, const MergeMember& leader, Members group) {
    MergedDrawable& merged = obtainDrawable(render, leader, group);
    merged.update(group);
    if (render.dirtyRectVisualization)
        merged.updateBox(group);

    // Comes after the calls that build the geometry: if one of them throws, no item has been added
    // and the members still have their caches.
    DrawItem& item = mergedItems.emplace_back(*group.front().item);
    item.drawableCache = &merged.getCache();
    item.drawable = merged.getCache().getDrawable();
    // The merged vertices are in world space already.
    item.world = Math::Matrix4f::identity();

    const bool tracksDamage = render.drawingWindow && render.tracksDamage();
    // A leader outside the window would have its group drawn again for ever.
    if (tracksDamage)
        leader.item->drawableCache->markDrawn(state.camera->getTechnicName());
    for (const MergeMember& member : group) {
        if (tracksDamage)
            member.item->drawableCache->markDrawn(state.camera->getTechnicName());
        item.bounds = item.bounds.united(member.item->bounds);
        // Must come last, as marking still needs the cache. The null is what replaceMergedItems
        // looks for.
        member.item->drawableCache = nullptr; // merged
    }
}

MergedDrawable& Batcher::obtainDrawable(RenderOpenGL& render, const MergeMember& leader, Members group) {
    // With 61 members the matrices no longer fit the shader's array, and the vertices are moved
    // while they are copied.
    const bool movedByGPU = group.size() <= maxMatrices && getLoadedVersion() == GLESVersion3;
    const auto keep = [&](std::unique_ptr<MergedDrawable> drawable) -> MergedDrawable& {
        batchDrawables.push_back({leader.groupId, batchDrawables.size(), std::move(drawable)});
        return *batchDrawables.back().drawable;
    };
    // Relies on the sorting in batch. Entries of one group are tried in the order of their places,
    // so cameras that share a group tend to get their own drawable back.
    auto last = std::ranges::lower_bound(lastDrawables, leader.groupId, {}, &Merged::groupId);
    for (; last != lastDrawables.end() && last->groupId == leader.groupId; ++last) {
        if (last->drawable && last->drawable->canBecome(leader, group, movedByGPU))
            return keep(std::move(last->drawable));
    }
    return keep(std::make_unique<MergedDrawable>(
        render, leader, group,
        movedByGPU ? getTransformFeedbackProgram()
                   : SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>()));
}

const SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>& Batcher::getTransformFeedbackProgram() {
    using EngineModel::ShaderType;
    // Made when a group is first moved by the GPU, and kept. The name of the captured output must
    // match the one in the vertex shader.
    if (!transformFeedbackProgram)
        transformFeedbackProgram = SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>(
            new EngineModel::TransformFeedbackProgramPropertyHolder(
                {"QEPositions"}, makeShader(ShaderType::Vertex, vertexShaderBody),
                makeShader(ShaderType::Fragment, fragmentShaderBody)));
    return transformFeedbackProgram;
}

} // namespace Mirath::GraphicsEngine
