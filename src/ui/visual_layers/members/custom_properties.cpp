/*
 * Records property changes by name until the material has been told of them. set() notes the kind
 * of change, and dropWaiting() belongs after the visit, as it forgets them all.
 */
#include "ui/visual_layers/members/custom_properties.h"

#include "scene_model/properties/property_holder.h"

#include <algorithm>

namespace Mirath::UIEngine {

const SmartPtr<Property>& CustomProperties::get(const std::string& name) const {
    const auto held = std::ranges::find(entries, name, &Entry::name);
    return held != entries.end() ? held->value : EngineModel::EMPTY_PROPERTY;
}

void CustomProperties::set(const std::string& name, const SmartPtr<Property>& value, Change change) {
    auto held = std::ranges::find(entries, name, &Entry::name);
    if (held == entries.end())
        held = entries.insert(held, {name, nullptr});
    held->value = value;
    // Added and then Changed stays Added, while Removed replaces either.
    if (change != Change::Changed || held->waiting == Change::None)
        held->waiting = change;
}

void CustomProperties::dropWaiting() {
    // Removed entries last until here so that the visit could still report them.
    std::erase_if(entries, [](const Entry& entry) { return !entry.value; });
    for (Entry& entry : entries)
        entry.waiting = Change::None;
}

} // namespace Mirath::UIEngine
