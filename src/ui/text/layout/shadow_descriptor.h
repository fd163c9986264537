#pragma once

// The shadow of a text, as a text layer hands it to its arranger. A plain value.

#include "core/math/nearly_equal.h"

#include <cstdint>

namespace Mirath::UIEngine {

struct ShadowDescriptor {
    // The atlas cache's shadow code: the radius in pixels in bits 0 to 9, above them the thickness in
    // fiftieths of the radius. 0 means no shadow.
    uint16_t effectKey = 0;
    uint32_t shadowColor = 0xFF000000; // 0xAARRGGBB
    float shadowOffsetX = 0;           // pixels
    float shadowOffsetY = 0;

    [[nodiscard]] friend constexpr bool operator==(const ShadowDescriptor& a, const ShadowDescriptor& b) {
        return a.effectKey == b.effectKey && a.shadowColor == b.shadowColor &&
               Math::nearlyEqual(a.shadowOffsetX, b.shadowOffsetX) &&
               Math::nearlyEqual(a.shadowOffsetY, b.shadowOffsetY);
    }
};

} // namespace Mirath::UIEngine
