#pragma once

// A horizontal line across a glyph, and where segments cross it. A plain value.

#include "ui/geometry/glyphs/scan_slabs.h"

namespace Mirath::UIEngine {

struct ScanLine {
    Math::Vector2f left;
    Math::Vector2f right;

    // Both append what they find to `row`, under the index `segment`.
    void intersectLine(const Math::Vector2f& start, const Math::Vector2f& end, std::size_t segment,
                       ScanRow& row) const;
    void intersectQuadratic(std::span<const Math::Vector2f> points, std::size_t segment, ScanRow& row) const;
};

} // namespace Mirath::UIEngine
