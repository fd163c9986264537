#pragma once

// Properties that hold one plain value: a flag, a number, a vector, a quaternion or a matrix. The renderer
// sends each to the uniform of the property's name. Values are stored without being compared.

#include "scene_model/properties/property.h"

#include <utility>

namespace Mirath::EngineModel {

template <typename T>
class TypedProperty : public Property {
public:
    using value_type = T;

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }

    // Writing through the reference tells nobody.
    [[nodiscard]] virtual T& get() = 0;
    [[nodiscard]] virtual const T& get() const = 0;
};

template <typename T>
class TypedPropertyHolder : public TypedProperty<T> {
public:
    TypedPropertyHolder() = default;
    explicit TypedPropertyHolder(T value) : value(std::move(value)) {}

    [[nodiscard]] SmartPtr<Property> clone() const override {
        return SmartPtr<TypedPropertyHolder>::make(value);
    }

    void copyTo(Property& target) const override {
        TypedProperty<T>& typed = castCopyTarget<TypedProperty<T>>(target);
        typed.get() = value;
        typed.notifyListeners();
    }

    [[nodiscard]] T& get() override { return value; }
    [[nodiscard]] const T& get() const override { return value; }

    void set(const T& newValue) {
        value = newValue;
        this->notifyListeners();
    }

private:
    T value{};
};

} // namespace Mirath::EngineModel
