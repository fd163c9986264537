/*
 * Builds a vertex and a fragment shader from one material and one geometry and wraps their texts
 * in a program property. Declarations come first, then the subclass's visits, then the bodies it
 * writes. The sources are taken last, because only the finished statements tell which declarations
 * are needed.
 */
#include "shader_generation/code_generator/program_generator.h"

#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "shader_generation/code_generator/shader_inputs.h"

namespace Mirath::EngineModel::CodeGenerator {

namespace {

SmartPtr<ShaderProperty> makeShader(ShaderType::Code type, const ShaderGenerator& generator) {
    return SmartPtr<ShaderProperty>(new StringShaderProperty(type, generator.getSource()));
}

} // namespace

SmartPtr<ProgramProperty> ProgramGenerator::generate(Material& material, Geometry& geometry) {
    // Both shaders take the same version, as GLSL ES does not link shaders of different language
    // versions.
    const std::uint32_t version = getShaderVersion(material);
    ShaderGenerator vertex(version);
    ShaderGenerator fragment(version);

    prepare();
    // The name goes through the virtual method, so a subclass can rename the length constants.
    declareUniforms(material, vertex, fragment,
                    [this](const std::string& name) { return getArraySizeName(name); });
    scanProperties(material);
    declareAttributes(geometry, vertex, fragment);
    scanBuffers(geometry);
    generateShaders(vertex, fragment);

    const SmartPtr<ShaderProperty> vertexShader = makeShader(ShaderType::Vertex, vertex);
    const SmartPtr<ShaderProperty> fragmentShader = makeShader(ShaderType::Fragment, fragment);
    return SmartPtr<ProgramProperty>(new ShaderHolderProgramProperty(vertexShader, fragmentShader));
}

std::uint32_t ProgramGenerator::getShaderVersion(const Material& material) const {
    return material.isGLES30Required() ? 1 : 0;
}

} // namespace Mirath::EngineModel::CodeGenerator
