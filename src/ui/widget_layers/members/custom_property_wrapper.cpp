/*
 * Remembers clones of property values by slot and name. A clone that `updatePropertyValue` made
 * stays behind as a hidden spare after `forgetOwn`: `find` passes over it, and the next update
 * refills it instead of cloning again. Other values of slot 0 are erased when forgotten.
 */
#include "ui/widget_layers/members/custom_property_wrapper.h"

#include "scene_model/properties/property.h"
#include "scene_model/properties/property_holder.h"
#include "ui/widget_layers/property_kinds.h"

namespace Mirath::UIEngine {

void CustomPropertyWrapper::registerPropertyValue(const std::string& name, Property& property,
                                                  uint32_t slot) {
    // Erasing first keeps a single entry for a slot and name, and drops the old clone even if the
    // new property can't be animated.
    erase(name, slot);
    if (isAnimatable(property))
        values.push_back({slot, name, property.clone()});
}

void CustomPropertyWrapper::updatePropertyValue(const std::string& name, Property& property) {
    for (Value& value : values) {
        // Forgotten entries match too, which is how a spare comes back into use.
        if (value.slot == 0 && value.name == name) {
            property.copyTo(*value.clone);
            value.isForgotten = false;
            return;
        }
    }
    if (isAnimatable(property))
        values.push_back({.name = name, .clone = property.clone(), .isReused = true});
}

const SmartPtr<Property>& CustomPropertyWrapper::find(const std::string& name, uint32_t slot) const {
    for (const Value& value : values) {
        if (value.slot == slot && value.name == name && !value.isForgotten)
            return value.clone;
    }
    return EngineModel::EMPTY_PROPERTY;
}

void CustomPropertyWrapper::erase(const std::string& name, uint32_t slot) {
    std::erase_if(values, [&](const Value& value) { return value.slot == slot && value.name == name; });
}

void CustomPropertyWrapper::eraseSlot(uint32_t slot) {
    std::erase_if(values, [slot](const Value& value) { return value.slot == slot; });
}

void CustomPropertyWrapper::forgetOwn() {
    // Once these are gone, slot 0 holds only reusable clones, and the loop below hides them.
    if (std::erase_if(values, [](const Value& value) { return value.slot == 0 && !value.isReused; }) != 0)
        values.shrink_to_fit();
    for (Value& value : values)
        value.isForgotten |= value.slot == 0;
}

void CustomPropertyWrapper::eraseAllButOwn() {
    std::erase_if(values, [](const Value& value) { return value.slot != 0; });
}

} // namespace Mirath::UIEngine
