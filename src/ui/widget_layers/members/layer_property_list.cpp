#include "ui/widget_layers/members/layer_property_list.h"

#include "scene_model/properties/material.h"
#include "scene_model/properties/property.h"
#include "ui/base/exception.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

std::size_t LayerPropertyList::indexOf(const std::string& name) const {
    return std::size_t(std::ranges::find(properties, name, &Entry::name) - properties.begin());
}

const SmartPtr<Property>& LayerPropertyList::find(const std::string& name) const {
    const std::size_t index = indexOf(name);
    return index < size() ? properties[index].property : EngineModel::EMPTY_PROPERTY;
}

const LayerPropertyList::Entry& LayerPropertyList::at(std::size_t index) const {
    if (index >= size())
        throw Exception("Property index is out of range");
    return properties[index];
}

bool LayerPropertyList::set(const std::string& name, const SmartPtr<Property>& property) {
    const std::size_t index = indexOf(name);
    if (index < size() && properties[index].property == property) {
        const Change* const earlier = findChange(name);
        if (earlier == nullptr || earlier->code != ChangeCode::Added)
            note(name, property, ChangeCode::Changed);
        return false;
    }
    hadAliases |= std::ranges::count(properties, property, &Entry::property) != 0;
    listen(*property);
    note(name, property, ChangeCode::Added);
    if (index == size())
        properties.push_back({name, property});
    else
        stopListeningIfUnused(*std::exchange(properties[index].property, property));
    return true;
}

void LayerPropertyList::remove(std::size_t index) {
    const Entry removed = at(index);
    properties.erase(properties.begin() + std::ptrdiff_t(index));
    stopListeningIfUnused(*removed.property);
    note(removed.name, nullptr, ChangeCode::Removed);
}

void LayerPropertyList::clear() {
    for (const SmartPtr<Property>& property : std::exchange(otherUses, {}))
        stopListeningIfUnused(*property);
    for (const Entry& entry : std::exchange(properties, {}))
        stopListeningIfUnused(*entry.property);
}

void LayerPropertyList::addUse(const SmartPtr<Property>& property) {
    otherUses.push_back(property);
    listen(*property);
}

void LayerPropertyList::removeUse(const SmartPtr<Property>& property) {
    const auto use = std::ranges::find(otherUses, property);
    if (use == otherUses.end())
        return;
    otherUses.erase(use);
    stopListeningIfUnused(*property);
}

// The room that new values took is needed again; that for all the properties of a new layer is not.
void LayerPropertyList::clearChanges() {
    if (std::ranges::count(propertyChanges, ChangeCode::Added, &Change::code) != 0)
        propertyChanges = std::vector<Change>();
    propertyChanges.clear();
}

LayerPropertyList::Change* LayerPropertyList::findChange(const std::string& name) {
    const auto change = std::ranges::find(propertyChanges, name, &Change::name);
    return change != propertyChanges.end() ? &*change : nullptr;
}

void LayerPropertyList::note(const std::string& name, const SmartPtr<Property>& property, ChangeCode code) {
    if (Change* const earlier = findChange(name)) {
        earlier->property = property;
        earlier->code = code;
    } else {
        propertyChanges.push_back({name, property, code});
    }
}

// Under the materials' lock: a property that is not copyable is shared with materials of the thread that
// draws.
void LayerPropertyList::listen(Property& property) {
    const auto lock = EngineModel::lockDrawables();
    property.addListener(&listener);
}

void LayerPropertyList::stopListeningIfUnused(Property& property) {
    const auto isIt = [&property](const SmartPtr<Property>& held) { return held.get() == &property; };
    if (std::ranges::any_of(properties, isIt, &Entry::property) || std::ranges::any_of(otherUses, isIt))
        return;
    const auto lock = EngineModel::lockDrawables();
    property.removeListener(&listener);
}

} // namespace Mirath::UIEngine
