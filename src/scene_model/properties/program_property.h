#pragma once

// A pair of shaders that the renderer links into one program; a material holds it under "QEProgram". Not
// copyable: copies of a material share the program. Clones and other programs share the shaders. Owners and
// threads as for Property.

#include "scene_model/properties/shader_property.h"

#include <string>
#include <vector>

namespace Mirath::EngineModel {

class ProgramProperty : public CachableProperty {
public:
    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] bool isCopyable() const override { return false; }
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::ProgramProperty"; }

    // By ShaderType; empty for a stage that the program does not have and for any other number.
    [[nodiscard]] virtual SmartPtr<ShaderProperty> getShader(int type) const = 0;
};

// The shaders of both concrete programs.
struct ShaderPair {
    SmartPtr<ShaderProperty> vertex;
    SmartPtr<ShaderProperty> fragment;

    [[nodiscard]] SmartPtr<ShaderProperty> get(int type) const {
        if (type == ShaderType::Vertex)
            return vertex;
        return type == ShaderType::Fragment ? fragment : SmartPtr<ShaderProperty>();
    }
};

class ShaderHolderProgramProperty : public ProgramProperty {
public:
    ShaderHolderProgramProperty(const SmartPtr<ShaderProperty>& vertex,
                                const SmartPtr<ShaderProperty>& fragment)
        : shaders{vertex, fragment} {}

    [[nodiscard]] SmartPtr<Property> clone() const override {
        return SmartPtr<Property>(new ShaderHolderProgramProperty(*this));
    }
    [[nodiscard]] SmartPtr<ShaderProperty> getShader(int type) const override { return shaders.get(type); }

private:
    ShaderPair shaders;
};

// A program whose vertex stage writes named outputs into a buffer.
class TransformFeedbackProgramProperty : public ProgramProperty {
public:
    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::TransformFeedbackProgramProperty";
    }

    // In the order in which they are captured.
    [[nodiscard]] virtual const std::vector<std::string>& getOutputAttrsList() const = 0;
};

class TransformFeedbackProgramPropertyHolder : public TransformFeedbackProgramProperty {
public:
    TransformFeedbackProgramPropertyHolder(
        const std::vector<std::string>& outputAttributes, const SmartPtr<ShaderProperty>& vertex,
        const SmartPtr<ShaderProperty>& fragment = SmartPtr<ShaderProperty>())
        : shaders{vertex, fragment}, outputAttributes(outputAttributes) {}

    [[nodiscard]] SmartPtr<Property> clone() const override {
        return SmartPtr<Property>(new TransformFeedbackProgramPropertyHolder(*this));
    }
    [[nodiscard]] SmartPtr<ShaderProperty> getShader(int type) const override { return shaders.get(type); }
    [[nodiscard]] const std::vector<std::string>& getOutputAttrsList() const override {
        return outputAttributes;
    }

private:
    ShaderPair shaders;
    const std::vector<std::string> outputAttributes;
};

} // namespace Mirath::EngineModel
