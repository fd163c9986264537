#pragma once

// A layer's width over its height, for shapes that must be round in pixels. Their radii are fractions of the
// layer's shorter side. A plain value, guarded by the generator that holds it.

#include "core/math/vector.h"

#include <cmath>

namespace Mirath::UIEngine {

class AspectRatio {
public:
    // A layer without width or height has no ratio: the one before stays.
    void update(float height, float width) {
        const float next = width / height;
        if (std::isfinite(next) && next != 0)
            ratio = next;
    }

    // From fractions of the shorter side to the layer's units.
    template <typename T>
    [[nodiscard]] Math::Vector<T, 2> toLayer(T x, T y) const {
        if (ratio >= 1)
            return {x / ratio, y};
        return {x, y * ratio};
    }

    // `offset` is in the layer's units. The rim belongs to the circle.
    [[nodiscard]] bool isInCircle(const Math::Vector2f& offset, float radius) const {
        const Math::Vector2f round = ratio >= 1 ? Math::Vector2f(offset.x * ratio, offset.y)
                                                : Math::Vector2f(offset.x, offset.y / ratio);
        return Math::dot(round, round) <= radius * radius;
    }

private:
    float ratio = 1;
};

} // namespace Mirath::UIEngine
