#include "ui/widget_layers/members/custom_property_wrapper.h"

#include "scene_model/properties/property.h"
#include "ui/widget_layers/property_kinds.h"

namespace Mirath::UIEngine {

void CustomPropertyWrapper::registerPropertyValue(const std::string& name, Property& property,
                                                  uint32_t slot) {
    erase(name, slot);
    if (isAnimatable(property))
        values.push_back({slot, name, property.clone()});
}

const SmartPtr<Property>& CustomPropertyWrapper::find(const std::string& name, uint32_t slot) const {
    for (const Value& value : values) {
        if (value.slot == slot && value.name == name)
            return value.clone;
    }
    return emptyPointer<Property>();
}

void CustomPropertyWrapper::erase(const std::string& name, uint32_t slot) {
    std::erase_if(values, [&](const Value& value) { return value.slot == slot && value.name == name; });
}

void CustomPropertyWrapper::eraseSlot(uint32_t slot) {
    std::erase_if(values, [slot](const Value& value) { return value.slot == slot; });
}

void CustomPropertyWrapper::eraseAllButOwn() {
    std::erase_if(values, [](const Value& value) { return value.slot != 0; });
}

} // namespace Mirath::UIEngine
