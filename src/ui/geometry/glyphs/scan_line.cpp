/*
 * Finds where the segments of a glyph cross a horizontal line. Both methods measure on which side
 * of the line the points lie, turn these sides into curve parameters from 0 to 1 and append the
 * crossings to the caller's row. Values very near zero are snapped to it, so a straight segment
 * that only touches the line still counts.
 */
#include "ui/geometry/glyphs/scan_line.h"

#include <array>
#include <cmath>

namespace Mirath::UIEngine {

using Math::Vector2f;

namespace {

constexpr float zeroTolerance = 1.5e-5F;
constexpr float noRoot = -1;

float snapTo(float target, float value) {
    return std::abs(value - target) <= zeroTolerance ? target : value;
}

// Positive on the left of the way from `from` to `to`.
float getSide(const Vector2f& from, const Vector2f& to, const Vector2f& point) {
    return cross(to - from, point - from);
}

// Zero is on neither side, so an end that lies on the line does not rule out a crossing.
bool areOnOneSide(float a, float b) {
    return (a > 0 && b > 0) || (a < 0 && b < 0);
}

// Of a t² + b t + c, in the form that subtracts no nearly equal numbers when `a` is tiny.
std::array<float, 2> findRoots(float a, float b, float c) {
    const float discriminant = b * b - 4 * a * c;
    if (discriminant < 0 || (a == 0 && b == 0))
        return {noRoot, noRoot};
    if (a == 0)
        return {-c / b, noRoot};
    // `b` and the root get the same sign here, so they add up and cannot cancel.
    const float q = -(b + (b < 0 ? -1.0F : 1.0F) * std::sqrt(discriminant)) / 2;
    return {q / a, q == 0 || discriminant == 0 ? noRoot : c / q};
}

Vector2f evaluateQuadratic(std::span<const Vector2f> points, float t) {
    return (1 - t) * (1 - t) * points[0] + 2 * t * (1 - t) * points[1] + t * t * points[2];
}

} // namespace

void ScanLine::intersectLine(const Vector2f& start, const Vector2f& end, std::size_t segment,
                             ScanRow& row) const {
    const float startSide = snapTo(0, getSide(left, right, start));
    const float endSide = snapTo(0, getSide(left, right, end));
    if (areOnOneSide(startSide, endSide) ||
        areOnOneSide(snapTo(0, getSide(start, end, left)), snapTo(0, getSide(start, end, right))))
        return;
    // Sides 3 and -1 give 3 / 4 = 0.75. A start on the line gets 0 directly, which also avoids 0 /
    // 0 when both ends lie on it.
    const float parameter = startSide == 0 ? 0 : startSide / (startSide - endSide);
    row.push_back({start.x + parameter * (end.x - start.x), segment, parameter});
}

void ScanLine::intersectQuadratic(std::span<const Vector2f> points, std::size_t segment, ScanRow& row) const {
    const float side0 = getSide(left, right, points[0]);
    const float side1 = getSide(left, right, points[1]);
    const float side2 = getSide(left, right, points[2]);
    const std::size_t sizeBefore = row.size();
    // Along the curve the side is itself a quadratic in t. Sides -1, 1 and 3 give a = 0, b = 4 and
    // c = -1, so the root is 0.25.
    for (const float root :
         findRoots(snapTo(0, side0 - 2 * side1 + side2), snapTo(0, 2 * (side1 - side0)), side0)) {
        const float parameter = snapTo(1, snapTo(0, root));
        if (parameter >= 0 && parameter <= 1)
            row.push_back({evaluateQuadratic(points, parameter).x, segment, parameter});
    }
    if (row.size() > sizeBefore && !(left.x <= row.back().x && row.back().x <= right.x))
        row.resize(sizeBefore);
}

} // namespace Mirath::UIEngine
