#pragma once

// A texture known only by the name under which the renderer's resource provider finds it. Owners and threads
// as for Property.

#include "scene_model/properties/cachable_property.h"

#include <string>

namespace Mirath::EngineModel {

class ExternalTexture2DProperty : public CachableProperty {
public:
    explicit ExternalTexture2DProperty(const std::string& name) : name(name) {}
    ExternalTexture2DProperty(const ExternalTexture2DProperty& source) = default;
    // Nothing happens when the names are equal.
    ExternalTexture2DProperty& operator=(const ExternalTexture2DProperty& source);

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override;
    void copyTo(Property& target) const override;
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::ExternalTexture2DProperty";
    }

    [[nodiscard]] const std::string& getName() const { return name; }

private:
    std::string name;
};

} // namespace Mirath::EngineModel
