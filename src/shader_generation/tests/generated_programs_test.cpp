/*
 * Checks the shader texts that generateShaders writes for chosen sets of features, without running
 * a program. Hand-written lists are compared with the assignments in `main`, with the inputs that
 * findInterface reports and with the declared output locations. The last test walks through the
 * descriptors instead, drops those that isDistinct rejects, and compiles and links the rest. A
 * change of wording therefore shows in the lists, and a text that is no longer valid GLSL shows in
 * the last test.
 */
#include "shader_generation/generated_programs/program_writer.h"
#include "shader_generation/tests/program_inputs.h"
#include "testing/shader_bench.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace Mirath::UIEngine {

namespace {

using namespace EngineModel;
using Features = CachedProgramGenerator::Features;

using Lines = std::vector<std::string>;

// The assignments of `main`.
Lines listStatements(const std::string& source) {
    Lines statements;
    // Cutting here keeps initialised declarations before `main` out of the list. Without a `main`,
    // find gives npos and substr throws std::out_of_range.
    std::istringstream stream(source.substr(source.find("void main()")));
    // Drops two characters of indent and the closing semicolon: "  a = b;" has 8 characters, so
    // substr(2, 5) gives "a = b".
    for (std::string line; std::getline(stream, line);)
        if (line.find('=') != std::string::npos)
            statements.push_back(line.substr(2, line.size() - 3));
    return statements;
}

// The first list is taken by value, so the shared pieces of the test below stay unchanged when
// joined.
Lines operator+(Lines first, const Lines& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

} // namespace

// Several cases mix features to fix which one wins. Without hasTextureCoords a texture isn't
// sampled, even when hasTexture is set. hasMaxView alone gives the depth program although hasZFar
// and hasPixelSizeX are set too. With hasInvMVPMatrix and both pixel sizes, lighting and the two
// blurs are written one after the other into the same `main`.
TEST(GeneratedPrograms, DoWhatTheirFeaturesSay) {
    const Lines begin = {"finalTransform = QEWorldViewProjection"};
    const Lines skin = begin + Lines{"skin = qeTranspose(qeCalculateSkinMatrix(QEBones, QEWeights))",
                                     "finalTransform *= skin"};
    const Lines end = {"gl_Position = qeProject(finalTransform, QEPositions)"};
    const Lines view = {"wv = QEView", "wv *= QEWorld"};
    const Lines viewPosition = {"viewPos = qeProject(wv, QEPositions)"};
    const Lines quad = {"vTextureCoords = qeQuadTextureCoords(QEPositions)",
                        "gl_Position = qeProjectIdentity(QEPositions)"};
    // Each step feeds a later one: depth gives pos, pos gives the shadow factor s, and the last
    // line shades with s, the colour and the normal.
    const Lines lighting = {"colorTex = texture(QEColorMap, vTextureCoords)",
                            "normal = qeUnPackNormal(texture(QENormalMap, vTextureCoords))",
                            "depth = qeUnpackDepth(texture(QEDepthMap, vTextureCoords))",
                            "pos = qeVSPositionFromDepth(depth, vFrustumRay)",
                            "s = qeGetShadowVSM(pos)",
                            "my_FragColor = qeCalculateShading(colorTex, normal, s)"};
    const Lines pack = {"my_FragData0 = qePackDepth(value.x)", "my_FragData1 = qePackDepth(value.y)"};
    const Lines blurY = Lines{"value = qeGetBlurredY(vTextureCoords)"} + pack;
    const Lines blurX = Lines{"value = qeGetBlurred(vTextureCoords)"} + pack;
    const struct {
        Features features;
        Lines vertex;
        Lines fragment;
    } cases[] = {
        {{}, begin + end, {}},
        {{.premultiplied = true, .hasTexture = true, .hasTextureRect = true}, begin + end, {}},
        {{.hasOpacity = true}, begin + end, {"gl_FragColor.a *= QEOpacity"}},
        {{.premultiplied = true,
          .blendMode = 1,
          .hasTexture = true,
          .hasExternalTexture = true,
          .hasTextureRect = true,
          .hasTextureCoords = true,
          .hasColor = true,
          .hasOpacity = true,
          .hasSkinning = true},
         skin + Lines{"vTextureCoords = qeUVwithTextureRect(QETextureRect, QETextureCoords)"} + end,
         {"constantColor = QEColor", "constantColor.rgb *= constantColor.a",
          "textureColor = texture2D(QETexture, vTextureCoords)",
          "gl_FragColor = qeBlendAdd(textureColor, constantColor)", "gl_FragColor *= QEOpacity"}},
        {{.hasSkinning = true, .hasZFar = true, .hasMaxView = true, .hasPixelSizeX = true},
         skin + view + Lines{"wv *= skin"} + viewPosition +
             Lines{"vDepth = length(viewPos)", "vDepth /= QEMaxView"} + end,
         {"my_FragColor = qePackDepth(vDepth)"}},
        {{.hasTexture = true, .hasTextureCoords = true, .hasColor = true, .hasZFar = true},
         begin + Lines{"vTextureCoords = QETextureCoords"} + view + viewPosition +
             Lines{"viewPos.z /= QEZFar", "vDepth = -viewPos.z",
                   "vNormal = qeCalculateNormal(QEWorld, QENormals)"} +
             end,
         {"my_FragData0 = texture(QETexture, vTextureCoords)", "constantColor = QEColor",
          "my_FragData0 = constantColor", "my_FragData1 = qePackNormal(vNormal)",
          "my_FragData2 = qePackDepth(vDepth)"}},
        {{.hasPixelSizeY = true}, begin + quad, blurY},
        {{.hasMaxView = true, .hasInvMVPMatrix = true, .hasPixelSizeX = true, .hasPixelSizeY = true},
         begin + Lines{"vFrustumRay = qeCalculateFrustumRay(QEInvMVPMatrix, QEPositions)"} + quad,
         lighting + blurY + blurX},
    };
    for (const auto& test : cases) {
        const ShaderTexts texts = generateShaders(test.features);
        EXPECT_EQ(listStatements(texts.vertex), test.vertex);
        EXPECT_EQ(listStatements(texts.fragment), test.fragment);
    }
    // With true as second argument, a forward program uses texture and my_FragColor where the
    // cases above have texture2D and gl_FragColor. As premultiplied is off, opacity scales alpha
    // alone; the premultiplied case above scales the whole colour.
    const Features textured{.hasTexture = true, .hasTextureCoords = true, .hasOpacity = true};
    EXPECT_EQ(listStatements(generateShaders(textured, true).fragment),
              (Lines{"textureColor = texture(QETexture, vTextureCoords)", "my_FragColor = textureColor",
                     "my_FragColor.a *= QEOpacity"}));
}

// An entry holds the GLSL type and the name, with the length for an array. QEWorldViewProjection
// is absent from the lighting and blur cases although `begin` above assigns it to finalTransform:
// the quad's position doesn't read that variable, so findInterface has to leave out inputs that
// don't reach a result.
TEST(GeneratedPrograms, ReadWhatTheEngineBindsByName) {
    using Names = std::set<std::string>;
    const struct {
        Features features;
        Names attributes;
        Names uniforms;
    } cases[] = {
        {{.hasTexture = true,
          .hasTextureRect = true,
          .hasTextureCoords = true,
          .hasColor = true,
          .hasOpacity = true,
          .hasSkinning = true},
         {"vec3 QEPositions", "vec2 QETextureCoords", "vec4 QEBones", "vec4 QEWeights"},
         {"mat4 QEWorldViewProjection", "vec4 QEMatrixes[6]", "vec4 QETextureRect", "sampler2D QETexture",
          "vec4 QEColor", "float QEOpacity"}},
        {{.hasMaxView = true},
         {"vec3 QEPositions"},
         {"mat4 QEWorldViewProjection", "mat4 QEWorld", "mat4 QEView", "float QEMaxView"}},
        {{.hasTexture = true, .hasTextureCoords = true, .hasZFar = true},
         {"vec3 QEPositions", "vec3 QENormals", "vec2 QETextureCoords"},
         {"mat4 QEWorldViewProjection", "mat4 QEWorld", "mat4 QEView", "float QEZFar",
          "sampler2D QETexture"}},
        {{.hasMaxView = true, .hasInvMVPMatrix = true},
         {"vec3 QEPositions"},
         {"mat4 QEInvMVPMatrix", "mat4 QEViewLight", "mat4 QEProjLight", "mat4 QEViewSceneInversed",
          "float QEMaxView", "vec3 QELightVec", "vec3 QEAmbientLight", "sampler2D QEColorMap",
          "sampler2D QENormalMap", "sampler2D QEDepthMap", "sampler2D QEDepthBlurred",
          "sampler2D QEDepthBlurredSquared"}},
        {{.hasPixelSizeY = true}, {"vec3 QEPositions"}, {"vec2 QEPixelSizeY", "sampler2D QEShadowMap"}},
        {{.hasPixelSizeX = true},
         {"vec3 QEPositions"},
         {"vec2 QEPixelSizeX", "sampler2D QEDepthBlurredY", "sampler2D QEDepthBlurredSquaredY"}},
    };
    for (const auto& test : cases) {
        const ShaderTexts texts = generateShaders(test.features);
        const auto found = zel_testing::findInterface(texts.vertex, texts.fragment);
        EXPECT_EQ(found.attributes, test.attributes);
        EXPECT_EQ(found.uniforms, test.uniforms);
    }
}

// The location is the place in the list, not the digit in the name. In the last case my_FragColor
// takes location 0, which moves my_FragData0 to 1 and my_FragData1 to 2.
TEST(GeneratedPrograms, FillTheirTargetsInOrder) {
    const std::pair<Features, Lines> cases[] = {
        {{.hasColor = true, .hasZFar = true}, {"my_FragData0", "my_FragData1", "my_FragData2"}},
        {{.hasPixelSizeX = true}, {"my_FragData0", "my_FragData1"}},
        {{.hasMaxView = true, .hasInvMVPMatrix = true, .hasPixelSizeY = true},
         {"my_FragColor", "my_FragData0", "my_FragData1"}},
    };
    for (const auto& [features, targets] : cases) {
        const std::string source = generateShaders(features).fragment;
        for (std::size_t location = 0; location < targets.size(); ++location) {
            const std::string declaration =
                "layout(location = " + std::to_string(location) + ") out vec4 " + targets[location];
            EXPECT_NE(source.find(declaration), std::string::npos) << declaration;
        }
    }
}

namespace {

// Whether a program with these features can be had and differs from that of other features.
bool isDistinct(const Features& features) {
    if (features.hasExternalTexture && !features.hasTexture)
        return false;
    if (getProgramKind(features) == ProgramKind::Forward)
        return true;
    // Lighting reads QEMaxView, as the interface test above lists, so hasInvMVPMatrix alone isn't
    // enough.
    const bool lacksMaxView = features.hasInvMVPMatrix && !features.hasMaxView;
    const bool samplesExternalTexture = features.hasExternalTexture && features.hasTextureCoords;
    // These change nothing outside forward programs: hasZFar with hasOpacity would give the text
    // of hasZFar again. blendMode is a number, and any mode but 0 counts.
    const bool hasUnread =
        features.premultiplied || features.blendMode || features.hasOpacity || features.hasTextureRect;
    return !lacksMaxView && !samplesExternalTexture && !hasUnread;
}

} // namespace

// Every text that the generator writes, in both versions.
TEST(GeneratedPrograms, Compile) {
    std::set<std::string> known;
    // 15 bits make 32768 descriptors; features stored in higher bits would go uncompiled.
    for (unsigned long bits = 0; bits < 1UL << 15; ++bits) {
        const Features features = CachedProgramGenerator::expandDescriptor(bits);
        if (!isDistinct(features))
            continue;
        for (const bool gles30 : {false, true}) {
            const ShaderTexts texts = generateShaders(features, gles30);
            // The single | is needed: with || a new vertex text would keep the fragment text from
            // being inserted. A pair is built when at least one half is new, which saves slow
            // compilations; two halves already known are skipped, even if they haven't met before.
            const bool isNew = known.insert(texts.vertex).second | known.insert(texts.fragment).second;
            if (isNew) {
                EXPECT_EQ(zel_testing::findProgramErrors(texts.vertex, texts.fragment), "");
            }
        }
    }
}

} // namespace Mirath::UIEngine
