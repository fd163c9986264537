#pragma once

// Properties that hold an array of plain values, whose first `getCount` elements the renderer sends to the
// uniform of the property's name. Java writes the elements in place and then calls `notifyChanged`.

#include "scene_model/properties/property.h"

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace Mirath::EngineModel {

class ArrayProperty : public Property {
public:
    // Elements in use. May exceed the storage after `getArray` shrank it: readers stay below `getCapacity`.
    [[nodiscard]] virtual std::size_t getCount() const = 0;
    virtual void notifyChanged() = 0;
};

template <typename T>
class TypedArrayProperty : public ArrayProperty {
public:
    using value_type = T;

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }

    // The start of the storage, for readers and for those who write in place; valid until it is reallocated.
    [[nodiscard]] virtual T* getData() const = 0;
    [[nodiscard]] virtual std::vector<T>& getArray() = 0;
    // Replaces the elements and uses all of them.
    virtual void setArray(const std::vector<T>& newElements) = 0;
    // Stored elements.
    [[nodiscard]] virtual std::size_t getCapacity() const = 0;
    // At most the capacity; tells nobody.
    virtual void setCount(std::size_t newCount) = 0;
    virtual void assignArray(const TypedArrayProperty& source) = 0;
};

// `Interface` is the TypedArrayProperty that it implements.
template <typename Interface>
class TypedArrayPropertyHolder : public Interface {
public:
    using T = typename Interface::value_type;

    explicit TypedArrayPropertyHolder(std::size_t size) : count(size), elements(size) {}
    explicit TypedArrayPropertyHolder(std::vector<T> initial)
        : count(initial.size()), elements(std::move(initial)) {}

    [[nodiscard]] SmartPtr<Property> clone() const override {
        return SmartPtr<TypedArrayPropertyHolder>::make(*this);
    }

    void copyTo(Property& target) const override { castCopyTarget<Interface>(target).assignArray(*this); }

    [[nodiscard]] std::size_t getCount() const override { return count; }
    void notifyChanged() override { this->notifyListeners(); }

    [[nodiscard]] T* getData() const override { return const_cast<T*>(elements.data()); }
    [[nodiscard]] std::vector<T>& getArray() override { return elements; }

    void setArray(const std::vector<T>& newElements) override {
        elements = newElements;
        count = elements.size();
        this->notifyListeners();
    }

    [[nodiscard]] std::size_t getCapacity() const override { return elements.size(); }
    void setCount(std::size_t newCount) override { count = std::min(newCount, elements.size()); }

    void assignArray(const Interface& source) override {
        const T* const data = source.getData();
        const std::size_t sourceCount = source.getCount();
        if (&source != this)
            elements.assign(data, data + source.getCapacity());
        count = sourceCount;
        this->notifyListeners();
    }

private:
    std::size_t count;
    std::vector<T> elements;
};

} // namespace Mirath::EngineModel
