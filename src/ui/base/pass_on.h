#pragma once

// A property reaches the renderer in two steps: to its twin when the UI thread hands it over, and to that
// one's twin on the thread that draws. Each surface has twins of its own, and both steps are told its side.
// Only new values are passed on: what animations have made of a twin stays.

#include "core/system/first_failure.h"
#include "scene_model/properties/property.h"
#include "scene_model/properties/property_holder.h"
#include "ui/base/fwd.h"

#include <vector>

namespace Mirath::UIEngine {

using RenderSideId = EngineModel::RenderSide::Id;

// The property one step nearer to the renderer, with the value that it has there; itself if it has no twin.
[[nodiscard]] inline SmartPtr<Property> getTwin(const SmartPtr<Property>& property, RenderSideId side) {
    return property->isCopyable() ? property->getCachedCopy(side) : property;
}

// The same for whoever comes from a surface that has ended, with the twin that it had there.
[[nodiscard]] inline SmartPtr<Property> getTwin(const SmartPtr<Property>& property, RenderSideId side,
                                                const Property& former) {
    return property->isCopyable() ? property->getCachedCopy(side, former) : property;
}

// The same, holding `value`.
[[nodiscard]] inline SmartPtr<Property> passOn(const SmartPtr<Property>& property, RenderSideId side,
                                               const Property& value) {
    SmartPtr<Property> twin = getTwin(property, side);
    if (twin != property)
        twin->take(*property, value);
    return twin;
}

// The same, with the property's own value.
[[nodiscard]] inline SmartPtr<Property> passOn(const SmartPtr<Property>& property, RenderSideId side) {
    return property->isCopyable() ? property->getRefreshedCopy(side) : property;
}

// All values of materials or filter passes. One that fails costs no other.
template <typename Holder>
void passValuesOn(const std::vector<SmartPtr<Holder>>& holders, RenderSideId side) {
    System::FirstFailure failure;
    for (const SmartPtr<Holder>& holder : holders) {
        for (const auto& entry : *holder)
            failure.run([&] { static_cast<void>(passOn(entry.property, side)); });
    }
    failure.rethrow();
}

} // namespace Mirath::UIEngine
