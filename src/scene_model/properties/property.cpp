#include "scene_model/properties/property.h"

namespace Mirath::EngineModel {

void Property::accept(IPropertyVisitor& visitor) {
    visitor.visit(*this);
}

void Property::assign(const Property& source) {
    if (!isCopyable())
        throw Exception("Property is not copyable");
    noteChange();
    source.copyTo(*this);
}

SmartPtr<Property> Property::getCachedCopy() {
    if (!cachedCopy) {
        cachedCopy = clone();
        cachedCopy->role = Role::ChangedTwin;
    }
    return cachedCopy;
}

SmartPtr<Property> Property::getRefreshedCopy() {
    SmartPtr<Property> twin = getCachedCopy();
    if (role != Role::PassedOnTwin)
        twin->assign(*this);
    if (role == Role::ChangedTwin)
        role = Role::PassedOnTwin;
    return twin;
}

} // namespace Mirath::EngineModel
