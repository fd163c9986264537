#pragma once

// The two roots of the property classes: handles that share an engine property with whoever else holds it.
// One thread at a time, as the property; listeners are told on that thread.

#include "api/render/handles.h"
#include "scene_model/properties/typed_array_property.h"

#include <cstdint>

namespace Qenx {

class Property : public Handle {
public:
    // Stands for no property.
    Property() = default;
    explicit Property(const Handle& handle) : Handle(handle) {}
};

class ArrayProperty : public HandleOf<EngineModel::ArrayProperty, Property> {
public:
    ArrayProperty() = default;
    explicit ArrayProperty(const Handle& handle) : HandleOf(handle) {}

    // Those in use, which may be fewer than are stored.
    [[nodiscard]] int getNumElements() const { return int(native().getCount()); }
    // Tells the listeners of what was written in place.
    void invalidate() { native().notifyChanged(); }
};

// 2, 3 or 4 for vectors, matrices and arrays of them; 0 for every other kind.
[[nodiscard]] std::uint32_t getPropertyDimension(const Handle& handle);

} // namespace Qenx
