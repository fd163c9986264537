#pragma once

// The buffers of a generated geometry, while a generator fills them in place: float vertices and a list of
// triangles, all for static drawing. Nobody else knows them yet, so they are written without their lock.

#include "core/math/vector.h"
#include "core/system/smart_ptr.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry.h"

#include <cstddef>
#include <cstdint>
#include <span>

namespace Mirath::UIEngine {

using System::SmartPtr;

// Vertices of N floats, all zero at first.
template <std::size_t N>
class GeneratedVertices {
public:
    using Vertex = Math::Vector<float, N>;

    explicit GeneratedVertices(std::size_t count)
        : buffer(new EngineModel::VertexBufferHolder(N, EngineModel::BufferDataType::Float,
                                                     EngineModel::BufferUsage::StaticDraw)) {
        buffer->setVertexCount(count);
        vertices = {static_cast<Vertex*>(buffer->getBuffer()), count};
    }

    [[nodiscard]] Vertex& operator[](std::size_t index) { return vertices[index]; }
    [[nodiscard]] std::span<Vertex> getVertices() { return vertices; }
    [[nodiscard]] SmartPtr<EngineModel::VertexBuffer> getBuffer() const { return buffer; }

private:
    SmartPtr<EngineModel::VertexBufferHolder> buffer;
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

    [[nodiscard]] SmartPtr<EngineModel::IndexBuffer> getBuffer() const { return buffer; }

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
    SmartPtr<EngineModel::IndexBufferHolder> buffer;
    void* next = nullptr;
};

// Positions and texture coordinates, in this order.
[[nodiscard]] SmartPtr<EngineModel::Geometry>
makeGeometry(const GeneratedTriangles& triangles, const SmartPtr<EngineModel::VertexBuffer>& positions,
             const SmartPtr<EngineModel::VertexBuffer>& textureCoords);

// A shape in the plane z = 0 that faces the viewer: positions, normals and texture coordinates, in this
// order.
class FlatShape {
public:
    FlatShape(std::size_t vertexCount, std::size_t triangleCount);

    // To be called `vertexCount` times.
    void addVertex(const Math::Vector2f& position, const Math::Vector2f& textureCoord);
    void addVertex(const Math::Vector2f& position) { addVertex(position, position); }
    void addTriangle(std::size_t a, std::size_t b, std::size_t c) { triangles.add(a, b, c); }
    // The first vertex is the centre, and all the others are a closed rim around it.
    void addFan();

    [[nodiscard]] SmartPtr<EngineModel::Geometry> makeGeometry() const;

private:
    GeneratedVertices<3> positions;
    GeneratedVertices<3> normals;
    GeneratedVertices<2> textureCoords;
    GeneratedTriangles triangles;
    std::size_t added = 0;
};

} // namespace Mirath::UIEngine
