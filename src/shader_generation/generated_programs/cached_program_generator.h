#pragma once

// Generates the programs of materials that bring none. Materials and geometries that use the same features
// share a program. The visual logic of a surface owns one generator and asks it from one thread at a time.

#include "shader_generation/code_generator/program_generator.h"
#include "shader_generation/gl_connection_info.h"

#include <bitset>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <unordered_map>
#include <utility>

namespace Mirath::UIEngine {

using System::SmartPtr;
namespace CodeGenerator = EngineModel::CodeGenerator;

class CachedProgramGenerator : private CodeGenerator::ProgramGenerator {
public:
    // The features, one a bit, in the order of `Features`; the blend mode has two bits.
    using Descriptor = std::bitset<15>;

    // What a material and its geometry hold, as far as the program depends on it.
    struct Features {
        bool premultiplied = false;
        std::int32_t blendMode = 0; // 0 to 3
        bool hasTexture = false;
        bool hasExternalTexture = false; // the texture is an image of another producer
        bool hasTextureRect = false;
        bool hasTextureCoords = false;
        bool hasColor = false;
        bool hasOpacity = false;
        bool hasSkinning = false;
        // These make it a program of shadow mapping and deferred shading.
        bool hasZFar = false;
        bool hasMaxView = false;
        bool hasInvMVPMatrix = false;
        bool hasPixelSizeX = false;
        bool hasPixelSizeY = false;
    };

    explicit CachedProgramGenerator(GraphicsEngine::GLConnectionInfo&& connectionInfo)
        : connectionInfo(std::move(connectionInfo)) {}

    // Throws when the material or geometry lacks something that the program needs; the next call tries again.
    [[nodiscard]] SmartPtr<EngineModel::ProgramProperty> getProgramProperty(EngineModel::Material& material,
                                                                            EngineModel::Geometry& geometry);

    [[nodiscard]] static Descriptor calculateDescriptor(const EngineModel::Material& material,
                                                        const EngineModel::Geometry& geometry);
    [[nodiscard]] static Features expandDescriptor(const Descriptor& descriptor);

    // What the sources begin with, by the shaders' version; that of fragment shaders also depends on the
    // program generated last.
    [[nodiscard]] std::string getVertexShaderHeader(std::uint32_t version) const;
    [[nodiscard]] std::string getFragmentShaderHeader(std::uint32_t version) const;

private:
    struct ProgramKey {
        Descriptor descriptor;
        std::size_t boneRows = 0; // the length of "QEMatrixes", which is part of a skinned program's text

        bool operator==(const ProgramKey&) const = default;
    };
    struct ProgramKeyHash {
        std::size_t operator()(const ProgramKey& key) const {
            return key.boneRows << key.descriptor.size() | key.descriptor.to_ulong();
        }
    };

    void generateShaders(CodeGenerator::ShaderGenerator& vertex,
                         CodeGenerator::ShaderGenerator& fragment) override;
    [[nodiscard]] std::uint32_t getShaderVersion(const EngineModel::Material& material) const override;

    std::unordered_map<ProgramKey, SmartPtr<EngineModel::ProgramProperty>, ProgramKeyHash> programCache;
    GraphicsEngine::GLConnectionInfo connectionInfo;
    Features currentFeatures; // of the program being generated
};

// Short forms for those who write the bodies of the shaders.

// A part of a vector, such as ".rgb".
[[nodiscard]] CodeGenerator::ValueExpression selectVec3(const CodeGenerator::ValueExpression& vector,
                                                        const std::string& components);
[[nodiscard]] CodeGenerator::ValueExpression selectFloat(const CodeGenerator::ValueExpression& vector,
                                                         const std::string& component);

template <class... Arguments>
[[nodiscard]] CodeGenerator::ValueExpression callFunction(const CodeGenerator::FunctionReference& function,
                                                          const Arguments&... arguments) {
    return function.call({arguments...});
}

// Links a function that reads these uniforms through references of the same names.
CodeGenerator::FunctionReference linkFunction(CodeGenerator::ShaderGenerator& shader,
                                              const CodeGenerator::Function& function,
                                              std::initializer_list<const char*> uniforms);

} // namespace Mirath::UIEngine
