#pragma once

// Is shown the value that an animation had at a listener's event, on the thread that asks for it. Java
// implements and owns it; the engine never keeps it.

#include "api/base/value_types.h"

#include <string>
#include <vector>

namespace Qenx {

// What is not overridden arrives at `onOther`.
class VisualValueReceiver {
public:
    virtual ~VisualValueReceiver() = default;

    virtual void onPosition(const Vector3f&) { onOther(); }
    virtual void onPositionPivot(const Vector3f&) { onOther(); }
    virtual void onRotation(const Quaternion&) { onOther(); }
    virtual void onRotationPivot(const Vector3f&) { onOther(); }
    virtual void onScale(const Vector3f&) { onOther(); }
    virtual void onScalePivot(const Vector3f&) { onOther(); }
    virtual void onSize(const Vector2f&) { onOther(); }
    virtual void onOpacity(float) { onOther(); }
    virtual void onTextureBaseRect(const Vector4f&) { onOther(); }
    virtual void onTextureRect(const Vector4f&) { onOther(); }
    virtual void onTextureRectScale(const Vector2f&) { onOther(); }
    virtual void onGeometryGeneratorParam(float) { onOther(); }
    virtual void onCustomProperty(const std::string& /*name*/, float) { onOther(); }
    virtual void onCustomProperty(const std::string& /*name*/, const Vector2f&) { onOther(); }
    virtual void onCustomProperty(const std::string& /*name*/, const Vector3f&) { onOther(); }
    virtual void onCustomProperty(const std::string& /*name*/, const Vector4f&) { onOther(); }
    virtual void onCustomProperty(const std::string& /*name*/, const std::vector<Vector3f>&) { onOther(); }
    virtual void onCustomProperty(const std::string& /*name*/, const std::vector<Quaternion>&) { onOther(); }
    virtual void onOther() {}
};

} // namespace Qenx
