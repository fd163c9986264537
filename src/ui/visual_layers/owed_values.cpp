/*
 * Holds values back from twins that animations are moving. add records a value for its twin,
 * letWrite notes what animations write there, and settle, called once per frame, assigns the
 * values whose twins no visible layer moves and drops the entries that are done.
 */
#include "ui/visual_layers/owed_values.h"

#include "ui/visual_layers/visual_layer.h"

#include <utility>

namespace Mirath::UIEngine {

void OwedValues::add(const SmartPtr<Property>& twin, const Property& original) {
    if (!twin->isBehind(original))
        return;
    twin->skipNewest(original);
    // lastFollowed is read after the skip, so that the skip itself cannot make the entry outdated.
    const Owed owed{.twin = twin, .value = original.clone(), .lastFollowed = twin->getLastFollowed()};
    values.insert_or_assign(twin.get(), owed);
}

bool OwedValues::letWrite(const Property& twin, bool isImplicit) {
    const auto entry = values.find(&twin);
    if (entry == values.end())
        return !isImplicit;
    // The twin now shows the animation's value, so settle has to assign the owed one again.
    if (isImplicit)
        entry->second.isShown = false;
    else
        values.erase(entry);
    return true;
}

bool OwedValues::settle(const std::unordered_set<VisualLayer*>& animatedLayers, RenderSideId side) {
    if (values.empty())
        return false;
    markMoved(animatedLayers);
    bool anyTaken = false;
    for (auto& entry : values) {
        Owed& owed = entry.second;
        // The exchange stands last: a moved or outdated entry keeps its isShown, and a value
        // already shown is not assigned twice.
        if (owed.isMoved || owed.isOutdated() || std::exchange(owed.isShown, true))
            continue;
        owed.twin->assign(*owed.value);
        static_cast<void>(passOn(owed.twin, side));
        anyTaken = true;
    }
    // An entry with mayMove stays even when shown, as its hidden layer may appear and write again.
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
