/*
 * Spells out, as GLSL text, the functions that a generated shader can link, and builds them with
 * makeFunction from a source and, in braces, the names of the helpers it calls. In a source, a
 * marker such as @{QEAmbientLight:vec3} names a uniform and its type; a second use in the same
 * function leaves the type out. The shadow helpers form a chain through textures: qeGetBlurredY
 * blurs the depth and its square in one direction, qeGetBlurred reads that result and blurs it in
 * the other, and qeGetShadowVSM compares a position with the outcome.
 */
#include "shader_generation/glsl_library/helpers.h"

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// A nine-tap blur of the depth moments that `getDepth` reads, in steps of the uniform `pixelSize`.
std::string writeBlur(const std::string& name, const std::string& getDepth, const std::string& pixelSize) {
    // The centre weighs 0.2270270270 and the four pairs below add 2 * 0.3864864865, so the nine
    // weights sum to 1 and an even area keeps its depth.
    std::string source = "vec2 " + name + "(vec2 vTexCoords)\n{\n  vec2 pixel = @{" + pixelSize +
                         ":vec2};\n  vec2 value = " + getDepth + "(vTexCoords) * 0.2270270270;\n";
    const char* const weights[] = {"0.1945945946", "0.1216216216", "0.0540540541", "0.0162162162"};
    int distance = 1;
    for (const char* weight : weights) {
        // Gives "1.0 * pixel" to "4.0 * pixel". The ".0" is needed because GLSL ES 1.00 does not
        // turn an int into a float by itself.
        const std::string offset = std::to_string(distance++) + ".0 * pixel";
        for (const char* direction : {" - ", " + "})
            source += "  value += " + getDepth + "(vTexCoords" + direction + offset + ") * " + weight + ";\n";
    }
    return source + "  return value;\n}";
}

} // namespace

const Function qeProject = makeFunction(R"(vec4 qeProject(mat4 wvp, vec3 pos)
{
  return wvp * vec4(pos, 1.0);
})");

const Function qeProjectIdentity = makeFunction(R"(vec4 qeProjectIdentity(vec3 pos)
{
  return vec4(pos, 1.0);
})");

// The 0.0 in w keeps the matrix's translation out of a direction. The length is left as it comes
// out; qePackNormal normalises.
const Function qeCalculateNormal = makeFunction(R"(vec3 qeCalculateNormal(mat4 world, vec3 normal)
{
  return (world * vec4(normal, 0.0)).xyz;
})");

// Moves the components from [-1, 1] to [0, 1], which a colour can hold: (0, 0, -1) becomes (0.5,
// 0.5, 0.0). qeUnPackNormal reverses this, but not the normalising.
const Function qePackNormal = makeFunction(R"(vec4 qePackNormal(vec3 normal)
{
  return vec4(normalize(normal)*0.5+0.5, 1.0);
})");

const Function qeUnPackNormal = makeFunction(R"(vec3 qeUnPackNormal(vec4 value)
{
  return value.xyz*2.0-1.0;
})");

const Function qeCalculateFrustumRay = makeFunction(R"(vec4 qeCalculateFrustumRay(mat4 imvp, vec3 pos)
{
  vec4 ray = imvp * vec4(pos.x, pos.y, 1.0, 1.0);
  ray.xyz /= ray.w;
  return ray;
})");

const Function qeQuadTextureCoords = makeFunction(R"(vec2 qeQuadTextureCoords(vec3 pos)
{
  return pos.xy*0.5 + 0.5;
})");

// With the corners (0.25, 0.5) and (0.75, 1.0), the coordinates (0.5, 0.5) become (0.5, 0.75).
const Function qeUVwithTextureRect =
    makeFunction(R"(vec2 qeUVwithTextureRect(vec4 textureRect, vec2 textureCoords)
{
  return textureRect.xy + textureCoords * (textureRect.zw - textureRect.xy);
})");

// The image's alpha is multiplied by itself, too: 0.5 over an opaque colour gives 0.25 + 0.5 =
// 0.75.
const Function qeBlendAdd = makeFunction(R"(vec4 qeBlendAdd(vec4 image, vec4 color)
{
  return image * image.a + color * (1.0 - image.a);
})");

const Function qeBlendMultiply = makeFunction(R"(vec4 qeBlendMultiply(vec4 image, vec4 color)
{
  return image * color;
})");

const Function qeBlendOne = makeFunction(R"(vec4 qeBlendOne(vec4 image, vec4 color)
{
  return image + color;
})");

// Written out, since GLSL ES 1.00 has no transpose of its own.
const Function qeTranspose = makeFunction(R"(mat4 qeTranspose(mat4 m)
{
  return mat4(m[0].x, m[1].x, m[2].x, m[3].x,
              m[0].y, m[1].y, m[2].y, m[3].y,
              m[0].z, m[1].z, m[2].z, m[3].z,
              m[0].w, m[1].w, m[2].w, m[3].w);
})");

// Each channel takes the fraction left at its scale, then gives up the part that the next finer
// channel holds, or qeUnpackDepth would count it twice. For 0.501953125, w starts as that value
// and z as fract(128.5) = 0.5; w then loses 0.5 / 256 and becomes 0.5. Unpacking adds 0.5 + 0.5 /
// 256 again. A depth of exactly 1.0 has no fraction and would read back as 0, hence the open end
// of the range.
const Function qePackDepth = makeFunction(R"(vec4 qePackDepth(float depth)
{
  const vec4 bit_shift = vec4(256.0 * 256.0 * 256.0, 256.0 * 256.0, 256.0, 1.0);
  const vec4 bit_mask = vec4(0.0, 1.0 / 256.0, 1.0 / 256.0, 1.0 / 256.0);
  vec4 res = fract(depth * bit_shift);
  res -= res.xxyz * bit_mask;
  return res;
})");

const Function qeUnpackDepth = makeFunction(R"(float qeUnpackDepth(vec4 rgba_depth)
{
  const highp vec4 bit_shift = vec4(1.0 / (256.0 * 256.0 * 256.0), 1.0 / (256.0 * 256.0), 1.0 / 256.0, 1.0);
  highp float depth = dot(rgba_depth, bit_shift);
  return depth;
})");

const Function qeVSPositionFromDepth =
    makeFunction(R"(vec3 qeVSPositionFromDepth(float depth, vec4 vFrustumRay)
{
  return (vec4(vFrustumRay.xyz, 1.0) * depth).xyz;
})");

// The two bounds must differ, since their difference is the divisor. From 0.5 to 1.0, the value
// 0.75 gives 0.5.
const Function qeLinstep = makeFunction(R"(float qeLinstep(float minValue, float maxValue, float v)
{
  return clamp((v - minValue) / (maxValue - minValue), 0.0, 1.0);
})");

// Takes the tail [0, Amount] away and stretches the rest to (0, 1].
const Function qeReduceLightBleeding = makeFunction(R"(float qeReduceLightBleeding(float p_max, float Amount)
{
  return qeLinstep(Amount, 1.0, p_max);
})",
                                                    {"qeLinstep"});

const Function qeGetDepth = makeFunction(R"(vec2 qeGetDepth(in vec2 texCoord)
{
  return vec2(qeUnpackDepth(texture(@{QEDepthBlurredY:sampler2D}, texCoord)),
              qeUnpackDepth(texture(@{QEDepthBlurredSquaredY:sampler2D}, texCoord)));
})",
                                         {"qeUnpackDepth"});

// Squares the depth before the blur. The mean of the squares then differs from the square of the
// mean wherever depths vary, and qeGetShadowVSM takes that difference as the variance.
const Function qeGetDepthY = makeFunction(R"(vec2 qeGetDepthY(in vec2 texCoord)
{
  const highp vec4 bit_shift = vec4(1.0 / (256.0 * 256.0 * 256.0), 1.0 / (256.0 * 256.0), 1.0 / 256.0, 1.0);
  highp float depth = dot(texture(@{QEShadowMap:sampler2D}, texCoord), bit_shift);
  return vec2(depth, depth * depth);
})");

const Function qeGetBlurredY =
    makeFunction(writeBlur("qeGetBlurredY", "qeGetDepthY", "QEPixelSizeY"), {"qeGetDepthY"});

const Function qeGetBlurred =
    makeFunction(writeBlur("qeGetBlurred", "qeGetDepth", "QEPixelSizeX"), {"qeGetDepth"});

// How much light reaches a position in view space. The chance that the light passes is estimated from the
// blurred depth and squared depth of the light's view.
const Function qeGetShadowVSM = makeFunction(R"(float qeGetShadowVSM(vec3 pos)
{
  vec4 pos4w = @{QEViewSceneInversed:mat4} * vec4(pos, 1.0);
  vec4 shadowP = @{QEProjLight:mat4} * @{QEViewLight:mat4} * vec4(pos4w.xyz, 1.0);
  shadowP.xy /= shadowP.w;
  shadowP.xy = (shadowP.xy + 1.0) / 2.0;
  vec2 coord = vec2(shadowP.x, 1.0 - shadowP.y);
  float shadow = qeUnpackDepth(texture(@{QEDepthBlurred:sampler2D}, coord));
  float shadowSq = qeUnpackDepth(texture(@{QEDepthBlurredSquared:sampler2D}, coord));
  float shadowDepth = length(@{QEViewLight} * pos4w) / (@{QEMaxView:float} + 0.000001);
  float mu = shadow;
  float s2 = max(shadowSq - mu * mu, 0.001);
  float pmax = s2 / (s2 + (shadowDepth - mu) * (shadowDepth - mu));
  pmax = qeReduceLightBleeding(pmax, 0.5);
  float bias = 0.0;
  return max(pmax, float(shadowDepth < shadow + bias));
})",
                                             {"qeReduceLightBleeding", "qeUnpackDepth"});

// The ambient part is added outside the shadow, so a fully shadowed surface keeps it. With a
// colour of 0.8, NdotL 0.5, shadow 0.5 and ambient 0.25, a channel becomes 0.2 + 0.2 = 0.4.
const Function qeCalculateShading =
    makeFunction(R"(vec4 qeCalculateShading(vec4 color, vec3 normal, float shadow)
{
  float NdotL = max(0.0, dot(normal, -@{QELightVec:vec3}));
  vec4 value = (color * NdotL) * shadow;
  value += color * vec4(@{QEAmbientLight:vec3}, 1.0);
  value.a = 1.0;
  return value;
})");

// Gives the transpose of the bone's matrix: its stored rows become columns.
const Function qeReconstructBoneMatrix = makeFunction(R"(mat4 qeReconstructBoneMatrix(int index)
{
  int stride = 3 * index;
  return mat4(@{QEMatrixes:vec4[]}[stride], @{QEMatrixes}[stride + 1], @{QEMatrixes}[stride + 2],
              vec4(0.0, 0.0, 0.0, 1.0));
})");

// The weights are used as given, without scaling their sum to 1. A bone of weight 0 is still read,
// so its index has to lie within the array. As a sum of transposes, the result is itself the
// transpose of the blended matrix.
const Function qeCalculateSkinMatrix = makeFunction(R"(mat4 qeCalculateSkinMatrix(vec4 bones, vec4 weights)
{
  return qeReconstructBoneMatrix(int(bones.x)) * weights.x
       + qeReconstructBoneMatrix(int(bones.y)) * weights.y
       + qeReconstructBoneMatrix(int(bones.z)) * weights.z
       + qeReconstructBoneMatrix(int(bones.w)) * weights.w;
})",
                                                    {"qeReconstructBoneMatrix"});

const ShaderGenerator::Uniform QEWorldViewProjection{Type::Mat4, "QEWorldViewProjection"};
const ShaderGenerator::Uniform QEWorld{Type::Mat4, "QEWorld"};
const ShaderGenerator::Uniform QEView{Type::Mat4, "QEView"};

const ShaderGenerator::BuiltinOutVariable gl_Position{Type::Vec4, "gl_Position"};
const ShaderGenerator::BuiltinOutVariable gl_FragColor{Type::Vec4, "gl_FragColor"};

// The two texture2D signatures differ in their sampler type alone.
const std::string texture2DSignature = "vec4 texture2D(sampler2D texture, vec2 uv)";
const std::string externalTexture2DSignature = "vec4 texture2D(samplerExternalOES texture, vec2 uv)";
const std::string textureSignature = "vec4 texture(sampler2D texture, vec2 uv)";
const std::string lengthSignature = "float length(vec4 v)";

} // namespace Mirath::EngineModel::CodeGenerator
