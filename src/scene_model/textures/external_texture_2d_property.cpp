/*
 * Compares names before assigning, so that valueChanged is called just for a different name.
 * copyTo goes through the same assignment, while clone builds a new object with the copy
 * constructor.
 */
#include "scene_model/textures/external_texture_2d_property.h"

namespace Mirath::EngineModel {

ExternalTexture2DProperty& ExternalTexture2DProperty::operator=(const ExternalTexture2DProperty& source) {
    if (name == source.name)
        return *this;
    name = source.name;
    valueChanged();
    return *this;
}

SmartPtr<Property> ExternalTexture2DProperty::clone() const {
    return SmartPtr<Property>(new ExternalTexture2DProperty(*this));
}

void ExternalTexture2DProperty::copyTo(Property& target) const {
    castCopyTarget<ExternalTexture2DProperty>(target) = *this;
}

} // namespace Mirath::EngineModel
