/*
 * Allocates the whole index list up front, so that `add` only has to write and advance.
 */
#include "scene_model/geometry/generated_buffers.h"

namespace Mirath::EngineModel {

// `isWide` is declared before `buffer`, so it is already set when the data type is chosen.
GeneratedTriangles::GeneratedTriangles(std::size_t triangleCount, std::size_t vertexCount)
    : isWide(vertexCount > mostShortIndexedVertices),
      buffer(new IndexBufferHolder(PrimitiveType::Triangles,
                                   isWide ? BufferDataType::UnsignedInt : BufferDataType::UnsignedShort,
                                   BufferUsage::StaticDraw)) {
    buffer->setSize(3 * triangleCount);
    next = buffer->getBuffer();
}

} // namespace Mirath::EngineModel
