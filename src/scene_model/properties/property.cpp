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
    return getCachedCopy(side, *this);
}

SmartPtr<Property> Property::getCachedCopy(RenderSide::Id side, const Property& former) {
    if (twin.property && twin.side == side)
        return twin.property;
    Twin& found = findTwin(side);
    if (!found.property || found.side != side) {
        const SmartPtr<Property> made = former.makeTwin();
        made->followed = &former == this ? changes : former.followed;
        found = {made, side};
    }
    return found.property;
}

// The side's own, or the place for it.
Property::Twin& Property::findTwin(RenderSide::Id side) {
    const auto isFree = [](const Twin& held) { return !held.property || RenderSide::hasEnded(held.side); };
    if (!moreTwins) {
        if (isFree(twin))
            return twin;
        moreTwins.reset(new std::vector<Twin>);
    }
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

} // namespace Mirath::EngineModel
