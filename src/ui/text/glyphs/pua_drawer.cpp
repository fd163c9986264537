/*
 * Computes the one set of measures that every private-use glyph of a given size shares.
 */
#include "ui/text/glyphs/pua_drawer.h"

#include "core/math/saturate.h"

#include <cmath>

namespace Mirath::UIEngine {

GlyphMetrics PUADrawer::measureSquare(float fontSize) {
    // Written as a negation so that NaN is caught as well as zero and negative sizes. A size of 20
    // gives top -16, bottom 4 and side 20.
    if (!(fontSize > 0))
        return {};
    const float size = std::floor(fontSize + 0.5F);
    const float below = 0.2F * size;
    const auto side = Math::saturate<int16_t>(size);
    const auto top = Math::saturate<int16_t>(below - size);
    const auto bottom = Math::saturate<int16_t>(below);
    return {.fontTop = top,
            .fontBottom = bottom,
            .ascent = top,
            .descent = bottom,
            .advance = side,
            .height = side,
            .left = 0,
            .top = top,
            .right = side,
            .bottom = bottom};
}

} // namespace Mirath::UIEngine
