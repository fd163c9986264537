// The matrices of a camera and of the items that a modification changes, computed once the walk is complete.

#include "renderer/opengl/render_opengl.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"

namespace Mirath::GraphicsEngine {

using Math::Matrix4f;

namespace {

// The inverse of a perspective projection. Others have no such extents: whatever comes out is kept.
FrustumExtents getExtents(const Matrix4f& projection) {
    // With p read row by row, depth is scaled by p[10] and shifted by p[11]. For near 1 and far 3
    // these are -2 and -3, which give back near = -3 / -3 = 1 and far = -3 / -1 = 3. The four
    // sides are measured on the near plane, so they are scaled by near.
    const Matrix4f& p = projection;
    const float near = p[11] / (p[10] - 1);
    return {.left = near * (p[2] - 1) / p[0],
            .right = near * (p[2] + 1) / p[0],
            .top = near * (p[6] + 1) / p[5],
            .bottom = near * (p[6] - 1) / p[5],
            .near = near,
            .far = p[11] / (p[10] + 1)};
}

} // namespace

void RenderOpenGL::calculateFinalMatrices(DrawState& state) {
    const EngineModel::Camera& camera = *state.camera;
    const Matrix4f& projection = camera.getProjection();
    state.cameraWorld = camera.getWorldTransformation();
    state.view = state.cameraWorld.inverted();
    state.viewProjection = projection * state.view;

    // Modifications ask for these.
    viewportSize = camera.getViewportSize();
    frustum = getExtents(projection);

    if (state.transformationEntries.empty())
        return;
    // Entries come before items, because findModifiedView reads what is prepared here.
    for (TransformationEntry& entry : state.transformationEntries)
        prepareModification(entry, state.cameraWorld, projection);
    for (DrawItem& item : state.items) {
        if (item.transformationEntryIndex == 0)
            continue;
        // Taken before push_back, so it is the index of the view that is added next.
        item.modifiedViewIndex = static_cast<std::uint32_t>(state.modifiedViews.size());
        state.modifiedViews.push_back(findModifiedView(state, item));
    }
}

void RenderOpenGL::prepareModification(TransformationEntry& entry, const Matrix4f& cameraWorld,
                                       const Matrix4f& projection) {
    // applied stays false, and findModifiedView then runs the modification for each item with that
    // item's own world matrix.
    if (entry.node->getTransformationModification()->isAppliedLate())
        return;
    entry.applied = true;
    entry.world = entry.node->getWorldTransformation();
    entry.cameraWorld = cameraWorld;
    entry.projection = projection;
    // If it fails, the three matrices stay as they were set above, and the entry still counts as
    // applied.
    modify(*entry.node, entry.world, entry.cameraWorld, entry.projection);
    entry.view = entry.cameraWorld.inverted();
}

ModifiedView RenderOpenGL::findModifiedView(const DrawState& state, const DrawItem& item) {
    // Indices start at 1, so index 1 is entry 0; the caller has skipped items with 0.
    const TransformationEntry& entry = state.transformationEntries[item.transformationEntryIndex - 1];
    if (entry.applied) {
        // The modified world matrix belongs to the node itself; items below it keep their own and
        // take only the changed camera and projection.
        const bool isOwn = entry.node == item.drawable;
        return {state.cameraWorld, state.view,
                entry.projection * entry.view * (isOwn ? entry.world : item.world)};
    }
    Matrix4f world = item.world;
    Matrix4f cameraWorld = state.cameraWorld;
    Matrix4f projection = state.camera->getProjection();
    modify(*entry.node, world, cameraWorld, projection);
    const Matrix4f view = cameraWorld.inverted();
    return {cameraWorld, view, projection * view * world};
}

// A modification that fails changes nothing.
void RenderOpenGL::modify(const EngineModel::Node& node, Matrix4f& world, Matrix4f& cameraWorld,
                          Matrix4f& projection) {
    // The modification works on copies, because one that fails halfway could have written some of
    // them already; the caller's three matrices change together or not at all.
    Matrix4f newWorld = world;
    Matrix4f newCameraWorld = cameraWorld;
    Matrix4f newProjection = projection;
    const bool isModified = failures.guard("A transformation modification", [&] {
        node.getTransformationModification()->modify(*this, node.getWorldTransformation(), newWorld,
                                                     newCameraWorld, newProjection);
    });
    if (!isModified)
        return;
    world = newWorld;
    cameraWorld = newCameraWorld;
    projection = newProjection;
}

} // namespace Mirath::GraphicsEngine
