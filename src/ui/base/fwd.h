#pragma once

// The names that all of the user interface uses, and its classes declared: layers, the frame and animations
// refer to each other, so their headers include only what they look into.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "core/system/duration.h"
#include "scene_model/fwd.h"

#include <list>

namespace Mirath::UIEngine {

using EngineModel::Material;
using EngineModel::Property;
using Math::Matrix4f;
using Math::Quaternionf;
using Math::Vector2f;
using Math::Vector2i;
using Math::Vector3f;
using Math::Vector4f;
using System::Duration;
using System::SmartPtr;
using System::WeakPtr;

class BoneParams;
class DrawController;
class Filter;
class FilterPass;
class GeometryGenerator;
class GlueLogic;
class LayersSurface;
class Transition;
class TransitionCommand;
class TransitionProgramPropertyStorage;
class UIMaterial;
class VisualLayer;
class VisualLayerCamera;
class VisualLogic;
class WidgetLayer;
class WidgetLayerCamera;

namespace Animations {
class AnimationBase;
class AnimationList;
class Animator;
} // namespace Animations

// Animators whose events wait for the UI thread.
using AnimatorList = std::list<SmartPtr<Animations::Animator>>;

// For a listener that its caller keeps alive.
template <typename T>
[[nodiscard]] SmartPtr<T> borrow(T* object) {
    return SmartPtr<T>(object, [](T*, void*) {});
}

} // namespace Mirath::UIEngine
