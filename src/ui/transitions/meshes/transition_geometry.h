#pragma once

// The mesh of one face of a transition element: cells of four vertices and two triangles, with colours if
// they are wanted. Its element sizes it once; from then on it is written in place, between frames.

#include "ui/geometry/meshes/array_geometry.h"

#include <array>

namespace Mirath::UIEngine {

class TransitionGeometry : public ArrayGeometry {
public:
    using Colors = VertexBuffer<Vector4f, 4>;

    static constexpr std::size_t verticesPerCell = 4;
    static constexpr std::size_t indicesPerCell = 6;
    using Winding = std::array<uint16_t, indicesPerCell>; // counted from the cell's first vertex

    // Positions, normals, texture coordinates and indices, all zero.
    [[nodiscard]] static SmartPtr<TransitionGeometry> createCells(std::size_t count);
    // Whether those four have room for so many.
    [[nodiscard]] bool holdsCells(std::size_t count) const;

    using ArrayGeometry::getBuffer;
    [[nodiscard]] SmartPtr<EngineModel::Buffer> getBuffer(std::size_t index) const override;
    [[nodiscard]] std::size_t getBuffersCount() const override { return commonBufferCount + 1; }
    [[nodiscard]] const std::string& getBufferName(std::size_t index) const override;

    // Colours are made and sized by these two only: `setBufferData` and `copyFrom` pass them over.
    void createBuffer(const std::string& name) override;
    void resizeBuffer(std::size_t count, const std::string& name) override;
    virtual void resizeIndexBuffer(std::size_t count);
    virtual void copyFrom(const SmartPtr<TransitionGeometry>& source) { copyCommonBuffers(*source); }

    virtual void setPositions(const SmartPtr<Points>& buffer) { positions = buffer; }
    virtual void setNormals(const SmartPtr<Points>& buffer) { normals = buffer; }
    virtual void setTextureCoords(const SmartPtr<TextureCoords>& buffer) { textureCoords = buffer; }
    virtual void setIndexBuffer(const SmartPtr<GIndexBuffer>& buffer) { indexBuffer = buffer; }

    // Null until they are made.
    [[nodiscard]] Points* getPositions() const { return positions.get(); }
    [[nodiscard]] Points* getNormals() const { return normals.get(); }
    [[nodiscard]] TextureCoords* getTextureCoords() const { return textureCoords.get(); }
    [[nodiscard]] Colors* getColors() const { return colors.get(); }
    [[nodiscard]] GIndexBuffer* getIndices() const { return indexBuffer.get(); }

    // The cell must be there. The renderer is not told.
    void writeIndices(std::size_t cell, const Winding& winding);
    // All buffers are uploaded again. Unlike `invalidate` it keeps the recorded drawing commands.
    void invalidateBuffers();

private:
    SmartPtr<Colors> colors;
};

} // namespace Mirath::UIEngine
