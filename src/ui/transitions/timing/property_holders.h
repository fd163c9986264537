#pragma once

// What an animation property sees of its target: one setter. The target owns the list of its properties, and
// so outlives them.

#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// A holder on which the properties of one kind always replace each other.
struct ExclusiveHolder {
    static constexpr bool exclusiveAnimation = true;
};

// A holder on which they may run side by side. Each new property sets the flag.
struct SharedHolder {
    bool exclusiveAnimation = false;
};

#define ZEL_PROPERTY_HOLDER(Name, Type, setter, Base)                                                        \
    class Name##PropertyHolder : public Base {                                                               \
    public:                                                                                                  \
        using Value = Type;                                                                                  \
        virtual void setter(const Type& value) = 0;                                                          \
        virtual ~Name##PropertyHolder() = default;                                                           \
        static constexpr auto write = &Name##PropertyHolder::setter;                                         \
    }

ZEL_PROPERTY_HOLDER(PositionVec3f, Vector3f, setPosition, SharedHolder);
ZEL_PROPERTY_HOLDER(RotationQuatf, Quaternionf, setRotation, SharedHolder);
ZEL_PROPERTY_HOLDER(ScaleVec3f, Vector3f, setScale, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(PivotVec3f, Vector3f, setPivot, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(FirstColorVec4f, Vector4f, setFirstColor, SharedHolder);
ZEL_PROPERTY_HOLDER(SecondColorVec4f, Vector4f, setSecondColor, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(FirstRegionVec4f, Vector4f, setFirstRegion, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(SecondRegionVec4f, Vector4f, setSecondRegion, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(SwipeVec3f, Vector3f, setSwipe, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(TargetPositionVec3f, Vector3f, setTargetPosition, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(TimeFloat, float, setTime, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(RatioFloat, float, setRatio, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(CenterVec2, Vector2f, setCenter, ExclusiveHolder);
ZEL_PROPERTY_HOLDER(WidgetRatioVec2, Vector2f, setWidgetRatio, ExclusiveHolder);

#undef ZEL_PROPERTY_HOLDER

} // namespace Mirath::UIEngine
