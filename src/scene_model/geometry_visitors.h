#pragma once

// How a geometry looks into its buffers: for the box around the positions and for the elements to draw.

#include "core/system/bounding_box.h"
#include "scene_model/visitor.h"

#include <cstdint>

namespace Mirath::EngineModel {

// Understands two and three components of every data type; everything else has no box.
class BoundBoxBufferVisitor : public BufferVisitor {
public:
    using BufferVisitor::visit;
    void visit(VertexBuffer& buffer) override;
    void visit(PartVertexBuffer& buffer) override;

    [[nodiscard]] const BoundingBox& getBoundingBox() const { return box; }
    [[nodiscard]] bool isValid() const { return valid; }

private:
    BoundingBox box;
    bool valid = true;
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
