/*
 * Finds or generates the shader program for a material and its geometry. A scan of property and
 * buffer names sets bits in a descriptor, which together with the length of the bone array forms
 * the cache key. On a miss the descriptor is expanded into `currentFeatures`, and this shared
 * field then steers the shader version, the headers and the bodies of both shaders, so it has to
 * be set before generation starts. The short helpers at the end serve the code that writes the
 * bodies.
 */
#include "shader_generation/generated_programs/cached_program_generator.h"

#include "core/math/matrix.h"
#include "core/math/vector.h"
#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"
#include "shader_generation/generated_programs/program_writer.h"

namespace Mirath::UIEngine {

using namespace EngineModel;
using namespace EngineModel::CodeGenerator;

namespace {

using Descriptor = CachedProgramGenerator::Descriptor;

// The values are bit positions in `Descriptor`, which has exactly as many bits as there are names
// here, 0 to 14. A new feature needs a wider bitset too, because `operator[]` does not check its
// index.
enum DescriptorBit : std::size_t {
    Premultiplied,
    BlendModeLow,
    BlendModeHigh,
    Texture,
    ExternalTexture,
    TextureRect,
    TextureCoords,
    Color,
    Opacity,
    Skinning,
    ZFar,
    MaxView,
    InvMvpMatrix,
    PixelSizeX,
    PixelSizeY,
};

const std::string BONE_MATRICES = "QEMatrixes";
using BoneMatrices = TypedArrayProperty<Math::Vector4f>;
constexpr std::size_t rowsPerBone = 3;

// A name counts only together with the right kind of property or buffer.
class DescriptorCalculator : public EngineModel::MaterialScanner, public EngineModel::GeometryScanner {
public:
    // Skinning needs two buffers and the matrices together, and the scans may meet them in any
    // order, so the bit is worked out only here, after both scans.
    [[nodiscard]] Descriptor getDescriptor() const {
        Descriptor result = descriptor;
        result[Skinning] = hasBones && hasWeights && hasMatrixes;
        return result;
    }

    using GeometryScanner::visit;
    using MaterialScanner::visit;
    void visit(Texture2DProperty&) override { markProperty("QETexture", Texture); }
    void visit(Texture2DAttachmentProperty&) override { markProperty("QETexture", Texture); }
    void visit(Texture2DVideoProperty&) override { markExternalTexture(); }
    void visit(Texture2DDirectProperty&) override { markExternalTexture(); }
    void visit(TypedProperty<float>&) override {
        markProperty("QEOpacity", Opacity);
        markProperty("QEMaxView", MaxView);
        markProperty("QEZFar", ZFar);
    }
    void visit(TypedProperty<int>& property) override {
        if (getCurrentProperty().name != "QEBlendMode")
            return;
        // Stores the value itself, not just its presence: mode 2 gives low 0 and high 1, which
        // `expandDescriptor` joins again as 1 * 2 + 0. Higher bits are dropped, so 5 counts as 1.
        descriptor[BlendModeLow] = (property.get() & 1) != 0;
        descriptor[BlendModeHigh] = (property.get() & 2) != 0;
    }
    void visit(TypedProperty<bool>& property) override {
        // Here the value decides, so a property set to false gives the same program as none at
        // all.
        markProperty("QEPremultiplied", Premultiplied, property.get());
    }
    void visit(TypedProperty<Math::Vector2f>&) override {
        markProperty("QEPixelSizeX", PixelSizeX);
        markProperty("QEPixelSizeY", PixelSizeY);
    }
    void visit(TypedProperty<Math::Vector4f>&) override {
        markProperty("QETextureRect", TextureRect);
        markProperty("QEColor", Color);
    }
    // Or-ed in, so that a later array of another name does not clear the flag.
    void visit(BoneMatrices&) override { hasMatrixes |= getCurrentProperty().name == BONE_MATRICES; }
    void visit(TypedProperty<Math::Matrix4f>&) override { markProperty("QEInvMVPMatrix", InvMvpMatrix); }

    void visit(VertexBuffer&) override { visitVertices(); }
    void visit(PartVertexBuffer&) override { visitVertices(); }

private:
    void markProperty(const char* name, DescriptorBit bit, bool value = true) {
        if (getCurrentProperty().name == name)
            descriptor[bit] = value;
    }
    // Sets both bits, so that code asking only for `hasTexture` also covers external images.
    void markExternalTexture() {
        markProperty("QETexture", Texture);
        markProperty("QETexture", ExternalTexture);
    }
    void visitVertices() {
        const std::string& name = getCurrentBufferName();
        if (name == "QETextureCoords")
            descriptor.set(TextureCoords);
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
    if (key.descriptor[Skinning]) {
        // The skinning bit is set only when the scan found this property with this type, and the
        // lookup and cast rely on that. Fewer than three rows hold no whole bone: the bit is
        // cleared, `boneRows` stays 0 and the pair shares the unskinned program. With 30 rows, or
        // 10 bones, the key holds 30 and stays apart from other lengths.
        const std::size_t rows = propertyCast<BoneMatrices>(*material.getProperty(BONE_MATRICES))->getCount();
        if (rows < rowsPerBone)
            key.descriptor.reset(Skinning);
        else
            key.boneRows = rows;
    }
    const auto known = programCache.find(key);
    if (known != programCache.end())
        return known->second;

    // Set before `generate`, since the overridden `getShaderVersion` and `generateShaders` take
    // the features from here. It comes from the adjusted key, not the raw scan, so the text agrees
    // with the cache entry. If `generate` throws, `emplace` is not reached and nothing is cached.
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
        .premultiplied = descriptor[Premultiplied],
        .blendMode = descriptor[BlendModeHigh] * 2 + descriptor[BlendModeLow],
        .hasTexture = descriptor[Texture],
        .hasExternalTexture = descriptor[ExternalTexture],
        .hasTextureRect = descriptor[TextureRect],
        .hasTextureCoords = descriptor[TextureCoords],
        .hasColor = descriptor[Color],
        .hasOpacity = descriptor[Opacity],
        .hasSkinning = descriptor[Skinning],
        .hasZFar = descriptor[ZFar],
        .hasMaxView = descriptor[MaxView],
        .hasInvMVPMatrix = descriptor[InvMvpMatrix],
        .hasPixelSizeX = descriptor[PixelSizeX],
        .hasPixelSizeY = descriptor[PixelSizeY],
    };
}

std::string CachedProgramGenerator::getVertexShaderHeader(std::uint32_t version) const {
    return version == 1 ? "#version 300 es\n" : "";
}

// The order matters: `#version` has to open a source, and `#extension` has to come before the
// precision statements. GLSL ES gives floats in fragment shaders no default precision, hence the
// block under `GL_ES`.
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

// The part still ends in the same leaf, so assigning to it writes to the vector: `.rgb` of `color`
// becomes `color.rgb`. `components` includes the dot.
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
