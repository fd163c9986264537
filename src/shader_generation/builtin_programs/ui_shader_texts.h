/*
 * Builds each shader's source from shared pieces followed by a `main` of its own. Order matters in
 * a join: an #extension line goes first, precision comes before the code, and a piece comes after
 * those whose names it uses. A vertex shader hands its results on through varyings, so a fragment
 * shader can only be linked with one that declares the same names and types. Textures are placed
 * by rectangles of two corners, and opacity acts either on the alpha alone or, in the
 * premultiplied forms, on the whole colour.
 */
#pragma once

// The sources of the shaders that layers, texts, videos, particles and skeletons are drawn with.

#include "shader_generation/builtin_programs/shader_text.h"

namespace Mirath::EngineModel::ShaderText {

// Vertex shaders

inline constexpr auto worldViewProjectionVertex = join(precision, projection, R"(
void main()
{
  gl_Position = qeProject();
})");

// Positions are already clip coordinates, so (-1, -1) to (1, 1) covers the viewport. The
// projection piece must stay out: it declares QEPositions as a vec3.
inline constexpr auto screenSpaceVertex = join(precision, textureCoords, R"(
attribute vec2 QEPositions;

void main()
{
  vTexCoords = QETextureCoords;
  gl_Position = vec4(QEPositions, 0.0, 1.0);
})");

// With the rectangle (0.25, 0.0, 0.75, 0.5), the coordinate (0.5, 1.0) becomes (0.25 + 0.5 * 0.5,
// 0.0 + 1.0 * 0.5) = (0.5, 0.5).
inline constexpr auto rectUVTransformVertex = join(precision, projection, textureCoords, corners, R"(
uniform vec4 QETextureRect;

void main()
{
  vTexCoords = qeMapToCorners(QETextureRect, QETextureCoords);
  gl_Position = qeProject();
})");

inline constexpr auto rectUInvertVTransformVertex = join(precision, projection, textureCoords, corners, R"(
uniform vec4 QETextureRect;

void main()
{
  vTexCoords = qeMapToCorners(QETextureRect, vec2(QETextureCoords.x, 1.0 - QETextureCoords.y));
  gl_Position = qeProject();
})");

// Flips as above, but reads the rectangle from QEVideoTextureRect, so setting QETextureRect has no
// effect here.
inline constexpr auto videoTextureVertex = join(precision, projection, textureCoords, corners, R"(
uniform vec4 QEVideoTextureRect;

void main()
{
  vTexCoords = qeMapToCorners(QEVideoTextureRect, vec2(QETextureCoords.x, 1.0 - QETextureCoords.y));
  gl_Position = qeProject();
})");

// Turns the camera's picture as the device is held: upright, the front camera's by half a turn more.
inline constexpr auto cameraVertex = join(precision, projection, textureCoords, corners, R"(
uniform vec4 QEVideoRect;
uniform vec4 QETextureRect;
uniform int QECameraOrientation;
uniform int QECameraFace;

const int PORTRAIT = 1;
const int FRONT = 0;

void main()
{
  vec2 point = qeMapToCorners(QEVideoRect, qeMapToCorners(QETextureRect, QETextureCoords));
  if (QECameraOrientation == PORTRAIT)
  {
    point = point.yx;
    if (QECameraFace == FRONT)
      point = 1.0 - point;
  }
  else
  {
    point.y = 1.0 - point.y;
  }
  vTexCoords = point;
  gl_Position = qeProject();
})");

// The colour comes with each vertex, so glyphs of different colours can share one draw call. Both
// glyph fragment shaders read these two varyings.
inline constexpr auto textureGlyphAtlasVertex = join(precision, projection, textureCoords, R"(
attribute vec4 QEColors;
varying vec4 vColor;

void main()
{
  vTexCoords = QETextureCoords;
  vColor = QEColors;
  gl_Position = qeProject();
})");

// Declares the texture coordinates itself because its varyings are v_color and v_texCoord; adding
// the textureCoords piece would declare QETextureCoords twice. A fragment shader that ignores
// v_texCoord still links.
inline constexpr auto particleVertex = join(precision, projection, R"(
attribute vec4 QEColors;
attribute vec2 QETextureCoords;
varying vec4 v_color;
varying vec2 v_texCoord;

void main()
{
  v_color = QEColors;
  v_texCoord = QETextureCoords;
  gl_Position = qeProject();
})");

// Three rows for each of 77 bones; the fourth row of every bone is (0, 0, 0, 1), so the weights add up in it.
inline constexpr char skinning[] = R"(
attribute vec3 QEPositions;
attribute vec4 QEBones;
attribute vec4 QEWeights;
uniform vec4 QEMatrixes[231];
uniform mat4 QEWorldViewProjection;

vec3 qeMoveWithBone(float bone, vec4 position)
{
  int row = int(bone) * 3;
  return vec3(dot(QEMatrixes[row], position), dot(QEMatrixes[row + 1], position),
              dot(QEMatrixes[row + 2], position));
}

vec4 qeProjectSkin()
{
  vec4 position = vec4(QEPositions, 1.0);
  vec3 moved = QEWeights.x * qeMoveWithBone(QEBones.x, position)
             + QEWeights.y * qeMoveWithBone(QEBones.y, position)
             + QEWeights.z * qeMoveWithBone(QEBones.z, position)
             + QEWeights.w * qeMoveWithBone(QEBones.w, position);
  return QEWorldViewProjection * vec4(moved, dot(QEWeights, vec4(1.0)));
}
)";

// The skinning piece brings its own QEPositions and QEWorldViewProjection, so projection must not
// be joined as well. Bone 2 reads rows 6 to 8, and the last bone, 76, reads rows 228 to 230.
inline constexpr auto skeletalAnimationColorVertex = join(precision, skinning, R"(
void main()
{
  gl_Position = qeProjectSkin();
})");

// Only the position is moved by the bones; the texture coordinates pass through unchanged.
inline constexpr auto skeletalAnimationTextureVertex = join(precision, skinning, textureCoords, R"(
void main()
{
  vTexCoords = QETextureCoords;
  gl_Position = qeProjectSkin();
})");

// Fragment shaders

inline constexpr auto grayFragment = join(precision, opacity, R"(
void main()
{
  gl_FragColor = vec4(0.5, 0.5, 0.5, QEOpacity);
})");

// The alpha stays straight: (1, 0, 0, 0.5) at opacity 0.5 gives (1, 0, 0, 0.25), with the red left
// for blending to scale.
inline constexpr auto colorFragment = join(precision, opacity, R"(
uniform vec4 QEColor;

void main()
{
  gl_FragColor = vec4(QEColor.rgb, QEColor.a * QEOpacity);
})");

// Has no opacity uniform: the texel's own alpha is written as it is.
inline constexpr auto textureFragment = join(precision, texture, R"(
void main()
{
  gl_FragColor = texture2D(QETexture, vTexCoords);
})");

// Also listed as "CursorTextureOpacity.frag", so a change reaches both names. The texel (0.8, 0.4,
// 0.2, 1.0) at opacity 0.5 becomes (0.8, 0.4, 0.2, 0.5).
inline constexpr auto textureOpacityFragment = join(precision, texture, opacity, R"(
void main()
{
  gl_FragColor = texture2D(QETexture, vTexCoords);
  gl_FragColor.a *= QEOpacity;
})");

// Scales all four channels, which keeps a premultiplied texel premultiplied: (0.8, 0.4, 0.2, 1.0)
// at 0.5 becomes (0.4, 0.2, 0.1, 0.5).
inline constexpr auto textureOpacityPremultFragment = join(precision, texture, opacity, R"(
void main()
{
  gl_FragColor = texture2D(QETexture, vTexCoords) * QEOpacity;
})");

// A picture over a plain colour: the straight forms leave the opacity to blending, the premultiplied ones
// apply it to the whole colour.
inline constexpr char blend[] = R"(
uniform vec4 QEColor;

vec4 qeFade(vec4 color)
{
  return vec4(color.rgb, color.a * QEOpacity);
}
)";

// Takes the place of blend and cannot be joined with it, as both declare QEColor. (1.0, 0.5, 0.0,
// 0.5) becomes (0.5, 0.25, 0.0, 0.5).
inline constexpr char blendPremultiplied[] = R"(
uniform vec4 QEColor;

vec4 qePremultiply(vec4 color)
{
  return vec4(color.rgb * color.a, color.a);
}
)";

// The picture's alpha chooses between the two: at 1 only the picture shows, at 0 only the colour.
inline constexpr auto textureOpacityBlendAddFragment = join(precision, texture, opacity, blend, R"(
void main()
{
  vec4 image = texture2D(QETexture, vTexCoords);
  gl_FragColor = qeFade(image * image.a + QEColor * (1.0 - image.a));
})");

// Multiplies channel by channel, alpha included, so opaque white leaves the picture as it is.
inline constexpr auto textureOpacityBlendMultiplyFragment = join(precision, texture, opacity, blend, R"(
void main()
{
  gl_FragColor = qeFade(texture2D(QETexture, vTexCoords) * QEColor);
})");

// Red, green and blue may add up to more than 1, as 0.75 + 0.5 does; a fixed-point target then
// stores 1.
inline constexpr auto textureOpacityBlendOneFragment = join(precision, texture, opacity, blend, R"(
void main()
{
  gl_FragColor = qeFade(QEColor + texture2D(QETexture, vTexCoords));
})");

// The colour is premultiplied before it is mixed in. Under a texel of alpha 0, (1, 1, 1, 0.5)
// gives 0.5 in each channel, and 0.25 at opacity 0.5.
inline constexpr auto textureOpacityPremultiplyBlendAddFragment =
    join(precision, texture, opacity, blendPremultiplied, R"(
void main()
{
  vec4 image = texture2D(QETexture, vTexCoords);
  gl_FragColor = (image * image.a + qePremultiply(QEColor) * (1.0 - image.a)) * QEOpacity;
})");

// Only the colour is premultiplied here; the texel is used as it was sampled.
inline constexpr auto textureOpacityPremultiplyBlendMultiplyFragment =
    join(precision, texture, opacity, blendPremultiplied, R"(
void main()
{
  gl_FragColor = texture2D(QETexture, vTexCoords) * qePremultiply(QEColor) * QEOpacity;
})");

// The sum is formed first, so the opacity fades picture and colour alike.
inline constexpr auto textureOpacityPremultiplyBlendOneFragment =
    join(precision, texture, opacity, blendPremultiplied, R"(
void main()
{
  gl_FragColor = (qePremultiply(QEColor) + texture2D(QETexture, vTexCoords)) * QEOpacity;
})");

// Shines from one point and is spent at another. Where the two leave nothing to divide by, there is no light.
inline constexpr auto textureLightLinearFragment = join(precision, texture, tint, light, R"(
float qeGetLinearPower(vec2 origin, vec2 target)
{
  float reach = distance(origin, target);
  float span = 2.0 * reach - reach * reach;
  if (span == 0.0)
    return 0.0;
  float along = dot(vTexCoords - origin, target - origin) / reach;
  return 1.0 - min(1.0, abs((2.0 * along - along * along) / span));
}

void main()
{
  float power = qeGetLinearPower(QELightFactor.xy, QELightFactor.zw);
  gl_FragColor = qeTint(qeAddLight(texture2D(QETexture, vTexCoords), power));
})");

// QELightFactor holds the centre in xy, the distance where the light is 0 in z and the one where
// it is full in w. With z = 0.5 and w = 0.1, a distance of 0.3 gives t = 0.5 and a power of 0.5.
// The light is added before the tint, so QEColor colours it too.
inline constexpr auto textureLightSpotFragment = join(precision, texture, tint, edge, light, R"(
void main()
{
  float power = qeEdge(QELightFactor.z, QELightFactor.w, distance(vTexCoords, QELightFactor.xy));
  gl_FragColor = qeTint(qeAddLight(texture2D(QETexture, vTexCoords), power));
})");

// One channel of coverage.
inline constexpr auto textureGlyphAtlasFragment = join(precision, texture, opacity, R"(
varying vec4 vColor;

void main()
{
  gl_FragColor = vec4(vColor.rgb, vColor.a * texture2D(QETexture, vTexCoords).r * QEOpacity);
})");

// Glyphs with colours of their own, which take only the text's alpha.
inline constexpr auto textureGlyphAtlasRGBAFragment = join(externalImages, precision, opacity, R"(
varying vec2 vTexCoords;
varying vec4 vColor;
uniform samplerExternalOES QETexture;

void main()
{
  gl_FragColor = texture2D(QETexture, vTexCoords);
  gl_FragColor.a *= vColor.a * QEOpacity;
})");

// The texture piece cannot be used, since it declares QETexture as a sampler2D. The external
// sampler needs the extension line at the very start.
inline constexpr auto videoTextureFragment = join(externalImages, precision, opacity, R"(
varying vec2 vTexCoords;
uniform samplerExternalOES QETexture;

void main()
{
  gl_FragColor = texture2D(QETexture, vTexCoords);
  gl_FragColor.a *= QEOpacity;
})");

// The sampler is called QETextureVideo here, unlike in the video shader. QEColor's alpha counts as
// well: 0.5 with opacity 0.5 leaves a quarter of the texel's alpha.
inline constexpr auto cameraFragment = join(externalImages, precision, opacity, R"(
varying vec2 vTexCoords;
uniform samplerExternalOES QETextureVideo;
uniform vec4 QEColor;

void main()
{
  gl_FragColor = texture2D(QETextureVideo, vTexCoords) * QEColor;
  gl_FragColor.a *= QEOpacity;
})");

// Needs no uniforms: the colour is what the rasterizer interpolates between the vertices.
inline constexpr auto particleColorFragment = join(precision, R"(
varying vec4 v_color;

void main()
{
  gl_FragColor = v_color;
})");

// Draws as the plain colour does, in a text of its own.
inline constexpr auto particleEffectFragment = join(precision, R"(
varying vec4 v_color;

void main()
{
  gl_FragColor = vec4(v_color.rgb, v_color.a);
})");

// Multiplies channel by channel, so unlike qeTint the vertex alpha does not darken the colour. It
// reads v_texCoord, which is why the texture piece is not joined.
inline constexpr auto particleUVFragment = join(precision, R"(
varying vec2 v_texCoord;
varying vec4 v_color;
uniform sampler2D QETexture;

void main()
{
  gl_FragColor = texture2D(QETexture, v_texCoord) * v_color;
})");

} // namespace Mirath::EngineModel::ShaderText
