#pragma once

// A property reaches the renderer in two steps: to its twin when the UI thread hands it over, and to that
// one's twin on the thread that draws. A texture's pixels move along, so all who show it must take the same
// two steps.

#include "scene_model/properties/property.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// The property one step nearer to the renderer, holding `value`; itself if it has no twin.
[[nodiscard]] inline SmartPtr<Property> passOn(const SmartPtr<Property>& property, const Property& value) {
    if (!property->isCopyable())
        return property;
    SmartPtr<Property> twin = property->getCachedCopy();
    twin->assign(value);
    return twin;
}

// The same with its own value.
[[nodiscard]] inline SmartPtr<Property> passOn(const SmartPtr<Property>& property) {
    return property->isCopyable() ? property->getRefreshedCopy() : property;
}

} // namespace Mirath::UIEngine
