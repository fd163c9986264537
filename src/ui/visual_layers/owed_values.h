#pragma once

// What transactions have written into the filter passes of one surface. The twin of such a value follows the
// layers' animations for as long as one that is visible moves it, and then takes the value, whatever has
// become of them. Part of the visual logic, under the model lock as it is.

#include "ui/base/pass_on.h"

#include <unordered_set>
#include <vector>

namespace Mirath::UIEngine {

class OwedValues {
public:
    // The original's newest value is left to animations.
    void add(const SmartPtr<Property>& twin, const Property& original);
    // Before an animation writes `value` into the twin. That of an explicit one stays.
    void onAnimated(const SmartPtr<Property>& twin, const Property& value, bool isImplicit);
    // In each frame, after the steps of the animations.
    void settle(const std::unordered_set<VisualLayer*>& animatedLayers, RenderSideId side);

private:
    struct Owed {
        SmartPtr<Property> twin;
        SmartPtr<Property> value;
        bool isShown = false; // by the twin
    };

    [[nodiscard]] Owed* find(const SmartPtr<Property>& twin);
    Owed& open(const SmartPtr<Property>& twin);

    std::vector<Owed> values;
};

} // namespace Mirath::UIEngine
