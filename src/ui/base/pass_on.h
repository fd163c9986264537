#pragma once

// A texture reaches the renderer in two steps: to its twin when the UI thread hands it over, and to that
// one's twin on the thread that draws. Its pixels move along, so all who show it must take the same two
// steps.

#include "scene_model/properties/property.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// The property one step nearer to the renderer, up to date.
[[nodiscard]] inline SmartPtr<Property> passOn(const SmartPtr<Property>& property) {
    if (!property->isCopyable())
        return property;
    SmartPtr<Property> twin = property->getCachedCopy();
    twin->assign(*property);
    return twin;
}

} // namespace Mirath::UIEngine
