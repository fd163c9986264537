/*
 * Runs the GLSL helpers one at a time and compares their results with numbers worked out by hand.
 * For a HelperCase, writeCall builds a fragment shader: HelperLinker adds the functions the helper
 * calls and binds its references, the arguments become constants, and asColor turns the result
 * into a colour. expectResults compiles that source, runs it and compares the four components. The
 * last test runs nothing and instead builds a vertex shader in both dialects.
 */
#include "shader_generation/glsl_library/helpers.h"
#include "testing/shader_bench.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// Fragment shaders in GLSL ES have no default precision for float, so the header has to give one.
const char* const fragmentHeader = "#version 300 es\nprecision highp float;\n";

// Links helpers with everything that they say they call, each reference bound to the value of its name.
class HelperLinker {
public:
    HelperLinker(ShaderGenerator& generator, const std::map<std::string, std::string>& values)
        : generator(generator), values(values) {}

    // Calls itself through linkByName until the callees are in, since GLSL wants a function
    // declared before its first use.
    FunctionReference link(const Function& helper) {
        for (const std::string& name : helper.getImpl()->calledFunctions)
            linkByName(name);
        Bindings bindings;
        for (const auto& [name, type] : helper.getImpl()->references)
            bindings.emplace(name, declare(name, type));
        return generator.link(helper, bindings);
    }

private:
    void linkByName(const std::string& name) {
        for (const Function* helper : {&qeUnpackDepth, &qeLinstep, &qeReduceLightBleeding, &qeGetDepth,
                                       &qeGetDepthY, &qeReconstructBoneMatrix}) {
            // Two helpers may call the same function, and defining it twice wouldn't compile, so
            // one the generator already knows is passed over.
            if (helper->getImpl()->name == name && !generator.getFunction(name))
                link(*helper);
        }
    }

    ValueExpression declare(const std::string& name, ValueType type) {
        // Arrays become uniforms, filled from the inputs of the case. The length 6 fits the 24
        // numbers of the bone test: six vec4, three for each of two bones.
        if (type.isArray) {
            const auto size = generator.declare(ShaderGenerator::Constant{Type::Int, name + "_Size", "6"});
            return generator.declare(ShaderGenerator::Uniform{type.type, name}, size);
        }
        if (type.type == Type::Sampler2D)
            return generator.declare(ShaderGenerator::Uniform{type.type, name});
        // A case that forgets a value fails here, as at throws for an unknown name.
        return generator.declare(ShaderGenerator::Constant{type.type, name, values.at(name)});
    }

    ShaderGenerator& generator;
    const std::map<std::string, std::string>& values;
};

// A result of any type as a colour; a matrix is shown by what it makes of a vector.
ValueExpression asColor(const ValueExpression& result) {
    // Missing components become 0, just as a short `expected` list is filled up. The vector for
    // matrices has four different factors, so swapped columns or a transposed matrix change the
    // sum.
    switch (valueType(result).type) {
    case Type::Float:
        return {result, Type::Vec4, "vec4(", ", 0.0, 0.0, 0.0)"};
    case Type::Vec2:
        return {result, Type::Vec4, "vec4(", ", 0.0, 0.0)"};
    case Type::Vec3:
        return {result, Type::Vec4, "vec4(", ", 0.0)"};
    case Type::Mat4:
        return {result, Type::Vec4, "", " * vec4(1.0, 2.0, 3.0, 4.0)"};
    default:
        return result;
    }
}

struct HelperCase {
    const Function& helper;
    std::vector<std::string> arguments;
    std::array<float, 4> expected;
    std::map<std::string, std::string> values = {};
    zel_testing::ShaderInputs inputs = {};
};

std::string writeCall(const HelperCase& test) {
    ShaderGenerator generator(1);
    generator.setHeader(fragmentHeader);
    const auto reference = HelperLinker(generator, test.values).link(test.helper);
    std::vector<ValueExpression> arguments;
    for (const Parameter& parameter : test.helper.getImpl()->parameters) {
        // The number of arguments made so far is the index of the next one, and at throws if the
        // case gives too few.
        const std::string& value = test.arguments.at(arguments.size());
        arguments.push_back(generator.declare(
            ShaderGenerator::Constant{parameter.type, "argument_" + parameter.name, value}));
    }
    generator.declare(ShaderGenerator::OutVariable{Type::Vec4, "my_FragColor", 0}) =
        asColor(reference.call(arguments));
    return generator.getSource();
}

void expectResults(const std::vector<HelperCase>& cases) {
    for (const HelperCase& test : cases) {
        const std::string source = writeCall(test);
        EXPECT_EQ(zel_testing::findShaderErrors(zel_testing::ShaderStage::Fragment, source), "");
        const std::array<float, 4> result = zel_testing::runFragmentShader(source, test.inputs);
        // Drivers take short cuts with square roots.
        for (int i = 0; i < 4; ++i)
            EXPECT_NEAR(result[i], test.expected[i], 5e-4) << "component " << i << " of\n" << source;
    }
}

// Texels whose packed depths are these.
zel_testing::ShaderTexture depthMap(int width, int height, const std::vector<float>& depths) {
    // The depth sits in the last component alone, which counts in full when unpacked. The caller
    // has to give width times height values to fill the map.
    zel_testing::ShaderTexture map{width, height, {}};
    for (const float depth : depths)
        map.texels.insert(map.texels.end(), {0, 0, 0, depth});
    return map;
}

} // namespace

TEST(Helpers, TransformAndPack) {
    // Matrices are written column by column, so 4, 5, 6 is the shift: qeProject takes (1, 2, 3) to
    // (1+4, 4+5, 9+6), while qeCalculateNormal leaves the shift out and gives (1, 4, 9).
    const std::string matrix = "mat4(1.0,0.0,0.0,0.0, 0.0,2.0,0.0,0.0, 0.0,0.0,3.0,0.0, 4.0,5.0,6.0,1.0)";
    const std::string counting =
        "mat4(1.0,2.0,3.0,4.0, 5.0,6.0,7.0,8.0, 9.0,10.0,11.0,12.0, 13.0,14.0,15.0,16.0)";
    // Packing splits 0.251953125 into 0.25 plus 0.5/256. The frustum ray uses 1 in place of the 9,
    // divides x, y and z by the w of 4 and keeps w itself undivided. The texture rectangle holds
    // two corners, not a size: halfway from 0.25 to 0.75 is 0.5.
    expectResults({
        {qeProject, {matrix, "vec3(1.0, 2.0, 3.0)"}, {5, 9, 15, 1}},
        {qeProjectIdentity, {"vec3(1.0, 2.0, 3.0)"}, {1, 2, 3, 1}},
        {qeCalculateNormal, {matrix, "vec3(1.0, 2.0, 3.0)"}, {1, 4, 9}},
        {qePackNormal, {"vec3(0.0, 3.0, 4.0)"}, {0.5, 0.8, 0.9, 1}},
        {qeUnPackNormal, {"vec4(0.5, 0.8, 0.9, 1.0)"}, {0, 0.6, 0.8}},
        {qeCalculateFrustumRay,
         {"mat4(2.0) + mat4(vec4(0.0), vec4(0.0), vec4(0.0), vec4(0.0, 0.0, 0.0, 2.0))",
          "vec3(1.0, 2.0, 9.0)"},
         {0.5, 1, 0.5, 4}},
        {qeQuadTextureCoords, {"vec3(-1.0, 0.5, 7.0)"}, {0, 0.75}},
        {qeUVwithTextureRect, {"vec4(0.25, 0.25, 0.5, 0.75)", "vec2(1.0, 0.5)"}, {0.5, 0.5}},
        {qeTranspose, {counting}, {30, 70, 110, 150}},
        {qePackDepth, {"0.5"}, {0, 0, 0, 0.5}},
        {qePackDepth, {"0.251953125"}, {0, 0, 0.5, 0.25}},
        {qeUnpackDepth, {"vec4(0.0, 0.0, 0.5, 0.25)"}, {0.251953125}},
        {qeVSPositionFromDepth, {"0.5", "vec4(2.0, 4.0, 6.0, 8.0)"}, {1, 2, 3}},
    });
}

TEST(Helpers, BlendAndShade) {
    const std::vector<std::string> colors = {"vec4(0.5, 0.25, 1.0, 0.5)", "vec4(0.2, 0.4, 0.6, 0.8)"};
    // qeBlendAdd gives the average and qeBlendOne the plain sum, here up to 1.6, so drawn values
    // must not be clamped to 1. In shading the light runs against the normal: 0.8 times the shadow
    // factor 0.5 is 0.4, the ambient 0.1 makes it 0.5, and red becomes 0.5 * 0.5 = 0.25.
    expectResults({
        {qeBlendAdd, colors, {0.35, 0.325, 0.8, 0.65}},
        {qeBlendMultiply, colors, {0.1, 0.1, 0.6, 0.4}},
        {qeBlendOne, colors, {0.7, 0.65, 1.6, 1.3}},
        {qeCalculateShading,
         {colors[0], "vec3(0.0, 0.0, 1.0)", "0.5"},
         {0.25, 0.15, 0.7, 1},
         {{"QELightVec", "vec3(0.0, 0.6, -0.8)"}, {"QEAmbientLight", "vec3(0.1, 0.2, 0.3)"}}},
    });
}

TEST(Helpers, BlurDepthMomentsAndCompareThem) {
    // Only the texels two steps after and three steps before the middle are lit.
    const zel_testing::ShaderTexture depths = depthMap(9, 1, {0, 1, 0, 0, 0, 0, 0.5, 0, 0});
    // Holds the squared depths, 0.25 for 0.5, because qeGetBlurred reads both moments from maps
    // while qeGetBlurredY squares the depth itself. Both therefore expect the same result.
    const zel_testing::ShaderTexture squares = depthMap(9, 1, {0, 1, 0, 0, 0, 0, 0.25, 0, 0});
    const std::vector<std::string> middle = {"vec2(0.5, 0.5)"};
    // The weights are about 0.0541 at three steps and 0.1216 at two: 0.0541 * 1 + 0.1216 * 0.5 =
    // 0.1149, and 0.0541 * 1 + 0.1216 * 0.25 = 0.0845 for the squares.
    const std::string step = "vec2(1.0 / 9.0, 0.0)";

    // The light looks from the side, and its map is read upside down.
    const std::map<std::string, std::string> light = {
        {"QEViewSceneInversed", "mat4(1.0,0.0,0.0,0.0, 0.0,1.0,0.0,0.0, 0.0,0.0,1.0,0.0, 0.25,0.0,0.0,1.0)"},
        {"QEViewLight", "mat4(1.0,0.0,0.0,0.0, 0.0,1.0,0.0,0.0, 0.0,0.0,1.0,0.0, 0.0,0.0,-3.0,1.0)"},
        {"QEProjLight", "mat4(2.0,0.0,0.0,0.0, 0.0,2.0,0.0,0.0, 0.0,0.0,1.0,0.0, 0.0,0.0,0.0,2.0)"},
        {"QEMaxView", "4.0"}};
    // The point lands at (0.625, 0.75) in the light's map, and at y = 0.25 once turned round,
    // which is the second of the four texels. Its distance is about three quarters of QEMaxView: a
    // mean depth of 0.5 leaves it partly in shadow, one of 0.9 lights it fully.
    const auto moments = [](float depth, float square) {
        return zel_testing::ShaderInputs{{{"QEDepthBlurred", depthMap(2, 2, {0, depth, 0, 0})},
                                          {"QEDepthBlurredSquared", depthMap(2, 2, {0, square, 0, 0})}},
                                         {}};
    };
    expectResults({
        {qeLinstep, {"1.0", "3.0", "1.5"}, {0.25}},
        {qeReduceLightBleeding, {"0.75", "0.5"}, {0.5}},
        {qeGetBlurredY,
         middle,
         {0.1148648649, 0.0844594595},
         {{"QEPixelSizeY", step}},
         {{{"QEShadowMap", depths}}, {}}},
        {qeGetBlurred,
         middle,
         {0.1148648649, 0.0844594595},
         {{"QEPixelSizeX", step}},
         {{{"QEDepthBlurredY", depths}, {"QEDepthBlurredSquaredY", squares}}, {}}},
        {qeGetShadowVSM, {"vec3(0.0, 0.5, 0.0)"}, {0.2412f}, light, moments(0.5, 0.4)},
        {qeGetShadowVSM, {"vec3(0.0, 0.5, 0.0)"}, {1}, light, moments(0.9, 0.82)},
    });
}

TEST(Helpers, RebuildBoneMatrices) {
    const zel_testing::ShaderInputs bones = {
        {}, {{"QEMatrixes", {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 1, 0, 0, 5, 0, 1, 0, 6, 0, 0, 1, 7}}}};
    // Each group of four numbers is a column, so bone 1 makes w = 5 + 12 + 21 + 4 = 42 of (1, 2,
    // 3, 4). Weights add up per bone, 0.5 + 0.25 for bone 0 and 0.125 + 0.125 for bone 1, so the
    // skin's x is 0.75 * 38 + 0.25 * 1 = 28.75.
    expectResults({
        {qeReconstructBoneMatrix, {"1"}, {1, 2, 3, 42}, {}, bones},
        {qeReconstructBoneMatrix, {"0"}, {38, 44, 50, 60}, {}, bones},
        {qeCalculateSkinMatrix,
         {"vec4(0.0, 1.0, 1.0, 0.0)", "vec4(0.5, 0.125, 0.125, 0.25)"},
         {28.75, 33.5, 38.25, 55.5},
         {},
         bones},
    });
}

// What programs in the older dialect use compiles there, too.
TEST(Helpers, CompileInBothDialects) {
    for (const std::uint32_t version : {0u, 1u}) {
        ShaderGenerator vertex(version);
        vertex.setHeader(version == 1 ? "#version 300 es" : "");
        HelperLinker linker(vertex, {});
        const auto position = vertex.declare(ShaderGenerator::Attribute{Type::Vec3, "QEPositions"});
        const auto bones = vertex.declare(ShaderGenerator::Attribute{Type::Vec4, "QEBones"});
        const auto skin =
            linker.link(qeTranspose).call({linker.link(qeCalculateSkinMatrix).call({bones, bones})});
        const auto transform = vertex.declare(ShaderGenerator::LocalVariable{Type::Mat4, "transform"});
        // These assignments aren't C++ copies: each adds a statement to the generated `main`, in
        // this order.
        transform = vertex.declare(QEWorldViewProjection);
        transform *= skin;
        vertex.declare(gl_Position) = linker.link(qeProject).call({transform, position});

        // Both shaders of a program must be of the same GLSL version, or linking fails.
        const std::string fragment = version == 1 ? "#version 300 es\nvoid main() {}\n" : "void main() {}\n";
        EXPECT_EQ(zel_testing::findShaderErrors(zel_testing::ShaderStage::Vertex, vertex.getSource()), "");
        EXPECT_EQ(zel_testing::findProgramErrors(vertex.getSource(), fragment), "");
    }
}

} // namespace Mirath::EngineModel::CodeGenerator
