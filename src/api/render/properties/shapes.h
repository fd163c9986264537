#pragma once

// Vectors and matrices come in three dimensions, of which a property's class says nothing. A shape names the
// three types, so that an operation is written once for all.

#include "core/math/matrix.h"
#include "core/math/vector.h"

#include <cstddef>
#include <cstdint>
#include <stdexcept>

namespace Qenx {

template <template <typename, std::size_t> typename Form, typename T>
struct Shape {
    using Scalar = T;
    template <std::size_t dimension>
    using Value = Form<T, dimension>;

    // Calls `function` with a zero value of the dimension, for the sake of its type. False, and no call, for
    // a dimension that does not exist.
    template <typename Function>
    static bool withDimension(std::uint32_t dimension, Function&& function) {
        if (dimension == 2)
            function(Value<2>());
        else if (dimension == 3)
            function(Value<3>());
        else if (dimension == 4)
            function(Value<4>());
        else
            return false;
        return true;
    }

    // The dimension whose values have that many components; 0 when there is none.
    static constexpr std::uint32_t findDimension(std::size_t components) {
        return components == Value<2>::size()   ? 2
               : components == Value<3>::size() ? 3
               : components == Value<4>::size() ? 4
                                                : 0;
    }
};

using FloatVectorShape = Shape<Mirath::Math::Vector, float>;
using IntVectorShape = Shape<Mirath::Math::Vector, int>;
using MatrixShape = Shape<Mirath::Math::Matrix, float>;

inline void requireDimension(bool isCorrect) {
    if (!isCorrect)
        throw std::invalid_argument("incorrect dimension");
}

} // namespace Qenx
