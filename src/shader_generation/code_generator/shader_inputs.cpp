/*
 * Turns a material's properties and a geometry's vertex buffers into uniforms and attributes,
 * declared alike in the vertex and the fragment shader. The two entry points at the end each run a
 * short-lived scanner, whose `visit` overloads pick a GLSL type from the C++ type of the property
 * or from the data type and component count of the buffer. The name comes from the scanner's
 * current property or buffer, so declaring makes sense only during a scan. A buffer that fits no
 * GLSL type doesn't stop the scan: its error waits in the attribute's `onUse`.
 */
#include "shader_generation/code_generator/shader_inputs.h"

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "core/math/vector.h"
#include "scene_model/geometry/buffer.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"
#include "shader_generation/code_generator/exception.h"
#include "shader_generation/scanners.h"

// The values that a property holds one or an array of, with their GLSL types.
#define MIRATH_UNIFORM_VALUES(X)                                                                             \
    X(float, Float)                                                                                          \
    X(int, Int)                                                                                              \
    X(Math::Vector2f, Vec2)                                                                                  \
    X(Math::Vector3f, Vec3)                                                                                  \
    X(Math::Vector4f, Vec4)                                                                                  \
    X(Math::Vector2i, IVec2)                                                                                 \
    X(Math::Vector3i, IVec3)                                                                                 \
    X(Math::Vector4i, IVec4)                                                                                 \
    X(Math::Quaternionf, Vec4)                                                                               \
    X(Math::Matrix2f, Mat2)                                                                                  \
    X(Math::Matrix3f, Mat3)                                                                                  \
    X(Math::Matrix4f, Mat4)

// The other properties that become uniforms.
#define MIRATH_UNIFORM_PROPERTIES(X)                                                                         \
    X(TypedProperty<bool>, Bool)                                                                             \
    X(Texture2DProperty, Sampler2D)                                                                          \
    X(Texture2DAttachmentProperty, Sampler2D)                                                                \
    X(ExternalTexture2DProperty, Sampler2D)                                                                  \
    X(Texture2DVideoProperty, SamplerExternalOES)                                                            \
    X(Texture2DDirectProperty, SamplerExternalOES)                                                           \
    X(CubeMapTextureProperty, SamplerCube)

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// The macros below write one `visit` override for each listed property type. Overrides hide the
// base's other overloads of the same name, which the using-declaration brings back. To support
// another property type, add it to a list above; a C++ type listed twice would define the same
// override twice and not compile.
class MaterialScanner : public EngineModel::MaterialScanner {
public:
    // Keeps the address of both generators and a reference to the namer, so these must outlive the
    // scanner.
    MaterialScanner(ShaderGenerator& vertex, ShaderGenerator& fragment,
                    const ArraySizeNamer& getArraySizeName)
        : shaders{&vertex, &fragment}, getArraySizeName(getArraySizeName) {}

    using EngineModel::MaterialScanner::visit;
// The property's C++ type alone decides the GLSL type here, so the argument itself stays unread.
#define MIRATH_VISIT(KIND, TYPE)                                                                             \
    void visit(KIND& /*property*/) override {                                                                \
        declare(Type::TYPE);                                                                                 \
    }
// Gives a value type two overrides, one for a single value and one for an array. The pair (float,
// Float), for example, covers both `TypedProperty<float>` and `TypedArrayProperty<float>`, and
// only the latter needs the property itself, for its count.
#define MIRATH_VISIT_VALUES(VALUE, TYPE)                                                                     \
    MIRATH_VISIT(TypedProperty<VALUE>, TYPE)                                                                 \
    void visit(TypedArrayProperty<VALUE>& property) override {                                               \
        declareArray(Type::TYPE, property.getCount());                                                       \
    }
    MIRATH_UNIFORM_VALUES(MIRATH_VISIT_VALUES)
    MIRATH_UNIFORM_PROPERTIES(MIRATH_VISIT)
#undef MIRATH_VISIT_VALUES
#undef MIRATH_VISIT

private:
    // Both shaders get the same name and type, as GLSL asks of a uniform that two stages of one
    // program share.
    void declare(Type type) {
        for (ShaderGenerator* shader : shaders)
            shader->declare(ShaderGenerator::Uniform{type, getCurrentProperty().name});
    }

    // The length is printed as an integer constant of its own and the uniform refers to that: a
    // count of 4 gives a constant with the value "4". The inner `declare` is an argument of the
    // outer one, so the constant is registered before the array. Each shader declares its own,
    // because a value belongs to the generator that made it.
    void declareArray(Type type, std::size_t count) {
        const std::string& name = getCurrentProperty().name;
        const ShaderGenerator::Constant size{Type::Int, getArraySizeName(name), std::to_string(count)};
        for (ShaderGenerator* shader : shaders)
            shader->declare(ShaderGenerator::Uniform{type, name}, shader->declare(size));
    }

    ShaderGenerator* const shaders[2];
    const ArraySizeNamer& getArraySizeName;
};

// Geometries of all kinds share the programs that read these, so the types are the programs' own. OpenGL ES
// converts the numbers, drops components and supplies missing ones.
constexpr std::pair<std::string_view, Type> sharedAttributes[] = {
    {"QEPositions", Type::Vec3}, {"QENormals", Type::Vec3}, {"QETextureCoords", Type::Vec2},
    {"QEBones", Type::Vec4},     {"QEWeights", Type::Vec4},
};

// Why GLSL has no type for vertices of so many components; empty when it has one.
std::string findProblem(uint32_t dataType, std::size_t components) {
    const std::string where = " while scanning geometry";
    // The count is tested before the data type, so a buffer that fails on both is reported for its
    // count. Passing this test also keeps `components - 1` within the four columns of the type
    // table.
    if (components < 1 || components > 4)
        return "Unsupported buffer components count: " + std::to_string(components) + where;
    // The codes are unsigned: a smaller one would wrap around to a huge row number when `Int` is
    // subtracted from it.
    if (dataType < BufferDataType::Int)
        return "Unsupported buffer data type: " + std::to_string(dataType) + where;
    if (dataType > BufferDataType::Double)
        return "Unsupported buffer data type: ";
    return {};
}

// Both kinds of vertex buffer go through `scan`, which settles the type, and then `declare`, which
// registers the attribute in both shaders.
class GeometryScanner : public EngineModel::GeometryScanner {
public:
    GeometryScanner(ShaderGenerator& vertex, ShaderGenerator& fragment) : shaders{&vertex, &fragment} {}

    using EngineModel::GeometryScanner::visit;
    void visit(VertexBuffer& buffer) override {
        scan(buffer.getDataType(), buffer.getComponentsPerElement());
    }
    void visit(PartVertexBuffer& buffer) override {
        scan(buffer.getDataType(), buffer.getComponentsPerElement());
    }

private:
    void scan(uint32_t dataType, std::size_t components) {
        // A shared name wins over what the buffer holds, and the buffer's format isn't checked:
        // "QEPositions" with two components is still declared as vec3.
        for (const auto& [name, type] : sharedAttributes) {
            if (name == getCurrentBufferName())
                return declare(type);
        }
        // Throwing here would reject the whole geometry for a buffer that the shaders may not
        // read. The attribute gets Float as a placeholder type instead, and the exception is
        // thrown when something marks it as used. The lambda copies the message because it runs
        // after this function has returned.
        if (const std::string problem = findProblem(dataType, components); !problem.empty())
            return declare(Type::Float, [problem] { throw Exception(problem); });

        // Rows stand for data types and columns for component counts. The rows must follow the
        // order of the `BufferDataType` codes, counted from `Int`; a row two above `Int` with
        // three components gives Vec3.
        static constexpr Type types[][4] = {
            {Type::Int, Type::IVec2, Type::IVec3, Type::IVec4},
            {Type::UInt, Type::UVec2, Type::UVec3, Type::UVec4},
            {Type::Float, Type::Vec2, Type::Vec3, Type::Vec4},
            {Type::Double, Type::DVec2, Type::DVec3, Type::DVec4},
        };
        declare(types[dataType - BufferDataType::Int][components - 1]);
    }

    void declare(Type type, const std::function<void()>& onUse = nullptr) {
        // `leafValue` reaches the value that the returned expression stands for, so the hook is
        // set on the registered attribute itself and not on a temporary copy.
        for (ShaderGenerator* shader : shaders)
            leafValue(shader->declare(ShaderGenerator::Attribute{type, getCurrentBufferName()})).onUse =
                onUse;
    }

    ShaderGenerator* const shaders[2];
};

} // namespace

void declareUniforms(const Material& material, ShaderGenerator& vertex, ShaderGenerator& fragment,
                     const ArraySizeNamer& getArraySizeName) {
    // The scanner lives until the end of this statement, so the reference it keeps to the namer
    // stays valid throughout the scan.
    MaterialScanner(vertex, fragment, getArraySizeName).scanProperties(material);
}

void declareAttributes(const Geometry& geometry, ShaderGenerator& vertex, ShaderGenerator& fragment) {
    GeometryScanner(vertex, fragment).scanBuffers(geometry);
}

} // namespace Mirath::EngineModel::CodeGenerator
