/*
 * Holds a layer's properties in one index space: places below `builtInCount` are built-in values,
 * and the rest follow in the order of their coming. A built-in value stays in `values` until
 * makeObject() or set() gives it an entry in `builtIn` and clears its bit in `plain`. Changes of
 * objects go through note(), which keeps one record for each name until clearChanges(). An object
 * is listened to while `builtIn`, `others` or `otherUses` has it, so a hold is taken out before
 * stopListeningIfUnused() is asked.
 */
#include "ui/widget_layers/members/layer_property_list.h"

#include "scene_model/properties/material.h"
#include "scene_model/properties/property.h"
#include "scene_model/properties/render_state_properties.h"
#include "ui/base/property_value.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

SmartPtr<Property> makeBuiltInProperty(uint32_t place, const LayerValues& values) {
    SmartPtr<Property> made;
    // A place for which visit() calls nothing leaves `made` empty, and then the batching group is
    // returned.
    LayerValue::visit(place, [&](auto member) { made = makeProperty(values.*member); });
    return made ? made : SmartPtr<Property>(new EngineModel::BatchingGroupProperty);
}

std::size_t LayerPropertyList::indexOf(const std::string& name) const {
    for (uint32_t place = 0; place < builtInCount; ++place) {
        if (LayerValue::getName(place) == name)
            return place;
    }
    // A failed search ends at others.end(), which makes the result size(): with 10 built-in and 3
    // other properties it is 13.
    return builtInCount + std::size_t(std::ranges::find(others, name, &Entry::getName) - others.begin());
}

const std::string& LayerPropertyList::getName(std::size_t index) const {
    if (index >= size())
        throw Exception("Property index is out of range");
    return index < builtInCount ? LayerValue::getName(uint32_t(index))
                                : others[index - builtInCount].getName();
}

const SmartPtr<Property>& LayerPropertyList::getObject(std::size_t index) const {
    if (index >= size())
        throw Exception("Property index is out of range");
    const SmartPtr<Property>* const object = const_cast<LayerPropertyList*>(this)->findObject(index);
    return object != nullptr ? *object : EngineModel::EMPTY_PROPERTY;
}

SmartPtr<Property>* LayerPropertyList::findObject(std::size_t index) {
    // set() passes on what indexOf() gave for a new name, which is size(), so that index has to
    // yield null.
    if (index >= builtInCount)
        return index < size() ? &others[index - builtInCount].property : nullptr;
    if (isPlain(index)) // as most are, and a change of an object asks for one after the other
        return nullptr;
    const auto object = std::ranges::find(builtIn, index, &decltype(builtIn)::value_type::first);
    return object != builtIn.end() ? &object->second : nullptr;
}

// The index must be that of a built-in value that is still plain; a second call would put another
// object in front of the first.
bool LayerPropertyList::makeObject(std::size_t index) {
    const auto place = uint32_t(index);
    const SmartPtr<Property> made = makeBuiltInProperty(place, values);
    listen(*made);
    builtIn.emplace_front(index, made);
    plain &= ~LayerValue::bitOf(place);
    // A value that was set but not yet taken would get lost, as findPlain() leaves it out once its
    // bit in `plain` is gone. It is noted as a change of the object instead.
    const bool isUnderWay = (changedValues & LayerValue::bitOf(place)) != 0;
    if (isUnderWay)
        noteValueChange(LayerValue::getName(place), made);
    return isUnderWay;
}

bool LayerPropertyList::set(const std::string& name, const SmartPtr<Property>& property) {
    const std::size_t index = indexOf(name);
    SmartPtr<Property>* const present = findObject(index);
    if (present != nullptr && *present == property) {
        // An earlier Added has to stay: note() would overwrite it with Changed, and the record
        // would no longer tell that the object is new.
        const Change* const earlier = findChange(name);
        if (earlier == nullptr || earlier->code != ChangeCode::Added)
            note(name, property, ChangeCode::Changed);
        return false;
    }
    // Asked before the property enters a list, or it would find itself.
    hadAliases |= holds(*property);
    listen(*property);
    note(name, property, ChangeCode::Added);
    if (present != nullptr) {
        // The new object goes in first, so that holds() finds the former one only if that has
        // another name too.
        stopListeningIfUnused(*std::exchange(*present, property));
    } else if (index < builtInCount) {
        builtIn.emplace_front(index, property);
        plain &= ~LayerValue::bitOf(uint32_t(index));
    } else {
        others.push_back({name, property});
    }
    return true;
}

void LayerPropertyList::remove(std::size_t index) {
    // Only for an index from `builtInCount` on; a smaller one would wrap around in the
    // subtraction.
    const auto entry = others.begin() + std::ptrdiff_t(index - builtInCount);
    // The copy keeps the name and the object alive after the erasure, for the calls below.
    const Entry removed = *entry;
    others.erase(entry);
    stopListeningIfUnused(*removed.property);
    note(removed.name, nullptr, ChangeCode::Removed);
}

void LayerPropertyList::clear() {
    // Each list is emptied before it is walked. An object that is in a later list as well is still
    // found there, and is let go with that one.
    for (const SmartPtr<Property>& property : std::exchange(otherUses, {}))
        stopListeningIfUnused(*property);
    for (const Entry& entry : std::exchange(others, {}))
        stopListeningIfUnused(*entry.property);
    for (const auto& [index, property] : std::exchange(builtIn, {}))
        stopListeningIfUnused(*property);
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

bool LayerPropertyList::hasChanged(const std::string& name) const {
    return std::ranges::count(propertyChanges, name, &Change::name) != 0;
}

LayerPropertyList::Change* LayerPropertyList::findChange(const std::string& name) {
    const auto change = std::ranges::find(propertyChanges, name, &Change::name);
    return change != propertyChanges.end() ? &*change : nullptr;
}

void LayerPropertyList::note(const std::string& name, const SmartPtr<Property>& property, ChangeCode code) {
    if (Change* const earlier = findChange(name)) {
        // A property that is added and then removed before clearChanges() leaves just Removed.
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

bool LayerPropertyList::holds(const Property& property) const {
    const auto isIt = [&property](const SmartPtr<Property>& held) { return held.get() == &property; };
    return std::ranges::any_of(others, isIt, &Entry::property) ||
           std::ranges::any_of(builtIn, isIt, &decltype(builtIn)::value_type::second);
}

void LayerPropertyList::stopListeningIfUnused(Property& property) {
    const auto isIt = [&property](const SmartPtr<Property>& held) { return held.get() == &property; };
    if (holds(property) || std::ranges::any_of(otherUses, isIt))
        return;
    const auto lock = EngineModel::lockDrawables();
    property.removeListener(&listener);
}

} // namespace Mirath::UIEngine
