#pragma once

// What a widget layer needs to know of a property's kind. Any thread that may read the property may ask.

#include "ui/animation/fwd.h"
#include "ui/base/fwd.h"

#include <string>

namespace Mirath::UIEngine {

// A default property may be replaced only by one with the same name here.
[[nodiscard]] const char* getPropertyCompatibleTypeName(const SmartPtr<Property>& property);

// Floats, their vectors, quaternions, and arrays of these.
[[nodiscard]] bool isAnimatable(Property& property);

// An animation of the named property to the value that it has now, from that of `start` if there is one.
// Empty for a kind that can't be animated.
[[nodiscard]] SmartPtr<Animations::PropertyAnimation>
createCustomPropertyAnimation(const std::string& name, Property& property, Property* start);

} // namespace Mirath::UIEngine
