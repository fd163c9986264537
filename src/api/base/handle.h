#pragma once

// The one-pointer, counted handle behind most Java proxies, which keep the address of a heap cell holding
// one. Handles that share a body may be used on different threads; a single handle belongs to one at a time.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"

#include <atomic>
#include <concepts>
#include <cstdint>
#include <utility>

namespace Mirath::EngineModel {
class GraphicBuffer;
}

namespace Qenx {

class Handle {
public:
    class Body;

    Handle() = default;
    // Adopts a new body with the count that it started with.
    explicit Handle(Body* newBody) noexcept : body(newBody) {}
    Handle(const Handle& other) noexcept { reset(other.body); }
    ~Handle() { reset(nullptr); }

    Handle& operator=(const Handle& other) noexcept {
        reset(other.body);
        return *this;
    }

    // Shares a body that has a holder already; a new one goes to the constructor instead.
    void reset(Body* other) noexcept;

    // The native object; null for an empty handle.
    [[nodiscard]] void* get() const noexcept;
    [[nodiscard]] Body* getBody() const noexcept { return body; }
    // Of the handle of a bitmap or a screenshot.
    [[nodiscard]] const Mirath::System::SmartPtr<Mirath::EngineModel::GraphicBuffer>&
    getGraphicBuffer() const;

private:
    Body* body = nullptr;
};

// What the copies of a handle share. Each kind derives from it, adds its data and names the function that
// frees the whole.
class Handle::Body : private Mirath::System::NonCopyable {
public:
    using Destroy = void (*)(Body*);

    explicit Body(Destroy destroyFunction, void* native = nullptr) noexcept
        : destroyFunction(destroyFunction), native(native) {}

    // The destroy function of a body that was made with `new Kind`.
    template <std::derived_from<Body> Kind>
    static void deleteAs(Body* body) {
        delete static_cast<Kind*>(body);
    }

    void addRef() noexcept { count.fetch_add(1, std::memory_order_relaxed); }
    void release() noexcept {
        if (count.fetch_sub(1, std::memory_order_acq_rel) == 1)
            destroy();
    }
    // At once, whatever the count: for the owner of a body that no handle shares.
    void destroy() noexcept { destroyFunction(this); }

    [[nodiscard]] void* getNative() const noexcept { return native; }

protected:
    void setNative(void* object) noexcept { native = object; }

private:
    std::atomic<std::uint32_t> count = 1;
    const Destroy destroyFunction;
    void* native;
};

inline void Handle::reset(Body* other) noexcept {
    if (other == body)
        return;
    // The new one first: the old body may be all that keeps it alive.
    if (other != nullptr)
        other->addRef();
    if (Body* const old = std::exchange(body, other))
        old->release();
}

inline void* Handle::get() const noexcept {
    return body != nullptr ? body->getNative() : nullptr;
}

// A cell is passed and freed as any class of its family, so classes derived from Handle add no field.
template <typename T>
concept HandleClass = std::derived_from<T, Handle> && sizeof(T) == sizeof(Handle);

} // namespace Qenx
