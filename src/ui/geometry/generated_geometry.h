#pragma once

// Puts the buffers that a generator has filled together into its geometry. Local objects of one thread.

#include "scene_model/geometry/generated_buffers.h"
#include "scene_model/geometry/geometry.h"

#include <cstddef>

namespace Mirath::UIEngine {

using EngineModel::GeneratedTriangles;
using EngineModel::GeneratedVertices;
using System::SmartPtr;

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
