#pragma once

// The state behind the handles ShaderGenerator and FunctionReference; only the toolkit itself includes it.
// The generator owns its values and functions; they know it weakly and throw once it is gone.

#include "shader_generation/code_generator/definition_generator.h"
#include "shader_generation/code_generator/name_table.h"
#include "shader_generation/code_generator/shader_generator.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Mirath::EngineModel::CodeGenerator {

struct FunctionReference::Impl {
    std::shared_ptr<const Function::Impl> function;
    std::string code; // empty for a function known by its signature only
    std::vector<ValueExpression> boundValues;
    bool used = false;
    std::weak_ptr<ShaderGenerator::Impl> owner;
    bool visiting = false; // being marked: who meets it again has gone round in a circle of calls

    // Takes the function, what it is bound to and what it calls into the shader.
    void markUsed();

    // The value that stands for a call.
    [[nodiscard]] static std::shared_ptr<Value> makeValue(const std::shared_ptr<Impl>& reference,
                                                          const std::vector<ValueExpression>& arguments);
};

struct ShaderGenerator::Impl : std::enable_shared_from_this<Impl> {
    using Registry = NameTable<std::shared_ptr<Value>>;

    // An assignment, or with both sides empty a statement whose whole text is `text`.
    struct Statement {
        std::optional<ValueExpression> left;
        std::optional<ValueExpression> right;
        std::string text;
    };

    // What the names of one kind have in common.
    struct Kind {
        const char* word;
        Registry Impl::*registry;
        bool writable;
        bool linkable;
    };

    std::string header;
    Registry uniforms;
    Registry attributes;
    Registry constants;
    Registry globalVariables;
    Registry inVariables;
    Registry outVariables;
    Registry localVariables;
    Registry builtinVariables;
    Registry readOnlyValues;
    Registry writableValues;
    NameTable<std::shared_ptr<FunctionReference::Impl>> functions;
    std::vector<Statement> statements;
    std::unique_ptr<DefinitionGenerator> definitionGenerator;

    // Registers a name; `define` prints its declaration once the name is known to be free.
    ValueExpression declare(const Kind& kind, Type type, const std::string& name,
                            const std::function<std::string(const DefinitionGenerator&)>& define,
                            bool isArray = false, std::function<void()> onUse = nullptr);
    [[nodiscard]] ValueExpression find(const Registry& registry, const char* kind, const std::string& name);

    FunctionReference declareFunction(const std::string& signature);
    FunctionReference link(const Function& function, const Bindings& bindings);
    FunctionReference add(FunctionReference::Impl reference);

    // Checks an assignment and adds it to `main`.
    void assign(const ValueExpression& left, const ValueExpression& right, const std::string& operation);

    // The lines of `main`. Marks everything they need as used.
    [[nodiscard]] std::string writeStatements() const;
    [[nodiscard]] std::string listPrototypes() const;
    [[nodiscard]] std::string getSource() const;
};

// The used entries of a table, one a line, and a blank line after them.
[[nodiscard]] std::string listDeclarations(const ShaderGenerator::Impl::Registry& registry,
                                           const char* indent = "");
[[nodiscard]] std::string listFunctions(const NameTable<std::shared_ptr<FunctionReference::Impl>>& functions);

} // namespace Mirath::EngineModel::CodeGenerator
