/*
 * Finds the segment that t falls into and evaluates its parabola at the local fraction u.
 */
#include "ui/animation/curves/sine.h"

#include "core/math/saturate.h"

#include <algorithm>
#include <cstddef>

namespace Mirath::UIEngine::Animations {

float evaluateSegments(std::span<const QuadraticSegment> segments, float t) {
    const auto count = static_cast<float>(segments.size());
    // At t = 1 the product equals the count; the minimum keeps it in the last segment, with u = 1.
    const std::size_t index = std::min(Math::saturate<std::size_t>(count * t), segments.size() - 1);
    const float u = (t - static_cast<float>(index) * (1 / count)) * count;
    const auto& [p0, p1, p2] = segments[index];
    return p0 + u * (2 * (1 - u) * (p1 - p0) + u * (p2 - p0));
}

} // namespace Mirath::UIEngine::Animations
