#pragma once

// What is drawn: vertex buffers under the names of the attributes that they feed, and at most one index
// buffer. The engine's geometry locks itself against the renderer; the application changes it on one thread.

#include "api/base/value_types.h"
#include "api/render/geometry/buffers.h"
#include "scene_model/geometry/geometry_holder.h"

#include <cstddef>
#include <cstdint>
#include <string>

namespace Qenx {

class Geometry : public HandleOf<EngineModel::GeometryHolder> {
public:
    Geometry() = default; // stands for no geometry
    explicit Geometry(const IndexBuffer& indexBuffer)
        : HandleOf(makeHandleOfNew<Native>(
              checkBufferType<EngineModel::IndexBuffer>(toNative<EngineModel::Buffer>(indexBuffer)))) {}
    explicit Geometry(std::uint32_t primitiveType) : HandleOf(makeHandleOfNew<Native>(primitiveType)) {}
    explicit Geometry(const SmartPtr<Native>& geometry) : HandleOf(makeHandle(geometry)) {}

    // Tells nobody: `invalidate` does.
    void addBuffer(const std::string& name, const Buffer& buffer) {
        native().addBuffer(name, toNative<EngineModel::Buffer>(buffer));
    }
    [[nodiscard]] std::uint32_t getBuffersCount() const { return native().getBuffersCount(); }
    [[nodiscard]] std::string getBufferName(std::uint32_t index) const {
        return native().getBufferName(index);
    }
    [[nodiscard]] std::uint32_t getPrimitiveType() const { return native().getPrimitiveType(); }

    // These refuse a buffer that is not there or of another kind.
    [[nodiscard]] VertexBuffer getVertexBuffer(const std::string& name) const {
        return VertexBuffer(
            checkBufferType<EngineModel::VertexBuffer>(EngineModel::findBuffer(native(), name)));
    }
    [[nodiscard]] VertexBuffer getVertexBuffer(std::uint32_t index) const {
        return VertexBuffer(
            checkBufferType<EngineModel::VertexBuffer>(native().getBuffer(std::size_t(index))));
    }
    [[nodiscard]] IndexBuffer getIndexBuffer() const {
        return IndexBuffer(checkBufferType<EngineModel::IndexBuffer>(native().getIndexBuffer()));
    }

    // Until one is set, the box is computed from the positions.
    void setBoundingBox(const Box3f& box) { native().setBoundingBox({box.minimum, box.maximum}); }
    [[nodiscard]] Box3f getBoundingBox() const {
        const Mirath::BoundingBox box = native().getBoundingBox();
        return {box.minimum, box.maximum};
    }

    void invalidate() { native().invalidate(); }
    // Only the first `count` elements are drawn until the next call.
    void invalidate(std::uint32_t count) { native().invalidate(count); }
};

// Empty for a geometry that does not hold its own buffers: Java has no class for it.
[[nodiscard]] inline Geometry toHandle(const SmartPtr<EngineModel::Geometry>& geometry) {
    auto* const holder = dynamic_cast<EngineModel::GeometryHolder*>(geometry.get());
    return holder != nullptr ? Geometry(SmartPtr<EngineModel::GeometryHolder>(geometry, holder)) : Geometry();
}

} // namespace Qenx
