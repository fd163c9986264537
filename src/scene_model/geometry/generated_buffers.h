#pragma once

// The buffers of a generated geometry, while its maker fills them in place: float vertices and a list of
// triangles, all for static drawing. Nobody else knows them yet, so they are written without their lock.

#include "core/math/vector.h"
#include "core/system/smart_ptr.h"
#include "scene_model/codes.h"
#include "scene_model/geometry/buffer_holders.h"

#include <cstddef>
#include <cstdint>
#include <span>

namespace Mirath::EngineModel {

// Vertices of N floats, all zero at first.
template <std::size_t N>
class GeneratedVertices {
public:
    using Vertex = Math::Vector<float, N>;

    explicit GeneratedVertices(std::size_t count)
        : buffer(new VertexBufferHolder(N, BufferDataType::Float, BufferUsage::StaticDraw)) {
        buffer->setVertexCount(count);
        vertices = {static_cast<Vertex*>(buffer->getBuffer()), count};
    }

    [[nodiscard]] Vertex& operator[](std::size_t index) { return vertices[index]; }
    [[nodiscard]] std::span<Vertex> getVertices() { return vertices; }
    [[nodiscard]] SmartPtr<VertexBuffer> getBuffer() const { return buffer; }

private:
    SmartPtr<VertexBufferHolder> buffer;
    std::span<Vertex> vertices;
};

// Indices have 16 bits where these reach every vertex, and else 32.
class GeneratedTriangles {
public:
    static constexpr std::size_t mostShortIndexedVertices = 65536;

    GeneratedTriangles(std::size_t triangleCount, std::size_t vertexCount);

    // To be called `triangleCount` times.
    void add(std::size_t a, std::size_t b, std::size_t c) {
        if (isWide)
            write<uint32_t>(a, b, c);
        else
            write<uint16_t>(a, b, c);
    }

    [[nodiscard]] SmartPtr<IndexBuffer> getBuffer() const { return buffer; }

private:
    template <typename Index>
    void write(std::size_t a, std::size_t b, std::size_t c) {
        auto* const indices = static_cast<Index*>(next);
        indices[0] = static_cast<Index>(a);
        indices[1] = static_cast<Index>(b);
        indices[2] = static_cast<Index>(c);
        next = indices + 3;
    }

    const bool isWide;
    SmartPtr<IndexBufferHolder> buffer;
    void* next = nullptr;
};

} // namespace Mirath::EngineModel
