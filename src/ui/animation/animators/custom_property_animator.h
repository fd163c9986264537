#pragma once

// Makes the animators of named properties, for the ten types that they can have.

#include "scene_model/fwd.h"
#include "ui/animation/animators/property_handles.h"

namespace Mirath::UIEngine::Animations {

// `current` is the layer's property of the animated name and may be empty. A description without a start
// value is given that property's, for good. Throws when the property is of another type, or the description
// not of the class that its value type names.
[[nodiscard]] SmartPtr<Animator> createCustomPropertyAnimator(const SmartPtr<PropertyAnimation>& animation,
                                                              const Duration& startTime,
                                                              const SmartPtr<EngineModel::Property>& current,
                                                              const SmartPtr<ICustomPropertyHandle>& handle);

} // namespace Mirath::UIEngine::Animations
