#pragma once

// An animated value that knows which of a layer's values it is, for listeners who know neither the animator
// nor the type. An animator keeps one up to date; each of its events takes a clone to the UI thread.

#include "ui/animation/descriptions/value_types.h"
#include "ui/animation/fwd.h"

#include <string>

namespace Mirath::UIEngine::Animations {

// What is not overridden arrives at `visitOther`.
class VisualValueVisitor {
public:
    virtual ~VisualValueVisitor() = default;

    virtual void visitPosition(const Math::Vector3f&) { visitOther(); }
    virtual void visitPositionPivot(const Math::Vector3f&) { visitOther(); }
    virtual void visitRotation(const Math::Quaternionf&) { visitOther(); }
    virtual void visitRotationPivot(const Math::Vector3f&) { visitOther(); }
    virtual void visitScale(const Math::Vector3f&) { visitOther(); }
    virtual void visitScalePivot(const Math::Vector3f&) { visitOther(); }
    virtual void visitSize(const Math::Vector2f&) { visitOther(); }
    virtual void visitOpacity(const float&) { visitOther(); }
    virtual void visitTextureBaseRect(const Math::Vector4f&) { visitOther(); }
    virtual void visitTextureRect(const Math::Vector4f&) { visitOther(); }
    virtual void visitTextureRectScale(const Math::Vector2f&) { visitOther(); }
    virtual void visitTextureRectScalePivot(const Math::Vector2f&) { visitOther(); }
    virtual void visitGeometryGeneratorParam(const float&) { visitOther(); }
    virtual void visitBoneParams(const BoneParams&) { visitOther(); }
    virtual void visitPoseParams(const PoseWeights&) { visitOther(); }

#define ZEL_VISIT_CUSTOM(code, T)                                                                            \
    virtual void visitCustomProperty(const std::string& /*name*/, const T&) {                                \
        visitOther();                                                                                        \
    }
    ZEL_ANIMATED_TYPES(ZEL_VISIT_CUSTOM)
#undef ZEL_VISIT_CUSTOM

    virtual void visitOther() = 0;
};

class VisualValue {
public:
    // A value of another type than its own is ignored.
#define ZEL_SET_VALUE(code, T)                                                                               \
    virtual void setValue(const T&) {}
    ZEL_ANIMATED_TYPES(ZEL_SET_VALUE)
#undef ZEL_SET_VALUE
    virtual void setValue(const BoneParams&) {}
    virtual void setValue(const PoseWeights&) {}

    virtual ~VisualValue() = default;

    virtual void accept(VisualValueVisitor& visitor) const = 0;
    [[nodiscard]] virtual SmartPtr<VisualValue> clone() const = 0;
};

// A built-in property when both name and type are one's, else a custom property of that name.
#define ZEL_MAKE_VISUAL_VALUE(code, T)                                                                       \
    [[nodiscard]] SmartPtr<VisualValue> makeVisualValue(const std::string& name, const T& value);
ZEL_ANIMATED_TYPES(ZEL_MAKE_VISUAL_VALUE)
#undef ZEL_MAKE_VISUAL_VALUE

[[nodiscard]] SmartPtr<VisualValue> makeTextureBaseRectValue(const Math::Vector4f& rect);
[[nodiscard]] SmartPtr<VisualValue> makeBoneParamsValue(const BoneParams& pose);
[[nodiscard]] SmartPtr<VisualValue> makePoseParamsValue(const PoseWeights& weights);
[[nodiscard]] SmartPtr<VisualValue> makeOtherValue();

} // namespace Mirath::UIEngine::Animations
