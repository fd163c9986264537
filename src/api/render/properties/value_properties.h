#pragma once

// Properties of one value. A setter writes in place and tells the listeners, without comparing and without
// allocating; one that refuses its arguments changes nothing. A Java proxy owns each handle; one thread at a
// time.

#include "api/base/value_types.h"
#include "api/render/properties/property.h"
#include "api/render/properties/shapes.h"
#include "scene_model/properties/typed_property.h"

#include <algorithm>
#include <span>
#include <stdexcept>

namespace Qenx {

// The engine's values are not always holders: they are written through `get`.
template <typename T>
void storeValue(const Handle& handle, const T& value) {
    auto& property = requireNative<EngineModel::TypedProperty<T>>(handle);
    property.get() = value;
    property.notifyListeners();
}

// For a value whose type the class fixes. It starts as zeros.
template <typename T>
class ValueProperty : public HandleOf<EngineModel::TypedProperty<T>, Property> {
public:
    explicit ValueProperty(const T& value = T())
        : ValueProperty::HandleOf(makeHandleOfNew<EngineModel::TypedPropertyHolder<T>>(value)) {}

    void set(const T& value) { storeValue(*this, value); }
    [[nodiscard]] T get() const { return this->native().get(); }
};

using BoolProperty = ValueProperty<bool>;
using IntProperty = ValueProperty<int>;
using ULongProperty = ValueProperty<unsigned long long>;
using FloatProperty = ValueProperty<float>;

class QuaternionProperty : public ValueProperty<Mirath::Math::Quaternionf> {
public:
    using ValueProperty::ValueProperty;

    using ValueProperty::set;
    void set(float x, float y, float z, float w) { set({x, y, z, w}); }
};

// A view of a property that was made elsewhere.
template <typename T>
class ReadOnlyProperty : public HandleOf<EngineModel::TypedProperty<T>> {
public:
    [[nodiscard]] T get() const { return this->native().get(); }
};

using Vector2fProperty = ReadOnlyProperty<Vector2f>;
using Vector3fProperty = ReadOnlyProperty<Vector3f>;
using Vector4fProperty = ReadOnlyProperty<Vector4f>;
using Matrix4fProperty = ReadOnlyProperty<Matrix4f>;

// A vector or a matrix of the dimension that it was made with.
template <typename Shape>
class ShapedProperty : public Property {
public:
    using Components = std::span<const typename Shape::Scalar>;

    // Zeros for a vector, the identity for a matrix.
    explicit ShapedProperty(int dimension) {
        requireDimension(Shape::withDimension(dimension, [this]<typename Value>(Value value) {
            if constexpr (requires { Value::identity(); })
                value = Value::identity();
            Handle::operator=(makeHandleOfNew<EngineModel::TypedPropertyHolder<Value>>(value));
        }));
    }

    // Of the dimension that has this many components.
    explicit ShapedProperty(Components components) : ShapedProperty(Shape::findDimension(components.size())) {
        set(components);
    }

    // Takes as many as the value has, from the first on.
    void set(Components components) {
        Shape::withDimension(getDimension(), [&](auto value) {
            if (components.size() < value.size())
                throw std::range_error("Array length is too short");
            std::copy_n(components.begin(), value.size(), value.data());
            storeValue(*this, value);
        });
    }

    [[nodiscard]] std::uint32_t getDimension() const { return getPropertyDimension(*this); }

    // They lie in the property.
    [[nodiscard]] Components getComponents() const {
        Components components;
        Shape::withDimension(getDimension(), [&]<typename Value>(const Value&) {
            components = {requireNative<EngineModel::TypedProperty<Value>>(*this).get().data(),
                          Value::size()};
        });
        return components;
    }
};

template <typename T>
class VectorProperty : public ShapedProperty<Shape<Mirath::Math::Vector, T>> {
    using Parent = typename VectorProperty::ShapedProperty;
    template <std::size_t N>
    using Vector = Mirath::Math::Vector<T, N>;

public:
    using Parent::Parent;
    template <std::size_t N>
    explicit VectorProperty(const Vector<N>& value) : Parent(int(N)) {
        set(value);
    }

    // These refuse a property of another dimension.
    using Parent::set;
    template <std::size_t N>
    void set(const Vector<N>& value) {
        requireDimension(this->getDimension() == N);
        storeValue(*this, value);
    }
    void set(T x, T y) { set(Vector<2>(x, y)); }
    void set(T x, T y, T z) { set(Vector<3>(x, y, z)); }
    void set(T x, T y, T z, T w) { set(Vector<4>(x, y, z, w)); }
};

using VectorfProperty = VectorProperty<float>;
using VectoriProperty = VectorProperty<int>;
using MatrixfProperty = ShapedProperty<MatrixShape>;

} // namespace Qenx
