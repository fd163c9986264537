#pragma once

// The outline that the rounded rectangle and the round border share: a rectangle whose corners are quarters
// of a circle in pixels. It belongs to one generator, and remembers the last corners under a lock of its own.

#include "core/math/vector.h"
#include "core/runtime/fast_mutex.h"
#include "ui/geometry/shapes/aspect_ratio.h"

#include <array>

namespace Mirath::UIEngine {

// A length that follows the generator's parameter, and goes on beyond 0 and 1.
class GrowingDiameter {
public:
    // Both are brought into 0 to 1, and the start down to the end.
    GrowingDiameter(float start, float end);

    [[nodiscard]] float getRadius(float parameter) const {
        return (start + parameter * (end - start)) * 0.5F;
    }

private:
    const float end;
    const float start;
};

class RoundedOutline {
public:
    static constexpr int fewestSegments = 3;

    struct Corners {
        float radius = 0;
        AspectRatio aspect;
        // Corner k has the angles from k to k + 1 right angles.
        std::array<Math::Vector2f, 4> centers;
    };

    // x1, y1, x2, y2
    RoundedOutline(const float rect[4], float startRounding, float endRounding);

    // `contains` answers for these corners from now on.
    [[nodiscard]] Corners layOut(float parameter, float height, float width);
    [[nodiscard]] bool contains(const Math::Vector2f& point);
    [[nodiscard]] Math::Vector2f getCenter() const { return (low + high) / 2; }

private:
    void placeCenters();

    const Math::Vector2f low;
    const Math::Vector2f high;
    const GrowingDiameter rounding;
    Corners corners;
    Runtime::FastMutex mutex; // for the corners
};

} // namespace Mirath::UIEngine
