#pragma once

// What the meshes of layers and of page transitions have in common: three vertex buffers with fixed names and
// 16-bit indices, each made when it is first asked for. One thread at a time.

#include "scene_model/geometry/geometry.h"
#include "ui/geometry/meshes/array_buffers.h"

namespace Mirath::UIEngine {

class ArrayGeometry : public EngineModel::Geometry {
public:
    using Points = VertexBuffer<Vector3f, 3>;
    using TextureCoords = VertexBuffer<Vector2f, 2>;

    // Empty for an unknown name or index, and for a buffer that is not made yet.
    [[nodiscard]] SmartPtr<EngineModel::Buffer> getBuffer(const std::string& name) const override;
    [[nodiscard]] SmartPtr<EngineModel::Buffer> getBuffer(std::size_t index) const override;
    [[nodiscard]] SmartPtr<EngineModel::IndexBuffer> getIndexBuffer() const override { return indexBuffer; }
    [[nodiscard]] uint32_t getPrimitiveType() const override {
        return indexBuffer ? indexBuffer->getPrimitiveType() : 0;
    }

    // These ignore unknown names, and keep a buffer that is there.
    virtual void createBuffer(const std::string& name);
    void createIndexBuffer(uint32_t primitiveType);
    virtual void resizeBuffer(std::size_t count, const std::string& name);
    virtual void setBufferData(std::size_t count, const void* data, const std::string& name);

protected:
    static constexpr std::size_t commonBufferCount = 3;

    // The index must be below that count.
    [[nodiscard]] static const std::string& getCommonBufferName(std::size_t index);
    // What the source lacks stays as it is.
    void copyCommonBuffers(const ArrayGeometry& source);

    template <typename Kind>
    static Kind& obtain(SmartPtr<Kind>& slot) {
        if (!slot)
            slot.reset(new Kind);
        return *slot;
    }

    SmartPtr<Points> positions;
    SmartPtr<Points> normals;
    SmartPtr<TextureCoords> textureCoords;
    SmartPtr<GIndexBuffer> indexBuffer;

private:
    template <typename Use>
    void useBuffer(const std::string& name, Use use);
};

} // namespace Mirath::UIEngine
