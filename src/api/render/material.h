#pragma once

// The named properties with which something is drawn. The handle shares the engine's material, which may be a
// layer's own. On the thread that owns the scene.

#include "api/render/properties/shader_properties.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/property_names.h"

#include <cstddef>
#include <cstdint>
#include <string>

namespace Qenx {

// The properties of any kind of the engine's materials.
template <typename Kind>
class MaterialOf : public HandleOf<Kind> {
public:
    void setProperty(const std::string& name, const Property& property) {
        this->native().setProperty(name, toNative<EngineModel::Property>(property));
    }
    // The last entry takes the place of the removed one.
    void removeProperty(const std::string& name) { this->native().removeProperty(name); }
    void removeProperty(std::uint32_t index) { this->native().removeProperty(std::size_t(index)); }

    // Empty for a name that is not there.
    [[nodiscard]] Property getProperty(const std::string& name) const {
        return Property(makeHandle(this->native().getProperty(name)));
    }
    [[nodiscard]] Property getProperty(std::uint32_t index) const {
        return Property(makeHandle(this->native().getProperty(std::size_t(index))));
    }
    [[nodiscard]] std::uint32_t getPropertyCount() const { return this->native().getPropertyCount(); }
    [[nodiscard]] std::string getPropertyName(std::uint32_t index) const {
        return this->native().getPropertyName(index);
    }

    // Null removes it.
    void setProgramProperty(const Property* program) {
        if (program != nullptr)
            setProperty(EngineModel::PROPERTY_NAME_PROGRAM, *program);
        else
            removeProperty(EngineModel::PROPERTY_NAME_PROGRAM);
    }
    [[nodiscard]] Property getProgramProperty() const {
        return getProperty(EngineModel::PROPERTY_NAME_PROGRAM);
    }

protected:
    explicit MaterialOf(const Handle& handle) : HandleOf<Kind>(handle) {}
};

class Material : public MaterialOf<EngineModel::Material> {
public:
    // Without a technic name: no camera draws it yet.
    Material() : MaterialOf(makeHandleOfNew<Native>("")) {}
    explicit Material(const SmartPtr<Native>& material) : MaterialOf(makeHandle(material)) {}

    [[nodiscard]] std::uint32_t getId() const { return native().getId(); }
    [[nodiscard]] std::string getTechnicName() const { return native().getTechnicName(); }
    void setTechnicName(const std::string& name) { native().setTechnicName(name); }
};

} // namespace Qenx
