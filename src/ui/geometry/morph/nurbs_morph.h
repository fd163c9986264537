#pragma once

// The morph of one surface, or curve, into another. It owns copies of both, refined once until their control
// points correspond, and never changes afterwards.
//
// `morph` gives the source at exactly 0 and the target at exactly 1, and extrapolates outside. Where a side
// is invalid or the two could not be matched, every other progress gives an invalid shape.

#include "core/system/smart_ptr.h"
#include "ui/geometry/morph/approximator.h"
#include "ui/geometry/nurbs/nurbs_curve.h"
#include "ui/geometry/nurbs/nurbs_surface.h"

namespace Mirath::Morphing {

template <typename T, std::size_t N>
class NurbsMorph {
public:
    using Shape = NurbsSurface<T, N>;

    NurbsMorph(Shape from, Shape to, MorphPath<T, N> morphPath,
               const System::SmartPtr<Approximator<T, N>>& pointApproximator);

    [[nodiscard]] Shape morph(T t) const;

private:
    Shape source;
    Shape target;
    MorphPath<T, N> path;
    System::SmartPtr<Approximator<T, N>> approximator;
    bool isMatched = false;
};

extern template class NurbsMorph<float, 2>;
extern template class NurbsMorph<float, 3>;

class NurbsCurveMorph {
public:
    using Shape = NurbsCurve;

    NurbsCurveMorph(Shape from, Shape to, MorphPath<float, 2> morphPath,
                    const System::SmartPtr<Approximator<float, 2>>& pointApproximator);

    [[nodiscard]] Shape morph(float t) const;

private:
    Shape source;
    Shape target;
    MorphPath<float, 2> path;
    System::SmartPtr<Approximator<float, 2>> approximator;
    bool isMatched = false;
};

} // namespace Mirath::Morphing
