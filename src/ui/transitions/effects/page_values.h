#pragma once

// Colours and turns that several effects use.

#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// What a page's picture is multiplied by.
[[nodiscard]] constexpr Vector4f shade(float brightness) {
    return {brightness, brightness, brightness, 1};
}

[[nodiscard]] constexpr Vector4f fade(float alpha) {
    return {1, 1, 1, alpha};
}

// Both components of a quarter turn.
inline constexpr float sine45 = 0.70710677F;
// The w of a half turn: the cosine of the float nearest to a right angle. Its sign chooses the way round.
inline constexpr float cosine90 = -4.371139e-8F;

// The same turn the other way.
[[nodiscard]] constexpr Quaternionf reversed(const Quaternionf& turn) {
    return {-turn.x, -turn.y, -turn.z, turn.w};
}

} // namespace Mirath::UIEngine
