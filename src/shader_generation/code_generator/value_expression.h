#pragma once

// What generated GLSL code reads and writes: a `Value` is a declared name or the result of a call, a
// `ValueExpression` a short chain of swizzles, indices or constructors that ends in one value.
// Used by one thread at a time, like the shader generator that the values belong to.

#include "shader_generation/code_generator/types.h"

#include <functional>
#include <memory>
#include <string>

namespace Mirath::EngineModel::CodeGenerator {

struct Value;

// A handle; copies share one immutable chain and are never empty.
//
// The assignment operators write a GLSL assignment into the `main` of the shader that declared the left
// side. They do not copy the handle. So never let a container or an algorithm assign expressions
// (`map[k] = e`, `vector::erase`, `std::swap`): construct them in place.
class ValueExpression {
public:
    struct Impl;

    explicit ValueExpression(std::shared_ptr<const Impl> impl) : impl(std::move(impl)) {}

    // Wraps `child`: prefix + child + suffix, for example suffix ".rgb" and type vec3 over a vec4.
    ValueExpression(const ValueExpression& child, Type type, std::string prefix, std::string suffix);

    // No move constructor: a moved-from expression would be empty.
    ValueExpression(const ValueExpression&) = default;

    void operator=(const ValueExpression& right) const;
    void operator+=(const ValueExpression& right) const;
    void operator-=(const ValueExpression& right) const;
    void operator*=(const ValueExpression& right) const;
    void operator/=(const ValueExpression& right) const;

    [[nodiscard]] const Impl& getImpl() const { return *impl; }

private:
    std::shared_ptr<const Impl> impl;
};

// Shared by the registries of its generator and by every expression that ends in it; never copied.
struct Value {
    Type type = Type::Void;
    bool isArray = false;
    std::string text;       // what stands for the value in code: a name, or the text of a call
    std::string definition; // its declaration; empty for built-in variables and call results
    bool linkable = false;  // may be bound to a function's reference
    bool used = false;      // generated code uses it, so its definition belongs to the source

    // Pulls in what the value needs when it is used; may be empty.
    std::function<void()> onUse;
    // Writes the assignment (left, right, operator); empty for what cannot be assigned.
    std::function<void(const ValueExpression&, const ValueExpression&, const std::string&)> onAssign;
};

// One link of a chain: a leaf has a value, every other link a child.
struct ValueExpression::Impl {
    std::shared_ptr<Value> value;
    std::shared_ptr<const Impl> child;
    Type type = Type::Void; // of this link; a leaf has its value's type
    std::string prefix;
    std::string suffix;
    // The generator that made the leaf. Only compared, and weak, so that a later generator at the same
    // address is not taken for it.
    std::weak_ptr<const void> owner;
};

[[nodiscard]] ValueExpression makeLeaf(std::shared_ptr<Value> value, std::weak_ptr<const void> owner);

[[nodiscard]] Value& leafValue(const ValueExpression& expression);
[[nodiscard]] std::string toString(const ValueExpression& expression);
[[nodiscard]] ValueType valueType(const ValueExpression& expression);

// Whether the generator `owner` made the expression's leaf.
[[nodiscard]] bool isOwnedBy(const ValueExpression& expression, const std::weak_ptr<const void>& owner);

void markUsed(const ValueExpression& expression);

// Writes `left operation right`; throws when the leaf of `left` cannot be assigned.
void assign(const ValueExpression& left, const ValueExpression& right, const std::string& operation);

} // namespace Mirath::EngineModel::CodeGenerator
