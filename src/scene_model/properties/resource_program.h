#pragma once

// Makes the program of two shaders that the renderer's data provider knows by their names. Any thread.

#include "scene_model/properties/program_property.h"

#include <string>

namespace Mirath::EngineModel {

// The caller owns it. Every program has shaders of its own.
[[nodiscard]] inline ProgramProperty* createResourceProgram(const std::string& vertexName,
                                                            const std::string& fragmentName) {
    return new ShaderHolderProgramProperty(
        SmartPtr<ShaderProperty>(new ExternalResourceShaderProperty(ShaderType::Vertex, vertexName)),
        SmartPtr<ShaderProperty>(new ExternalResourceShaderProperty(ShaderType::Fragment, fragmentName)));
}

} // namespace Mirath::EngineModel
