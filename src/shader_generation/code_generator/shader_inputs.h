#pragma once

// Declares what a program is given, under the names that it has in the scene model, in both of its shaders.
// A declaration reaches a shader's text only when the shader uses it.

#include "scene_model/fwd.h"
#include "shader_generation/code_generator/shader_generator.h"

#include <functional>
#include <string>

namespace Mirath::EngineModel::CodeGenerator {

// Gives the constant that holds the length of an array a name, from that of the array.
using ArraySizeNamer = std::function<std::string(const std::string&)>;

// A uniform for every property of the material that a shader can read.
void declareUniforms(const Material& material, ShaderGenerator& vertex, ShaderGenerator& fragment,
                     const ArraySizeNamer& getArraySizeName);

// An attribute for every vertex buffer. A shader that uses one which no type of GLSL fits can't be written.
void declareAttributes(const Geometry& geometry, ShaderGenerator& vertex, ShaderGenerator& fragment);

} // namespace Mirath::EngineModel::CodeGenerator
