/*
 * Keeps named properties in a plain vector that is searched from the front. Setting, removing and
 * clearing call revise before they touch the entries, which raises the revision and advances the
 * recording epoch. A search without a match gives the number of entries, which the callers take as
 * absent.
 */
#include "scene_model/properties/property_holder.h"

#include "core/runtime/exception.h"
#include "scene_model/properties/property.h"
#include "scene_model/recording_epoch.h"

#include <algorithm>
#include <atomic>
#include <utility>

namespace Mirath::EngineModel {

namespace {

uint32_t makeId() {
    // Atomic, so holders made on different threads get different ids; the first is 1.
    static std::atomic<uint32_t> lastId = 0;
    return ++lastId;
}

} // namespace

PropertyHolder::PropertyHolder() : id(makeId()) {}

const SmartPtr<Property>& PropertyHolder::getProperty(const std::string& name) const {
    const std::size_t index = find(name);
    // The reference points into the list and holds only until the list next changes.
    return index < entries.size() ? entries[index].property : EMPTY_PROPERTY;
}

const SmartPtr<Property>& PropertyHolder::getProperty(std::size_t index) const {
    if (index >= entries.size())
        throw Exception("PropertyHolder, getProperty - index is outside the list");
    return entries[index].property;
}

const std::string& PropertyHolder::getPropertyName(std::size_t index) const {
    if (index >= entries.size())
        throw Exception("PropertyHolder, getPropertyName - index is outside the list");
    return entries[index].name;
}

bool PropertyHolder::setProperty(const std::string& name, const SmartPtr<Property>& property) {
    if (!property)
        throw Runtime::NullPointerException("Can not add empty property");
    if (name.empty())
        throw Exception("Can not add property with empty name");

    // Comes after the checks, so a refused call leaves the revision as it was. Setting the same
    // property again still raises it.
    revise();
    const std::size_t index = find(name);
    if (index < entries.size())
        entries[index].property = property;
    else
        append({name, property});
    return true;
}

bool PropertyHolder::removeProperty(const std::string& name) {
    // The qualified call keeps a derived class's override out, as Material's would tell of the
    // removal a second time. A missing name gives an index past the end and so false.
    return PropertyHolder::removeProperty(find(name));
}

bool PropertyHolder::removeProperty(std::size_t index) {
    if (index >= entries.size())
        return false;
    revise();
    // Moved out first: a property may end here, and what it then calls must find the list in order.
    const Entry removed = std::exchange(entries[index], entries.back());
    // From A, B, C, removing index 0 leaves C, B: indices are not stable across a removal.
    entries.pop_back();
    return true;
}

void PropertyHolder::clear() {
    revise();
    entries.clear();
}

// There are many holders, each with few entries: room is made for little more than them.
void PropertyHolder::append(const Entry& entry) {
    // A full list of 8 gets room for 11, one of 20 for 25; the quarter outweighs the 3 from 16
    // entries on.
    if (entries.size() == entries.capacity())
        entries.reserve(entries.size() + std::max<std::size_t>(3, entries.size() / 4));
    entries.push_back(entry);
}

void PropertyHolder::revise() {
    ++revision;
    RecordingEpoch::advance();
}

std::size_t PropertyHolder::find(const std::string& name) const {
    std::size_t index = 0;
    while (index < entries.size() && entries[index].name != name)
        ++index;
    return index;
}

void transferProperty(const std::string& name, const PropertyHolder& source, PropertyHolder& target) {
    if (const SmartPtr<Property> property = source.getProperty(name))
        target.setProperty(name, property);
}

void synchronizeProperty(const std::string& name, const PropertyHolder& source, PropertyHolder& target) {
    // Held by value, so the property outlives whatever setProperty does to the lists.
    if (const SmartPtr<Property> property = source.getProperty(name))
        target.setProperty(name, property);
    else
        target.removeProperty(name);
}

} // namespace Mirath::EngineModel
