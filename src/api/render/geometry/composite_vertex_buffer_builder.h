#pragma once

// Interleaves vertex buffers into one composite buffer, once, when it is made. Its parts then stand in for
// the originals in a geometry. A Java proxy owns each handle; one thread at a time.

#include "api/render/geometry/buffers.h"
#include "api/render/geometry/geometry.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Qenx {

class CompositeVertexBufferBuilder : public HandleOf<EngineModel::CompositeVertexBufferBuilder> {
public:
    CompositeVertexBufferBuilder(const std::vector<std::string>& names,
                                 const std::vector<VertexBuffer>& buffers, std::uint32_t usageType);

    [[nodiscard]] std::uint32_t getBuffersCount() const { return native().getBuffersCount(); }
    [[nodiscard]] std::string getBufferName(std::uint32_t index) const {
        return native().getBufferName(index);
    }
    [[nodiscard]] PartVertexBuffer getBuffer(std::uint32_t index) const {
        return PartVertexBuffer(native().getBuffer(index));
    }
    [[nodiscard]] CompositeVertexBuffer getCompositeVertexBuffer() const {
        return CompositeVertexBuffer(native().getCompositeVertexBuffer());
    }

    // Adds each part under its name. Those before one that the geometry refuses stay.
    void exportBuffers(Geometry& geometry) const;
};

} // namespace Qenx
