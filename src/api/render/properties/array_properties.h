#pragma once

// Properties of an array of values. `set` replaces the elements, uses all of them and tells the listeners. It
// copies into the storage that is there, so that a direct buffer outlasts every `set` that does not need
// more.

#include "api/base/value_types.h"
#include "api/render/properties/property.h"
#include "api/render/properties/shapes.h"

#include <algorithm>
#include <cstddef>
#include <span>
#include <vector>

namespace Qenx {

template <typename T>
[[nodiscard]] Handle makeArrayHandle(std::vector<T> elements) {
    using Holder = EngineModel::TypedArrayPropertyHolder<EngineModel::TypedArrayProperty<T>>;
    return makeHandleOfNew<Holder>(std::move(elements));
}

// The count of an engine's array may exceed its storage.
template <typename T>
[[nodiscard]] std::span<T> getUsedElements(const EngineModel::TypedArrayProperty<T>& array) {
    return {array.getData(), std::min(array.getCount(), array.getCapacity())};
}

// For elements whose type the class fixes. `Stored` is the engine's type for them.
template <typename T, typename Stored = T>
class ValueArrayProperty : public HandleOf<EngineModel::TypedArrayProperty<Stored>, ArrayProperty> {
public:
    explicit ValueArrayProperty(const std::vector<T>& elements)
        : ValueArrayProperty::HandleOf(makeArrayHandle<Stored>({elements.begin(), elements.end()})) {}

    void set(const std::vector<T>& elements) {
        if constexpr (std::is_same_v<T, Stored>)
            this->native().setArray(elements);
        else
            this->native().setArray({elements.begin(), elements.end()});
    }

    // All that are stored, used or not.
    [[nodiscard]] std::vector<T> get() const {
        const std::vector<Stored>& elements = this->native().getArray();
        return {elements.begin(), elements.end()};
    }

    // Uses that many of the stored elements, at most all. Tells nobody.
    void setSize(std::uint32_t count) { this->native().setCount(count); }
    // The used elements, to be written in place.
    [[nodiscard]] std::span<std::byte> getBuffer() const {
        return std::as_writable_bytes(getUsedElements(this->native()));
    }

protected:
    using ValueArrayProperty::HandleOf::HandleOf;
};

class FloatArrayProperty : public ValueArrayProperty<float> {
public:
    // That many zeros.
    explicit FloatArrayProperty(int count) : ValueArrayProperty(makeZeros(count)) {}

private:
    static Handle makeZeros(int count) {
        checkBlockSize(count, sizeof(float));
        return makeArrayHandle(std::vector<float>(count));
    }
};

using IntArrayProperty = ValueArrayProperty<int>;
using QuaternionArrayProperty = ValueArrayProperty<Quaternion, Mirath::Math::Quaternionf>;
using Vector3fArrayProperty = ValueArrayProperty<Vector3f>;

// Vectors or matrices of the dimension that it was made with. In the flat form the components of one element
// follow those of the other; a rest that makes no whole element is ignored.
template <typename Shape>
class ShapedArrayProperty : public ArrayProperty {
public:
    using Scalar = typename Shape::Scalar;

    template <FixedValue Value>
    explicit ShapedArrayProperty(const std::vector<Value>& elements)
        : ArrayProperty(makeArrayHandle(elements)) {}

    ShapedArrayProperty(const std::vector<Scalar>& components, int dimension) {
        requireDimension(Shape::withDimension(dimension, [&]<typename Value>(const Value&) {
            Handle::operator=(makeArrayHandle(group<Value>(components)));
        }));
    }

    void set(const std::vector<Scalar>& components) {
        Shape::withDimension(getDimension(), [&]<typename Value>(const Value&) {
            this->template getArray<Value>().setArray(group<Value>(components));
        });
    }

    // Refuses a property of another dimension.
    template <FixedValue Value>
    void set(const std::vector<Value>& elements) {
        requireDimension(getDimension() == Shape::findDimension(Value::size()));
        getArray<Value>().setArray(elements);
    }

    // The components of the used elements. They lie in the property.
    [[nodiscard]] std::span<const Scalar> get() const {
        std::span<const Scalar> components;
        Shape::withDimension(getDimension(), [&]<typename Value>(const Value&) {
            const std::span<Value> used = getUsedElements(this->template getArray<Value>());
            components = {reinterpret_cast<const Scalar*>(used.data()), used.size() * Value::size()};
        });
        return components;
    }

    [[nodiscard]] std::uint32_t getDimension() const { return getPropertyDimension(*this); }

private:
    template <typename Value>
    [[nodiscard]] EngineModel::TypedArrayProperty<Value>& getArray() const {
        return requireNative<EngineModel::TypedArrayProperty<Value>>(*this);
    }

    template <typename Value>
    static std::vector<Value> group(const std::vector<Scalar>& components) {
        std::vector<Value> elements(components.size() / Value::size());
        for (std::size_t i = 0; i < elements.size(); ++i)
            std::copy_n(&components[i * Value::size()], Value::size(), elements[i].data());
        return elements;
    }
};

using VectorfArrayProperty = ShapedArrayProperty<FloatVectorShape>;
using VectoriArrayProperty = ShapedArrayProperty<IntVectorShape>;
using MatrixfArrayProperty = ShapedArrayProperty<MatrixShape>;

} // namespace Qenx
