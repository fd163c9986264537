/*
 * Samples each valid surface into a grid of points and packs all grids into one set of vertex and
 * index buffers. The grids lie one after the other in the vertex buffer, and the triangles find
 * theirs by adding up the sizes of the grids before, so positions and indices must be made from
 * the same list in the same order. The sign of y changes both in the vertices and in the bounds,
 * which come from the control points and not from the samples.
 */
#include "ui/geometry/glyphs/glyph_mesh.h"

#include "ui/geometry/generated_geometry.h"

#include <algorithm>

namespace Mirath::UIEngine {

using Math::Vector2f;
using Morphing::SurfaceList;

namespace {

using Bounds = Morphing::ControlBounds<2>;
using Grid = Morphing::SampleGrid<float, 2>;

constexpr unsigned mostSteps = 8;

template <typename Element, typename Buffer>
std::span<const Element> getElements(const SmartPtr<Buffer>& buffer) {
    if (!buffer)
        return {};
    return {static_cast<const Element*>(buffer->getBuffer()), buffer->getBufferSize() / sizeof(Element)};
}

// With y downwards. An invalid first surface counts as the origin.
Bounds getMeshBounds(const SurfaceList& surfaces) {
    Bounds bounds =
        !surfaces.empty() && surfaces.front()->isValid() ? surfaces.front()->controlBounds() : Bounds();
    for (const Morphing::SurfacePtr& surface : surfaces) {
        if (surface->isValid())
            bounds.include(surface->controlBounds());
    }
    // Negating y swaps the two limits: a range from 1 to 3 becomes -3 to -1.
    return {{bounds.min.x, -bounds.max.y}, {bounds.max.x, -bounds.min.y}};
}

GeneratedVertices<2> makePositions(const std::vector<Grid>& grids) {
    std::size_t count = 0;
    for (const Grid& grid : grids)
        count += grid.points.size();
    GeneratedVertices<2> positions(count);
    std::size_t next = 0;
    for (const Grid& grid : grids) {
        for (const Vector2f& point : grid.points)
            positions[next++] = {point.x, -point.y};
    }
    return positions;
}

void addTriangles(const Grid& grid, std::size_t base, GeneratedTriangles& triangles) {
    for (std::size_t row = 0; row + 1 < grid.rows; ++row) {
        for (std::size_t column = 0; column + 1 < grid.columns; ++column) {
            const std::size_t corner = base + row * grid.columns + column;
            const std::size_t across = corner + grid.columns;
            // With three columns and base 0, the first cell gives 1, 4, 0 and 0, 4, 3: two
            // triangles on one diagonal, wound the same way.
            triangles.add(corner + 1, across + 1, corner);
            triangles.add(corner, across + 1, across);
        }
    }
}

GeneratedTriangles makeTriangles(const std::vector<Grid>& grids) {
    std::size_t reachedGrids = 0;
    std::size_t vertexCount = 0;
    std::size_t triangleCount = 0;
    for (const Grid& grid : grids) {
        // Stopping at the first grid that does not fit, instead of skipping it, keeps the running
        // base right, so later grids get no triangles either, however small.
        if (vertexCount + grid.points.size() > GeneratedTriangles::mostShortIndexedVertices)
            break;
        ++reachedGrids;
        vertexCount += grid.points.size();
        // Two triangles for each cell between the points: 3 rows of 5 points give 16.
        triangleCount += 2 * (grid.rows - 1) * (grid.columns - 1);
    }

    GeneratedTriangles triangles(triangleCount, vertexCount);
    std::size_t base = 0;
    for (const Grid& grid : std::span(grids).first(reachedGrids)) {
        addTriangles(grid, base, triangles);
        base += grid.points.size();
    }
    return triangles;
}

} // namespace

std::span<const Vector2f> GlyphMesh::getPositions() const {
    return getElements<Vector2f>(buffers.positions);
}

std::span<const uint16_t> GlyphMesh::getIndices() const {
    return getElements<uint16_t>(buffers.indices);
}

GlyphMesh tessellateGlyphSurfaces(const SurfaceList& surfaces, unsigned stepsU, unsigned stepsV) {
    std::vector<Grid> grids;
    grids.reserve(surfaces.size());
    for (const Morphing::SurfacePtr& surface : surfaces) {
        // Invalid surfaces get no grid. Step counts are brought into range here, so 0 samples as 1
        // and 20 as 8.
        if (surface->isValid())
            grids.push_back(
                surface->sample(std::clamp(stepsU, 1U, mostSteps), std::clamp(stepsV, 1U, mostSteps)));
    }
    GeneratedVertices<2> positions = makePositions(grids);
    const GeneratedVertices<2> textureCoords(positions.getVertices().size());
    return {{positions.getBuffer(), textureCoords.getBuffer(), makeTriangles(grids).getBuffer()},
            getMeshBounds(surfaces)};
}

} // namespace Mirath::UIEngine
