#pragma once

// A rectangle by its four edges, y growing downwards as on the screen.

#include "core/math/vector.h"

namespace Mirath::Math {

struct Rectangle {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;

    [[nodiscard]] constexpr float width() const { return right - left; }
    [[nodiscard]] constexpr float height() const { return bottom - top; }

    [[nodiscard]] friend constexpr bool operator==(const Rectangle& a, const Rectangle& b) {
        return nearlyEqual(a.left, b.left) && nearlyEqual(a.top, b.top) && nearlyEqual(a.right, b.right) &&
               nearlyEqual(a.bottom, b.bottom);
    }
};

} // namespace Mirath::Math
