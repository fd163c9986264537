/*
 * Carries a property's value to its twins, one for each render side. The original counts its
 * changes, a twin remembers the count it has followed, and a difference between the two makes
 * follow copy the value.
 */
#include "scene_model/properties/property.h"

#include <algorithm>

namespace Mirath::EngineModel {

void Property::accept(IPropertyVisitor& visitor) {
    visitor.visit(*this);
}

void Property::assign(const Property& source) {
    if (!isCopyable())
        throw Exception("Property is not copyable");
    markChanged(); // also when the copy fails half-way
    source.copyTo(*this);
}

SmartPtr<Property> Property::getCachedCopy(RenderSide::Id side) {
    // With 5 changes, the newest left to animations, a new twin starts at 4 and so still counts as
    // behind.
    return obtainTwin(side, *this, getPlainChange());
}

SmartPtr<Property> Property::getCachedCopy(RenderSide::Id side, const Property& former) {
    SmartPtr<Property> own = obtainTwin(side, former, former.followed);
    // A twin just made from `former` already has its count and skips the copy.
    if (own->followed < former.followed) {
        own->followed = former.followed;
        own->assign(former);
    }
    return own;
}

// A new one begins with `value`, which holds that change.
SmartPtr<Property> Property::obtainTwin(RenderSide::Id side, const Property& value, uint32_t change) {
    Twin& found = findTwin(side);
    if (!found.property || found.side != side) {
        const SmartPtr<Property> made = value.makeTwin();
        made->followed = change;
        found = {made, side};
    }
    return found.property;
}

// The side's own, or the place for it.
Property::Twin& Property::findTwin(RenderSide::Id side) {
    if (twin.property && twin.side == side)
        return twin;
    // A place whose side has ended is used again, so the list does not grow with each new surface.
    const auto isFree = [](const Twin& held) { return !held.property || RenderSide::hasEnded(held.side); };
    if (!moreTwins) {
        if (isFree(twin))
            return twin;
        moreTwins.reset(new std::vector<Twin>);
    }
    // Looked for before any free place, or a side could end up with two twins.
    if (const auto own = std::ranges::find(*moreTwins, side, &Twin::side); own != moreTwins->end())
        return *own;
    if (isFree(twin))
        return twin;
    const auto free = std::ranges::find_if(*moreTwins, isFree);
    return free != moreTwins->end() ? *free : moreTwins->emplace_back();
}

SmartPtr<Property> Property::getRefreshedCopy(RenderSide::Id side) {
    SmartPtr<Property> refreshed = getCachedCopy(side);
    refreshed->follow(*this);
    return refreshed;
}

void Property::follow(const Property& original) {
    if (!isBehind(original))
        return;
    skipNewest(original); // also if it fails
    assign(original);
}

void Property::take(const Property& original, const Property& value) {
    // Never goes back: a twin that has already seen the newest change keeps the higher count.
    followed = std::max(followed, original.getPlainChange());
    assign(value);
}

} // namespace Mirath::EngineModel
