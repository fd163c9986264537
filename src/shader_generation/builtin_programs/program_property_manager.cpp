/*
 * Caches programs by their pair of shader names and shaders by single name, creating either on
 * first request. Asking for (a, b) and then (a, c) leaves two programs and three shaders.
 */
#include "shader_generation/builtin_programs/program_property_manager.h"

namespace Mirath::UIEngine {

using namespace EngineModel;

SmartPtr<ProgramProperty> ProgramPropertyManager::getProgramProperty(const std::string& vertexShaderName,
                                                                     const std::string& fragmentShaderName) {
    const std::pair key(vertexShaderName, fragmentShaderName);
    // A known program returns without a look at the shaders, so after removeShader it still has
    // its old one, while a new program naming that shader gets a fresh one.
    if (const auto found = programs.find(key); found != programs.end())
        return found->second;
    const Shader vertex = getShader(vertexShaderName, ShaderType::Vertex);
    const Shader fragment = getShader(fragmentShaderName, ShaderType::Fragment);
    const SmartPtr<ProgramProperty> program(new ShaderHolderProgramProperty(vertex, fragment));
    programs.emplace(key, program);
    return program;
}

void ProgramPropertyManager::clear() {
    programs.clear();
    shaders.clear();
}

ProgramPropertyManager::Shader ProgramPropertyManager::getShader(const std::string& name, uint32_t type) {
    if (const auto found = shaders.find(name); found != shaders.end())
        return found->second;
    const Shader shader(new ExternalResourceShaderProperty(type, name));
    shaders.emplace(name, shader);
    return shader;
}

} // namespace Mirath::UIEngine
