#pragma once

// Textures that are painted pixel by pixel.

#include "core/math/vector.h"
#include "scene_model/textures/texture_property.h"

#include <functional>

namespace demo {

using Color = Mirath::Math::Vector4f; // red, green, blue and alpha from 0 to 1
using Point = Mirath::Math::Vector2f;
using Texture = Mirath::System::SmartPtr<Mirath::EngineModel::TextureProperty>;

enum class Alpha {
    Opacity, // the colours are multiplied by it, as blending expects them
    Data
};

// Asks for the colour of every pixel, at its centre, on several threads.
[[nodiscard]] Texture paint(Point size, const std::function<Color(Point)>& getColor,
                            Alpha alpha = Alpha::Opacity);

// Distance from the edge of a rounded rectangle between (0, 0) and `size`; negative inside.
[[nodiscard]] float getDistance(Point point, Point size, float radius);
// How much of a pixel lies inside of an edge at that distance.
[[nodiscard]] float getCoverage(float distance);
// 0 below the first edge, 1 above the second one.
[[nodiscard]] float smoothstep(float edge0, float edge1, float value);

template <typename T>
[[nodiscard]] T mix(const T& a, const T& b, float share) {
    return a + (b - a) * share;
}

// A white rectangle with round corners.
[[nodiscard]] Texture paintBox(Point size, float radius);
// A white card of that size with a soft shadow, in the middle of a picture that is larger by the margin.
constexpr float shadowMargin = 60;
[[nodiscard]] Texture paintCard(Point size, float radius);
[[nodiscard]] Texture paintStars(Point size);

} // namespace demo
