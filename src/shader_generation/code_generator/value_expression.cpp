/*
 * Builds GLSL expressions as chains of links, each wrapping its child in a prefix and a suffix,
 * down to a leaf that holds the `Value`. Text is put together by walking the chain, whereas use,
 * assignment and ownership are decided by the leaf. C++ assignment operators on an expression go
 * through `assign` to the leaf's `onAssign` hook.
 */
#include "shader_generation/code_generator/value_expression.h"

#include "shader_generation/code_generator/exception.h"

namespace Mirath::EngineModel::CodeGenerator {

namespace {

const ValueExpression::Impl& findLeaf(const ValueExpression& expression) {
    const ValueExpression::Impl* link = &expression.getImpl();
    while (link->child)
        link = link->child.get();
    return *link;
}

} // namespace

// Shares the child's link, which keeps the chain alive even when the child expression is gone.
// Value and owner stay empty, as they are looked up at the leaf.
ValueExpression::ValueExpression(const ValueExpression& child, Type type, std::string prefix,
                                 std::string suffix)
    : impl(
          std::make_shared<Impl>(Impl{nullptr, child.impl, type, std::move(prefix), std::move(suffix), {}})) {
}

// Doesn't rebind the handle as a usual C++ assignment would, which is why it can be const.
void ValueExpression::operator=(const ValueExpression& right) const {
    assign(*this, right, "=");
}
void ValueExpression::operator+=(const ValueExpression& right) const {
    assign(*this, right, "+=");
}
void ValueExpression::operator-=(const ValueExpression& right) const {
    assign(*this, right, "-=");
}
void ValueExpression::operator*=(const ValueExpression& right) const {
    assign(*this, right, "*=");
}
void ValueExpression::operator/=(const ValueExpression& right) const {
    assign(*this, right, "/=");
}

ValueExpression makeLeaf(std::shared_ptr<Value> value, std::weak_ptr<const void> owner) {
    return ValueExpression(std::make_shared<ValueExpression::Impl>(
        ValueExpression::Impl{std::move(value), nullptr, Type::Void, {}, {}, std::move(owner)}));
}

Value& leafValue(const ValueExpression& expression) {
    return *findLeaf(expression).value;
}

std::string toString(const ValueExpression& expression) {
    std::string prefixes;
    std::string suffixes;
    const ValueExpression::Impl* link = &expression.getImpl();
    for (; link->child; link = link->child.get()) {
        prefixes += link->prefix;
        // Links are met from the outside in, so a suffix goes before those already collected. With
        // ".x" around "[0]" around "m", the suffixes grow from ".x" to "[0].x" and the result is
        // "m[0].x".
        suffixes.insert(0, link->suffix);
    }
    return prefixes + link->value->text + suffixes;
}

ValueType valueType(const ValueExpression& expression) {
    const ValueExpression::Impl& link = expression.getImpl();
    // A wrapped expression is never an array; a leaf takes its type from the value, not from its
    // own link.
    if (link.child)
        return {link.type, false};
    return {link.value->type, link.value->isArray};
}

bool isOwnedBy(const ValueExpression& expression, const std::weak_ptr<const void>& owner) {
    const std::weak_ptr<const void>& maker = findLeaf(expression).owner;
    // Compares the identity of the owners without locking them, so the answer holds even after the
    // owner is gone.
    return !maker.owner_before(owner) && !owner.owner_before(maker);
}

void markUsed(const ValueExpression& expression) {
    // The hook runs first: if it throws, the value isn't marked. It runs at each call, also for a
    // value already in use.
    Value& value = leafValue(expression);
    if (value.onUse)
        value.onUse();
    value.used = true;
}

void assign(const ValueExpression& left, const ValueExpression& right, const std::string& operation) {
    // The leaf decides for the whole left side, so "v.x" can be assigned when "v" can. The hook
    // still receives the full expression.
    const Value& value = leafValue(left);
    if (!value.onAssign) {
        throw Exception("Expression '" + value.text +
                        "' is not an lvalue and can't be on a left side of an '" + operation + "'");
    }
    value.onAssign(left, right, operation);
}

} // namespace Mirath::EngineModel::CodeGenerator
