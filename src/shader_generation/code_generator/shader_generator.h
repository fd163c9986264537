#pragma once

// Writes one shader, vertex or fragment: names are declared in it, functions linked into it, expressions over
// them assigned, and `getSource` gives its GLSL ES text, which holds only what `main` uses.
// Copies of the handle write the same shader. Used by one thread at a time.

#include "shader_generation/code_generator/function.h"
#include "shader_generation/code_generator/types.h"
#include "shader_generation/code_generator/value_expression.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Mirath::EngineModel::CodeGenerator {

class ShaderGenerator {
public:
    struct Impl;

    // What can be declared. The records of most kinds hold the same and differ in their type only.
    enum class Kind { Uniform, Attribute, GlobalVariable, InVariable, LocalVariable, BuiltinIn, BuiltinOut };
    template <Kind>
    struct Record {
        Type type = Type::Void;
        std::string name;
    };
    using Uniform = Record<Kind::Uniform>;
    using Attribute = Record<Kind::Attribute>;
    using GlobalVariable = Record<Kind::GlobalVariable>;
    using InVariable = Record<Kind::InVariable>;
    using LocalVariable = Record<Kind::LocalVariable>;
    using BuiltinInVariable = Record<Kind::BuiltinIn>;
    using BuiltinOutVariable = Record<Kind::BuiltinOut>;
    struct Constant {
        Type type = Type::Void;
        std::string name;
        std::string value;
    };
    struct OutVariable {
        Type type = Type::Void;
        std::string name;
        // The colour target it goes to. GLSL ES 3.0 asks for it when a fragment shader has several outputs.
        std::optional<unsigned> location = std::nullopt;
    };

    // Version 1 declares names as GLSL ES 3.0 does, any other value as GLSL ES 2.0 does.
    explicit ShaderGenerator(std::uint32_t version = 0);

    // Holds for later declarations; those already made keep their texts.
    void setVersion(std::uint32_t version);
    [[nodiscard]] std::uint32_t getVersion() const { return version; }

    // The text that the source begins with.
    void setHeader(std::string header);

    // Each name can be declared once within its kind. `size` is the length of an array.
    ValueExpression declare(const Uniform& uniform);
    ValueExpression declare(const Uniform& uniform, const ValueExpression& size);
    ValueExpression declare(const Attribute& attribute);
    ValueExpression declare(const Constant& constant);
    ValueExpression declare(const GlobalVariable& variable);
    ValueExpression declare(const GlobalVariable& variable, const ValueExpression& size);
    ValueExpression declare(const InVariable& variable);
    ValueExpression declare(const OutVariable& variable);
    ValueExpression declare(const LocalVariable& variable);
    ValueExpression declare(const BuiltinInVariable& variable);
    ValueExpression declare(const BuiltinOutVariable& variable);

    // What was declared under a name; these throw when there is nothing.
    [[nodiscard]] ValueExpression getUniform(const std::string& name) const;
    [[nodiscard]] ValueExpression getAttribute(const std::string& name) const;
    [[nodiscard]] ValueExpression getConstant(const std::string& name) const;
    [[nodiscard]] ValueExpression getGlobalVariable(const std::string& name) const;
    [[nodiscard]] ValueExpression getInVariable(const std::string& name) const;
    [[nodiscard]] ValueExpression getOutVariable(const std::string& name) const;
    [[nodiscard]] ValueExpression getBuiltinVariable(const std::string& name) const;
    // The last declared of any kind that is read-only (getValue) or can be assigned (getLValue).
    [[nodiscard]] ValueExpression getValue(const std::string& name) const;
    [[nodiscard]] ValueExpression getLValue(const std::string& name) const;

    // Makes a function callable whose body comes from elsewhere, such as one built into GLSL.
    FunctionReference declareFunction(const std::string& signature);
    // Takes the function into this shader; `bindings` names every reference of the function and nothing else.
    FunctionReference link(const Function& function, const Bindings& bindings = {});
    // An empty handle when no function of that name was linked or declared.
    [[nodiscard]] FunctionReference getFunction(const std::string& name) const;

    // Adds a line to `main`; assignments are written with the operators of ValueExpression.
    void addStatement(std::string text);

    [[nodiscard]] std::string getSource() const;

    // The sections of the source by themselves, as far as the last getSource found their entries used.
    [[nodiscard]] std::string listConstants() const;
    [[nodiscard]] std::string listAttributes() const;
    [[nodiscard]] std::string listUniforms() const;
    [[nodiscard]] std::string listInVariables() const;
    [[nodiscard]] std::string listOutVariables() const;
    [[nodiscard]] std::string listGlobalVariables() const;
    [[nodiscard]] std::string listLocalVariables() const;
    [[nodiscard]] std::string listFunctions() const;

private:
    std::shared_ptr<Impl> impl;
    std::uint32_t version;
};

} // namespace Mirath::EngineModel::CodeGenerator
