#pragma once

// One moving piece of a page transition: a node of its scene, with a placement, the colours and texture
// regions of two faces, and the animations of these. The effect owns it; the thread that may touch the
// transition may touch it.

#include "core/system/non_copyable.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/typed_property.h"
#include "shader_generation/builtin_programs/program_storages.h"
#include "ui/transitions/placement.h"
#include "ui/transitions/timing/animation_property_list.h"
#include "ui/transitions/timing/typed_animation_property.h"

namespace Mirath::UIEngine {

// Such as `addPositionAnimation` and `animatePositionTo`. A second animation of a value replaces the first.
#define ZEL_ELEMENT_ANIMATIONS(Name, Type)                                                                   \
    ZEL_ANIMATION_CREATORS(add##Name##Animation, animate##Name##To, Name, AnimationProperty##Name##Type,     \
                           addAnimation, true)

class TransitionElement : private System::NonCopyable,
                          public PositionVec3fPropertyHolder,
                          public RotationQuatfPropertyHolder,
                          public ScaleVec3fPropertyHolder,
                          public PivotVec3fPropertyHolder,
                          public FirstColorVec4fPropertyHolder,
                          public SecondColorVec4fPropertyHolder,
                          public FirstRegionVec4fPropertyHolder,
                          public SecondRegionVec4fPropertyHolder {
public:
    explicit TransitionElement(TransitionProgramPropertyStorage* programStorage);
    ~TransitionElement() override;

    // Side 0 is the old page, side 1 the new one.
    virtual void setTexture(unsigned side, const SmartPtr<Property>& texture) = 0;

    // The node follows at once, but with animations only at the next `commit`. A page covers the scene
    // once its pivot is {0, 0, 0}; at first that is its middle.
    void setPosition(const Vector3f& position) override;
    void setRotation(const Quaternionf& rotation) override;
    void setScale(const Vector3f& scale) override;
    void setPivot(const Vector3f& pivot) override;
    [[nodiscard]] const Vector3f& getPosition() const { return placement.position; }
    [[nodiscard]] const Quaternionf& getRotation() const { return placement.rotation; }
    [[nodiscard]] const Vector3f& getScale() const { return placement.scale; }
    [[nodiscard]] const Vector3f& getPivot() const { return placement.pivot; }
    // Width over height of the page.
    void setAspectRatio(float ratio);

    // The first are those of the front face. A region is x, y, width and height in the texture.
    void setFirstColor(const Vector4f& color) override { firstColor->set(color); }
    void setSecondColor(const Vector4f& color) override { secondColor->set(color); }
    void setFirstRegion(const Vector4f& region) override { firstRegion->set(region); }
    void setSecondRegion(const Vector4f& region) override { secondRegion->set(region); }
    [[nodiscard]] const Vector4f& getFirstColor() const { return firstColor->get(); }
    [[nodiscard]] const Vector4f& getSecondColor() const { return secondColor->get(); }
    [[nodiscard]] const Vector4f& getFirstRegion() const { return firstRegion->get(); }
    [[nodiscard]] const Vector4f& getSecondRegion() const { return secondRegion->get(); }

    void setAlphaBlendingEnabled(bool enabled) { alphaBlend->setAlphaBlendingEnabled(enabled); }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return alphaBlend->isAlphaBlendingEnabled(); }
    void setBlendFunction(uint32_t source, uint32_t destination) {
        alphaBlend->setFactors(source, destination);
    }

    void addAnimation(const SmartPtr<AnimationProperty>& property);
    ZEL_ELEMENT_ANIMATIONS(Position, Vec3f)
    ZEL_ELEMENT_ANIMATIONS(Scale, Vec3f)
    ZEL_ELEMENT_ANIMATIONS(Pivot, Vec3f)
    ZEL_ELEMENT_ANIMATIONS(Rotation, Quatf)
    ZEL_ELEMENT_ANIMATIONS(FirstColor, Vec4f)
    ZEL_ELEMENT_ANIMATIONS(SecondColor, Vec4f)
    ZEL_ELEMENT_ANIMATIONS(FirstRegion, Vec4f)
    ZEL_ELEMENT_ANIMATIONS(SecondRegion, Vec4f)

    // Finished animations stay, since the time may come back; so both are true from the first animation on.
    bool animate(const Duration& now) { return animations.step(now, nullptr); }
    [[nodiscard]] bool isAnimating() const { return animations.getCount() != 0; }
    void shiftStartTime(const Duration& delta) { animations.shiftStartTimes(delta); }
    // The end of a frame's step.
    void commit();
    void updateTransform();

    [[nodiscard]] const SmartPtr<EngineModel::Group>& getNode() const { return node; }

protected:
    template <typename T>
    using Uniform = SmartPtr<EngineModel::TypedPropertyHolder<T>>;

    template <typename T>
    [[nodiscard]] static Uniform<T> createUniform(const T& value = {}) {
        return Uniform<T>(new EngineModel::TypedPropertyHolder<T>(value));
    }

    virtual void onCommit() {}
    void invalidateTransform();

    TransitionProgramPropertyStorage* const programStorage;
    // The kinds share these with their materials.
    const SmartPtr<EngineModel::AlphaBlendProperty> alphaBlend{new EngineModel::AlphaBlendProperty};
    const Uniform<Vector4f> firstColor = createUniform(Vector4f(1, 1, 1, 1));
    const Uniform<Vector4f> secondColor = createUniform(Vector4f(1, 1, 1, 1));
    const Uniform<Vector4f> firstRegion = createUniform(Vector4f(0, 0, 1, 1));
    const Uniform<Vector4f> secondRegion = createUniform(Vector4f(0, 0, 1, 1));

private:
    Placement placement;
    float aspectRatio = 1;
    bool transformDirty = true;
    const SmartPtr<EngineModel::Group> node;
    AnimationPropertyList animations{false};
};

} // namespace Mirath::UIEngine
