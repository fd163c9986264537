/*
 * Works out the corner circles of a rounded rectangle and tests points against them. layOut stores
 * radius, ratio and centres together under the lock, so contains never sees a mixture of two
 * layouts.
 */
#include "ui/geometry/shapes/rounded_outline.h"

#include <algorithm>

namespace Mirath::UIEngine {

GrowingDiameter::GrowingDiameter(float start, float end)
    : end(std::clamp(end, 0.0F, 1.0F)), start(std::min(std::clamp(start, 0.0F, 1.0F), this->end)) {}

RoundedOutline::RoundedOutline(const float rect[4], float startRounding, float endRounding)
    : low(rect[0], rect[1]), high(rect[2], rect[3]), rounding(startRounding, endRounding) {
    // The radius is still 0, so contains answers for the plain rectangle until the first layOut.
    placeCenters();
}

RoundedOutline::Corners RoundedOutline::layOut(float parameter, float height, float width) {
    const Math::Vector2f halfSize = (high - low) * 0.5F;
    const Runtime::LockGuard lock(mutex);
    // Half a side is the limit, so that opposite centres cannot cross: a rectangle of 1 by 0.4
    // gets at most 0.2.
    corners.radius =
        std::min({std::clamp(rounding.getRadius(parameter), 0.0F, 0.5F), halfSize.x, halfSize.y});
    corners.aspect.update(height, width);
    placeCenters();
    return corners;
}

// Reads the radius and the ratio, so both must be set before; layOut calls it with the mutex held.
void RoundedOutline::placeCenters() {
    const Math::Vector2f radii = corners.aspect.toLayer(corners.radius, corners.radius);
    const Math::Vector2f first = low + radii;
    const Math::Vector2f last = high - radii;
    corners.centers = {last, {first.x, last.y}, first, {last.x, first.y}};
}

bool RoundedOutline::contains(const Math::Vector2f& point) {
    const auto isBetween = [&](float left, float top, float right, float bottom) {
        return left <= point.x && point.x <= right && top <= point.y && point.y <= bottom;
    };
    const Runtime::LockGuard lock(mutex);
    const Math::Vector2f& first = corners.centers[2];
    const Math::Vector2f& last = corners.centers[0];
    if (isBetween(first.x, low.y, last.x, high.y) || isBetween(low.x, first.y, high.x, last.y))
        return true;
    // Whole circles serve for the quarters, since their other parts stay within the outline.
    return std::any_of(corners.centers.begin(), corners.centers.end(), [&](const Math::Vector2f& center) {
        return corners.aspect.isInCircle(point - center, corners.radius);
    });
}

} // namespace Mirath::UIEngine
