#pragma once

// How a geometry looks into its buffers: for the box around the positions and for the elements to draw. Local
// objects.

#include "core/system/bounding_box.h"
#include "scene_model/nodes/visitor.h"

#include <cstdint>

namespace Mirath::EngineModel {

// Positions have two or three components of any data type; everything else has an undefined box.
class BoundBoxBufferVisitor : public BufferVisitor {
public:
    using BufferVisitor::visit;
    void visit(VertexBuffer& buffer) override;
    void visit(PartVertexBuffer& buffer) override;

    [[nodiscard]] const BoundingBox& getBoundingBox() const { return box; }

private:
    BoundingBox box;
};

// Whether a buffer holds positions, without looking at its vertices.
class HasBoundBoxBufferVisitor : public BufferVisitor {
public:
    using BufferVisitor::visit;
    void visit(VertexBuffer& buffer) override;
    void visit(PartVertexBuffer& buffer) override;

    [[nodiscard]] bool hasBoundingBox() const { return found; }

private:
    bool found = true;
};

class GetCountBufferVisitor : public BufferVisitor {
public:
    using BufferVisitor::visit;
    void visit(VertexBuffer& buffer) override;
    void visit(PartVertexBuffer& buffer) override;
    void visit(IndexBuffer& buffer) override;

    [[nodiscard]] uint64_t getCount() const { return count; }

private:
    uint64_t count = 0;
};

} // namespace Mirath::EngineModel
