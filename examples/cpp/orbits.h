#pragma once

// How Jupiter's moons move, and pictures of that.

#include "examples/cpp/sprites.h"

namespace demo {

// Days for one orbit.
constexpr float ioPeriod = 1.769F;
constexpr float europaPeriod = 3.551F;
constexpr float ganymedePeriod = 7.155F;
constexpr float callistoPeriod = 16.69F;

// Where a moon stands after so many days, in radians.
[[nodiscard]] float getAngle(float days, float period);

// A thin circle around the middle of its own space, with y as its axis.
[[nodiscard]] SmartPtr<Drawable> makeOrbit(float radius, const Color& color);

// The distance between Ganymede and Io during one orbit of Ganymede, as a curve in a picture of that size.
[[nodiscard]] Texture paintDistances(Point size, const Color& color);
[[nodiscard]] Point getPointOfDay(float days, Point size);

} // namespace demo
