#pragma once

// The named properties with which a drawable is drawn: program, textures, uniforms and render states. It
// watches its own properties and tells of changes first the drawables that use it, then its listeners. Not
// locked, except that drawables may come and go on any thread; the render side has materials of its own.

#include "core/runtime/fast_mutex.h"
#include "core/system/listener.h"
#include "core/system/pointer_list.h"
#include "scene_model/properties/property_holder.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::EngineModel {

// Held by whoever uses a material's list of drawables, and by a drawable that ends. Materials also hold it
// while they enter or leave the listeners of a property, which others may share that end on another thread:
// so there is one lock for all.
[[nodiscard]] Runtime::LockGuard<Runtime::FastMutex> lockDrawables();

// Lives only for the one call that it is handed to.
struct MaterialChangeCommand {
    enum ChangeType : uint32_t {
        PropertySet = 0,     // stored under a name, new or in place of another
        PropertyChanged = 1, // told of a change of its value
        PropertyRemoved = 2,
    };

    Material* material = nullptr;
    Property* property = nullptr; // never null for a listener
    uint32_t changeType = PropertySet;
};

class Material : public PropertyHolder,
                 public System::ListenerHolder<MaterialChangeCommand*>,
                 public System::Listener<Property*> {
public:
    Material() : Material("default") {}
    explicit Material(const std::string& techniqueName);
    // Without listeners and drawables, and without watching the properties.
    Material(const Material& source);
    ~Material() override;

    using PropertyHolder::removeProperty;
    bool setProperty(const std::string& name, const SmartPtr<Property>& property) override;
    bool removeProperty(const std::string& name) override;
    // Throws for an index outside the list.
    bool removeProperty(std::size_t index) override;
    // Tells nobody.
    void clear() override;

    // Drawables add and remove themselves.
    virtual void addDrawable(Drawable* drawable);
    virtual void removeDrawable(Drawable* drawable);
    virtual void invalidateDrawables();

    void onNotify(Property* property) override;
    [[nodiscard]] virtual const char* getTypeName() const { return "Mirath::EngineModel::Material"; }

    // A camera draws the materials whose name is its own.
    [[nodiscard]] const std::string& getTechnicName() const { return technicName; }
    void setTechnicName(const std::string& name) { technicName = name; }

    // Whether its shaders are generated for OpenGL ES 3.0.
    [[nodiscard]] bool isGLES30Required() const { return gles30Required; }
    void setGLES30Required(bool required) { gles30Required = required; }

private:
    void propertyRemoved(Property& property);
    void notifyChange(Property& property, uint32_t changeType);
    void watch(Property& property);
    // Ends the watch unless the property is still held under another name.
    void unwatch(Property& property);
    void unwatchAll();

    // The properties that this material listens to. The listeners of all others are left alone: the UI side
    // may be using those that are shared with it.
    std::vector<Property*> watched;
    PropertyName technicName;
    System::PointerList drawables;
    bool gles30Required = false;
};

} // namespace Mirath::EngineModel
