/*
 * Changes a material's list of properties and passes on news of it. Setting or removing first
 * alters the list, then invalidates the caches of the drawables, and then runs notifyChange, which
 * gives the drawables the technique name before the listeners get a command. A changed value
 * arrives through onNotify and takes the last step only. One lock, shared by all materials, covers
 * the drawable lists and the entering and leaving of property listeners.
 */
#include "scene_model/properties/material.h"

#include "scene_model/exception.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/property.h"

#include <algorithm>

namespace Mirath::EngineModel {

Runtime::LockGuard<Runtime::FastMutex> lockDrawables() {
    // Never destroyed: drawables may go after it would have.
    static auto& mutex = *new Runtime::FastMutex;
    return Runtime::LockGuard(mutex);
}

Material::Material(const std::string& techniqueName) : technicName(techniqueName) {}

Material::Material(const Material& source)
    : PropertyHolder(source),
      ListenerHolder(),
      Listener(),
      technicName(source.technicName),
      gles30Required(source.gles30Required) {}

Material::~Material() {
    // Properties are shared and may outlive the material; they would keep a pointer to it as their
    // listener.
    unwatchAll();
}

bool Material::setProperty(const std::string& name, const SmartPtr<Property>& property) {
    if (name.empty())
        throw Exception("Can not add property with empty name to material");
    if (!property)
        throw Exception("Can not add empty property to material");

    // Both held here: `property` may be an entry of this material, and the renderer's recordings name the
    // replaced one until they are invalidated.
    const SmartPtr<Property> added = property;
    const SmartPtr<Property> replaced = getProperty(name);
    if (!PropertyHolder::setProperty(name, added))
        return false;
    // Only now, with the list already changed, can unwatch see whether the old property is still
    // held. Setting the same one again therefore keeps its watch.
    if (replaced)
        unwatch(*replaced);

    invalidateDrawables();
    // What is not copyable, such as a program, is never watched, so a change inside it does not
    // reach onNotify.
    if (added->isCopyable()) {
        watch(*added);
        if (added == replaced)
            added->markChanged(); // some values are written without a word
    }
    notifyChange(*added, MaterialChangeCommand::PropertySet);
    return true;
}

bool Material::removeProperty(const std::string& name) {
    // Keeps the property alive after its entry is gone, since propertyRemoved still uses it. For
    // an unknown name it is empty, but then the method returns before using it.
    const SmartPtr<Property> removed = getProperty(name);
    if (!PropertyHolder::removeProperty(name))
        return false;
    propertyRemoved(*removed);
    return true;
}

bool Material::removeProperty(std::size_t index) {
    const SmartPtr<Property> removed = getProperty(index);
    if (!PropertyHolder::removeProperty(index))
        return false;
    propertyRemoved(*removed);
    return true;
}

void Material::propertyRemoved(Property& property) {
    invalidateDrawables();
    notifyChange(property, MaterialChangeCommand::PropertyRemoved);
    // A property held under two names stays watched when the first is removed and is let go with
    // the second.
    unwatch(property);
}

void Material::clear() {
    // Must come before the list is emptied: `watched` holds plain pointers, and the entries may be
    // the last owners.
    unwatchAll();
    PropertyHolder::clear();
}

void Material::addDrawable(Drawable* drawable) {
    const auto lock = lockDrawables();
    drawables.add(drawable);
}

void Material::removeDrawable(Drawable* drawable) {
    const auto lock = lockDrawables();
    drawables.remove(drawable);
}

void Material::invalidateDrawables() {
    const auto lock = lockDrawables();
    drawables.forEach<Drawable>([](Drawable& drawable) { drawable.invalidateCache(); });
}

void Material::onNotify(Property* property) {
    notifyChange(*property, MaterialChangeCommand::PropertyChanged);
}

void Material::notifyChange(Property& property, uint32_t changeType) {
    {
        // The lock ends with this block, so listeners run without it and may call methods that
        // take it.
        const auto lock = lockDrawables();
        drawables.forEach<Drawable>(
            [this](Drawable& drawable) { drawable.addChangedTechnicName(technicName); });
    }
    forEachListener([this, &property, changeType](System::Listener<MaterialChangeCommand*>& listener) {
        MaterialChangeCommand command{this, &property, changeType};
        listener.onNotify(&command);
    });
}

void Material::watch(Property& property) {
    // One registration serves a property however many names it has.
    if (std::find(watched.begin(), watched.end(), &property) != watched.end())
        return;
    watched.push_back(&property);
    const auto lock = lockDrawables();
    property.addListener(this);
}

void Material::unwatch(Property& property) {
    const bool held = std::any_of(
        begin(), end(), [&property](const Entry& entry) { return entry.property.get() == &property; });
    // Nothing is erased for a property that this material never watched, and its listeners then
    // stay untouched.
    if (held || std::erase(watched, &property) == 0)
        return;
    const auto lock = lockDrawables();
    property.removeListener(this);
}

void Material::unwatchAll() {
    const auto lock = lockDrawables();
    for (Property* const property : watched)
        property->removeListener(this);
    watched.clear();
}

} // namespace Mirath::EngineModel
