#pragma once

// The general-purpose geometry, which owns its buffers. Buffers are only ever added.

#include "scene_model/geometry/geometry.h"

#include <deque>
#include <optional>

namespace Mirath::EngineModel {

class GeometryHolder : public Geometry {
public:
    // The primitive type is the index buffer's; points for an empty pointer.
    explicit GeometryHolder(const SmartPtr<IndexBuffer>& indexBuffer);
    explicit GeometryHolder(uint32_t primitiveType);

    // These throw for a name or an index that is not there.
    [[nodiscard]] SmartPtr<Buffer> getBuffer(const std::string& name) const override;
    [[nodiscard]] SmartPtr<Buffer> getBuffer(std::size_t index) const override;
    [[nodiscard]] const std::string& getBufferName(std::size_t index) const override;

    [[nodiscard]] std::size_t getBuffersCount() const override;
    [[nodiscard]] SmartPtr<IndexBuffer> getIndexBuffer() const override { return indexBuffer; }
    [[nodiscard]] uint32_t getPrimitiveType() const override;
    // The explicit box, once one is set.
    [[nodiscard]] BoundingBox getBoundingBox() const override;
    [[nodiscard]] virtual const char* getTypeName() const { return "Mirath::EngineModel::GeometryHolder"; }

    // Names are unique and not empty. Tells nobody: `invalidate` does.
    void addBuffer(const std::string& name, const SmartPtr<Buffer>& buffer);
    void setBoundingBox(const BoundingBox& box);

private:
    struct Entry {
        std::string name;
        SmartPtr<Buffer> buffer;
    };

    // Null for a name that is not there.
    [[nodiscard]] const Entry* find(const std::string& name) const;

    const SmartPtr<IndexBuffer> indexBuffer;
    const uint32_t primitiveType;
    std::deque<Entry> buffers; // entries keep their address, so names can be handed out by reference
    std::optional<BoundingBox> explicitBoundingBox;
    mutable Runtime::FastMutex buffersMutex; // for the buffers and the box
};

} // namespace Mirath::EngineModel
