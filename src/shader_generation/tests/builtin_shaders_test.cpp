/*
 * Checks the built-in shader sources by name, by what they declare and by what they compute. The
 * table in interfaces() lists the attributes, varyings and uniforms of each shader; the first
 * tests compare it with the names on offer and with what the driver finds after linking a shader
 * to a partner from writePartner. The later tests run the shaders on fixed inputs: vertex shaders
 * against numbers worked out beforehand, fragment shaders against the same formula in C++. The
 * struct Fragment holds the inputs of the latter and both runs the shader and supplies the parts
 * of the expected colour.
 */
#include "core/math/vector.h"
#include "shader_generation/builtin_programs/shader_sources.h"
#include "testing/shader_bench.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>

namespace Mirath::EngineModel {

namespace {

using Math::Vector2f;
using Math::Vector3f;
using Math::Vector4f;
using zel_testing::ShaderInputs;

// Reports an absent shader by its name and goes on with an empty text, so the caller's own checks
// fail as well.
std::string sourceOf(const std::string& name) {
    const std::string_view source = BuiltinShaderSources::find(name);
    EXPECT_FALSE(source.empty()) << name;
    return std::string(source);
}

// The ending alone decides; whatever does not end in ".vert" is treated as a fragment shader.
bool isVertexShader(std::string_view name) {
    return name.ends_with(".vert");
}

// The declarations that make up what a shader shows to others, separated by commas.
struct ShaderInterface {
    std::string inputs; // attributes or varyings
    std::string uniforms;
    std::string outputs = ""; // varyings
};

using Declarations = std::set<std::string>;

// "vec2 a, vec3 b" becomes {"vec2 a", "vec3 b"}. Skipping white space before each piece removes
// the blank after a comma, and an empty list gives an empty set. The order in which a list is
// written does not matter.
Declarations split(const std::string& list) {
    Declarations declarations;
    std::istringstream stream(list);
    for (std::string declaration; std::getline(stream >> std::ws, declaration, ',');)
        declarations.insert(declaration);
    return declarations;
}

// The least shader that takes or gives every one of the varyings, so that the driver keeps what they need.
std::string writePartner(std::string_view name, const Declarations& varyings) {
    const bool forVertex = isVertexShader(name);
    std::string head = "precision highp float;\n";
    // The partner uses no uniforms, so those found in the linked program belong to the shader
    // under test. A partner vertex shader does have an attribute of its own, "anything", from
    // which it fills its outputs.
    std::string body = forVertex ? "  gl_FragColor = vec4(1.0);\n" : "  gl_Position = anything;\n";
    if (!forVertex)
        head += "attribute vec4 anything;\n";
    for (const std::string& varying : varyings) {
        // Splits at the first blank: "vec2 vTexCoords" gives the type "vec2" and the variable
        // "vTexCoords".
        const std::string type = varying.substr(0, varying.find(' '));
        const std::string variable = varying.substr(type.size() + 1);
        head += "varying " + varying + ";\n";
        // Both forms fit whatever the type is. The dot product of a variable with itself is a
        // float for a float and for a vector alike, and a constructor such as vec2(anything) or
        // float(anything) takes the first components of the vec4.
        body += forVertex ? "  gl_FragColor *= dot(" + variable + ", " + variable + ");\n"
                          : "  " + variable + " = " + type + "(anything);\n";
    }
    return head + "void main()\n{\n" + body + "}\n";
}

// The strings are built once, on the first call, and in this order, since later ones are put
// together from earlier ones. A shader that is added to the sources needs an entry here, or the
// test of the names fails.
const std::map<std::string, ShaderInterface>& interfaces() {
    static const std::string transform = "mat4 QEWorldViewProjection";
    static const std::string texturedMesh = "vec3 QEPositions, vec2 QETextureCoords";
    static const std::string litMesh = texturedMesh + ", vec3 QENormals";
    static const std::string litOutputs = "vec2 vTexCoords, vec3 lightDir, vec3 eyeVec, vec3 eyeSpaceNormal";
    static const std::string fading = "sampler2D QETexture, float QEOpacity";
    static const std::string fadingColor = fading + ", vec4 QEColor";
    static const std::string light = "vec4 QELightColor, vec4 QELightFactor";
    static const std::string page = "sampler2D QETexture, vec4 QEColor, vec4 QETextureRect";
    static const std::string swipedPage = page + ", vec3 QESwipe";
    static const ShaderInterface particles = {texturedMesh + ", vec4 QEColors", transform,
                                              "vec4 v_color, vec2 v_texCoord"};
    static const std::string skin = "vec3 QEPositions, vec4 QEBones, vec4 QEWeights";
    // The test of the vertices lays out three vectors for each bone, so 231 vectors make room for
    // 77 bones.
    static const std::string bones = transform + ", vec4 QEMatrixes[231]";
    static const std::map<std::string, ShaderInterface> table = {
        {"Camera.frag",
         {"vec2 vTexCoords", "samplerExternalOES QETextureVideo, float QEOpacity, vec4 QEColor"}},
        {"Camera.vert",
         {texturedMesh,
          transform + ", vec4 QEVideoRect, vec4 QETextureRect, int QECameraOrientation, int QECameraFace",
          "vec2 vTexCoords"}},
        {"Color.frag", {"", "vec4 QEColor, float QEOpacity"}},
        {"CursorTextureOpacity.frag", {"vec2 vTexCoords", fading}},
        {"Gray.frag", {"", "float QEOpacity"}},
        {"ParticleColor.frag", {"vec4 v_color", ""}},
        {"ParticleColor.vert", particles},
        {"ParticleEffect.frag", {"vec4 v_color", ""}},
        {"ParticleEffect.vert", particles},
        {"ParticleUV.frag", {"vec4 v_color, vec2 v_texCoord", "sampler2D QETexture"}},
        {"ParticleUV.vert", particles},
        {"RectUInvertVTransform.vert", {texturedMesh, transform + ", vec4 QETextureRect", "vec2 vTexCoords"}},
        {"RectUVTransform.vert", {texturedMesh, transform + ", vec4 QETextureRect", "vec2 vTexCoords"}},
        {"ScreenSpace.vert", {"vec2 QEPositions, vec2 QETextureCoords", "", "vec2 vTexCoords"}},
        {"SkeletalAnimationColor.vert", {skin, bones}},
        {"SkeletalAnimationTexture.vert", {skin + ", vec2 QETextureCoords", bones, "vec2 vTexCoords"}},
        {"Texture.frag", {"vec2 vTexCoords", "sampler2D QETexture"}},
        {"TextureGlyphAtlas.frag", {"vec2 vTexCoords, vec4 vColor", fading}},
        {"TextureGlyphAtlas.vert",
         {texturedMesh + ", vec4 QEColors", transform, "vec2 vTexCoords, vec4 vColor"}},
        {"TextureGlyphAtlasRGBA.frag",
         {"vec2 vTexCoords, vec4 vColor", "samplerExternalOES QETexture, float QEOpacity"}},
        {"TextureLightLinear.frag", {"vec2 vTexCoords", "sampler2D QETexture, vec4 QEColor, " + light}},
        {"TextureLightSpot.frag", {"vec2 vTexCoords", "sampler2D QETexture, vec4 QEColor, " + light}},
        {"TextureOpacity.frag", {"vec2 vTexCoords", fading}},
        {"TextureOpacityBlendAdd.frag", {"vec2 vTexCoords", fadingColor}},
        {"TextureOpacityBlendMultiply.frag", {"vec2 vTexCoords", fadingColor}},
        {"TextureOpacityBlendOne.frag", {"vec2 vTexCoords", fadingColor}},
        {"TextureOpacityPremult.frag", {"vec2 vTexCoords", fading}},
        {"TextureOpacityPremultiplyBlendAdd.frag", {"vec2 vTexCoords", fadingColor}},
        {"TextureOpacityPremultiplyBlendMultiply.frag", {"vec2 vTexCoords", fadingColor}},
        {"TextureOpacityPremultiplyBlendOne.frag", {"vec2 vTexCoords", fadingColor}},
        {"TransitionColor.frag", {"", "vec4 QEColor"}},
        {"TransitionColor.vert", {"vec3 QEPositions", transform}},
        {"TransitionLightSpot.frag", {litOutputs, swipedPage + ", " + light}},
        {"TransitionShadow.frag", {litOutputs, "sampler2D QETexture, vec4 QEColor"}},
        {"TransitionShining.frag", {litOutputs, swipedPage + ", " + light}},
        {"TransitionSwipeHorizontal.frag", {litOutputs, swipedPage}},
        {"TransitionSwipeRadial.frag", {litOutputs, swipedPage}},
        {"TransitionSwipeVertical.frag", {litOutputs, swipedPage}},
        {"TransitionSwipe_PTE.frag",
         {litOutputs + ", float vTexCoords_y", "sampler2D QETexture, vec4 QEColor, vec3 QESwipe"}},
        {"TransitionUV.frag", {"vec2 vTexCoords", page}},
        {"TransitionUV.vert", {texturedMesh, transform, "vec2 vTexCoords"}},
        {"TransitionUV3D.frag", {litOutputs, page + ", float QEShininess"}},
        {"TransitionUV3D.vert", {litMesh, transform, litOutputs}},
        {"TransitionUV3DTrColor.frag", {litOutputs + ", vec4 vColour", page + ", float QEShininess"}},
        {"TransitionUV3DTrColor.vert",
         {litMesh + ", vec4 QEColors", transform, litOutputs + ", vec4 vColour"}},
        {"TransitionUV3D_PTE.frag", {litOutputs, "sampler2D QETexture, vec4 QEColor, float QEShininess"}},
        {"TransitionUV3D_PTE.vert",
         {litMesh, transform + ", vec4 QETextureRect", litOutputs + ", float vTexCoords_y"}},
        {"TransitionUV_Premult.frag", {"vec2 vTexCoords", page}},
        {"TransitionWave.frag",
         {litOutputs, "sampler2D QETexture, vec4 QEColor, float QETime, float QERatio, vec2 QECenter, vec2 "
                      "QEWidgetRatio"}},
        {"TransitionWizzle.frag", {litOutputs, swipedPage + ", float QETime, vec3 QEWizzle"}},
        {"VideoTexture.frag", {"vec2 vTexCoords", "samplerExternalOES QETexture, float QEOpacity"}},
        {"VideoTexture.vert", {texturedMesh, transform + ", vec4 QEVideoTextureRect", "vec2 vTexCoords"}},
        {"WorldViewProjection.vert", {"vec3 QEPositions", transform}},
    };
    return table;
}

} // namespace

TEST(BuiltinShaders, AreFoundByTheirExactNames) {
    std::vector<std::string_view> names;
    std::set<std::string_view> texts;
    for (const auto& [name, source] : BuiltinShaderSources::getEntries()) {
        names.push_back(name);
        texts.insert(source);
        EXPECT_EQ(BuiltinShaderSources::find(name), source);
    }
    std::vector<std::string_view> expected;
    for (const auto& [name, unused] : interfaces())
        expected.push_back(name);
    // Compares the order, too: the sources have to be listed in the byte order by which the map
    // sorts. "TransitionUV3DTrColor.frag" thus comes before "TransitionUV3D_PTE.frag", because 'T'
    // is less than '_'.
    EXPECT_EQ(names, expected);

    // Names in one group have the same text, letter for letter.
    const std::vector<std::vector<std::string>> sharing = {
        {"ParticleColor.vert", "ParticleEffect.vert", "ParticleUV.vert"},
        {"TextureOpacity.frag", "CursorTextureOpacity.frag"},
        {"TransitionUV.frag", "TransitionUV_Premult.frag"},
        {"WorldViewProjection.vert", "TransitionColor.vert"}};
    std::size_t shared = 0;
    for (const auto& group : sharing) {
        for (const std::string& name : group)
            EXPECT_EQ(sourceOf(name), sourceOf(group.front()));
        // Counts the texts that sharing saves: 2 + 1 + 1 + 1 = 5. The number of different texts
        // must be smaller than that of the names by exactly this, so two shaders that become equal
        // without being listed fail the check.
        shared += group.size() - 1;
    }
    EXPECT_EQ(texts.size(), names.size() - shared);

    using namespace std::string_view_literals;
    // Near misses: another case, no ending, a null character behind a right name, nothing at all,
    // and names without a source. The suffix sv matters for the third, as it keeps the null within
    // the view and makes it 12 characters long.
    for (const std::string_view name : {"camera.frag"sv, "Camera"sv, "Camera.frag\0"sv, ""sv,
                                        "TextureLinearLight.frag"sv, "Magnifier.vert"sv})
        EXPECT_TRUE(BuiltinShaderSources::find(name).empty()) << name;
}

TEST(BuiltinShaders, BeginWithTheirPrecisionAndEndWithoutALine) {
    // GLSL ES gives fragment shaders no default precision for floats, and an OpenGL ES 2.0 device
    // need not offer highp there, hence the choice.
    const std::string precision = "#ifdef GL_ES\n#ifdef GL_FRAGMENT_PRECISION_HIGH\nprecision highp float;\n"
                                  "#else\nprecision mediump float;\n#endif\n#endif\n";
    // GLSL demands that #extension stands before anything but preprocessor lines, so it has to
    // precede the precision statement.
    const std::string extension = "#extension GL_OES_EGL_image_external : require\n";
    for (const auto& [name, source] : BuiltinShaderSources::getEntries()) {
        const bool external = source.find("samplerExternalOES") != std::string_view::npos;
        EXPECT_TRUE(source.starts_with(external ? extension + precision : precision)) << name;
        EXPECT_EQ(source.back(), '}') << name;
    }
}

TEST(BuiltinShaders, UseWhatTheEngineBindsByName) {
    for (const auto& [name, shader] : interfaces()) {
        SCOPED_TRACE(name);
        const std::string source = sourceOf(name);
        const bool vertex = isVertexShader(name);
        const auto stage = vertex ? zel_testing::ShaderStage::Vertex : zel_testing::ShaderStage::Fragment;
        EXPECT_EQ(zel_testing::findShaderErrors(stage, source), "");

        // Built from the table and not from the source: a varying that the table lists with a
        // wrong type does not match at linking.
        const std::string partner = writePartner(name, split(vertex ? shader.outputs : shader.inputs));
        const zel_testing::ProgramInterface found = vertex ? zel_testing::findInterface(source, partner)
                                                           : zel_testing::findInterface(partner, source);
        // The sets must be equal, with types and array lengths, so a uniform too many fails like
        // one too few.
        EXPECT_EQ(found.uniforms, split(shader.uniforms));
        // For a fragment shader, the attribute found would be that of the partner.
        if (vertex) {
            EXPECT_EQ(found.attributes, split(shader.inputs));
        }
    }
}

TEST(BuiltinShaders, PlaceVerticesAndTheirTextures) {
    struct Case {
        std::string name;
        std::string output;
        // Outputs with fewer than four components leave the rest at zero, which is compared as
        // well.
        std::array<float, 4> expected;
        // These two choose how Camera.vert turns the picture. The expected numbers follow from
        // applying QETextureRect, which gives (0.2, 0.65), and then QEVideoRect, which gives (0.3,
        // 0.43). Orientation 0 yields (x, 1 - y) = (0.3, 0.57) for both faces; orientation 1
        // yields (1 - y, 1 - x) = (0.57, 0.7) for face 0 and (y, x) = (0.43, 0.3) for face 1.
        float orientation = 0;
        float face = 0;
    };
    // QETextureRect is read in two ways. For RectUVTransform.vert it holds two corners: 0.1 + 0.25
    // * (0.5 - 0.1) = 0.2 and 0.5 + 0.75 * (0.7 - 0.5) = 0.65. For TransitionUV3D_PTE.vert it
    // holds a corner and a size: 0.1 + 0.25 * 0.5 = 0.225 and 0.5 + 0.75 * 0.7 = 1.025. The
    // inverted shader and the video one use 1 - 0.75 for the second coordinate.
    const Case cases[] = {
        {"RectUVTransform.vert", "vTexCoords", {0.2f, 0.65f}},
        {"RectUInvertVTransform.vert", "vTexCoords", {0.2f, 0.55f}},
        {"VideoTexture.vert", "vTexCoords", {0.35f, 0.35f}},
        {"TransitionUV3D_PTE.vert", "vTexCoords", {0.225f, 1.025f}},
        {"TransitionUV3D_PTE.vert", "vTexCoords_y", {0.75f}},
        {"TransitionUV3D_PTE.vert", "lightDir", {0.025f, 0.025f, 0.9994f}},
        {"TransitionUV3D.vert", "eyeVec", {-0.7071f, 0, -0.7071f}},
        {"TransitionUV3D.vert", "eyeSpaceNormal", {0.5f, 3, -2}},
        {"Camera.vert", "vTexCoords", {0.3f, 0.57f}, 0, 0},
        {"Camera.vert", "vTexCoords", {0.3f, 0.57f}, 0, 1},
        {"Camera.vert", "vTexCoords", {0.57f, 0.7f}, 1, 0},
        {"Camera.vert", "vTexCoords", {0.43f, 0.3f}, 1, 1},
        {"Camera.vert", "gl_Position", {9, 2, 3, 1}},
        {"ScreenSpace.vert", "gl_Position", {1, 2, 0, 1}},
        // Half of a bone that turns and moves, and a quarter of one that only moves: the weights stay as
        // given.
        {"SkeletalAnimationTexture.vert", "gl_Position", {29.5f, 11, 17.25f, 0.75f}},
        {"SkeletalAnimationColor.vert", "gl_Position", {29.5f, 11, 17.25f, 0.75f}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name + " " + test.output);
        // Matrices are given by columns, so (1, 2, 3) lands at x = 1 + 2 * 2 + 4 = 9. Bones are
        // given by rows. Bone 1 takes the position to (8, 21, 33), and bone 2, from the index 2.75
        // cut to 2, to (2, 2, 3). Weighted by 0.5 and 0.25 they add up to (4.5, 11, 17.25, 0.75),
        // and x becomes 4.5 + 2 * 11 + 4 * 0.75 = 29.5. Bone 0 is full of nines, which would show
        // if its zero weights were ignored.
        const ShaderInputs inputs = {
            {},
            {{"QEWorldViewProjection", {1, 0, 0, 0, 2, 1, 0, 0, 0, 0, 1, 0, 4, 0, 0, 1}},
             {"QETextureRect", {0.1f, 0.5f, 0.5f, 0.7f}},
             {"QEVideoTextureRect", {0.3f, 0.2f, 0.5f, 0.8f}},
             {"QEVideoRect", {0.2f, 0.3f, 0.7f, 0.5f}},
             {"QECameraOrientation", {test.orientation}},
             {"QECameraFace", {test.face}},
             {"QEMatrixes", {9, 9,  9, 9, 9, 9,  9, 9, 9, 9, 9, 9, 0, -1, 0, 10, 1, 0,
                             0, 20, 0, 0, 1, 30, 1, 0, 0, 1, 0, 1, 0, 0,  0, 0,  1, 0}}},
            {{"QEPositions", {1, 2, 3}},
             {"QETextureCoords", {0.25f, 0.75f}},
             {"QENormals", {0.5f, 3, -2}},
             {"QEBones", {1, 2.75f, 0, 0}},
             {"QEWeights", {0.5f, 0.25f, 0, 0}}}};
        const auto value = zel_testing::runVertexShader(sourceOf(test.name), test.output, inputs);
        for (int i = 0; i < 4; ++i)
            EXPECT_NEAR(value[i], test.expected[i], 1e-5) << "component " << i;
    }
}

namespace {

Vector4f scaleRgb(Vector4f color, float factor) {
    return {color.x * factor, color.y * factor, color.z * factor, color.w};
}

Vector4f scaleAlpha(Vector4f color, float factor) {
    return {color.x, color.y, color.z, color.w * factor};
}

// (0.5, 0.25, 0.75, 0.6) becomes (0.3, 0.15, 0.45, 0.6); alpha itself stays.
Vector4f premultiply(Vector4f color) {
    return scaleRgb(color, color.w);
}

// Written out so that it also works with `from` above `to`, where GLSL leaves its own smoothstep
// undefined: from 0.5 to 0.1, the point 0.3 gives t = 0.5 and the result 0.5. With equal edges, a
// point beside them gives 0 or 1, but a point exactly on them gives no number, so expected colours
// for that case are written without this function.
float smoothStep(float from, float to, float point) {
    const float t = std::min(std::max((point - from) / (to - from), 0.0f), 1.0f);
    return t * t * (3 - 2 * t);
}

// Everything that a fragment shader can ask for. The pictures are see-through and nowhere symmetric.
struct Fragment {
    Vector2f point{0.3f, 0.8f};
    // Differs from point.y, so a shader that reads the wrong varying gives another colour.
    float pointY = 0.6f;
    Vector4f vertexColor{0.9f, 0.4f, 0.2f, 0.7f};
    Vector3f normal{0.1f, 0.2f, -0.4f};
    Vector4f color{0.5f, 0.25f, 0.75f, 0.6f};
    // A corner and a size, as rectPoint reads it: the point (0.3, 0.8) becomes (0.25 + 0.3 * 0.5,
    // 0.25 + 0.8 * 0.5) = (0.4, 0.65).
    Vector4f rect{0.25f, 0.25f, 0.5f, 0.5f};
    float opacity = 0.35f;
    float shininess = 0.3f;
    // The start of the edge, its width, and 0 or 1 for which side of it is visible.
    Vector3f swipe{0.1f, 0.8f, 0};
    Vector4f lightColor{0.3f, 0.6f, 0.1f, 0.8f};
    // Its meaning depends on the shader. The spots and the shining take xy as the light's place
    // and zw as the distances between which it changes; the linear light takes xy and zw as the
    // two ends of a line.
    Vector4f lightFactor{0.2f, 0.1f, 0.5f, 1.3f};
    float time = 0.7f;
    float ratio = 5;
    Vector2f center{0.4f, 0.3f};
    Vector2f widgetRatio{1, 2};
    Vector3f wizzle{3, 0.2f, 9};
    std::vector<float> texels = makeTexels();

    static constexpr int size = 8;

    // Red tells the column, green the row, and blue differs for each of the 64 texels, so a read
    // from the wrong place shows. Alpha runs from 4 / 48 to 39 / 48 and is neither 0 nor 1, so a
    // missing or doubled multiplication by it shows as well.
    static std::vector<float> makeTexels() {
        std::vector<float> texels;
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x)
                texels.insert(texels.end(), {(x + 1) / 9.0f, (y + 1) / 10.0f, (x * size + y) / 64.0f,
                                             (2 * x + 3 * y + 4) / 48.0f});
        return texels;
    }

    // Reads the nearest texel, without filtering, and clamps at the borders. The point (0.3, 0.8)
    // falls into column floor(2.4) = 2 and row floor(6.4) = 6; a coordinate of 1 would give 8 and
    // is brought back to 7.
    Vector4f texel(Vector2f at) const {
        const auto index = [](float coordinate) {
            return std::min(std::max(static_cast<int>(std::floor(coordinate * size)), 0), size - 1);
        };
        const float* const first = &texels[(index(at.y) * size + index(at.x)) * 4];
        return {first[0], first[1], first[2], first[3]};
    }
    Vector4f texel() const { return texel(point); }
    Vector2f rectPoint() const { return Vector2f(rect.x, rect.y) + point * Vector2f(rect.z, rect.w); }
    Vector4f rectTexel() const { return texel(rectPoint()); }
    // The colour's alpha scales all four components, whereas its red, green and blue affect just
    // their own.
    Vector4f tint(Vector4f texel) const { return texel * Vector4f(color.x, color.y, color.z, 1) * color.w; }
    // With z = 0 this is the curve itself, with z = 1 it is one minus the curve.
    float swipeAt(float at) const { return std::abs(swipe.z - smoothStep(swipe.x, swipe.x + swipe.y, at)); }
    // `dy` moves the light up or down; the shining shader has one spot a whole unit to either
    // side.
    float distanceToLight(float dy = 0) const {
        return length(point - Vector2f(lightFactor.x, lightFactor.y + dy));
    }
    // The light counts as much as the texel is opaque. The 0 in the last place leaves the texel's
    // alpha as it was.
    Vector4f addLight(Vector4f texel, float power) const {
        const float factor = power * lightColor.w * texel.w;
        return texel + Vector4f(lightColor.x, lightColor.y, lightColor.z, 0) * factor;
    }

    std::array<float, 4> run(const std::string& name) const {
        const auto list = [](const auto& vector) {
            return std::vector<float>(vector.data(), vector.data() + vector.size());
        };
        const zel_testing::ShaderTexture picture{size, size, texels};
        // Every shader gets the whole set, of which it declares a part. The picture goes by both
        // sampler names. With eyeVec and lightDir at zero, the lit pages are expected to show 0.4
        // times their texel, whatever the normal.
        const ShaderInputs inputs = {{{"QETexture", picture}, {"QETextureVideo", picture}},
                                     {{"QEColor", list(color)},
                                      {"QETextureRect", list(rect)},
                                      {"QEOpacity", {opacity}},
                                      {"QEShininess", {shininess}},
                                      {"QESwipe", list(swipe)},
                                      {"QELightColor", list(lightColor)},
                                      {"QELightFactor", list(lightFactor)},
                                      {"QETime", {time}},
                                      {"QERatio", {ratio}},
                                      {"QECenter", list(center)},
                                      {"QEWidgetRatio", list(widgetRatio)},
                                      {"QEWizzle", list(wizzle)}},
                                     {{"vTexCoords", list(point)},
                                      {"v_texCoord", list(point)},
                                      {"vTexCoords_y", {pointY}},
                                      {"vColor", list(vertexColor)},
                                      {"v_color", list(vertexColor)},
                                      {"vColour", list(vertexColor)},
                                      {"eyeSpaceNormal", list(normal)},
                                      {"eyeVec", {0, 0, 0}},
                                      {"lightDir", {0, 0, 0}}}};
        // An ordinary texture stands in for the images of other producers.
        std::string source = sourceOf(name);
        const std::string external = "samplerExternalOES";
        // Replaces the first occurrence, which suffices for a shader with a single external
        // sampler. The #extension line stays.
        if (const auto position = source.find(external); position != std::string::npos)
            source.replace(position, external.size(), "sampler2D");
        return zel_testing::runFragmentShader(source, inputs);
    }
};

// Shaders may read textures with half precision.
void expectColor(const std::array<float, 4>& color, const Vector4f& expected) {
    for (int i = 0; i < 4; ++i)
        EXPECT_NEAR(color[i], expected[i], 1e-3) << "component " << i;
}

} // namespace

TEST(BuiltinShaders, ColorLayers) {
    // The lambdas capture nothing and so convert to plain function pointers. Each states the whole
    // colour for its shader, alpha included.
    const std::pair<std::string, Vector4f (*)(const Fragment&)> cases[] = {
        {"Gray.frag", [](const Fragment& f) { return Vector4f(0.5f, 0.5f, 0.5f, f.opacity); }},
        {"Color.frag", [](const Fragment& f) { return scaleAlpha(f.color, f.opacity); }},
        {"Texture.frag", [](const Fragment& f) { return f.texel(); }},
        {"TextureOpacity.frag", [](const Fragment& f) { return scaleAlpha(f.texel(), f.opacity); }},
        {"TextureOpacityPremult.frag", [](const Fragment& f) { return f.texel() * f.opacity; }},
        {"VideoTexture.frag", [](const Fragment& f) { return scaleAlpha(f.texel(), f.opacity); }},
        {"Camera.frag", [](const Fragment& f) { return scaleAlpha(f.texel() * f.color, f.opacity); }},
        {"ParticleColor.frag", [](const Fragment& f) { return f.vertexColor; }},
        {"ParticleEffect.frag", [](const Fragment& f) { return f.vertexColor; }},
        {"ParticleUV.frag", [](const Fragment& f) { return f.texel() * f.vertexColor; }},
        {"TextureGlyphAtlas.frag",
         [](const Fragment& f) { return scaleAlpha(f.vertexColor, f.texel().x * f.opacity); }},
        {"TextureGlyphAtlasRGBA.frag",
         [](const Fragment& f) { return scaleAlpha(f.texel(), f.vertexColor.w * f.opacity); }},
        {"TextureOpacityBlendAdd.frag",
         [](const Fragment& f) {
             const Vector4f image = f.texel();
             return scaleAlpha(image * image.w + f.color * (1 - image.w), f.opacity);
         }},
        {"TextureOpacityBlendMultiply.frag",
         [](const Fragment& f) { return scaleAlpha(f.texel() * f.color, f.opacity); }},
        {"TextureOpacityBlendOne.frag",
         [](const Fragment& f) { return scaleAlpha(f.texel() + f.color, f.opacity); }},
        {"TextureOpacityPremultiplyBlendAdd.frag",
         [](const Fragment& f) {
             const Vector4f image = f.texel();
             // Here the opacity scales all four components, unlike in the plain variant above,
             // where it scales alpha alone.
             return (image * image.w + premultiply(f.color) * (1 - image.w)) * f.opacity;
         }},
        {"TextureOpacityPremultiplyBlendMultiply.frag",
         [](const Fragment& f) { return f.texel() * premultiply(f.color) * f.opacity; }},
        {"TextureOpacityPremultiplyBlendOne.frag",
         [](const Fragment& f) { return (f.texel() + premultiply(f.color)) * f.opacity; }},
        {"TextureLightLinear.frag",
         [](const Fragment& f) {
             const Vector2f origin(f.lightFactor.x, f.lightFactor.y);
             const Vector2f ray = Vector2f(f.lightFactor.z, f.lightFactor.w) - origin;
             const float m = length(ray);
             // How far the point lies along the line. The light has its full power at the origin,
             // d = 0, and none at the far end, d = m. With the default values, m is about 1.237
             // and d about 0.703, which leaves a power of about 0.034.
             const float d = dot(f.point - origin, ray) / m;
             return f.tint(f.addLight(f.texel(), 1 - std::abs((2 * d - d * d) / (2 * m - m * m))));
         }},
        {"TextureLightSpot.frag",
         [](const Fragment& f) {
             // With z below w the light grows with the distance: at 0.707, between 0.5 and 1.3,
             // the power is about 0.17.
             const float power = smoothStep(f.lightFactor.z, f.lightFactor.w, f.distanceToLight());
             return f.tint(f.addLight(f.texel(), power));
         }},
    };
    const Fragment fragment;
    for (const auto& [name, expected] : cases) {
        SCOPED_TRACE(name);
        expectColor(fragment.run(name), expected(fragment));
    }
}

TEST(BuiltinShaders, ColorPages) {
    const std::pair<std::string, Vector4f (*)(const Fragment&)> cases[] = {
        {"TransitionColor.frag", [](const Fragment& f) { return premultiply(f.color); }},
        {"TransitionUV.frag", [](const Fragment& f) { return f.tint(f.rectTexel()); }},
        {"TransitionUV3D.frag", [](const Fragment& f) { return f.tint(scaleRgb(f.rectTexel(), 0.4f)); }},
        {"TransitionUV3DTrColor.frag",
         [](const Fragment& f) {
             // The vertex colour is premultiplied before it tints, so its alpha darkens the page
             // too.
             return f.tint(scaleRgb(f.rectTexel(), 0.4f) * premultiply(f.vertexColor));
         }},
        {"TransitionUV3D_PTE.frag",
         [](const Fragment& f) { return f.tint(scaleRgb(f.texel(), 0.4f * f.texel().w)); }},
        {"TransitionSwipeHorizontal.frag",
         [](const Fragment& f) { return f.tint(f.rectTexel()) * f.swipeAt(f.point.x); }},
        {"TransitionSwipeVertical.frag",
         [](const Fragment& f) { return f.tint(f.rectTexel()) * f.swipeAt(f.point.y); }},
        {"TransitionSwipeRadial.frag",
         [](const Fragment& f) {
             // The swipe scales the alpha alone here, while the straight swipes scale the whole
             // colour.
             return f.tint(scaleAlpha(f.rectTexel(), f.swipeAt(length(f.point - Vector2f(0.5f, 0.5f)))));
         }},
        {"TransitionSwipe_PTE.frag",
         [](const Fragment& f) { return f.tint(f.texel()) * f.swipeAt(f.pointY); }},
        {"TransitionLightSpot.frag",
         [](const Fragment& f) {
             const float power = smoothStep(f.lightFactor.z, f.lightFactor.w, f.distanceToLight());
             return f.tint(f.addLight(f.rectTexel(), power)) * f.swipeAt(f.point.x);
         }},
        {"TransitionShining.frag",
         [](const Fragment& f) {
             const float near = f.lightFactor.z;
             const float far = f.lightFactor.w;
             // An upright strip around the light's x, 0.12 times as wide as the spots. Its
             // strength at a distance of 0.1 is about 0.38, between the edges 0.06 and 0.156.
             const float beam = smoothStep(0.12f * near, 0.12f * far, std::abs(f.point.x - f.lightFactor.x));
             // The sum is not clamped. By default the first spot gives 1, the second 0 and the
             // beam about 0.075, together more than full power.
             const float power = smoothStep(near, far, f.distanceToLight(-1)) +
                                 smoothStep(near, far, f.distanceToLight(1)) + beam * 0.2f;
             return f.tint(f.addLight(f.rectTexel(), power)) * f.swipeAt(f.point.x);
         }},
        {"TransitionWizzle.frag",
         [](const Fragment& f) {
             const Vector2f r = f.rectPoint();
             // Displaces within the page's rectangle: (0.4, 0.65) moves to about (0.589, 0.474).
             // The swipe below goes by the point before the displacement.
             const Vector2f displaced(r.x + std::sin(f.time + r.x * f.wizzle.x) * f.wizzle.y,
                                      r.y + std::cos(f.time + r.y * f.wizzle.x) * f.wizzle.y);
             return f.tint(f.texel(displaced)) * f.swipeAt(f.point.y);
         }},
        {"TransitionWave.frag",
         [](const Fragment& f) {
             const Vector2f ray = f.point - f.center;
             // Rings around the centre that move outwards with time. By default the wave is about
             // -0.148, so the texel is read closer to the centre, at about (0.329, 0.510).
             const float wave = std::cos(length(ray) * 12 - f.time * 4) * 0.03f * f.ratio;
             return f.tint(f.texel(f.point + ray / length(ray) * wave * f.widgetRatio));
         }},
    };
    const Fragment fragment;
    for (const auto& [name, expected] : cases) {
        SCOPED_TRACE(name);
        expectColor(fragment.run(name), expected(fragment));
    }
}

TEST(BuiltinShaders, SwipeOverEdgesOfAnyWidth) {
    struct Case {
        Vector3f swipe;
        float at;
        // Given as a number and not computed by swipeAt, which has no value for a point exactly on
        // an edge without width.
        float visible;
    };
    // A negative width turns the edge round: from 0.7 to 0.3, the point 0.4 gives t = 0.75 and
    // 0.75 * 0.75 * (3 - 1.5) = 0.84375. With no width at all the page changes at once, and a
    // point right on the edge at 0 counts as visible.
    const Case cases[] = {
        {{0.3f, 0.2f, 0}, 0.25f, 0}, {{0.3f, 0.2f, 0}, 0.55f, 1},
        {{0.3f, 0.2f, 1}, 0.25f, 1}, {{0.3f, 0.2f, 1}, 0.55f, 0},
        {{0, 0, 0}, 0.001f, 1},      {{0, 0, 0}, 0, 1}, // the page that stays
        {{1, 0, 1}, 0.999f, 1},      {{0.5f, 0, 0}, 0.4f, 0},
        {{0.5f, 0, 0}, 0.6f, 1},     {{0.7f, -0.4f, 0}, 0.4f, 0.84375f},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(testing::Message() << test.swipe.x << ", " << test.swipe.y << " at " << test.at);
        Fragment fragment;
        fragment.swipe = test.swipe;
        fragment.point = {test.at, 0.8f};
        expectColor(fragment.run("TransitionSwipeHorizontal.frag"),
                    fragment.tint(fragment.rectTexel()) * test.visible);
    }
}

TEST(BuiltinShaders, AddNoLightWhereThereIsNone) {
    // The linear cases are those where the divisor 2 * m - m * m becomes zero: a line without
    // length, and one of length 2. In the first spot case the point is 0.1 away, nearer than both
    // distances; in the second it is 0.7 away, beyond both while the light fades from 0.5 to 0.2.
    const std::pair<std::string, Vector4f> cases[] = {
        {"TextureLightLinear.frag", {0.2f, 0.1f, 0.2f, 0.1f}},
        {"TextureLightLinear.frag", {0.5f, -1, 0.5f, 1}},
        {"TextureLightSpot.frag", {0.3f, 0.7f, 0.3f, 0.3f}},
        {"TextureLightSpot.frag", {0.3f, 0.1f, 0.5f, 0.2f}}, // fades outwards
    };
    for (const auto& [name, factor] : cases) {
        SCOPED_TRACE(name);
        Fragment fragment;
        fragment.lightFactor = factor;
        expectColor(fragment.run(name), fragment.tint(fragment.texel()));
    }
    Fragment fragment;
    // The point lies in the middle of a beam without width, and the spots have no extent either.
    // The expected colour therefore leaves the light out altogether and keeps the tint and the
    // swipe.
    fragment.lightFactor = {0.3f, 0.8f, 0, 0};
    expectColor(fragment.run("TransitionShining.frag"),
                fragment.tint(fragment.rectTexel()) * fragment.swipeAt(fragment.point.x));
}

TEST(BuiltinShaders, ShineWithAFifthOfTheLightInTheBeam) {
    Fragment fragment;
    // White and opaque, so that the tint changes nothing and the light adds its bare power times
    // the texel's alpha.
    fragment.color = fragment.lightColor = {1, 1, 1, 1};
    fragment.swipe = {0, 0, 0};
    // The distances fall from 0.9 to 0.1, so the light fades outwards. Both spots are 1 away and
    // give nothing; the beam has its full strength at distance 0, which leaves the factor 0.2.
    fragment.lightFactor = {fragment.point.x, fragment.point.y, 0.9f, 0.1f}; // the two spots are out of reach
    expectColor(fragment.run("TransitionShining.frag"), fragment.addLight(fragment.rectTexel(), 0.2f));
}

TEST(BuiltinShaders, EndPagesAtTheirEdges) {
    Fragment fragment;
    // Stops the wave, so the texel comes from the point itself, for this and the following checks.
    fragment.ratio = 0;
    // The corner itself still belongs to the page; a point at 1.001 no longer does.
    fragment.point = {1, 0};
    expectColor(fragment.run("TransitionWave.frag"), fragment.tint(fragment.texel()));
    fragment.point = {1.001f, 0.5f};
    expectColor(fragment.run("TransitionWave.frag"), {});

    // The shadow's colour comes from the texel in the corner, wherever the point is, and the
    // colour's alpha counts twice: once in tint and once more here.
    const Vector4f shadow = fragment.tint(fragment.texel({0.01f, 0.01f})) * fragment.color.w;
    const std::pair<Vector2f, float> depths[] = {
        {{0.005f, 0.5f}, 0.25f}, {{0.3f, 0.985f}, 0.75f}, {{0.3f, 0.97f}, 0}};
    // Just the depth of the shadow differs between the points: a quarter close to the left edge,
    // three quarters at y = 0.985 and nothing at y = 0.97.
    for (const auto& [point, depth] : depths) {
        fragment.point = point;
        expectColor(fragment.run("TransitionShadow.frag"), shadow * depth);
    }
}

} // namespace Mirath::EngineModel
