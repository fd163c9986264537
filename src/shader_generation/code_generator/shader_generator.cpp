/*
 * Gives the public face of a shader under construction and hands the work to a shared `Impl`. Each
 * overload of `declare` pairs its record with a kind, which tells where the name is kept and what
 * may be done with it, and with a callback that writes its definition. The getters look in the
 * same tables and return expressions over the same values. What is declared reaches the source
 * only if a statement uses it, so declaring more than is needed costs no GLSL text.
 */
#include "shader_generation/code_generator/shader_generator.h"

#include "shader_generation/code_generator/shader_generator_impl.h"

namespace Mirath::EngineModel::CodeGenerator {

namespace {

using Impl = ShaderGenerator::Impl;

// The fields are the word for error messages, the table that holds the names, whether the value
// can be assigned, and whether it can be bound to a reference of a linked function. Writable kinds
// are entered in the table behind `getLValue`, the others in the one behind `getValue`.
constexpr Impl::Kind uniformKind{"Uniform", &Impl::uniforms, false, true};
constexpr Impl::Kind attributeKind{"Attribute", &Impl::attributes, false, true};
constexpr Impl::Kind constantKind{"Constant", &Impl::constants, false, true};
constexpr Impl::Kind globalVariableKind{"Global variable", &Impl::globalVariables, true, true};
constexpr Impl::Kind inVariableKind{"In variable", &Impl::inVariables, false, true};
constexpr Impl::Kind outVariableKind{"Out variable", &Impl::outVariables, true, true};
// Not linkable, because local variables are declared inside `main`, while the functions stand
// before it and can not see them.
constexpr Impl::Kind localVariableKind{"Local variable", &Impl::localVariables, true, false};
// Both built-in kinds share one table, so a name declared as an input can not be declared again as
// an output.
constexpr Impl::Kind builtinInKind{"Builtin variable", &Impl::builtinVariables, false, true};
constexpr Impl::Kind builtinOutKind{"Builtin variable", &Impl::builtinVariables, true, true};

std::unique_ptr<DefinitionGenerator> makeDefinitionGenerator(std::uint32_t version) {
    if (version == 1)
        return std::make_unique<GLES30DefinitionGenerator>();
    return std::make_unique<GLES20DefinitionGenerator>();
}

// GLSL itself declares the built-in variables.
std::string defineBuiltin(const DefinitionGenerator&) {
    return {};
}

} // namespace

// `Impl` has to be owned by a shared pointer: its expressions and functions hold weak references
// to it, and they check these to tell whether they still belong to a living shader.
ShaderGenerator::ShaderGenerator(std::uint32_t version) : impl(std::make_shared<Impl>()), version(version) {
    impl->definitionGenerator = makeDefinitionGenerator(version);
}

void ShaderGenerator::setVersion(std::uint32_t newVersion) {
    // Only the writer of definitions is replaced. `Impl::declare` stores each definition as
    // finished text, so nothing declared earlier is written anew.
    impl->definitionGenerator = makeDefinitionGenerator(newVersion);
    version = newVersion;
}

void ShaderGenerator::setHeader(std::string header) {
    impl->header = std::move(header);
}

ValueExpression ShaderGenerator::declare(const Uniform& uniform) {
    return impl->declare(uniformKind, uniform.type, uniform.name,
                         [&](const auto& generator) { return generator.defineUniform(uniform); });
}

ValueExpression ShaderGenerator::declare(const Uniform& uniform, const ValueExpression& size) {
    // The definition callback runs before `declare` returns and may capture by reference. The use
    // callback is stored in the value and needs its own copy of `size`. It marks the length
    // together with the array: if `lights` has the length `lights_Size`, using `lights` alone also
    // brings that constant into the source. The flag `true` makes the value an array, which can
    // not be passed whole as a call argument.
    return impl->declare(
        uniformKind, uniform.type, uniform.name,
        [&](const auto& generator) { return generator.defineUniformArray(uniform, size); }, true,
        [size] { markUsed(size); });
}

ValueExpression ShaderGenerator::declare(const Attribute& attribute) {
    return impl->declare(attributeKind, attribute.type, attribute.name,
                         [&](const auto& generator) { return generator.defineAttribute(attribute); });
}

ValueExpression ShaderGenerator::declare(const Constant& constant) {
    return impl->declare(constantKind, constant.type, constant.name,
                         [&](const auto& generator) { return generator.defineConstant(constant); });
}

ValueExpression ShaderGenerator::declare(const GlobalVariable& variable) {
    return impl->declare(globalVariableKind, variable.type, variable.name,
                         [&](const auto& generator) { return generator.defineGlobalVariable(variable); });
}

ValueExpression ShaderGenerator::declare(const GlobalVariable& variable, const ValueExpression& size) {
    return impl->declare(
        globalVariableKind, variable.type, variable.name,
        [&](const auto& generator) { return generator.defineGlobalVariableArray(variable, size); }, true);
}

ValueExpression ShaderGenerator::declare(const InVariable& variable) {
    return impl->declare(inVariableKind, variable.type, variable.name,
                         [&](const auto& generator) { return generator.defineInVariable(variable); });
}

ValueExpression ShaderGenerator::declare(const OutVariable& variable) {
    return impl->declare(outVariableKind, variable.type, variable.name,
                         [&](const auto& generator) { return generator.defineOutVariable(variable); });
}

ValueExpression ShaderGenerator::declare(const LocalVariable& variable) {
    return impl->declare(localVariableKind, variable.type, variable.name,
                         [&](const auto& generator) { return generator.defineLocalVariable(variable); });
}

ValueExpression ShaderGenerator::declare(const BuiltinInVariable& variable) {
    // The empty definition keeps the name out of the declarations, while expressions can use it
    // and have its type checked like any other.
    return impl->declare(builtinInKind, variable.type, variable.name, defineBuiltin);
}

ValueExpression ShaderGenerator::declare(const BuiltinOutVariable& variable) {
    return impl->declare(builtinOutKind, variable.type, variable.name, defineBuiltin);
}

// The getters differ in the table they search and in the word that the exception gives for it. The
// expression they return shares its value with the table, so using it marks the declaration
// itself.
ValueExpression ShaderGenerator::getUniform(const std::string& name) const {
    return impl->find(impl->uniforms, "Uniform", name);
}

ValueExpression ShaderGenerator::getAttribute(const std::string& name) const {
    return impl->find(impl->attributes, "Attribute", name);
}

ValueExpression ShaderGenerator::getConstant(const std::string& name) const {
    return impl->find(impl->constants, "Constant", name);
}

ValueExpression ShaderGenerator::getGlobalVariable(const std::string& name) const {
    return impl->find(impl->globalVariables, "Global", name);
}

ValueExpression ShaderGenerator::getInVariable(const std::string& name) const {
    return impl->find(impl->inVariables, "In variable", name);
}

ValueExpression ShaderGenerator::getOutVariable(const std::string& name) const {
    return impl->find(impl->outVariables, "Out variable", name);
}

ValueExpression ShaderGenerator::getBuiltinVariable(const std::string& name) const {
    return impl->find(impl->builtinVariables, "Builtin", name);
}

ValueExpression ShaderGenerator::getValue(const std::string& name) const {
    // This table spans several kinds, and a later entry replaces an earlier one of the same name.
    // After a uniform `x` and then an in variable `x`, this gives the in variable, while
    // `getUniform` still gives the uniform.
    return impl->find(impl->readOnlyValues, "Value", name);
}

ValueExpression ShaderGenerator::getLValue(const std::string& name) const {
    return impl->find(impl->writableValues, "LValue", name);
}

FunctionReference ShaderGenerator::declareFunction(const std::string& signature) {
    return impl->declareFunction(signature);
}

FunctionReference ShaderGenerator::link(const Function& function, const Bindings& bindings) {
    return impl->link(function, bindings);
}

FunctionReference ShaderGenerator::getFunction(const std::string& name) const {
    // The handle shares the record in the table, so calls made through it mark the same function
    // that `link` or `declareFunction` entered.
    const auto* reference = impl->functions.find(name);
    return reference ? FunctionReference(*reference) : FunctionReference();
}

void ShaderGenerator::addStatement(std::string text) {
    // With both sides empty, the text is written as it stands, with indent and semicolon added.
    // Names inside it are not marked as used, so their declarations appear only if an expression
    // elsewhere uses them.
    impl->statements.push_back({std::nullopt, std::nullopt, std::move(text)});
}

std::string ShaderGenerator::getSource() const {
    return impl->getSource();
}

std::string ShaderGenerator::listConstants() const {
    return listDeclarations(impl->constants);
}
std::string ShaderGenerator::listAttributes() const {
    return listDeclarations(impl->attributes);
}
std::string ShaderGenerator::listUniforms() const {
    return listDeclarations(impl->uniforms);
}
std::string ShaderGenerator::listInVariables() const {
    return listDeclarations(impl->inVariables);
}
std::string ShaderGenerator::listOutVariables() const {
    return listDeclarations(impl->outVariables);
}
std::string ShaderGenerator::listGlobalVariables() const {
    return listDeclarations(impl->globalVariables);
}
std::string ShaderGenerator::listLocalVariables() const {
    // Indented, since these stand inside `main`.
    return listDeclarations(impl->localVariables, "  ");
}
std::string ShaderGenerator::listFunctions() const {
    return CodeGenerator::listFunctions(impl->functions);
}

} // namespace Mirath::EngineModel::CodeGenerator
