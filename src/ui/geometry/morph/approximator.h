#pragma once

// An approximator places all control points of a shape between a source and a target with the help of a path.
// Morphs share it; `OnePathApproximator` has no state, so threads may too.

#include "ui/geometry/morph/interpolator.h"
#include "ui/geometry/nurbs/nurbs_surface.h"

#include <cstddef>
#include <vector>

namespace Mirath::Morphing {

template <typename T, std::size_t N>
class Approximator {
public:
    using Points = std::vector<Math::Vector<T, N>>;
    using Net = ControlNet<T, N>;
    using Path = MorphPath<T, N>;

    virtual ~Approximator() = default;

    // Called once for each morph, after its two sides were made compatible.
    virtual void prepare(const Net& source, const Net& target, const Path& path) = 0;
    virtual void prepareCurve(const Points& source, const Points& target, const Path& path) = 0;

    // Source, target and `out` have the same shape.
    virtual void approximateSurface(T t, const Net& source, const Net& target, const Path& path,
                                    Net& out) const = 0;
    virtual void approximateCurve(T t, const Points& source, const Points& target, const Path& path,
                                  Points& out) const = 0;
};

// Sends every point along the path's first interpolator; without one the points stay at the source.
template <typename T, std::size_t N>
class OnePathApproximator final : public Approximator<T, N> {
public:
    using typename Approximator<T, N>::Points;
    using typename Approximator<T, N>::Net;
    using typename Approximator<T, N>::Path;

    void prepare(const Net&, const Net&, const Path&) override {}
    void prepareCurve(const Points&, const Points&, const Path&) override {}

    void approximateSurface(T t, const Net& source, const Net& target, const Path& path,
                            Net& out) const override {
        for (std::size_t row = 0; row < source.size(); ++row)
            approximateCurve(t, source[row], target[row], path, out[row]);
    }

    void approximateCurve(T t, const Points& source, const Points& target, const Path& path,
                          Points& out) const override {
        if (path.interpolators.empty()) {
            out = source;
            return;
        }
        const Interpolator<T, N>& interpolator = *path.interpolators.front();
        for (std::size_t i = 0; i < source.size(); ++i)
            out[i] = interpolator.interpolate(t, source[i], target[i]);
    }
};

} // namespace Mirath::Morphing
