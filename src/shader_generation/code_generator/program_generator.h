#pragma once

// Turns a material and a geometry into a program. A subclass writes the bodies of the two shaders; properties
// and vertex buffers are already declared in them under their names, and the subclass may look at each of
// them before by overriding its visit. One generation at a time.

#include "shader_generation/code_generator/shader_generator.h"
#include "shader_generation/scanners.h"

#include <cstdint>
#include <string>

namespace Mirath::EngineModel::CodeGenerator {

class ProgramGenerator : public MaterialScanner, public GeometryScanner {
public:
    [[nodiscard]] SmartPtr<ProgramProperty> generate(Material& material, Geometry& geometry);

protected:
    // Called in this order: before the visits, and after them.
    virtual void prepare() {}
    virtual void generateShaders(ShaderGenerator& /*vertex*/, ShaderGenerator& /*fragment*/) {}

    // The constant that holds the length of an array property.
    [[nodiscard]] virtual std::string getArraySizeName(const std::string& name) const {
        return name + "_Size";
    }
    // As ShaderGenerator takes it.
    [[nodiscard]] virtual std::uint32_t getShaderVersion(const Material& material) const;
};

} // namespace Mirath::EngineModel::CodeGenerator
