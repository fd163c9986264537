#pragma once

// What has named properties: widget layers, visual layers and the camera half of both. It belongs to the
// thread of the layer that implements it.

#include "scene_model/properties/typed_property.h"
#include "ui/base/exception.h"
#include "ui/base/fwd.h"

#include <string>

namespace Mirath::UIEngine {

template <typename T>
[[nodiscard]] SmartPtr<Property> makeProperty(const T& value) {
    return SmartPtr<EngineModel::TypedPropertyHolder<T>>::make(value);
}

// Null for no property, and for one of another type.
template <typename T>
[[nodiscard]] T* findValue(const SmartPtr<Property>& property) {
    auto* const typed =
        property ? EngineModel::propertyCast<EngineModel::TypedProperty<T>>(*property) : nullptr;
    return typed != nullptr ? &typed->get() : nullptr;
}

class PropertyValue {
public:
    virtual ~PropertyValue() = default;

    // Hears of a new value of the property `name`. The slot is 0, or the id of the filter pass or material
    // that has the property.
    virtual void registerPropertyValue(const std::string& /*name*/, const SmartPtr<Property>& /*property*/,
                                       uint32_t /*slot*/) {}
    // An empty pointer for an unknown name.
    [[nodiscard]] virtual const SmartPtr<Property>& getProperty(const std::string& name) const = 0;

protected:
    // Valid as long as the property is held. Throws when it is missing or of another type.
    template <typename T>
    [[nodiscard]] const T& readValue(const std::string& name) const {
        const T* const value = findValue<T>(getProperty(name));
        if (value == nullptr)
            throw Exception("Invalid property name: " + name);
        return *value;
    }

    // Tells the property's listeners, also of the value that it had. Nothing when there is no such property.
    template <typename T>
    void writeValue(const std::string& name, const T& value) {
        const SmartPtr<Property> property = getProperty(name); // a listener may replace it
        T* const stored = findValue<T>(property);
        if (stored == nullptr)
            return;
        *stored = value;
        property->notifyListeners();
        registerPropertyValue(name, property, 0);
    }
};

} // namespace Mirath::UIEngine
