#pragma once

// What transactions have written into the filter passes of one surface. The twin of such a value follows the
// layers' animations for as long as one that is visible moves it, and then takes the value, whatever has
// become of them. Part of the visual logic, under the model lock as it is.

#include "ui/base/pass_on.h"

#include <unordered_map>
#include <unordered_set>

namespace Mirath::UIEngine {

class OwedValues {
public:
    // The original's newest value is left to animations.
    void add(const SmartPtr<Property>& twin, const Property& original);
    // Before an animation writes into the twin. Once an explicit one has, nothing is owed, and the implicit
    // ones of all layers may write no more.
    [[nodiscard]] bool letWrite(const Property& twin, bool isImplicit);
    // In each frame, after the steps of the animations. True when a twin has taken its value.
    [[nodiscard]] bool settle(const std::unordered_set<VisualLayer*>& animatedLayers, RenderSideId side);

private:
    struct Owed {
        SmartPtr<Property> twin;
        SmartPtr<Property> value;
        uint32_t lastFollowed = 0; // by the twin
        bool isShown = false;      // by the twin
        bool isMoved = false;      // by a visible layer
        bool mayMove = false;      // once a hidden layer is shown again

        // The twin was given another value since.
        [[nodiscard]] bool isOutdated() const { return lastFollowed != twin->getLastFollowed(); }
    };

    void markMoved(const std::unordered_set<VisualLayer*>& animatedLayers);

    std::unordered_map<const Property*, Owed> values; // by their twins
};

} // namespace Mirath::UIEngine
