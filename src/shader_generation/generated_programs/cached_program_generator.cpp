#include "shader_generation/generated_programs/cached_program_generator.h"

#include "core/math/matrix.h"
#include "core/math/vector.h"
#include "scene_model/buffer.h"
#include "scene_model/geometry.h"
#include "scene_model/material.h"
#include "scene_model/program_property.h"
#include "scene_model/typed_array_property.h"
#include "scene_model/typed_property.h"
#include "shader_generation/generated_programs/program_writer.h"

namespace Mirath::UIEngine {

using namespace EngineModel;
using namespace EngineModel::CodeGenerator;

namespace {

using Descriptor = CachedProgramGenerator::Descriptor;

enum DescriptorBit : std::size_t {
    PREMULTIPLIED,
    BLEND_MODE_LOW,
    BLEND_MODE_HIGH,
    TEXTURE,
    EXTERNAL_TEXTURE,
    TEXTURE_RECT,
    TEXTURE_COORDS,
    COLOR,
    OPACITY,
    SKINNING,
    Z_FAR,
    MAX_VIEW,
    INV_MVP_MATRIX,
    PIXEL_SIZE_X,
    PIXEL_SIZE_Y,
};

const std::string BONE_MATRICES = "QEMatrixes";
using BoneMatrices = TypedArrayProperty<Math::Vector4f>;
constexpr std::size_t ROWS_PER_BONE = 3;

// A name counts only together with the right kind of property or buffer.
class DescriptorCalculator : public EngineModel::MaterialScanner, public EngineModel::GeometryScanner {
public:
    [[nodiscard]] Descriptor getDescriptor() const {
        Descriptor result = descriptor;
        result[SKINNING] = hasBones && hasWeights && hasMatrixes;
        return result;
    }

    using GeometryScanner::visit;
    using MaterialScanner::visit;
    void visit(Texture2DProperty&) override { markProperty("QETexture", TEXTURE); }
    void visit(Texture2DAttachmentProperty&) override { markProperty("QETexture", TEXTURE); }
    void visit(Texture2DVideoProperty&) override { markExternalTexture(); }
    void visit(Texture2DDirectProperty&) override { markExternalTexture(); }
    void visit(TypedProperty<float>&) override {
        markProperty("QEOpacity", OPACITY);
        markProperty("QEMaxView", MAX_VIEW);
        markProperty("QEZFar", Z_FAR);
    }
    void visit(TypedProperty<int>& property) override {
        if (getCurrentProperty().name != "QEBlendMode")
            return;
        descriptor[BLEND_MODE_LOW] = (property.get() & 1) != 0;
        descriptor[BLEND_MODE_HIGH] = (property.get() & 2) != 0;
    }
    void visit(TypedProperty<bool>& property) override {
        markProperty("QEPremultiplied", PREMULTIPLIED, property.get());
    }
    void visit(TypedProperty<Math::Vector2f>&) override {
        markProperty("QEPixelSizeX", PIXEL_SIZE_X);
        markProperty("QEPixelSizeY", PIXEL_SIZE_Y);
    }
    void visit(TypedProperty<Math::Vector4f>&) override {
        markProperty("QETextureRect", TEXTURE_RECT);
        markProperty("QEColor", COLOR);
    }
    void visit(BoneMatrices&) override { hasMatrixes |= getCurrentProperty().name == BONE_MATRICES; }
    void visit(TypedProperty<Math::Matrix4f>&) override { markProperty("QEInvMVPMatrix", INV_MVP_MATRIX); }

    void visit(VertexBuffer&) override { visitVertices(); }
    void visit(PartVertexBuffer&) override { visitVertices(); }

private:
    void markProperty(const char* name, DescriptorBit bit, bool value = true) {
        if (getCurrentProperty().name == name)
            descriptor[bit] = value;
    }
    void markExternalTexture() {
        markProperty("QETexture", TEXTURE);
        markProperty("QETexture", EXTERNAL_TEXTURE);
    }
    void visitVertices() {
        const std::string& name = getCurrentBufferName();
        if (name == "QETextureCoords")
            descriptor.set(TEXTURE_COORDS);
        hasBones |= name == "QEBones";
        hasWeights |= name == "QEWeights";
    }

    Descriptor descriptor;
    bool hasBones = false;
    bool hasWeights = false;
    bool hasMatrixes = false;
};

} // namespace

SmartPtr<ProgramProperty> CachedProgramGenerator::getProgramProperty(Material& material, Geometry& geometry) {
    ProgramKey key{calculateDescriptor(material, geometry)};
    if (key.descriptor[SKINNING]) {
        const std::size_t rows = propertyCast<BoneMatrices>(*material.getProperty(BONE_MATRICES))->getCount();
        if (rows < ROWS_PER_BONE)
            key.descriptor.reset(SKINNING);
        else
            key.boneRows = rows;
    }
    const auto known = programCache.find(key);
    if (known != programCache.end())
        return known->second;

    currentFeatures = expandDescriptor(key.descriptor);
    return programCache.emplace(key, generate(material, geometry)).first->second;
}

CachedProgramGenerator::Descriptor CachedProgramGenerator::calculateDescriptor(const Material& material,
                                                                               const Geometry& geometry) {
    DescriptorCalculator calculator;
    calculator.scanProperties(material);
    calculator.scanBuffers(geometry);
    return calculator.getDescriptor();
}

CachedProgramGenerator::Features CachedProgramGenerator::expandDescriptor(const Descriptor& descriptor) {
    return {
        .premultiplied = descriptor[PREMULTIPLIED],
        .blendMode = descriptor[BLEND_MODE_HIGH] * 2 + descriptor[BLEND_MODE_LOW],
        .hasTexture = descriptor[TEXTURE],
        .hasExternalTexture = descriptor[EXTERNAL_TEXTURE],
        .hasTextureRect = descriptor[TEXTURE_RECT],
        .hasTextureCoords = descriptor[TEXTURE_COORDS],
        .hasColor = descriptor[COLOR],
        .hasOpacity = descriptor[OPACITY],
        .hasSkinning = descriptor[SKINNING],
        .hasZFar = descriptor[Z_FAR],
        .hasMaxView = descriptor[MAX_VIEW],
        .hasInvMVPMatrix = descriptor[INV_MVP_MATRIX],
        .hasPixelSizeX = descriptor[PIXEL_SIZE_X],
        .hasPixelSizeY = descriptor[PIXEL_SIZE_Y],
    };
}

std::string CachedProgramGenerator::getVertexShaderHeader(std::uint32_t version) const {
    return version == 1 ? "#version 300 es\n" : "";
}

std::string CachedProgramGenerator::getFragmentShaderHeader(std::uint32_t version) const {
    std::string header = getVertexShaderHeader(version);
    if (currentFeatures.hasExternalTexture)
        header += "#extension GL_OES_EGL_image_external : require\n";
    return header + "#ifdef GL_ES\n"
                    "#ifdef GL_FRAGMENT_PRECISION_HIGH\n"
                    "   precision highp float;\n"
                    "#else\n"
                    "   precision mediump float;\n"
                    "#endif\n"
                    "#endif\n";
}

std::uint32_t CachedProgramGenerator::getShaderVersion(const Material& material) const {
    // Only OpenGL ES 3.0 has the several outputs of the other kinds, and only the language of OpenGL ES 2.0
    // has images of other producers under the extension that the header asks for.
    if (getProgramKind(currentFeatures) != ProgramKind::Forward)
        return 1;
    return currentFeatures.hasExternalTexture ? 0 : ProgramGenerator::getShaderVersion(material);
}

void CachedProgramGenerator::generateShaders(ShaderGenerator& vertex, ShaderGenerator& fragment) {
    vertex.setHeader(getVertexShaderHeader(vertex.getVersion()));
    fragment.setHeader(getFragmentShaderHeader(fragment.getVersion()));
    writeProgram(vertex, fragment, currentFeatures);
}

ValueExpression selectVec3(const ValueExpression& vector, const std::string& components) {
    return {vector, Type::Vec3, "", components};
}

ValueExpression selectFloat(const ValueExpression& vector, const std::string& component) {
    return {vector, Type::Float, "", component};
}

FunctionReference linkFunction(ShaderGenerator& shader, const Function& function,
                               std::initializer_list<const char*> uniforms) {
    Bindings bindings;
    for (const char* name : uniforms)
        bindings.emplace(name, shader.getUniform(name));
    return shader.link(function, bindings);
}

} // namespace Mirath::UIEngine
