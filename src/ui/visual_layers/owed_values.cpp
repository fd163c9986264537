#include "ui/visual_layers/owed_values.h"

#include "ui/visual_layers/visual_layer.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

OwedValues::Owed* OwedValues::find(const SmartPtr<Property>& twin) {
    const auto owed = std::ranges::find_if(values, [&twin](const Owed& each) {
        return each.twin == twin && twin->isLevelWith(*each.value); // or it was set since
    });
    return owed != values.end() ? &*owed : nullptr;
}

// The value that the twin shows is kept, in a copy that has seen as much of the original.
OwedValues::Owed& OwedValues::open(const SmartPtr<Property>& twin) {
    values.push_back({twin, twin->clone()->getCachedCopy(RenderSideId::None, *twin)});
    return values.back();
}

void OwedValues::add(const SmartPtr<Property>& twin, const Property& original) {
    if (!twin->isBehind(original))
        return;
    Owed* const present = find(twin);
    Owed& owed = present != nullptr ? *present : open(twin);
    owed.isShown = false;
    twin->follow(original, *owed.value);
}

void OwedValues::onAnimated(const SmartPtr<Property>& twin, const Property& value, bool isImplicit) {
    Owed* owed = find(twin);
    if (owed == nullptr && isImplicit) // its layer has come late, and may leave before the end
        owed = &open(twin);
    if (owed == nullptr)
        return;
    owed->isShown = false;
    if (!isImplicit)
        owed->value->assign(value);
}

void OwedValues::settle(const std::unordered_set<VisualLayer*>& animatedLayers, RenderSideId side) {
    std::erase_if(values, [&](Owed& owed) {
        if (!owed.twin->isLevelWith(*owed.value))
            return true; // it was set since
        bool isMoved = false;
        bool mayMove = false; // once a hidden layer is shown again
        for (const VisualLayer* const layer : animatedLayers) {
            if (layer->animates(*owed.twin))
                (layer->isVisible() ? isMoved : mayMove) = true;
        }
        if (!isMoved && !std::exchange(owed.isShown, true)) {
            owed.twin->assign(*owed.value);
            static_cast<void>(passOn(owed.twin, side));
        }
        return !isMoved && !mayMove;
    });
}

} // namespace Mirath::UIEngine
