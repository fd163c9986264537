/*
 * Turns the divisions of a nine-patch into a grid of vertices and one triangle strip over it. Each
 * axis is laid out on its own into lines that pair a place in the layer with a place in the
 * picture; the vertices are the crossings of these lines, and the strip relies on the order in
 * which they were added. Input that gives no usable grid ends in a plain quad.
 */
#include "ui/visual_layers/kinds/nine_patch_geometry.h"

#include "scene_model/properties/property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/geometry/meshes/widget_geometry.h"

#include <algorithm>
#include <vector>

namespace Mirath::UIEngine {

namespace {

// The highest index is then 65535, the largest that uint16_t holds.
constexpr std::size_t maxVertexCount = 65536;

// A column or a row of the grid, as fractions of the layer and of the picture.
struct GridLine {
    float position;
    float textureCoord;
};

using GridLines = std::vector<GridLine>;

// Two lines for each fixed segment of one axis. The first segment begins at 0, the last one ends at 1, and
// the others keep their place in the picture.
GridLines layOut(const std::vector<int32_t>& divisions, float pictureSide, float layoutSide) {
    // Edges are read in pairs, the start and end of a fixed segment, so their number has to be
    // even. Divisions 10 and 20 in a picture of 30 give 0, 10, 20, 30. A single division 10 gives
    // 0, 10, 30, 30, whose last segment has no width.
    std::vector<float> edges{0};
    edges.insert(edges.end(), divisions.begin(), divisions.end());
    if (divisions.size() % 2 != 0)
        edges.push_back(pictureSide); // the last stretch reaches the far edge
    edges.push_back(pictureSide);

    GridLines lines;
    for (std::size_t i = 1; i < edges.size(); i += 2) {
        const float half = (edges[i] - edges[i - 1]) / 2;
        const float reach = half / layoutSide;
        // With divisions 10, 20, 30, 40, a picture of 50 and a layout of 100, the middle segment
        // has its centre at 25 / 50 and a reach of 0.05, so it runs from 0.45 to 0.55: still 10
        // pixels wide.
        const float centre = i == edges.size() - 1 ? 1 - reach
                             : i == 1              ? reach
                                                   : (edges[i - 1] + half) / pictureSide;
        lines.push_back({centre - reach, edges[i - 1] / pictureSide});
        lines.push_back({centre + reach, edges[i] / pictureSide});
    }
    return lines;
}

// Column after column.
void addVertices(WidgetGeometry& mesh, const GridLines& columns, const GridLines& rows) {
    std::vector<Vector3f> positions;
    std::vector<Vector2f> textureCoords;
    for (const GridLine& column : columns) {
        for (const GridLine& row : rows) {
            positions.emplace_back(column.position, row.position, 0);
            textureCoords.emplace_back(column.textureCoord, row.textureCoord);
        }
    }
    mesh.setBufferData(positions.size(), positions.data(), EngineModel::PROPERTY_NAME_POSITIONS);
    mesh.setBufferData(textureCoords.size(), textureCoords.data(), EngineModel::PROPERTY_NAME_TEXTURE_COORDS);
}

// One band between each two rows, joined by triangles without area.
void addStrip(WidgetGeometry& mesh, std::size_t columnCount, std::size_t rowCount) {
    std::vector<uint16_t> indices;
    for (std::size_t row = 1; row < rowCount; ++row) {
        // Repeats the last index and the next band's first one. Two extra indices keep the count
        // even, so each band starts with the same winding. With four columns and four rows: 12,
        // 13, then 13, 1, then 1, 2.
        if (row > 1)
            indices.insert(indices.end(), {indices.back(), uint16_t(row - 1)});
        for (std::size_t column = 0; column < columnCount; ++column) {
            // Matches the column by column order of `addVertices`; the vertex one row above is
            // just before it.
            const std::size_t lower = column * rowCount + row;
            indices.insert(indices.end(), {uint16_t(lower - 1), uint16_t(lower)});
        }
    }
    mesh.createIndexBuffer(EngineModel::PrimitiveType::TriangleStrip);
    static_cast<GIndexBuffer&>(*mesh.getIndexBuffer()).setData(indices.size(), indices.data());
}

bool hasArea(const Vector2f& size) {
    return size.x > 0 && size.y > 0;
}

} // namespace

SmartPtr<EngineModel::Geometry> createNinePatchGeometry(const Image::NinePatchInfo& ninePatch,
                                                        const Vector2f& bufferSize,
                                                        const Vector2f& layerSize) {
    if ((ninePatch.xDivs.size() < 2 && ninePatch.yDivs.size() < 2) || !hasArea(bufferSize) ||
        !hasArea(layerSize))
        return VisualLogic::createQuadGeometry(false);

    // One factor for both axes keeps the corners in proportion. A picture of 100 by 100 on a layer
    // of 50 by 200 gives 2: a segment of 10 takes 10 / 100 of the width and 10 / 400 of the
    // height, 5 units each way. The divisions need the area check above.
    const float enlargement = std::max({1.0F, bufferSize.x / layerSize.x, bufferSize.y / layerSize.y});
    const GridLines columns = layOut(ninePatch.xDivs, bufferSize.x, layerSize.x * enlargement);
    const GridLines rows = layOut(ninePatch.yDivs, bufferSize.y, layerSize.y * enlargement);
    if (columns.size() * rows.size() > maxVertexCount)
        return VisualLogic::createQuadGeometry(false);

    WidgetGeometry mesh;
    addVertices(mesh, columns, rows);
    addStrip(mesh, columns.size(), rows.size());
    return interleaveStrip(mesh);
}

} // namespace Mirath::UIEngine
