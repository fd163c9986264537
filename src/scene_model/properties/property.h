#pragma once

// One typed, observable value that materials and layers hold by name and share. It has no name and no lock:
// the UI thread changes the UI side's properties, and the render side sees their cached copies, which are
// refreshed while the draw controller holds its mutex.

#include "core/system/listener.h"
#include "scene_model/exception.h"
#include "scene_model/properties/property_visitor.h"

namespace Mirath::EngineModel {

class Property : public System::ListenerHolder<Property*> {
public:
    Property() = default;

    // Calls the visitor's visit of the property's own kind.
    virtual void accept(IPropertyVisitor& visitor);
    // A new property of the same kind and value, without listeners and without a cached copy.
    [[nodiscard]] virtual SmartPtr<Property> clone() const = 0;
    // Whether `assign` may write into this property. What is not copyable is shared with the render side.
    [[nodiscard]] virtual bool isCopyable() const { return true; }
    // The render side is given this property, not a copy of it, after it has reported a change.
    virtual void touch() {}
    // Writes the value into a property of the same kind and tells the target's listeners.
    virtual void copyTo(Property& /*target*/) const {}
    [[nodiscard]] virtual const char* getTypeName() const { return "Mirath::EngineModel::Property"; }

    // Takes the source's value.
    void assign(const Property& source);

    // The twin that carries the value to the render side, made at the first call.
    [[nodiscard]] SmartPtr<Property> getCachedCopy();
    // The twin, up to date.
    [[nodiscard]] SmartPtr<Property> getRefreshedCopy();

    // For twins, which take each value that the original told of once, however many hand it over. What else
    // becomes of a twin, as through an animation, stays until there is a newer one.
    void follow(const Property& original);
    [[nodiscard]] bool isBehind(const Property& original) const { return followed != original.changes; }
    // An animation will bring the original's newest value.
    void skipNewest(const Property& original) { followed = original.changes; }
    // The animation has not arrived.
    void requireNewest() { followed = 0; }

    // For those who wrote a value in place.
    void notifyListeners() {
        markChanged();
        ListenerHolder::notifyListeners(this);
    }
    // Tells nobody, but twins will take the value.
    void markChanged() { ++changes; }

protected:
    // Listeners and the twin never travel with a value.
    Property(const Property& source) : ListenerHolder(source) {}
    Property& operator=(const Property&) { return *this; }

private:
    SmartPtr<Property> cachedCopy;
    uint32_t changes = 1;
    uint32_t followed = 0; // how many of the original's changes a twin has seen
};

// The target of a `copyTo`, which must be of the kind P.
template <typename P>
[[nodiscard]] P& castCopyTarget(Property& target) {
    P* const result = propertyCast<P>(target);
    if (result == nullptr)
        throw Exception("Bad cast, properties types mismatch");
    return *result;
}

} // namespace Mirath::EngineModel
