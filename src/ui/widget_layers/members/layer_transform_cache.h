#pragma once

// What a widget layer derives from its place, kept until that changes. Part of the layer; UI thread only.

#include "core/system/bounding_box.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// The properties that place a layer. The x and y of the pivots are fractions of the size.
struct LayerPlacement {
    Vector2f size;
    Vector3f position;
    Vector3f positionPivot;
    Quaternionf rotation;
    Vector3f rotationPivot;
    Vector3f scale;
    Vector3f scalePivot;
    Matrix4f localTransform;
};

// Maps a point p to translation + scale * p. It knows nothing of rotation.
struct Transform2D {
    Vector2f translation;
    Vector2f scale{1, 1};

    // First `inner`, then `outer`.
    [[nodiscard]] friend Transform2D operator*(const Transform2D& outer, const Transform2D& inner) {
        return {{outer.translation.x + outer.scale.x * inner.translation.x,
                 outer.translation.y + outer.scale.y * inner.translation.y},
                {outer.scale.x * inner.scale.x, outer.scale.y * inner.scale.y}};
    }
};

struct LayerTransformCache {
    Matrix4f fullTransform = Matrix4f::identity();
    bool fullTransformDirty = true;
    Transform2D locationRect;
    bool locationRectDirty = true;
    BoundingBox bounds; // made anew only while `fullTransformDirty` is set

    void invalidate() { fullTransformDirty = locationRectDirty = true; }
    void rebuildFullTransform(const LayerPlacement& placement);
    void rebuildLocationRect(const LayerPlacement& placement);
};

} // namespace Mirath::UIEngine
