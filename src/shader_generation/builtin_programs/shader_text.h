#pragma once

// Puts the built-in shaders' sources together while compiling, and holds the pieces that several of them
// share. Pieces begin and end with a line feed; a shader's `main` ends without one.

#include <algorithm>
#include <array>
#include <cstddef>

namespace Mirath::EngineModel::ShaderText {

// The pieces one after the other; the terminating zero stays at the end.
template <std::size_t... sizes>
[[nodiscard]] consteval auto join(const char (&... pieces)[sizes]) {
    std::array<char, (sizes + ...) - sizeof...(sizes) + 1> text{};
    char* end = text.data();
    ((end = std::copy_n(pieces, sizes - 1, end)), ...);
    return text;
}

// Before everything else in the shaders that sample images of other producers.
inline constexpr char externalImages[] = "#extension GL_OES_EGL_image_external : require\n";

inline constexpr char precision[] = R"(#ifdef GL_ES
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
#endif)";

// Vertex shaders

inline constexpr char projection[] = R"(
attribute vec3 QEPositions;
uniform mat4 QEWorldViewProjection;

vec4 qeProject()
{
  return QEWorldViewProjection * vec4(QEPositions, 1.0);
}
)";

inline constexpr char textureCoords[] = R"(
attribute vec2 QETextureCoords;
varying vec2 vTexCoords;
)";

// A rectangle of two corners.
inline constexpr char corners[] = R"(
vec2 qeMapToCorners(vec4 corners, vec2 point)
{
  return corners.xy + point * (corners.zw - corners.xy);
}
)";

// Fragment shaders

inline constexpr char texture[] = R"(
varying vec2 vTexCoords;
uniform sampler2D QETexture;
)";

inline constexpr char opacity[] = R"(
uniform float QEOpacity;
)";

// Colours the texel and multiplies everything by the colour's alpha.
inline constexpr char tint[] = R"(
uniform vec4 QEColor;

vec4 qeTint(vec4 texel)
{
  return vec4(texel.rgb * QEColor.rgb, texel.a) * QEColor.a;
}
)";

// As smoothstep, which is undefined unless the first edge lies below the second: here they may be reversed,
// and equal edges are a sharp one.
inline constexpr char edge[] = R"(
float qeEdge(float edge0, float edge1, float point)
{
  if (edge0 == edge1)
    return point < edge0 ? 0.0 : 1.0;
  float t = clamp((point - edge0) / (edge1 - edge0), 0.0, 1.0);
  return t * t * (3.0 - 2.0 * t);
}
)";

inline constexpr char light[] = R"(
uniform vec4 QELightColor;
uniform vec4 QELightFactor;

vec4 qeAddLight(vec4 texel, float power)
{
  return vec4(texel.rgb + QELightColor.rgb * power * QELightColor.a * texel.a, texel.a);
}
)";

} // namespace Mirath::EngineModel::ShaderText
