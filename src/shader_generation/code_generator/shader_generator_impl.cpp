/*
 * Keeps the declarations, functions and statements of one shader and puts its source together from
 * them. Declaring and linking check names and types at once and store finished text, and assigning
 * only records a statement. `getSource` then writes the statements, which marks what they use,
 * directly or through functions, and lists the marked entries around them. Tables and expressions
 * share the same values, which is how a mark made through an expression shows up in a listing.
 */
#include "shader_generation/code_generator/shader_generator_impl.h"

#include "shader_generation/code_generator/exception.h"

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// `text` is a pointer to the member to print, so values and functions share this loop. Entries
// without text are skipped. Two used definitions `A` and `B` with the terminator `;` give two
// lines and a blank one, and an empty list gives nothing at all, not even the blank line.
std::string listUsed(const auto& table, auto text, const char* indent, const char* terminator) {
    std::string list;
    for (const auto& [name, entry] : table) {
        if (entry->used && !((*entry).*text).empty())
            list += indent + (*entry).*text + terminator + "\n";
    }
    return list.empty() ? list : list + "\n";
}

} // namespace

std::string listDeclarations(const ShaderGenerator::Impl::Registry& registry, const char* indent) {
    return listUsed(registry, &Value::definition, indent, ";");
}

std::string listFunctions(const NameTable<std::shared_ptr<FunctionReference::Impl>>& functions) {
    return listUsed(functions, &FunctionReference::Impl::code, "", "");
}

ValueExpression
ShaderGenerator::Impl::declare(const Kind& kind, Type type, const std::string& name,
                               const std::function<std::string(const DefinitionGenerator&)>& define,
                               bool isArray, std::function<void()> onUse) {
    Registry& registry = this->*kind.registry;
    // Only the kind's own table is searched, so the same name may be declared once in each kind
    // that has a table of its own.
    if (registry.find(name))
        throw Exception(std::string(kind.word) + "'" + name + "' is already declared");

    const auto value = std::make_shared<Value>();
    value->type = type;
    value->isArray = isArray;
    value->text = name;
    value->definition = define(*definitionGenerator);
    value->linkable = kind.linkable;
    value->onUse = std::move(onUse);
    if (kind.writable) {
        // The generator owns the value through its tables. A shared pointer here would close a
        // circle, and neither would ever be freed.
        value->onAssign = [generator = weak_from_this()](const ValueExpression& left,
                                                         const ValueExpression& right,
                                                         const std::string& operation) {
            const auto alive = generator.lock();
            if (!alive)
                throw Exception("Expression '" + toString(left) +
                                "' belongs to a shader that no longer exists");
            alive->assign(left, right, operation);
        };
    }
    // Both tables hold the same value, so it does not matter through which of them it is found and
    // marked.
    registry.set(name, value);
    (kind.writable ? writableValues : readOnlyValues).set(name, value);
    return makeLeaf(value, weak_from_this());
}

ValueExpression ShaderGenerator::Impl::find(const Registry& registry, const char* kind,
                                            const std::string& name) {
    const std::shared_ptr<Value>* value = registry.find(name);
    if (!value)
        throw Exception(std::string(kind) + " '" + name + "' is not declared");
    return makeLeaf(*value, weak_from_this());
}

FunctionReference ShaderGenerator::Impl::declareFunction(const std::string& text) {
    Signature signature = parseSignature(text);
    if (functions.find(signature.name))
        throw Exception("Function '" + signature.name + "' is already declared/linked");

    Function::Impl function;
    function.returnType = signature.returnType;
    function.name = std::move(signature.name);
    function.parameters = std::move(signature.parameters);
    // Code and prototype stay empty, so the listings pass over this function and only its calls
    // reach the source. Its signature serves to check their arguments.
    return add({std::make_shared<Function::Impl>(std::move(function)), {}, {}, false, weak_from_this()});
}

FunctionReference ShaderGenerator::Impl::link(const Function& linked, const Bindings& bindings) {
    const Function::Impl& function = *linked.getImpl();
    if (functions.find(function.name))
        throw Exception("Function '" + function.name + "' is already linked");

    std::map<std::string, std::string> boundTexts;
    std::vector<ValueExpression> boundValues;
    // Nothing is entered in the generator until all checks have passed, so a failed link leaves it
    // as it was and can be tried again.
    for (const auto& [name, expression] : bindings) {
        const ValueType* type = function.references.find(name);
        if (!type)
            throw Exception("Unknown reference '" + name + "' for function '" + function.name + "'");
        // The function's text stands before `main`, where a local variable is out of scope.
        if (!leafValue(expression).linkable) {
            throw Exception("Reference '" + name +
                            "' can not be linked to a function (as it is local variable or temporary)");
        }
        if (valueType(expression) != *type)
            throw Exception("Reference's '" + name + "' type does not match with function reference");
        boundTexts.emplace(name, toString(expression));
        // Kept beside the text, because `markUsed` needs the expressions: a uniform named only in
        // the function's body must still be declared.
        boundValues.push_back(expression);
    }
    // Throws if a reference was left without a binding.
    std::string code = renderCode(function, boundTexts);
    return add({linked.getImpl(), std::move(code), std::move(boundValues), false, weak_from_this()});
}

FunctionReference ShaderGenerator::Impl::add(FunctionReference::Impl reference) {
    const auto shared = std::make_shared<FunctionReference::Impl>(std::move(reference));
    functions.set(shared->function->name, shared);
    return FunctionReference(shared);
}

void ShaderGenerator::Impl::assign(const ValueExpression& left, const ValueExpression& right,
                                   const std::string& operation) {
    // A name from another generator would be written here without its declaration.
    for (const ValueExpression* side : {&left, &right}) {
        if (!isOwnedBy(*side, weak_from_this()))
            throw Exception("Expression '" + toString(*side) + "' is originated from another shader");
    }
    // A product may mix types, as a matrix with a vector.
    const bool needsEqualTypes = operation == "=" || operation == "+=" || operation == "-=";
    if (needsEqualTypes && valueType(left) != valueType(right)) {
        throw Exception("In statement '" + toString(left) + " " + operation + " " + toString(right) +
                        "' types of subexpression mismatch");
    }
    // Nothing is marked yet. The expressions are kept so that this can happen when the source is
    // written.
    statements.push_back({left, right, operation});
}

std::string ShaderGenerator::Impl::writeStatements() const {
    std::string lines;
    for (const Statement& statement : statements) {
        std::string line = statement.text;
        // An assignment has both sides, and its text is the operator: `c`, `=` and `v` give `c =
        // v`. The target is marked as well, since it needs a declaration just as the value does.
        if (statement.left && statement.right) {
            markUsed(*statement.left);
            markUsed(*statement.right);
            line = toString(*statement.left) + " " + statement.text + " " + toString(*statement.right);
        }
        lines += "  " + line + ";\n";
    }
    return lines;
}

std::string ShaderGenerator::Impl::listPrototypes() const {
    std::string list;
    // Prototypes come before all bodies, so a function may call one that was linked after it. GLSL
    // needs a declaration before the call.
    for (const auto& [name, reference] : functions) {
        if (reference->used && !reference->function->prototype.empty())
            list += reference->function->prototype + ";\n";
    }
    return list.empty() ? list : list + "\n";
}

std::string ShaderGenerator::Impl::getSource() const {
    // First, because it finds out what the listings hold.
    const std::string statementLines = writeStatements();

    std::string source = header;
    if (!header.empty())
        source += "\n";
    // Constants come first, as later declarations may use them for array lengths. All of these
    // stand before the functions, whose bodies name them through their bindings.
    for (const Registry* registry :
         {&constants, &attributes, &uniforms, &inVariables, &outVariables, &globalVariables})
        source += listDeclarations(*registry);
    source += listPrototypes();
    source += CodeGenerator::listFunctions(functions);
    source += "void main()\n{\n";
    source += listDeclarations(localVariables, "  ");
    source += statementLines;
    source += "}\n";
    return source;
}

} // namespace Mirath::EngineModel::CodeGenerator
