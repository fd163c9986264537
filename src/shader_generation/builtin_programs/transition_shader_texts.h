#pragma once

// The sources of the shaders that page transitions draw their pages with. Their texture rectangles are an
// offset and a scale, unlike those of the layers, which are two corners.

#include "shader_generation/builtin_programs/shader_text.h"

namespace Mirath::EngineModel::ShaderText {

// Vertex shaders

inline constexpr auto transitionUVVertex = join(precision, projection, textureCoords, R"(
void main()
{
  vTexCoords = QETextureCoords;
  gl_Position = qeProject();
})");

// The light and the eye stand still; the fragments shade with the normal that the page's mesh brings.
inline constexpr char litVertex[] = R"(
attribute vec3 QENormals;
varying vec3 lightDir;
varying vec3 eyeVec;
varying vec3 eyeSpaceNormal;

void qeSetLight()
{
  lightDir = vec3(0.025, 0.025, 0.9994);
  eyeVec = vec3(-0.7071, 0.0, -0.7071);
  eyeSpaceNormal = QENormals;
}
)";

inline constexpr auto transitionUV3DVertex = join(precision, projection, textureCoords, litVertex, R"(
void main()
{
  qeSetLight();
  vTexCoords = QETextureCoords;
  gl_Position = qeProject();
})");

inline constexpr auto transitionUV3DTrColorVertex = join(precision, projection, textureCoords, litVertex, R"(
attribute vec4 QEColors;
varying vec4 vColour;

void main()
{
  qeSetLight();
  vTexCoords = QETextureCoords;
  vColour = QEColors;
  gl_Position = qeProject();
})");

inline constexpr auto transitionUV3DPTEVertex = join(precision, projection, textureCoords, litVertex, R"(
uniform vec4 QETextureRect;
varying float vTexCoords_y;

void main()
{
  qeSetLight();
  vTexCoords = QETextureRect.xy + QETextureCoords * QETextureRect.zw;
  vTexCoords_y = QETextureCoords.y;
  gl_Position = qeProject();
})");

// Fragment shaders

// The point of the picture that the rectangle gives for a point of the page.
inline constexpr char pictureRect[] = R"(
uniform vec4 QETextureRect;

vec2 qeGetPicturePoint()
{
  return QETextureRect.xy + vTexCoords * QETextureRect.zw;
}
)";

inline constexpr char lit[] = R"(
varying vec3 lightDir;
varying vec3 eyeVec;
varying vec3 eyeSpaceNormal;

vec4 qeShade(vec4 texel, float shininess)
{
  return vec4(texel.rgb * max(abs(eyeSpaceNormal.z), shininess), texel.a);
}
)";

inline constexpr char shininess[] = R"(
uniform float QEShininess;
)";

// Where the edge starts, its width, and 1 for a page that vanishes behind it instead of appearing.
inline constexpr char swipe[] = R"(
uniform vec3 QESwipe;

float qeSwipe(float point)
{
  return abs(QESwipe.z - qeEdge(QESwipe.x, QESwipe.x + QESwipe.y, point));
}
)";

inline constexpr auto transitionColorFragment = join(precision, R"(
uniform vec4 QEColor;

void main()
{
  gl_FragColor = vec4(QEColor.rgb * QEColor.a, QEColor.a);
})");

inline constexpr auto transitionUVFragment = join(precision, texture, tint, pictureRect, R"(
void main()
{
  gl_FragColor = qeTint(texture2D(QETexture, qeGetPicturePoint()));
})");

inline constexpr auto transitionUV3DFragment = join(precision, texture, tint, pictureRect, lit, shininess, R"(
void main()
{
  gl_FragColor = qeTint(qeShade(texture2D(QETexture, qeGetPicturePoint()), QEShininess));
})");

inline constexpr auto transitionUV3DTrColorFragment =
    join(precision, texture, tint, pictureRect, lit, shininess, R"(
varying vec4 vColour;

void main()
{
  vec4 texel = qeShade(texture2D(QETexture, qeGetPicturePoint()), QEShininess);
  gl_FragColor = qeTint(vec4(texel.rgb * vColour.rgb, texel.a) * vColour.a);
})");

inline constexpr auto transitionUV3DPTEFragment = join(precision, texture, tint, lit, shininess, R"(
void main()
{
  vec4 texel = qeShade(texture2D(QETexture, vTexCoords), QEShininess);
  gl_FragColor = qeTint(vec4(texel.rgb * texel.a, texel.a));
})");

inline constexpr auto transitionSwipeHorizontalFragment =
    join(precision, texture, tint, pictureRect, lit, edge, swipe, R"(
void main()
{
  vec4 texel = qeShade(texture2D(QETexture, qeGetPicturePoint()), 1.0);
  gl_FragColor = qeTint(texel) * qeSwipe(vTexCoords.x);
})");

inline constexpr auto transitionSwipeVerticalFragment =
    join(precision, texture, tint, pictureRect, lit, edge, swipe, R"(
void main()
{
  vec4 texel = qeShade(texture2D(QETexture, qeGetPicturePoint()), 1.0);
  gl_FragColor = qeTint(texel) * qeSwipe(vTexCoords.y);
})");

// Only the alpha follows the edge.
inline constexpr auto transitionSwipeRadialFragment =
    join(precision, texture, tint, pictureRect, lit, edge, swipe, R"(
void main()
{
  vec4 texel = qeShade(texture2D(QETexture, qeGetPicturePoint()), 1.0);
  texel.a *= qeSwipe(max(0.001, distance(vTexCoords, vec2(0.5, 0.5))));
  gl_FragColor = qeTint(texel);
})");

inline constexpr auto transitionSwipePTEFragment = join(precision, texture, tint, lit, edge, swipe, R"(
varying float vTexCoords_y;

void main()
{
  vec4 texel = qeShade(texture2D(QETexture, vTexCoords), 1.0);
  gl_FragColor = qeTint(texel) * qeSwipe(vTexCoords_y);
})");

inline constexpr auto transitionLightSpotFragment =
    join(precision, texture, tint, pictureRect, lit, edge, swipe, light, R"(
void main()
{
  float power = qeEdge(QELightFactor.z, QELightFactor.w, distance(vTexCoords, QELightFactor.xy));
  vec4 texel = qeAddLight(texture2D(QETexture, qeGetPicturePoint()), power);
  gl_FragColor = qeTint(qeShade(texel, 1.0)) * qeSwipe(vTexCoords.x);
})");

// Two lights, one above and one below the page, and a faint upright beam between them.
inline constexpr auto transitionShiningFragment =
    join(precision, texture, tint, pictureRect, lit, edge, swipe, light, R"(
float qeGetShine()
{
  if (QELightFactor.z == 0.0 && QELightFactor.w == 0.0)
    return 0.0;
  vec2 toLight = vec2(0.0, 1.0);
  float above = distance(vTexCoords, QELightFactor.xy - toLight);
  float below = distance(vTexCoords, QELightFactor.xy + toLight);
  float beam = abs(vTexCoords.x - QELightFactor.x);
  return qeEdge(QELightFactor.z, QELightFactor.w, above)
       + qeEdge(QELightFactor.z, QELightFactor.w, below)
       + qeEdge(0.12 * QELightFactor.z, 0.12 * QELightFactor.w, beam) * 0.2;
}

void main()
{
  vec4 texel = qeAddLight(texture2D(QETexture, qeGetPicturePoint()), qeGetShine());
  gl_FragColor = qeTint(qeShade(texel, 1.0)) * qeSwipe(vTexCoords.x);
})");

// A band along the page's edges, in the colour of the picture's corner.
inline constexpr auto transitionShadowFragment = join(precision, texture, tint, R"(
const float WIDTH = 0.02;

void main()
{
  vec2 inwards = min(vTexCoords, 1.0 - vTexCoords);
  float depth = min(inwards.x, inwards.y) / WIDTH;
  float shadow = depth < 1.0 ? QEColor.a * depth : 0.0;
  gl_FragColor = qeTint(texture2D(QETexture, vec2(0.01, 0.01))) * shadow;
})");

// Rings that run outwards from the centre; nothing is drawn where they reach beyond the picture.
inline constexpr auto transitionWaveFragment = join(precision, texture, tint, R"(
uniform float QETime;
uniform float QERatio;
uniform vec2 QECenter;
uniform vec2 QEWidgetRatio;

void main()
{
  vec2 ray = vTexCoords - QECenter;
  float radius = max(0.05, length(ray));
  vec2 offset = ray / radius * cos(radius * 12.0 - QETime * 4.0) * 0.03 * QERatio * QEWidgetRatio;
  vec2 point = vTexCoords + offset;
  vec4 texel = texture2D(QETexture, point);
  gl_FragColor = point == clamp(point, 0.0, 1.0) ? qeTint(texel) : vec4(0.0);
})");

inline constexpr auto transitionWizzleFragment =
    join(precision, texture, tint, pictureRect, lit, edge, swipe, R"(
uniform float QETime;
uniform vec3 QEWizzle;

void main()
{
  vec2 point = qeGetPicturePoint();
  point.x += sin(QETime + point.x * QEWizzle.x) * QEWizzle.y;
  point.y += cos(QETime + point.y * QEWizzle.x) * QEWizzle.y;
  vec4 texel = qeShade(texture2D(QETexture, point), 1.0);
  gl_FragColor = qeTint(texel) * qeSwipe(vTexCoords.y);
})");

} // namespace Mirath::EngineModel::ShaderText
