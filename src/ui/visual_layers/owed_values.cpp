#include "ui/visual_layers/owed_values.h"

#include "ui/visual_layers/visual_layer.h"

#include <utility>

namespace Mirath::UIEngine {

// A new one keeps what the twin shows.
OwedValues::Owed& OwedValues::obtain(const SmartPtr<Property>& twin) {
    const auto entry = values.find(twin.get());
    if (entry != values.end() && !entry->second.isOutdated())
        return entry->second;
    const Owed kept{.twin = twin, .value = twin->clone(), .lastFollowed = twin->getLastFollowed()};
    return values.insert_or_assign(twin.get(), kept).first->second;
}

void OwedValues::add(const SmartPtr<Property>& twin, const Property& original) {
    if (!twin->isBehind(original))
        return;
    Owed& owed = obtain(twin);
    twin->skipNewest(original);
    owed.lastFollowed = twin->getLastFollowed();
    owed.isShown = false;
    owed.value->assign(original);
}

void OwedValues::onAnimated(const SmartPtr<Property>& twin, const Property& value, bool isImplicit) {
    if (isImplicit) { // its layer may have come after the value was shown, and may leave before the end
        obtain(twin).isShown = false;
    } else if (const auto entry = values.find(twin.get()); entry != values.end()) {
        entry->second.isShown = false;
        entry->second.value->assign(value);
    }
}

bool OwedValues::settle(const std::unordered_set<VisualLayer*>& animatedLayers, RenderSideId side) {
    if (values.empty())
        return false;
    markMoved(animatedLayers);
    bool anyTaken = false;
    for (auto& entry : values) {
        Owed& owed = entry.second;
        if (owed.isMoved || owed.isOutdated() || std::exchange(owed.isShown, true))
            continue;
        owed.twin->assign(*owed.value);
        static_cast<void>(passOn(owed.twin, side));
        anyTaken = true;
    }
    std::erase_if(values, [](const auto& entry) {
        const Owed& owed = entry.second;
        return owed.isOutdated() || (!owed.isMoved && !owed.mayMove);
    });
    return anyTaken;
}

void OwedValues::markMoved(const std::unordered_set<VisualLayer*>& animatedLayers) {
    for (auto& entry : values)
        entry.second.isMoved = entry.second.mayMove = false;
    for (const VisualLayer* const layer : animatedLayers) {
        layer->forEachAnimatedTwin([&](const Property& twin) {
            if (const auto entry = values.find(&twin); entry != values.end())
                (layer->isVisible() ? entry->second.isMoved : entry->second.mayMove) = true;
        });
    }
}

} // namespace Mirath::UIEngine
