#pragma once

// What Java can do with a box. Only the two corners are transformed: the result does not bound a turned box.

#include "api/base/value_types.h"

namespace Qenx {

struct BoxOperations {
    [[nodiscard]] static Box3f createTransformed(const Box3f& box, const Matrix4f& m) {
        Box3f result{m.transformPoint(box.minimum), m.transformPoint(box.maximum)};
        for (std::size_t axis = 0; axis < 3; ++axis)
            if (result.minimum[axis] > result.maximum[axis])
                std::swap(result.minimum[axis], result.maximum[axis]);
        return result;
    }
};

} // namespace Qenx
