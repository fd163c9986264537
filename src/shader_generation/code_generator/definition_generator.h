/*
 * Offers one interface for printing declarations, so that the code using it need not know the
 * dialect. It takes the records of ShaderGenerator and returns strings, and the methods are const,
 * with no state kept between calls. The ES 3.00 class derives from the ES 1.00 one and overrides
 * only what differs.
 */
#pragma once

// Prints the declarations of one GLSL dialect, without the closing ";". Each shader generator owns one.

#include "shader_generation/code_generator/shader_generator.h"

#include <string>

namespace Mirath::EngineModel::CodeGenerator {

// A new dialect implements this interface or derives from the nearest one. The aliases let
// overrides name the records without the ShaderGenerator prefix.
class DefinitionGenerator {
public:
    using Uniform = ShaderGenerator::Uniform;
    using Attribute = ShaderGenerator::Attribute;
    using Constant = ShaderGenerator::Constant;
    using GlobalVariable = ShaderGenerator::GlobalVariable;
    using InVariable = ShaderGenerator::InVariable;
    using OutVariable = ShaderGenerator::OutVariable;
    using LocalVariable = ShaderGenerator::LocalVariable;

    // Virtual, so that a generator can be deleted through a pointer to this base.
    virtual ~DefinitionGenerator() = default;

    virtual std::string defineUniform(const Uniform& uniform) const = 0;
    // The size is an expression, not a number, and is printed into the brackets.
    virtual std::string defineUniformArray(const Uniform& uniform, const ValueExpression& size) const = 0;
    virtual std::string defineAttribute(const Attribute& attribute) const = 0;
    // The only form that carries a value: the result includes " = " and the initializer.
    virtual std::string defineConstant(const Constant& constant) const = 0;
    virtual std::string defineGlobalVariable(const GlobalVariable& variable) const = 0;
    virtual std::string defineGlobalVariableArray(const GlobalVariable& variable,
                                                  const ValueExpression& size) const = 0;
    // In and out are seen from the stage being printed: a vertex shader's out variable is the
    // fragment shader's in variable of the same name.
    virtual std::string defineInVariable(const InVariable& variable) const = 0;
    virtual std::string defineOutVariable(const OutVariable& variable) const = 0;
    virtual std::string defineLocalVariable(const LocalVariable& variable) const = 0;
};

// Prints the keywords of GLSL ES 1.00, the language of OpenGL ES 2.0: attribute and varying.
class GLES20DefinitionGenerator : public DefinitionGenerator {
public:
    std::string defineUniform(const Uniform& uniform) const override;
    std::string defineUniformArray(const Uniform& uniform, const ValueExpression& size) const override;
    std::string defineAttribute(const Attribute& attribute) const override;
    std::string defineConstant(const Constant& constant) const override;
    std::string defineGlobalVariable(const GlobalVariable& variable) const override;
    std::string defineGlobalVariableArray(const GlobalVariable& variable,
                                          const ValueExpression& size) const override;
    std::string defineInVariable(const InVariable& variable) const override;
    std::string defineOutVariable(const OutVariable& variable) const override;
    std::string defineLocalVariable(const LocalVariable& variable) const override;
};

// Uniforms, constants, globals and locals are spelled alike in GLSL ES 3.00, so the inherited
// methods serve for them.
class GLES30DefinitionGenerator : public GLES20DefinitionGenerator {
public:
    std::string defineAttribute(const Attribute& attribute) const override;
    std::string defineInVariable(const InVariable& variable) const override;
    // Adds a layout qualifier when the variable has a location.
    std::string defineOutVariable(const OutVariable& variable) const override;
};

} // namespace Mirath::EngineModel::CodeGenerator
