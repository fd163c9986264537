/*
 * Binds each curve to its table at compile time: Sine passes the segments of its Data type to
 * evaluateSegments, which takes their number from the span, so tables of any length share one
 * evaluator. In the tables here every segment begins at the height where the one before it ended,
 * and the last ends at 1; a changed height must be changed on both sides of a joint.
 */
#pragma once

// Fixed curves, each a table of quadratic Bezier segments that share the progress equally. They have no
// state.

#include "ui/animation/curves/timing_function.h"

#include <span>

namespace Mirath::UIEngine::Animations {

// The heights of a segment's three control points.
struct QuadraticSegment {
    // The curve passes through p0 and p2, while p1 only pulls it: halfway it is at p0 / 4 + p1 / 2
    // + p2 / 4.
    float p0, p1, p2;
};

// Needs at least one segment, since the last index is computed as size minus one.
[[nodiscard]] float evaluateSegments(std::span<const QuadraticSegment> segments, float t);

template <typename Data>
class Sine : public IAnimationTimingFunction {
public:
    float getInterpolationTime(float t) override { return evaluateSegments(Data::segments, t); }
};

// At t = 0.25 the first segment is half done, which gives 0.001 / 2 + 0.32 / 4 = 0.0805.
struct DataSineIn33 {
    static constexpr QuadraticSegment segments[] = {{0, 0.001F, 0.32F}, {0.32F, 0.59F, 1}};
};

struct DataSineOut33 {
    static constexpr QuadraticSegment segments[] = {{0, 0.386F, 0.645F}, {0.645F, 0.962F, 1}};
};

struct DataSineInOut50 {
    static constexpr QuadraticSegment segments[] = {{0, 0.05F, 0.615F}, {0.615F, 0.999F, 1}};
};

struct DataSineInOut60 {
    static constexpr QuadraticSegment segments[] = {
        {0, 0.01F, 0.37F}, {0.37F, 0.72F, 0.888F}, {0.888F, 0.9999F, 1}};
};

struct DataSineInOut70 {
    static constexpr QuadraticSegment segments[] = {
        {0, 0.01F, 0.45F}, {0.45F, 0.8F, 0.908F}, {0.908F, 0.9999F, 1}};
};

// Five segments cover a fifth of the progress each. The first has p1 equal to p0, so the curve
// starts with no slope.
struct DataSineInOut80 {
    static constexpr QuadraticSegment segments[] = {{0, 0, 0.195F},
                                                    {0.195F, 0.48F, 0.645F},
                                                    {0.645F, 0.835F, 0.885F},
                                                    {0.885F, 0.955F, 0.978F},
                                                    {0.978F, 0.9999F, 1}};
};

struct DataSineInOut90 {
    static constexpr QuadraticSegment segments[] = {{0, 0, 0.247F},
                                                    {0.247F, 0.48F, 0.72F},
                                                    {0.72F, 0.855F, 0.91F},
                                                    {0.91F, 0.955F, 0.978F},
                                                    {0.978F, 0.9999F, 1}};
};

struct DataQuintOut50 {
    static constexpr QuadraticSegment segments[] = {{0, 0.502F, 0.742F}, {0.742F, 1, 1}};
};

// Starts with a jump.
struct DataQuintOut80 {
    static constexpr QuadraticSegment segments[] = {{0.04F, 0.718F, 0.845F}, {0.845F, 0.998F, 1}};
};

} // namespace Mirath::UIEngine::Animations
