#pragma once

// A copy of a handle on its way to a Java listener, which owns it from the moment of the upcall. No upcall
// comes about when the method is not overridden or the listener is collected; the copy then ends with this
// object, a local one of the calling thread.

#include "api/base/handle.h"
#include "core/system/non_copyable.h"

#include <memory>
#include <utility>

namespace Qenx {

template <HandleClass T>
class Offered : private Mirath::System::NonCopyable {
public:
    explicit Offered(const T& handle)
        : copy(handle.getBody() != nullptr ? std::make_unique<T>(handle) : nullptr),
          outer(std::exchange(innermost, this)) {}
    ~Offered() { innermost = outer; }

    // Null for an empty handle.
    [[nodiscard]] T* get() const { return copy.get(); }

    // For the director, just before its upcall. An address that Java itself has passed in is on no offer.
    [[nodiscard]] static T* take(T* address) {
        return innermost != nullptr && innermost->get() == address ? innermost->copy.release() : address;
    }

private:
    static inline thread_local Offered* innermost = nullptr;

    std::unique_ptr<T> copy;
    Offered* const outer;
};

} // namespace Qenx
