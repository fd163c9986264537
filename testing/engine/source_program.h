#pragma once

// The program of two shaders that a test writes out.

#include "scene_model/properties/program_property.h"

#include <string>

namespace zel_testing {

inline Mirath::System::SmartPtr<Mirath::EngineModel::Property>
makeSourceProgram(const std::string& vertex, const std::string& fragment) {
    using namespace Mirath::EngineModel;
    return SmartPtr<Property>(new ShaderHolderProgramProperty(
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Vertex, vertex)),
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Fragment, fragment))));
}

} // namespace zel_testing
