#pragma once

// Copies the vertices of a buffer, or of one attribute of an interleaved buffer, into a new and tightly
// packed one. A local object of one thread; it holds the lock of the bytes that it reads.

#include "core/system/smart_ptr.h"
#include "scene_model/geometry/buffer.h"

namespace Mirath::UIEngine {

class VertexBufferSerializer : public EngineModel::BufferVisitor {
public:
    using BufferVisitor::visit;
    void visit(EngineModel::VertexBuffer& buffer) override;
    // Throws for an unknown data type.
    void visit(EngineModel::PartVertexBuffer& part) override;

    // Empty for every other kind of buffer.
    [[nodiscard]] const System::SmartPtr<EngineModel::VertexBuffer>& getResult() const { return result; }

private:
    System::SmartPtr<EngineModel::VertexBuffer> result;
};

} // namespace Mirath::UIEngine
