/*
 * Copies the raw memory of vertex and index buffers into vectors, so that tests can compare the
 * numbers or check the indices against the vertices. The element type is the caller's claim, for
 * the bytes are merely divided by its size.
 */
#pragma once

// What the buffers of a geometry hold, as plain lists.

#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/geometry.h"

#include <algorithm>
#include <vector>

namespace zel_testing {

// Bytes that do not fill a whole element are left out: 10 bytes give two floats.
template <typename Element>
std::vector<Element> getElements(const Mirath::EngineModel::SolidBufferStrategy& buffer) {
    const auto* const first = static_cast<const Element*>(buffer.getBuffer());
    return {first, first + buffer.getBufferSize() / sizeof(Element)};
}

// Throws std::bad_cast if the buffer of that name is of another class.
inline const Mirath::EngineModel::VertexBuffer& getVertexBuffer(const Mirath::EngineModel::Geometry& geometry,
                                                                const std::string& name = "QEPositions") {
    return dynamic_cast<const Mirath::EngineModel::VertexBuffer&>(*geometry.getBuffer(name));
}

inline std::vector<float> getFloats(const Mirath::EngineModel::Geometry& geometry,
                                    const std::string& name = "QEPositions") {
    return getElements<float>(getVertexBuffer(geometry, name));
}

inline std::vector<uint32_t> getIndices(const Mirath::EngineModel::IndexBuffer& buffer) {
    if (buffer.getDataType() == Mirath::EngineModel::BufferDataType::UnsignedInt)
        return getElements<uint32_t>(buffer);
    // Whatever is not UnsignedInt is read as 16 bits and widened.
    const std::vector<uint16_t> indices = getElements<uint16_t>(buffer);
    return {indices.begin(), indices.end()};
}

// Also true without a single index.
inline bool areIndicesInside(const Mirath::EngineModel::Geometry& geometry) {
    const std::size_t vertexCount = getVertexBuffer(geometry).getVertexCount();
    return std::ranges::all_of(getIndices(*geometry.getIndexBuffer()),
                               [&](uint32_t index) { return index < vertexCount; });
}

} // namespace zel_testing
