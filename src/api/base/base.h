#pragma once

// The root of the interface objects that Java holds by their own address and may subclass: layers, surfaces,
// widgets, interpolators, timing functions. Its proxy owns it and ends it on the UI thread, with `destroy`.

#include "api/base/adapter.h"
#include "api/base/handle.h"

#include <type_traits>

namespace Qenx {

class Base : public AdapterOwner {
public:
    Base() = default;
    // Destroys the body, and takes this address out of the object registry unless its proxy has.
    virtual ~Base();
    void noteDeregistration() noexcept { isRegistered = false; }

    [[nodiscard]] Handle::Body* getBody() const noexcept { return body; }

protected:
    // Takes a new body, which this object owns alone. Called once, by the derived class's constructor.
    void setBody(Handle::Body* newBody) noexcept { body = newBody; }

private:
    Handle::Body* body = nullptr;
    bool isRegistered = true;
};

// The way in which every object that Java owns ends, once its proxy has deregistered it. A director's part is
// destroyed before its interface's, so the engine's calls have to be stopped before any destructor runs.
template <typename T>
void destroy(T* object) noexcept {
    static_assert(HandleClass<T> || !std::is_base_of_v<Handle, T>, "A handle's class adds no field");
    if (object == nullptr)
        return;
    if constexpr (std::is_base_of_v<AdapterOwner, T>)
        object->orphanAdapters();
    if constexpr (std::is_base_of_v<Base, T>)
        object->noteDeregistration();
    delete object;
}

} // namespace Qenx
