// Everything that a camera's draw items need of matrices, computed in one pass once the walk is complete.

#include "renderer/caches/render_drawable_cache.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"

namespace Mirath::GraphicsEngine {

using Math::Matrix4f;

namespace {

// The inverse of a perspective projection. Others have no such extents: whatever comes out is kept.
FrustumExtents getExtents(const Matrix4f& projection) {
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
    const Matrix4f& cameraWorld = camera.getWorldTransformation();
    const Matrix4f& projection = camera.getProjection();
    const Matrix4f view = cameraWorld.inverted();
    const Matrix4f viewForUpload = view.transposed();
    const Matrix4f viewProjection = projection * view;

    // Modifications ask for these.
    viewportSize = camera.getViewportSize();
    frustum = getExtents(projection);

    for (TransformationEntry& entry : state.transformationEntries)
        prepareModification(entry, cameraWorld, projection);

    for (DrawItem& item : state.items) {
        item.cameraWorld = cameraWorld;
        item.world = item.drawableCache->getDrawable()->getWorldTransformation();
        item.view = view;
        item.viewForUpload = viewForUpload;
        item.worldViewProjection =
            item.transformationEntryIndex == 0
                ? viewProjection * item.world
                : projectModified(state.transformationEntries[item.transformationEntryIndex - 1], item,
                                  projection);
        item.worldViewProjectionForUpload = item.worldViewProjection.transposed();
    }

    if (camera.isBatchingEnabled())
        state.batchingViewProjection = viewProjection.transposed();
}

void RenderOpenGL::prepareModification(TransformationEntry& entry, const Matrix4f& cameraWorld,
                                       const Matrix4f& projection) {
    if (entry.node->getTransformationModification()->isAppliedLate())
        return;
    entry.applied = true;
    entry.world = entry.node->getWorldTransformation();
    entry.cameraWorld = cameraWorld;
    entry.projection = projection;
    modify(*entry.node, entry.world, entry.cameraWorld, entry.projection);
    entry.view = entry.cameraWorld.inverted();
}

// The item's view for upload stays the camera's own.
Matrix4f RenderOpenGL::projectModified(const TransformationEntry& entry, DrawItem& item,
                                       const Matrix4f& projection) {
    if (entry.applied) {
        const bool isOwn = entry.node == item.drawableCache->getDrawable();
        return entry.projection * entry.view * (isOwn ? entry.world : item.world);
    }
    Matrix4f world = item.world;
    Matrix4f itemProjection = projection;
    modify(*entry.node, world, item.cameraWorld, itemProjection);
    item.view = item.cameraWorld.inverted();
    return itemProjection * item.view * world;
}

// A modification that fails changes nothing.
void RenderOpenGL::modify(const EngineModel::Node& node, Matrix4f& world, Matrix4f& cameraWorld,
                          Matrix4f& projection) {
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
