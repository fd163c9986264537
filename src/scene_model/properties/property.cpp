#include "scene_model/properties/property.h"

namespace Mirath::EngineModel {

void Property::accept(IPropertyVisitor& visitor) {
    visitor.visit(*this);
}

void Property::assign(const Property& source) {
    if (!isCopyable())
        throw Exception("Property is not copyable");
    source.copyTo(*this);
}

SmartPtr<Property> Property::getCachedCopy() {
    if (!cachedCopy)
        cachedCopy = clone();
    return cachedCopy;
}

} // namespace Mirath::EngineModel
