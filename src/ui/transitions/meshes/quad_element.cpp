#include "ui/transitions/meshes/quad_element.h"

#include "ui/transitions/meshes/quad_animation_model.h"

namespace Mirath::UIEngine {

void QuadElement::setPosition(const Vector3f& position) {
    placement.position = position;
    if (owner != nullptr)
        owner->updateElementGeometry(index);
}

void QuadElement::setFirstColor(const Vector4f& newColor) {
    color = newColor;
    if (owner != nullptr)
        owner->updateElementColor(index);
}

QuadElement::Corners QuadElement::getCorners() const {
    const Vector2f pivot(placement.pivot.x, placement.pivot.y);
    const Vector2f low = -size * pivot;
    const Vector2f high = size * (Vector2f(1, 1) - pivot);
    const Matrix4f transform = getTransform();
    return {transform.transformPoint({low.x, low.y, 0}), transform.transformPoint({low.x, high.y, 0}),
            transform.transformPoint({high.x, high.y, 0}), transform.transformPoint({high.x, low.y, 0})};
}

} // namespace Mirath::UIEngine
