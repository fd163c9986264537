#pragma once

// Takes one copy of an inner knot out of lines of control points, by undoing its insertion. That insertion
// would have blended each point of a short run from two old ones, which gives one equation more than there
// are unknown points. So they are solved from both ends of the run, and the equation where the two sweeps
// meet tells the error. A plain value, made for one removal from any number of lines.

#include "ui/geometry/nurbs/control_lines.h"

#include <array>
#include <cstddef>
#include <limits>
#include <span>

namespace Mirath::Morphing {

class KnotRemoval {
public:
    // The error of a removal that would need a negative weight, or can't be made at all.
    static constexpr float impossible = std::numeric_limits<float>::max();

    // `u` is an inner knot that occurs at most `order` times.
    KnotRemoval(std::span<const float> knots, std::size_t order, float u);

    // Of the knot's last copy.
    [[nodiscard]] std::size_t knotIndex() const { return lastCopy; }

    // The distance, over position and weight, by which the sweeps miss each other in the middle of the run.
    [[nodiscard]] float error(const ControlLine& line) const;
    void apply(ControlLine& line) const;
    // For a knot that is known to be needless. The sweeps meet where neither magnifies rounding errors,
    // however close together the knots lie.
    void applyExact(ControlLine& line) const;

private:
    [[nodiscard]] std::size_t middle() const { return (runLength + 1) / 2; }
    void sweep(WeightedPoint* window, std::size_t meeting) const;
    void removeAt(ControlLine& line, std::size_t meeting) const;

    // The window is the run, at 1 to `runLength`, with the unchanged point on either side.
    std::size_t lastCopy = 0;
    std::size_t windowStart = 0;
    std::size_t runLength = 0;
    std::array<double, maxOrder + 1> shares{}; // by place in the window; they fall from 1 towards 0
};

// How far `u` lies on the way from one knot to another: the share with which its insertion blends two points.
[[nodiscard]] inline double insertionShare(float u, float start, float end) {
    return (static_cast<double>(u) - start) / (static_cast<double>(end) - start);
}

} // namespace Mirath::Morphing
