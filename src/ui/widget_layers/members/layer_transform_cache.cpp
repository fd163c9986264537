/*
 * Turns a layer's placement into two cached forms: the full matrix, and a flat translation and
 * scale that takes no account of `rotation`. Each rebuild clears its own dirty flag only, so
 * neither stands in for the other.
 */
#include "ui/widget_layers/members/layer_transform_cache.h"

#include "ui/visual_layers/layer_transform.h"

namespace Mirath::UIEngine {

void LayerTransformCache::rebuildFullTransform(const LayerPlacement& p) {
    LayerTransform transform{p.position - getPivotOffset(p.positionPivot, p.size), p.scale,
                             getPivotOffset(p.scalePivot, p.size), p.rotation,
                             getPivotOffset(p.rotationPivot, p.size)};
    transform.compose();
    fullTransform = transform.matrix * p.localTransform;
    fullTransformDirty = false;
}

void LayerTransformCache::rebuildLocationRect(const LayerPlacement& p) {
    const Matrix4f& local = p.localTransform;
    for (std::size_t axis = 0; axis < 2; ++axis) {
        const float scale = p.scale[axis];
        const float side = p.size[axis];
        // Scale 2 about pivot 0.5 of side 10 adds (1 - 2) * 0.5 * 10 = -5, which keeps the pivot
        // at -5 + 2 * 5 = 5.
        locationRect.translation[axis] = local(axis, 3) * scale + (1 - scale) * p.scalePivot[axis] * side +
                                         (p.position[axis] - p.positionPivot[axis] * side);
        locationRect.scale[axis] = length(Vector3f(local(axis, 0), local(axis, 1), local(axis, 2))) * scale;
    }
    locationRectDirty = false;
}

} // namespace Mirath::UIEngine
