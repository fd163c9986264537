#pragma once

// One typed, observable value that materials and layers hold by name and share. It has no name and no lock:
// the UI thread changes the UI side's properties, and each surface's render side sees cached copies of its
// own, which are refreshed while that surface's draw controller holds its mutex.

#include "core/system/listener.h"
#include "scene_model/exception.h"
#include "scene_model/properties/property_visitor.h"
#include "scene_model/properties/render_side.h"

#include <memory>
#include <vector>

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

    // The twin that carries the value to that surface's render side, made at the first call. It takes the
    // place of one whose surface has ended.
    [[nodiscard]] SmartPtr<Property> getCachedCopy(RenderSide::Id side = RenderSide::Id::None);
    // The same for whoever comes from such a surface: a twin that is new, or has seen less than the former
    // one, takes its value.
    [[nodiscard]] SmartPtr<Property> getCachedCopy(RenderSide::Id side, const Property& former);
    // The twin, up to date.
    [[nodiscard]] SmartPtr<Property> getRefreshedCopy(RenderSide::Id side = RenderSide::Id::None);

    // For twins, which take each value that the original told of once, however many hand it over. What else
    // becomes of a twin, as through an animation, stays until there is a newer one.
    void follow(const Property& original);
    // Somebody else sees to the original's newest value.
    void skipNewest(const Property& original) { followed = original.changes; }
    // Takes `value` for the original's newest that is not left to animations.
    void take(const Property& original, const Property& value);
    [[nodiscard]] bool isTwin() const { return followed != 0; }
    [[nodiscard]] bool isBehind(const Property& original) const { return followed != original.changes; }
    // Grows with each change that it follows or skips.
    [[nodiscard]] uint32_t getLastFollowed() const { return followed; }

    // For originals: the layers that show the newest value move to it.
    void leaveToAnimations() { isAnimated = true; }
    [[nodiscard]] bool isLeftToAnimations() const { return isAnimated; }

    // For those who wrote a value in place.
    void notifyListeners() {
        markChanged();
        ListenerHolder::notifyListeners(this);
    }
    // Tells nobody, but twins will take the value.
    void markChanged() {
        ++changes;
        isAnimated = false;
    }

protected:
    // Listeners and twins never travel with a value.
    Property(const Property& source) : ListenerHolder(source) {}
    Property& operator=(const Property&) { return *this; }

    // What `getCachedCopy` keeps: a clone, or what else a kind with a large value shares with its twins.
    [[nodiscard]] virtual SmartPtr<Property> makeTwin() const { return clone(); }
    // Whoever has one is not drawn itself: its twin is, or that one's.
    [[nodiscard]] bool hasTwin() const { return bool(twin.property); }

private:
    struct Twin {
        SmartPtr<Property> property;
        RenderSide::Id side = RenderSide::Id::None;
    };

    // The newest that is not left to animations.
    [[nodiscard]] uint32_t getPlainChange() const { return changes - isAnimated; }
    [[nodiscard]] Twin& findTwin(RenderSide::Id side);
    [[nodiscard]] SmartPtr<Property> obtainTwin(RenderSide::Id side, const Property& value, uint32_t change);

    Twin twin;
    uint32_t changes : 31 = 1;
    uint32_t isAnimated : 1 = false;              // the newest is left to animations
    uint32_t followed = 0;                        // how many of the original's changes a twin has seen
    std::unique_ptr<std::vector<Twin>> moreTwins; // only while several surfaces show it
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
