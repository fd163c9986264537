#pragma once

// The ways on which a control point travels during a morph. Interpolators have no state: any number of morphs
// and threads share them.

#include "core/math/vector.h"
#include "core/system/smart_ptr.h"

#include <cstddef>
#include <vector>

namespace Mirath::Morphing {

template <typename T, std::size_t N>
class Interpolator {
public:
    using Point = Math::Vector<T, N>;

    virtual ~Interpolator() = default;
    [[nodiscard]] virtual Point interpolate(T t, const Point& a, const Point& b) const = 0;
};

template <typename T, std::size_t N>
class LinearInterpolator final : public Interpolator<T, N> {
public:
    using Point = Math::Vector<T, N>;

    [[nodiscard]] Point interpolate(T t, const Point& a, const Point& b) const override {
        return a + t * (b - a);
    }
};

template <typename T, std::size_t N>
struct MorphPath {
    std::vector<System::SmartPtr<Interpolator<T, N>>> interpolators;
    std::vector<Math::Vector<T, 3>> points; // carried for approximators that follow several paths

    // One linear interpolator at the origin.
    [[nodiscard]] static MorphPath linear() {
        return {{System::SmartPtr<Interpolator<T, N>>(new LinearInterpolator<T, N>)}, {Math::Vector<T, 3>()}};
    }
};

} // namespace Mirath::Morphing
