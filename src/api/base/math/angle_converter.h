#pragma once

// Degrees and radians, for Java.

#include <numbers>

namespace Qenx {

struct AngleConverter {
    [[nodiscard]] static double deg2Rad(double degrees) { return degrees * (std::numbers::pi / 180); }
    [[nodiscard]] static double rad2Deg(double radians) { return radians * (180 / std::numbers::pi); }
};

} // namespace Qenx
