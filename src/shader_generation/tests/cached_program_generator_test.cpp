/*
 * Checks that a generator hands out one shader program per set of features, where the features are
 * read from a material and a geometry and packed into a 15-bit descriptor. The round trip between
 * inputs, descriptor and features is tested first, then the sharing of programs, told by their
 * address, then the text of the generated shaders. The number of bone matrix rows separates
 * programs too. Failing generations are repeated on one generator to show that they leave nothing
 * behind in its cache.
 */
#include "shader_generation/generated_programs/cached_program_generator.h"

#include "scene_model/textures/image_texture_2d_property.h"
#include "shader_generation/tests/error_of.h"
#include "shader_generation/tests/program_inputs.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {

namespace {

using namespace EngineModel;
using Features = CachedProgramGenerator::Features;
using Descriptor = CachedProgramGenerator::Descriptor;

Descriptor describe(const ProgramInputs& inputs) {
    return CachedProgramGenerator::calculateDescriptor(inputs.material, inputs.geometry);
}

class CachedPrograms : public testing::Test {
protected:
    // The program's address tells which programs are shared.
    const ProgramProperty* generate(ProgramInputs& inputs) {
        // The smart pointer is released on return, so comparing addresses works only while the
        // generator itself keeps the program alive; otherwise a later program could reuse the
        // address.
        return generator.getProgramProperty(inputs.material, inputs.geometry).get();
    }
    std::string generateVertexShader(ProgramInputs& inputs) {
        return getSource(*generator.getProgramProperty(inputs.material, inputs.geometry), ShaderType::Vertex);
    }

    // Google Test builds a new fixture for each test, so no test sees programs cached by another.
    CachedProgramGenerator generator{GraphicsEngine::GLConnectionInfo()};
};

} // namespace

TEST_F(CachedPrograms, DescribeWhatMaterialAndGeometryHold) {
    // A step of 7 samples 4682 of the 32768 descriptors, and being odd it still varies the lowest
    // bit.
    for (unsigned long bits = 0; bits < 1UL << 15; bits += 7) {
        const Descriptor descriptor(bits);
        const Features features = CachedProgramGenerator::expandDescriptor(descriptor);
        // Inputs with an external texture hold a texture too, so a descriptor with the external
        // flag alone has no inputs to match it.
        if (features.hasExternalTexture && !features.hasTexture)
            continue;
        ASSERT_EQ(describe(FeatureInputs(features)), descriptor);
    }
    // The text puts the highest bit first, so bits 7 and 2 are set here. The loop only shows that
    // the two conversions agree with each other; this fixed value pins the bit layout.
    const Features features = CachedProgramGenerator::expandDescriptor(Descriptor("000000010000100"));
    EXPECT_EQ(features.blendMode, 2);
    EXPECT_TRUE(features.hasColor);
    EXPECT_FALSE(features.hasTextureCoords || features.hasOpacity || features.premultiplied);
}

TEST_F(CachedPrograms, PassOverEmptyBufferSlots) {
    struct FixedSlots : GeometryHolder {
        FixedSlots() : GeometryHolder(PrimitiveType::Triangles) {}
        // Only access by index changes. The slot still counts towards getBuffersCount, so a walk
        // over the buffers meets an empty pointer first.
        SmartPtr<Buffer> getBuffer(std::size_t index) const override {
            return index == 0 ? SmartPtr<Buffer>() : GeometryHolder::getBuffer(index);
        }
    } slots;
    FeatureInputs inputs({.hasTexture = true, .hasTextureCoords = true});
    // QENormals goes in first to take the emptied slot. A walk that stopped there would miss
    // QETextureCoords and describe a different program.
    for (const char* name : {"QENormals", "QEPositions", "QETextureCoords"})
        slots.addBuffer(name, inputs.geometry.getBuffer(name));
    const auto program = generator.getProgramProperty(inputs.material, slots);
    EXPECT_EQ(program.get(), generate(inputs)) << "the slots behind the empty one count";
}

// A name alone must not switch a feature on: here QEOpacity is an int instead of a float, QEColor
// has three components instead of four, and QETextureCoords is a material value instead of a
// buffer. The bone buffers do not count without a matrix array of Vector4f rows.
TEST_F(CachedPrograms, IgnoreNamesOnOtherKinds) {
    ProgramInputs inputs;
    inputs.setValue("QEOpacity", 1);
    inputs.setValue("QEColor", Math::Vector3f());
    inputs.setValue("QETextureCoords", Math::Vector2f());
    inputs.setValue("qeTextureRect", Math::Vector4f());
    inputs.setValue("QEBlendMode", 4);
    inputs.setArray<Math::Matrix4f>("QEMatrixes", 2);
    inputs.addBuffer("QEBones", 4);
    inputs.addBuffer("QEWeights", 4);
    EXPECT_EQ(describe(inputs), Descriptor());

    inputs.setProperty("QETexture", new ImageTexture2DProperty);
    // Bits 2 and 3 are expected. Bit 2 is what blend mode 2 sets in the layout test above, which
    // fits a mode kept in two bits: 6 is binary 110 and leaves 10, while 4 is binary 100 and left
    // nothing. Bit 3 then comes from the texture.
    inputs.setValue("QEBlendMode", 6);
    EXPECT_EQ(describe(inputs), Descriptor("000000000001100"));
}

TEST_F(CachedPrograms, AreSharedByAllWithTheSameFeatures) {
    FeatureInputs first({.hasColor = true, .hasOpacity = true});
    FeatureInputs second({.hasColor = true, .hasOpacity = true});
    // A different opacity value, an unrelated property and the GLES 3.0 requirement are no
    // features, so none of them may split the cache. The third inputs differ by a single flag and
    // must.
    second.setValue("QEOpacity", 0.5f);
    second.setValue("somethingElse", 1);
    second.material.setGLES30Required(true);
    FeatureInputs other({.premultiplied = true, .hasColor = true, .hasOpacity = true});
    EXPECT_EQ(generate(first), generate(second));
    EXPECT_NE(generate(first), generate(other));
}

// Later geometries get the program too, so nothing in it may follow the first one's buffers.
TEST_F(CachedPrograms, DoNotDependOnTheFirstGeometry) {
    FeatureInputs usual({.hasTexture = true, .hasTextureCoords = true, .hasSkinning = true, .hasZFar = true});
    const std::pair<std::size_t, uint32_t> shapes[] = {{1, BufferDataType::Float},
                                                       {2, BufferDataType::UnsignedByte},
                                                       {3, BufferDataType::Int},
                                                       {4, BufferDataType::Float}};
    for (const auto& [components, dataType] : shapes) {
        ProgramInputs first;
        // Repeating the buffer names of the usual geometry keeps the features equal, so only
        // component counts and data types can make the sources differ.
        for (std::size_t i = 0; i < usual.geometry.getBuffersCount(); ++i)
            first.addBuffer(usual.geometry.getBufferName(i), components, dataType);
        // No feature reads this buffer, and five components fit no GLSL vector. An attribute
        // declared for it would show up in the compared source.
        first.addBuffer("unread", 5, BufferDataType::Byte);
        // A new generator in each round makes this geometry the first one; a shared generator
        // would answer from its cache after the first round.
        CachedProgramGenerator fresh{GraphicsEngine::GLConnectionInfo()};
        EXPECT_EQ(getSource(*fresh.getProgramProperty(usual.material, first.geometry), ShaderType::Vertex),
                  generateVertexShader(usual));
    }
}

// The skinning flag is the same for both inputs and cannot tell them apart, so the array length
// written into the shader, 6 rows against 90, has to take part in the lookup.
TEST_F(CachedPrograms, HoldAsManyBonesAsTheSkeletonHas) {
    FeatureInputs small({.hasSkinning = true});
    FeatureInputs large({.hasSkinning = true});
    large.setArray<Math::Vector4f>("QEMatrixes", 90);
    EXPECT_NE(generate(small), generate(large));
    EXPECT_EQ(generate(large), generate(large));
    EXPECT_NE(generateVertexShader(small).find("const int QEMatrixes_Size = 6;"), std::string::npos);
    EXPECT_NE(generateVertexShader(large).find("const int QEMatrixes_Size = 90;"), std::string::npos);

    FeatureInputs rigid({});
    // Zero and two rows are too few for skinning, so the inputs must fall back to the unskinned
    // program although nothing else about them changes.
    for (const std::size_t rows : {0, 2}) {
        large.setArray<Math::Vector4f>("QEMatrixes", rows);
        EXPECT_EQ(generate(large), generate(rigid));
    }
}

TEST_F(CachedPrograms, AreTriedAgainAfterAFailure) {
    ProgramInputs inputs;
    const auto errorOfGeneration = [&] { return CodeGenerator::errorOf([&] { return generate(inputs); }); };
    EXPECT_EQ(errorOfGeneration(), "Attribute 'QEPositions' is not declared");
    // The buffer is added to the same inputs on the same generator, so a leftover from the failed
    // attempt would be found here.
    inputs.addBuffer("QEPositions", 3);
    EXPECT_EQ(errorOfGeneration(), "no error");

    inputs.setValue("QEWorld", Math::Matrix4f());
    // QEColor asks for a program that has not been made yet. Without it the one from the
    // successful step would be reused and the clash over QEWorld would not be reached.
    inputs.setValue("QEColor", Math::Vector4f());
    EXPECT_EQ(errorOfGeneration(), "Uniform'QEWorld' is already declared");
    inputs.material.removeProperty("QEWorld");
    inputs.setValue("QEInvMVPMatrix", Math::Matrix4f());
    EXPECT_EQ(errorOfGeneration(), "Uniform 'QEViewLight' is not declared");
    // The second attempt must fail like the first instead of returning a half-built program from
    // the cache.
    EXPECT_EQ(errorOfGeneration(), "Uniform 'QEViewLight' is not declared");
}

TEST_F(CachedPrograms, HaveHeadersForTheirVersion) {
    const std::string precision =
        "#ifdef GL_ES\n#ifdef GL_FRAGMENT_PRECISION_HIGH\n   precision highp float;\n"
        "#else\n   precision mediump float;\n#endif\n#endif\n";
    // These checks have to run before the external texture below is used, since the fragment
    // header changes from then on.
    EXPECT_EQ(generator.getVertexShaderHeader(0), "");
    EXPECT_EQ(generator.getVertexShaderHeader(1), "#version 300 es\n");
    EXPECT_EQ(generator.getFragmentShaderHeader(0), precision);
    EXPECT_EQ(generator.getFragmentShaderHeader(1), "#version 300 es\n" + precision);

    FeatureInputs video({.hasTexture = true, .hasExternalTexture = true});
    generate(video);
    // The extension line stands between the other two because GLSL wants the version first and
    // extensions before any other code.
    EXPECT_EQ(generator.getFragmentShaderHeader(1),
              "#version 300 es\n#extension GL_OES_EGL_image_external : require\n" + precision);
}

} // namespace Mirath::UIEngine
