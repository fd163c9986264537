#pragma once

// Where the mesh of a layer is put together: three vertex buffers with fixed names and 16-bit indices, each
// made when it is first asked for. One thread at a time.

#include "scene_model/geometry/geometry.h"
#include "ui/frame/geometry/array_buffers.h"

namespace Mirath::UIEngine {

class WidgetGeometry : public EngineModel::Geometry {
public:
    // Empty for an unknown name or index, and for a buffer that is not made yet.
    [[nodiscard]] SmartPtr<EngineModel::Buffer> getBuffer(const std::string& name) const override;
    [[nodiscard]] SmartPtr<EngineModel::Buffer> getBuffer(std::size_t index) const override;
    [[nodiscard]] std::size_t getBuffersCount() const override { return 3; }
    [[nodiscard]] const std::string& getBufferName(std::size_t index) const override;
    [[nodiscard]] SmartPtr<EngineModel::IndexBuffer> getIndexBuffer() const override { return indexBuffer; }
    [[nodiscard]] uint32_t getPrimitiveType() const override {
        return indexBuffer ? indexBuffer->getPrimitiveType() : 0;
    }

    // These ignore unknown names, and keep a buffer that is there.
    void createBuffer(const std::string& name);
    void createIndexBuffer(uint32_t primitiveType);
    virtual void resizeBuffer(std::size_t count, const std::string& name);
    virtual void resizeIndexBuffer(std::size_t count);
    virtual void setBufferData(std::size_t count, const void* data, const std::string& name);
    // What the source lacks stays as it is. Throws unless the source is of this kind.
    virtual void copyFrom(const SmartPtr<Geometry>& source);

private:
    template <typename Use>
    void useBuffer(const std::string& name, Use use);

    SmartPtr<VertexBuffer<Vector3f, 3>> positions;
    SmartPtr<VertexBuffer<Vector3f, 3>> normals;
    SmartPtr<VertexBuffer<Vector2f, 2>> textureCoords;
    SmartPtr<GIndexBuffer> indexBuffer;
};

// What a layer draws of it: positions and texture coordinates in one buffer, with its indices or else as a
// strip.
[[nodiscard]] SmartPtr<EngineModel::Geometry> interleaveStrip(const WidgetGeometry& mesh);

} // namespace Mirath::UIEngine
