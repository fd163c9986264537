#pragma once

// What a drawable draws: vertex buffers under the names of the shader attributes that they feed, at most one
// index buffer, and a box. The application may add buffers and invalidate a geometry on its own thread while
// the renderer draws it.

#include "core/runtime/fast_mutex.h"
#include "core/system/bounding_box.h"
#include "core/system/non_copyable.h"
#include "core/system/pointer_list.h"
#include "scene_model/nodes/visitor.h"
#include "scene_model/properties/property_names.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <string>

namespace Mirath::EngineModel {

class Geometry : private System::NonCopyable {
public:
    virtual ~Geometry() = default;

    // Whether a missing name throws or gives an empty pointer is up to the geometry: see `findBuffer`.
    [[nodiscard]] virtual SmartPtr<Buffer> getBuffer(const std::string& name) const = 0;
    [[nodiscard]] virtual SmartPtr<Buffer> getBuffer(std::size_t index) const = 0;
    [[nodiscard]] virtual std::size_t getBuffersCount() const = 0;
    [[nodiscard]] virtual const std::string& getBufferName(std::size_t index) const = 0;
    // Empty when vertices are drawn in their order.
    [[nodiscard]] virtual SmartPtr<IndexBuffer> getIndexBuffer() const = 0;
    [[nodiscard]] virtual uint32_t getPrimitiveType() const = 0;
    // Computed from the position buffer at every call. Throws without one.
    [[nodiscard]] virtual BoundingBox getBoundingBox() const;

    // Drawables add and remove themselves.
    virtual void addDrawable(Drawable* drawable);
    virtual void removeDrawable(Drawable* drawable);
    virtual void notifyDrawablesCacheInvalid();
    virtual void notifyDrawablesBoundingBoxDirty();

    void setBoundingBoxBufferName(const std::string& name);
    [[nodiscard]] std::string getBoundingBoxBufferName() const;

    // The buffers changed.
    void invalidate();
    // The same, and only the first `count` elements are drawn until the next call.
    void invalidate(std::size_t count);
    // The elements to draw: indices with an index buffer, else vertices.
    [[nodiscard]] std::size_t getCount() const;
    // Whether a box can be computed. Throws when `getBuffer` throws for a missing name.
    [[nodiscard]] bool hasBoundingBox() const;

private:
    static constexpr uint64_t unlimited = std::numeric_limits<uint64_t>::max();

    [[nodiscard]] std::size_t computeCount() const;
    [[nodiscard]] SmartPtr<Buffer> findBoundingBoxBuffer() const;

    std::string boundingBoxBufferName = PROPERTY_NAME_POSITIONS;
    std::atomic<uint64_t> countLimit = unlimited;
    System::PointerList drawables;
    mutable Runtime::FastMutex mutex; // for the name and the drawables
};

// The buffer of that name, or an empty pointer; never throws for a missing one.
[[nodiscard]] SmartPtr<Buffer> findBuffer(const Geometry& geometry, const std::string& name);

} // namespace Mirath::EngineModel
