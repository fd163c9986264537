#pragma once

// A property reaches the renderer in two steps: to its twin when the UI thread hands it over, and to that
// one's twin on the thread that draws. A texture's pixels move along, so all who show it must take the same
// two steps. Only new values are passed on: what animations have made of a twin stays.

#include "core/system/first_failure.h"
#include "scene_model/properties/property.h"
#include "scene_model/properties/property_holder.h"
#include "ui/base/fwd.h"

#include <vector>

namespace Mirath::UIEngine {

// The property one step nearer to the renderer, with the value that it has there; itself if it has no twin.
[[nodiscard]] inline SmartPtr<Property> getTwin(const SmartPtr<Property>& property) {
    return property->isCopyable() ? property->getCachedCopy() : property;
}

// The same, holding `value`.
[[nodiscard]] inline SmartPtr<Property> passOn(const SmartPtr<Property>& property, const Property& value) {
    SmartPtr<Property> twin = getTwin(property);
    if (twin != property)
        twin->assign(value);
    return twin;
}

// The same, with the property's own value.
[[nodiscard]] inline SmartPtr<Property> passOn(const SmartPtr<Property>& property) {
    return property->isCopyable() ? property->getRefreshedCopy() : property;
}

// All values of materials or filter passes. One that fails costs no other.
template <typename Holder>
void passValuesOn(const std::vector<SmartPtr<Holder>>& holders) {
    System::FirstFailure failure;
    for (const SmartPtr<Holder>& holder : holders) {
        for (const auto& entry : *holder)
            failure.run([&entry] { static_cast<void>(passOn(entry.property)); });
    }
    failure.rethrow();
}

} // namespace Mirath::UIEngine
