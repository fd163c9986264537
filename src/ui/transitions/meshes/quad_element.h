#pragma once

// One cell of a grid, which moves, turns and fades on its own. Its model owns it; the animations that it
// makes go into the list of the model's element.

#include "core/system/non_copyable.h"
#include "ui/transitions/placement.h"
#include "ui/transitions/timing/typed_animation_property.h"

#include <array>

namespace Mirath::UIEngine {

class QuadAnimationModel;

class QuadElement final : private System::NonCopyable,
                          public PositionVec3fPropertyHolder,
                          public RotationQuatfPropertyHolder,
                          public ScaleVec3fPropertyHolder,
                          public PivotVec3fPropertyHolder,
                          public FirstColorVec4fPropertyHolder {
public:
    using Corners = std::array<Vector3f, 4>;

    // `owner`, which may be null, knows it by that index.
    QuadElement(float width, float height, QuadAnimationModel* owner = nullptr, std::size_t index = 0)
        : size(width, height), owner(owner), index(index) {}

    // Only these two write the mesh: a turn shows with the next position.
    void setPosition(const Vector3f& position) override;
    void setFirstColor(const Vector4f& newColor) override;
    void setRotation(const Quaternionf& rotation) override { placement.rotation = rotation; }
    void setScale(const Vector3f& scale) override { placement.scale = scale; }
    void setPivot(const Vector3f& pivot) override { placement.pivot = pivot; }

    [[nodiscard]] const Vector3f& getPosition() const { return placement.position; }
    [[nodiscard]] const Quaternionf& getRotation() const { return placement.rotation; }
    [[nodiscard]] const Vector3f& getScale() const { return placement.scale; }
    [[nodiscard]] const Vector3f& getPivot() const { return placement.pivot; }
    [[nodiscard]] const Vector4f& getFirstColor() const { return color; }
    [[nodiscard]] const Vector2f& getSize() const { return size; }
    [[nodiscard]] std::size_t getIndex() const { return index; }
    [[nodiscard]] Matrix4f getTransform() const { return placement.toMatrix(); }
    [[nodiscard]] Vector3f transformPoint(const Vector3f& point) const {
        return getTransform().transformPoint(point);
    }
    // From the least x and y, along y first.
    [[nodiscard]] Corners getCorners() const;

    // They are not exclusive, since all quads of a grid share one list.
    ZEL_ANIMATION_CREATORS(createPositionAnimation, createPositionAnimationTo, Position,
                           AnimationPropertyPositionVec3f, SmartPtr<AnimationProperty>, false)
    ZEL_ANIMATION_CREATORS(createColorAnimation, createColorAnimationTo, FirstColor,
                           AnimationPropertyFirstColorVec4f, SmartPtr<AnimationProperty>, false)
    ZEL_ANIMATION_CREATORS(createRotationAnimation, createRotationAnimationTo, Rotation,
                           AnimationPropertyRotationQuatf, SmartPtr<AnimationProperty>, false)

private:
    Placement placement;
    Vector4f color{1, 1, 1, 1};
    const Vector2f size; // in pages
    QuadAnimationModel* const owner;
    const std::size_t index;
};

} // namespace Mirath::UIEngine
