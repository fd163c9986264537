#pragma once

// Balls with a surface that is made up in code and lit by the lights of their scene.

#include "examples/cpp/sprites.h"

namespace demo {

struct MoonLook {
    Mirath::Math::Vector3f dark;
    Mirath::Math::Vector3f bright;
    float craters = 1; // how deep
    float bands = 0;   // how much the colours follow the latitude
};

// Colours with a height for each texel as alpha; the longitude goes from left to right.
[[nodiscard]] Texture paintSurface(const MoonLook& look, float width);

// With the radius 1, in the middle of its own space.
[[nodiscard]] SmartPtr<Drawable> makeMoon(const Texture& surface);
// The angle is that of its turn, in radians.
void placeMoon(Drawable& moon, const Mirath::Math::Vector3f& centre, float radius, float angle);

// Shines from far away along the direction.
void addSunlight(Group& group, const Mirath::Math::Vector3f& direction, const Color& color);

} // namespace demo
