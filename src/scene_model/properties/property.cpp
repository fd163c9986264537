#include "scene_model/properties/property.h"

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

SmartPtr<Property> Property::getCachedCopy() {
    if (!cachedCopy) {
        cachedCopy = clone();
        cachedCopy->skipNewest(*this);
    }
    return cachedCopy;
}

SmartPtr<Property> Property::getRefreshedCopy() {
    SmartPtr<Property> twin = getCachedCopy();
    twin->follow(*this);
    return twin;
}

void Property::follow(const Property& original) {
    if (!isBehind(original))
        return;
    skipNewest(original); // also if it fails
    assign(original);
}

} // namespace Mirath::EngineModel
