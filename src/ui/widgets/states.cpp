/*
 * Replaces the stored list and calls the hook only if the sizes differ or some new item's kind is
 * missing or is stored with another flag.
 */
#include "ui/widgets/states.h"

#include <algorithm>

namespace Mirath::UIEngine {

bool States::setStates(const std::vector<StatesItem>& newItems) {
    const auto isKnown = [this](const StatesItem& item) {
        const auto known = std::ranges::find(items, item.kind, &StatesItem::kind);
        return known != items.end() && known->flag == item.flag;
    };
    if (newItems.size() == items.size() && std::ranges::all_of(newItems, isKnown))
        return false;
    items = newItems;
    onStatesChanged(items);
    return true;
}

} // namespace Mirath::UIEngine
