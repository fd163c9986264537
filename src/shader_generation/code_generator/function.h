#pragma once

// GLSL helper functions. A `Function` is written once, with references ("@{QEColor:vec4}") in place of the
// values it takes from its shader; linking it into a ShaderGenerator binds them and gives a
// `FunctionReference`, which can be called. Functions are immutable and may be shared between threads;
// references belong to their generator.

#include "shader_generation/code_generator/name_table.h"
#include "shader_generation/code_generator/types.h"
#include "shader_generation/code_generator/value_expression.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Mirath::EngineModel::CodeGenerator {

class Function {
public:
    // A part of the source: GLSL text as it stands, or the name of a reference.
    struct Piece {
        std::string text;
        bool isLiteral = true;

        bool operator==(const Piece&) const = default;
    };

    struct Impl {
        Type returnType = Type::Void;
        std::string name;
        std::vector<Parameter> parameters;
        std::vector<Piece> pieces;
        NameTable<ValueType> references;
        std::string prototype; // empty for a function known by its signature only
        std::vector<std::string> calledFunctions;
    };

    explicit Function(std::shared_ptr<const Impl> impl) : impl(std::move(impl)) {}

    [[nodiscard]] const std::shared_ptr<const Impl>& getImpl() const { return impl; }

private:
    std::shared_ptr<const Impl> impl;
};

// Makes a function of its GLSL source. `calledFunctions` names the other functions that its body calls; they
// must be linked into the same generator by the time that its source is taken.
[[nodiscard]] Function makeFunction(const std::string& source, std::vector<std::string> calledFunctions = {});

// A function linked into or declared in one generator; an empty handle stands for none.
class FunctionReference {
public:
    struct Impl;

    FunctionReference() = default;
    explicit FunctionReference(std::shared_ptr<Impl> impl) : impl(std::move(impl)) {}

    [[nodiscard]] explicit operator bool() const { return impl != nullptr; }

    // The call with these arguments, as an expression; throws when they do not fit the parameters. Nothing
    // reaches the shader until the expression is used there.
    [[nodiscard]] ValueExpression call(const std::vector<ValueExpression>& arguments) const;

private:
    std::shared_ptr<Impl> impl;
};

// Reference name to the expression that takes its place.
using Bindings = std::map<std::string, ValueExpression>;

struct References {
    NameTable<ValueType> types;
    std::vector<Function::Piece> pieces;
};

// Splits a source at its references.
[[nodiscard]] References parseReferences(const std::string& source);

// The function's code with the bound texts in place of its references.
[[nodiscard]] std::string renderCode(const Function::Impl& function,
                                     const std::map<std::string, std::string>& boundTexts);

} // namespace Mirath::EngineModel::CodeGenerator
