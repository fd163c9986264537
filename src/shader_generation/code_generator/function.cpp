/*
 * Splits a helper function's GLSL source into literal text and references, later puts bound texts
 * in their place, and turns calls into expressions. The source is parsed once, and the generator
 * that links the function passes the stored pieces to `renderCode`. A call only builds a value
 * that carries a callback. When a statement with the call is written, that callback reaches
 * `markUsed`, which goes depth-first through bound values and called functions. The marks lie in
 * the record that the generator shares with its handles, so its listings see them.
 */
#include "shader_generation/code_generator/function.h"

#include "shader_generation/code_generator/exception.h"
#include "shader_generation/code_generator/reference_scanner.h"
#include "shader_generation/code_generator/shader_generator_impl.h"

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// Enters the reference found last, or checks that it agrees with what is known of its name.
void noteType(NameTable<ValueType>& types, const ReferenceScanner& reference) {
    const std::string& name = reference.getName();
    const ValueType* known = types.find(name);
    if (!reference.isTyped()) {
        // A bare name may come before the typed one, so it is entered without a type for now.
        // `@{X}` followed by `@{X:vec4}` ends as vec4, and a further `@{X:vec3}` throws.
        if (!known)
            types.set(name, {});
        return;
    }
    const ValueType type = parseValueType(reference.getTypeText());
    if (!known || known->type == Type::Void)
        types.set(name, type);
    else if (*known != type)
        throw Exception("Reference '" + name + "' defines different types in different positions");
}

} // namespace

References parseReferences(const std::string& source) {
    References result;
    std::size_t previousEnd = 0;
    ReferenceScanner scanner(source);
    while (scanner.next()) {
        // Adjacent references get no empty piece between them. For `a = @{X:vec4};` the reference
        // starts at 4 and ends at 13, which gives the literal `a = `, the name `X` and, after the
        // loop, the literal `;`.
        if (scanner.getStart() > previousEnd)
            result.pieces.push_back({source.substr(previousEnd, scanner.getStart() - previousEnd), true});
        result.pieces.push_back({scanner.getName(), false});
        noteType(result.types, scanner);
        previousEnd = scanner.getEnd();
    }
    result.pieces.push_back({source.substr(previousEnd), true});

    // This has to wait for the end of the scan, because the one position that gives the type may
    // be the last.
    for (const auto& [name, valueType] : result.types) {
        if (valueType.type == Type::Void)
            throw Exception("Reference's '" + name + "' type is undefined");
    }
    return result;
}

Function makeFunction(const std::string& source, std::vector<std::string> calledFunctions) {
    Signature signature = parseSignature(source);
    References references = parseReferences(source);
    return Function(std::make_shared<Function::Impl>(
        Function::Impl{signature.returnType, std::move(signature.name), std::move(signature.parameters),
                       std::move(references.pieces), std::move(references.types),
                       std::move(signature.prototype), std::move(calledFunctions)}));
}

std::string renderCode(const Function::Impl& function, const std::map<std::string, std::string>& boundTexts) {
    std::string code;
    for (const Function::Piece& piece : function.pieces) {
        if (piece.isLiteral) {
            code += piece.text;
            continue;
        }
        const auto bound = boundTexts.find(piece.text);
        // `link` refuses bindings that the function does not know, and this refuses references
        // that have no binding. Together they make the two sets of names equal.
        if (bound == boundTexts.end()) {
            throw Exception("Undefined reference '" + piece.text + "' for function '" + function.name + "'");
        }
        code += bound->second;
    }
    return code;
}

ValueExpression FunctionReference::call(const std::vector<ValueExpression>& arguments) const {
    if (!impl)
        throw Exception("A function that is not declared can not be called");
    for (const ValueExpression& argument : arguments) {
        if (!isOwnedBy(argument, impl->owner)) {
            throw Exception("In function '" + impl->function->name + "' call argument '" +
                            toString(argument) + "' and function are declared in different shader objects");
        }
    }
    return makeLeaf(Impl::makeValue(impl, arguments), impl->owner);
}

std::shared_ptr<Value> FunctionReference::Impl::makeValue(const std::shared_ptr<Impl>& reference,
                                                          const std::vector<ValueExpression>& arguments) {
    const Function::Impl& function = *reference->function;
    const std::string subject = "Function's '" + function.name + "' ";
    if (function.parameters.size() != arguments.size()) {
        throw Exception(subject + "expects " + std::to_string(function.parameters.size()) +
                        " parameters, given: " + std::to_string(arguments.size()));
    }

    // Arguments `a` and `b` for a function `f` give `f(a, b)`, and no arguments give `f()`.
    std::string text = function.name + "(";
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const Parameter& parameter = function.parameters[i];
        const ValueType given = valueType(arguments[i]);
        if (given.isArray)
            throw Exception(subject + "parameter '" + parameter.name + "' can not be an array type");
        if (given.type != parameter.type)
            throw Exception(subject + "parameter '" + parameter.name + "' type differs from argument type");
        text += (i == 0 ? "" : ", ") + toString(arguments[i]);
    }

    // Captured by value, since the callback runs long after the call has returned. It marks the
    // arguments too, or their declarations would be left out of the source.
    const auto referenceFunction = [reference, arguments] {
        reference->markUsed();
        for (const ValueExpression& argument : arguments)
            CodeGenerator::markUsed(argument);
    };
    // The value is not linkable, so `link` refuses a call as a binding, and it has no assign
    // callback.
    return std::make_shared<Value>(
        Value{function.returnType, false, text + ")", {}, false, false, referenceFunction, nullptr});
}

void FunctionReference::Impl::markUsed() {
    // The handle does not keep its generator alive. The lock does so for the length of the walk,
    // which needs the generator's function table.
    const auto generator = owner.lock();
    if (!generator)
        throw Exception("Function '" + function->name + "' belongs to a shader that no longer exists");
    // What it needs was marked before it.
    if (used)
        return;
    if (visiting)
        throw Exception("Function '" + function->name + "' calls itself, which GLSL does not allow");

    // Clears the flag on every way out, including an exception from deeper in the walk. Otherwise
    // a later attempt would report a recursion that is not there.
    struct Visit {
        bool& visiting;
        explicit Visit(bool& visiting) : visiting(visiting) { visiting = true; }
        ~Visit() { visiting = false; }
    } visit(visiting);

    for (const ValueExpression& value : boundValues)
        CodeGenerator::markUsed(value);
    // Called functions are looked up by name only now, so they may be linked in any order before
    // the source is taken.
    for (const std::string& name : function->calledFunctions) {
        const auto* called = generator->functions.find(name);
        if (!called)
            throw Exception("Undefined reference to '" + name + "' in a function '" + function->name + "'");
        (*called)->markUsed();
    }
    // Set last, so that a walk that failed is repeated in full next time instead of being taken as
    // done.
    used = true;
}

} // namespace Mirath::EngineModel::CodeGenerator
