#pragma once

// Shaders and the programs made of them. Nothing changes them once they are made, and nothing is compiled
// before the renderer first draws with them. A Java proxy owns each handle; one thread at a time.

#include "api/render/properties/property.h"
#include "scene_model/properties/program_property.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Qenx {

class ShaderProperty : public HandleOf<EngineModel::ShaderProperty, Property> {
public:
    [[nodiscard]] std::uint32_t getShaderType() const { return native().getShaderType(); }
    [[nodiscard]] std::uint32_t getDataType() const { return native().getDataType(); }

protected:
    using HandleOf::HandleOf;
};

class StringShaderProperty : public ShaderProperty {
public:
    StringShaderProperty(std::uint32_t shaderType, const std::string& source)
        : ShaderProperty(makeHandleOfNew<EngineModel::StringShaderProperty>(shaderType, source)) {}
};

// The renderer asks its data provider for the source.
class ResourceShaderProperty : public ShaderProperty {
public:
    ResourceShaderProperty(std::uint32_t shaderType, const std::string& resourceName)
        : ShaderProperty(
              makeHandleOfNew<EngineModel::ExternalResourceShaderProperty>(shaderType, resourceName)) {}
};

// A shader's place counts, not its type.
class ShaderProgramProperty : public HandleOf<EngineModel::ProgramProperty, Property> {
public:
    ShaderProgramProperty(const ShaderProperty& vertex, const ShaderProperty& fragment)
        : HandleOf(makeHandleOfNew<EngineModel::ShaderHolderProgramProperty>(
              toNative<EngineModel::ShaderProperty>(vertex),
              toNative<EngineModel::ShaderProperty>(fragment))) {}

    // 0 is the vertex shader and 1 the fragment shader; empty for any other index.
    [[nodiscard]] Property getShader(int index) const {
        return Property(makeHandle(native().getShader(index)));
    }

protected:
    using HandleOf::HandleOf;
};

class TransformFeedbackProgramProperty
    : public HandleOf<EngineModel::TransformFeedbackProgramProperty, ShaderProgramProperty> {
public:
    TransformFeedbackProgramProperty(const std::vector<std::string>& outputAttributes,
                                     const ShaderProperty& vertex, const ShaderProperty& fragment)
        : HandleOf(makeHandleOfNew<EngineModel::TransformFeedbackProgramPropertyHolder>(
              outputAttributes, toNative<EngineModel::ShaderProperty>(vertex),
              toNative<EngineModel::ShaderProperty>(fragment))) {}

    [[nodiscard]] std::vector<std::string> getOutputAttrsList() const {
        return native().getOutputAttrsList();
    }
};

} // namespace Qenx
