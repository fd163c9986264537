/*
 * Checks which declarations ProgramGenerator writes for the properties of a material and the
 * buffers of a geometry. ListingGenerator marks chosen names as used in both shaders, and
 * expectDeclarations then compares what stands before `main` in each of the two sources. Inputs
 * mostly come from a ProgramInputs, and a test may call generate again after changing the names or
 * the material. The texts are compared but not compiled, so attributes may appear in the fragment
 * shader as well.
 */
#include "shader_generation/code_generator/program_generator.h"

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "core/math/vector.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "shader_generation/tests/error_of.h"
#include "shader_generation/tests/program_inputs.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace Mirath::EngineModel::CodeGenerator {

namespace {

using Names = std::vector<std::string>;

// Uses what it is told to in both shaders and writes down what it visits.
class ListingGenerator : public ProgramGenerator {
public:
    // The tests fill the first two lists before they call generate. `visited` is the result, and
    // it grows with each run because nothing clears it.
    Names uniforms;
    Names attributes;
    Names visited;

    using GeometryScanner::visit;
    using MaterialScanner::visit;
    // Declaring a visit here hides the inherited overloads, which the using lines bring back.
    // These overrides don't call the base class, and floats and buffers are declared all the same,
    // so declaring doesn't depend on them.
    void visit(TypedProperty<float>&) override { visited.push_back(getCurrentProperty().name); }
    void visit(VertexBuffer&) override { visited.push_back(getCurrentBufferName()); }
    void visit(IndexBuffer&) override { visited.push_back("index" + getCurrentBufferName()); }

protected:
    void prepare() override { visited.push_back("prepare"); }
    void generateShaders(ShaderGenerator& vertex, ShaderGenerator& fragment) override {
        visited.push_back("generate");
        // Use is marked for each shader on its own. Both get the same names so that one expected
        // set serves both sources.
        for (ShaderGenerator* shader : {&vertex, &fragment}) {
            for (const std::string& name : uniforms)
                markUsed(shader->getUniform(name));
            for (const std::string& name : attributes)
                markUsed(shader->getAttribute(name));
        }
    }
};

class RenamingGenerator : public ListingGenerator {
    // Private here, but still called through the base class because it's virtual.
    std::string getArraySizeName(const std::string& name) const override { return "lengthOf" + name; }
};

// The lines before `main`, without the blank ones.
std::set<std::string> listDeclarations(const std::string& source) {
    // A set forgets the order, so the tests don't depend on which declaration is written first.
    std::set<std::string> lines;
    std::istringstream stream(source);
    for (std::string line; std::getline(stream, line) && line != "void main()";)
        if (!line.empty())
            lines.insert(line);
    return lines;
}

void expectDeclarations(const ProgramProperty& program, const std::set<std::string>& expected) {
    for (const auto type : {ShaderType::Vertex, ShaderType::Fragment})
        EXPECT_EQ(listDeclarations(getSource(program, type)), expected);
}

} // namespace

TEST(ProgramGenerator, DeclaresPropertiesAsUniforms) {
    constexpr auto linear = TextureFilter::Linear;
    constexpr auto clamp = TextureWrap::ClampToEdge;
    // The sampler follows the class of the property: Texture2DVideoProperty gives
    // samplerExternalOES, but ExternalTexture2DProperty a plain sampler2D. A quaternion is passed
    // as vec4.
    const std::pair<Property*, const char*> cases[] = {
        {new TypedPropertyHolder<float>, "float"},
        {new TypedPropertyHolder<int>, "int"},
        {new TypedPropertyHolder<bool>, "bool"},
        {new TypedPropertyHolder<Math::Vector2f>, "vec2"},
        {new TypedPropertyHolder<Math::Vector3f>, "vec3"},
        {new TypedPropertyHolder<Math::Vector4f>, "vec4"},
        {new TypedPropertyHolder<Math::Vector2i>, "ivec2"},
        {new TypedPropertyHolder<Math::Vector3i>, "ivec3"},
        {new TypedPropertyHolder<Math::Vector4i>, "ivec4"},
        {new TypedPropertyHolder<Math::Quaternionf>, "vec4"},
        {new TypedPropertyHolder<Math::Matrix2f>, "mat2"},
        {new TypedPropertyHolder<Math::Matrix3f>, "mat3"},
        {new TypedPropertyHolder<Math::Matrix4f>, "mat4"},
        {new GraphicBufferTexture2DProperty, "sampler2D"},
        {new ImageTexture2DProperty, "sampler2D"},
        {new Texture2DAttachmentProperty(false, 0, 0, 0, linear, linear, clamp, clamp), "sampler2D"},
        {new ExternalTexture2DProperty("picture.png"), "sampler2D"},
        {new Texture2DVideoProperty(linear, linear, clamp, clamp), "samplerExternalOES"},
        {new CubeMapTextureProperty(linear, linear, clamp, clamp, clamp), "samplerCube"},
    };
    ProgramInputs inputs;
    ListingGenerator generator;
    std::set<std::string> expected;
    for (const auto& [property, type] : cases) {
        // `expected` grows by one with each case, which numbers the names input0, input1 and so
        // on.
        const std::string name = "input" + std::to_string(expected.size());
        inputs.setProperty(name, property);
        generator.uniforms.push_back(name);
        expected.insert(std::string("uniform ") + type + " " + name + ";");
    }
    expectDeclarations(*generator.generate(inputs.material, inputs.geometry), expected);

    // This property gets no uniform. Using its name is what fails, with a message that gives the
    // name.
    inputs.setProperty("QEAlphaBlend", new AlphaBlendProperty);
    generator.uniforms = {"QEAlphaBlend"};
    EXPECT_EQ(errorOf([&] { return generator.generate(inputs.material, inputs.geometry); }),
              "Uniform 'QEAlphaBlend' is not declared");
}

TEST(ProgramGenerator, DeclaresArraysWithTheirLengths) {
    ProgramInputs inputs;
    inputs.setArray<Math::Matrix4f>("QEBones", 60);
    inputs.setArray<Math::Vector2i>("places", 3);
    // Nothing uses this array, so neither it nor its length may be declared.
    inputs.setArray<float>("unused", 5);
    ListingGenerator generator;
    generator.uniforms = {"QEBones", "places"};
    expectDeclarations(*generator.generate(inputs.material, inputs.geometry),
                       {"const int QEBones_Size = 60;", "uniform mat4 QEBones[QEBones_Size];",
                        "const int places_Size = 3;", "uniform ivec2 places[places_Size];"});

    RenamingGenerator renaming;
    renaming.uniforms = {"QEBones"};
    expectDeclarations(*renaming.generate(inputs.material, inputs.geometry),
                       {"const int lengthOfQEBones = 60;", "uniform mat4 QEBones[lengthOfQEBones];"});
}

TEST(ProgramGenerator, DeclaresVertexBuffersAsAttributes) {
    const SmartPtr<VertexBuffer> normals(
        new VertexBufferHolder(3, BufferDataType::Float, BufferUsage::StaticDraw));
    const auto composite = CompositeVertexBufferBuilder::create({{"QENormals", normals}}, 0);
    ProgramInputs inputs;
    inputs.addBuffer("QEPositions", 3);
    inputs.addBuffer("weight", 1);
    inputs.addBuffer("cell", 2, BufferDataType::Int);
    inputs.addBuffer("mask", 4, BufferDataType::UnsignedInt);
    inputs.addBuffer("exact", 3, BufferDataType::Double);
    // The part of the composite is declared like a usual attribute, and the whole may lie in the
    // geometry without being used as one.
    inputs.geometry.addBuffer("QENormals", composite->getBuffer(0));
    inputs.geometry.addBuffer("all", composite->getCompositeVertexBuffer());
    ListingGenerator generator;
    // The number of components gives the size and the data type the prefix: 2 of Int make ivec2, 4
    // of UnsignedInt uvec4, and 1 of Float a plain float.
    generator.attributes = {"QEPositions", "weight", "cell", "mask", "exact", "QENormals"};
    expectDeclarations(*generator.generate(inputs.material, inputs.geometry),
                       {"attribute vec3 QEPositions;", "attribute float weight;", "attribute ivec2 cell;",
                        "attribute uvec4 mask;", "attribute dvec3 exact;", "attribute vec3 QENormals;"});

    // The material's flag selects the dialect, where `in` replaces `attribute`.
    inputs.material.setGLES30Required(true);
    generator.attributes = {"QEPositions"};
    expectDeclarations(*generator.generate(inputs.material, inputs.geometry), {"in vec3 QEPositions;"});
}

TEST(ProgramGenerator, RefusesBuffersThatNoAttributeFits) {
    const std::tuple<std::size_t, uint32_t, const char*> cases[] = {
        {4, BufferDataType::UnsignedByte, "Unsupported buffer data type: 1 while scanning geometry"},
        {5, BufferDataType::Float, "Unsupported buffer components count: 5 while scanning geometry"},
        {0, BufferDataType::Byte, "Unsupported buffer components count: 0 while scanning geometry"},
        {1, 8, "Unsupported buffer data type: "},
    };
    for (const auto& [components, dataType, message] : cases) {
        ProgramInputs inputs;
        inputs.addBuffer("QEColors", components, dataType);
        ListingGenerator generator;
        // Called twice on the same generator and inputs: first without a use, then with one. An
        // unfit buffer is accepted until a shader asks for it, so a geometry can carry data that a
        // program ignores.
        const auto errorOfGeneration = [&] {
            return errorOf([&] { return generator.generate(inputs.material, inputs.geometry); });
        };
        EXPECT_EQ(errorOfGeneration(), "no error") << "nothing uses it";
        generator.attributes = {"QEColors"};
        EXPECT_EQ(errorOfGeneration(), message);
    }
}

TEST(ProgramGenerator, ShowsItsSubclassWhatItDeclares) {
    ProgramInputs inputs;
    const std::string empty = "void main()\n{\n}\n";
    // The base class works on its own and writes an empty `main`.
    const auto program = ProgramGenerator().generate(inputs.material, inputs.geometry);
    EXPECT_EQ(getSource(*program, ShaderType::Vertex), empty);
    EXPECT_EQ(getSource(*program, ShaderType::Fragment), empty);

    const SmartPtr<IndexBuffer> indices(
        new IndexBufferHolder(PrimitiveType::Triangles, BufferDataType::UnsignedShort, 0));
    // A separate geometry is needed because the index buffer is given at construction.
    GeometryHolder geometry(indices);
    geometry.addBuffer("QEPositions", SmartPtr<Buffer>(new VertexBufferHolder(3, BufferDataType::Float, 0)));
    inputs.setValue("QEOpacity", 1.0f);
    inputs.setValue("QEZFar", 9.0f);
    ListingGenerator generator;
    static_cast<void>(generator.generate(inputs.material, geometry));
    // prepare comes before the scan and generateShaders after it, so a subclass can set up its
    // state in the one and rely on what was visited in the other. The material is scanned before
    // the geometry. The bare "index" shows that the current buffer name is empty for the index
    // buffer.
    EXPECT_EQ(generator.visited,
              (Names{"prepare", "QEOpacity", "QEZFar", "QEPositions", "index", "generate"}));
}

} // namespace Mirath::EngineModel::CodeGenerator
