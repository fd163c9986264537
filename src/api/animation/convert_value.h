#pragma once

// Between a value of the interface and the engine's. They differ only where quaternions are in them.

#include <type_traits>

namespace Qenx {

template <typename To, typename From>
[[nodiscard]] To convertValue(const From& value) {
    if constexpr (std::is_convertible_v<const From&, To>)
        return value;
    else
        return To(value.begin(), value.end());
}

} // namespace Qenx
