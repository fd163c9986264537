/*
 * Computes with axis-aligned boxes: their corners, the box around a projected box, and the test
 * against a picking ray. A transformation projects the faces at maximum and minimum z and encloses
 * their corners one axis at a time. The ray test narrows a stretch of the ray axis by axis until
 * it is empty or all three are done.
 */
#include "core/system/bounding_box.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Mirath {

using Math::Vector3f;

namespace {

// One value for each corner of a face: the compiler computes the four at a time.
using Corners = std::array<float, 4>;
using Face = std::array<Corners, 3>; // x, y and z

inline Face projectFace(const BoundingBox& box, float z, const Math::Matrix4f& m) {
    const Corners x = {box.minimum.x, box.minimum.x, box.maximum.x, box.maximum.x};
    const Corners y = {box.minimum.y, box.maximum.y, box.maximum.y, box.minimum.y};
    Face face;
    for (size_t i = 0; i < 4; ++i) {
        const auto row = [&](size_t r) { return m(r, 0) * x[i] + m(r, 1) * y[i] + m(r, 2) * z + m(r, 3); };
        // Row 3 gives w, and dividing by it completes the projection; w must not be 0.
        const float factor = 1.0F / row(3);
        face[0][i] = row(0) * factor;
        face[1][i] = row(1) * factor;
        face[2][i] = row(2) * factor;
    }
    return face;
}

inline void enclose(BoundingBox& box, const Face& face) {
#pragma GCC unroll 3
    for (size_t axis = 0; axis < 3; ++axis) {
        const Corners& c = face[axis];
        box.minimum[axis] = std::min(std::min(std::min(std::min(box.minimum[axis], c[0]), c[1]), c[2]), c[3]);
        box.maximum[axis] = std::max(std::max(std::max(std::max(box.maximum[axis], c[0]), c[1]), c[2]), c[3]);
    }
}

} // namespace

bool BoundingBox::isDefined() const {
    for (size_t axis = 0; axis < 3; ++axis)
        if (std::isnan(minimum[axis]) || std::isnan(maximum[axis]))
            return false;
    return true;
}

Vector3f BoundingBox::getCorner(unsigned index) const {
    if (index >= 8)
        return {};
    // Corner 2 is maximum x, y and z; corner 5 has turn 1 on the far side of 4, so minimum x,
    // maximum y and minimum z.
    const unsigned turn = index % 4;
    return {turn == 2 || turn == 3 ? maximum.x : minimum.x, turn == 1 || turn == 2 ? maximum.y : minimum.y,
            index < 4 ? maximum.z : minimum.z};
}

BoundingBox BoundingBox::transformed(const Math::Matrix4f& m) const {
    if (!isDefined())
        return *this;

    const Face front = projectFace(*this, maximum.z, m);
    // Starts from a corner that belongs to the result: zeros would draw the origin into the box,
    // and NaN would win every comparison in enclose().
    BoundingBox result{{front[0][0], front[1][0], front[2][0]}, {front[0][0], front[1][0], front[2][0]}};
    enclose(result, front);
    if (minimum.z != maximum.z) // most boxes are flat
        enclose(result, projectFace(*this, minimum.z, m));
    return result;
}

bool BoundingBox::intersects(const Ray& ray) const {
    constexpr float parallel = 1e-8F;
    if (!isDefined())
        return false;

    // The part of the ray that lies between all pairs of planes looked at so far.
    float start = -1e-8F;
    // In multiples of the direction: a box that begins beyond this counts as missed.
    float end = 1e8F;
    for (size_t axis = 0; axis < 3; ++axis) {
        const float origin = ray.origin[axis];
        const float direction = ray.direction[axis];
        // Dividing by almost 0 would give useless distances. Such a ray stays between the two
        // planes or outside them, so its origin decides, and an origin exactly on a plane is
        // outside.
        if (std::fabs(direction) < parallel) {
            if (!(minimum[axis] < origin && origin < maximum[axis]))
                return false;
            continue;
        }
        // Sorted, because a negative direction reaches the maximum plane first. For planes at 0
        // and 2, origin 3 and direction -1 enter at 1 and leave at 3.
        const auto [enter, leave] =
            std::minmax({(minimum[axis] - origin) / direction, (maximum[axis] - origin) / direction});
        // The ray leaves this pair of planes before it has entered another, or the box lies behind
        // the origin.
        if (leave < start || enter > end)
            return false;
        start = std::max(start, enter);
        end = std::min(end, leave);
    }
    return true;
}

} // namespace Mirath
