/*
 * Assembles filled vertex and index buffers into a geometry, with the attributes in a fixed order.
 * FlatShape fills its three vertex buffers in step through one counter, `added`, takes triangles
 * by vertex index, and makes the geometry once both are complete.
 */
#include "ui/geometry/generated_geometry.h"

#include "scene_model/geometry/geometry_holder.h"

namespace Mirath::UIEngine {

using EngineModel::Geometry;
using EngineModel::GeometryHolder;
using EngineModel::VertexBuffer;

SmartPtr<Geometry> makeGeometry(const GeneratedTriangles& triangles, const SmartPtr<VertexBuffer>& positions,
                                const SmartPtr<VertexBuffer>& textureCoords) {
    const SmartPtr<GeometryHolder> geometry(new GeometryHolder(triangles.getBuffer()));
    geometry->addBuffer(EngineModel::PROPERTY_NAME_POSITIONS, positions);
    geometry->addBuffer(EngineModel::PROPERTY_NAME_TEXTURE_COORDS, textureCoords);
    return geometry;
}

FlatShape::FlatShape(std::size_t vertexCount, std::size_t triangleCount)
    : positions(vertexCount),
      normals(vertexCount),
      textureCoords(vertexCount),
      triangles(triangleCount, vertexCount) {}

void FlatShape::addVertex(const Math::Vector2f& position, const Math::Vector2f& textureCoord) {
    positions[added] = {position, 0};
    normals[added] = {0, 0, 1};
    textureCoords[added] = textureCoord;
    ++added;
}

// Covers the vertices added so far, so it comes after the last addVertex. With a centre and four
// rim points, `last` is 4: the loop gives (0,1,2), (0,2,3) and (0,3,4), and the final call closes
// the rim with (0,4,1). That makes as many triangles as rim points.
void FlatShape::addFan() {
    const std::size_t last = added - 1;
    for (std::size_t rim = 1; rim < last; ++rim)
        triangles.add(0, rim, rim + 1);
    triangles.add(0, last, 1);
}

SmartPtr<Geometry> FlatShape::makeGeometry() const {
    const SmartPtr<GeometryHolder> geometry(new GeometryHolder(triangles.getBuffer()));
    geometry->addBuffer(EngineModel::PROPERTY_NAME_POSITIONS, positions.getBuffer());
    geometry->addBuffer(EngineModel::PROPERTY_NAME_NORMALS, normals.getBuffer());
    geometry->addBuffer(EngineModel::PROPERTY_NAME_TEXTURE_COORDS, textureCoords.getBuffer());
    return geometry;
}

} // namespace Mirath::UIEngine
