/*
 * Checks the grid that createNinePatchGeometry builds for a picture of 20 by 10 pixels, and the
 * cases in which a plain quad takes its place. makeGrid builds the geometry and getVertices reads
 * its vertex buffer back, so the tests compare positions and texture coordinates as numbers,
 * without drawing.
 */
#include "ui/visual_layers/kinds/nine_patch_geometry.h"

#include "testing/engine/geometry_contents.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"

#include <cmath>
#include <numeric>

namespace Mirath::UIEngine {
namespace {

using Divisions = std::vector<int32_t>;

auto makeGrid(const Divisions& x, const Divisions& y, const Vector2f& layerSize) {
    return createNinePatchGeometry(pictures::stretching(x, y), {20, 10}, layerSize);
}

struct Vertex {
    Vector3f position;
    Vector2f textureCoord;
};

std::vector<Vertex> getVertices(const EngineModel::Geometry& grid) {
    const auto& part = dynamic_cast<const EngineModel::PartVertexBuffer&>(*grid.getBuffer("QEPositions"));
    return zel_testing::getElements<Vertex>(*part.getCompositeBuffer());
}

TEST(NinePatchGeometry, FixedSegmentsKeepTheirPixels) {
    struct Case {
        const char* name;
        Divisions x;
        Vector2f size;
        std::vector<float> columns; // in pixels of the layer
        std::vector<float> sources; // in pixels of the picture
    };
    // In the first case the outer 3 and 5 pixels keep their size, so the right one begins at 100 -
    // 5 = 95. At half the picture's height both shrink by half, to 1.5 and 2.5.
    const Case cases[] = {
        {"larger", {3, 15}, {100, 40}, {0, 3, 95, 100}, {0, 3, 15, 20}},
        {"half as high as the picture", {3, 15}, {100, 5}, {0, 1.5F, 97.5F, 100}, {0, 3, 15, 20}},
        {"a fixed segment in the middle",
         {2, 4, 6, 18},
         {100, 40},
         {0, 2, 24, 26, 98, 100},
         {0, 2, 4, 6, 18, 20}},
        {"no divisions: at the right", {}, {100, 40}, {80, 100}, {0, 20}},
        {"an open stretch", {3}, {100, 40}, {0, 3, 100, 100}, {0, 3, 20, 20}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto grid = makeGrid(c.x, {4, 6}, c.size);
        const auto vertices = getVertices(*grid);
        ASSERT_EQ(vertices.size(), 4 * c.columns.size());
        for (std::size_t column = 0; column < c.columns.size(); ++column) {
            // Two y divisions make four rows, so each column owns four vertices and the third
            // stands for it here.
            EXPECT_NEAR(vertices[4 * column + 2].position.x * c.size.x, c.columns[column], 1e-4);
            EXPECT_NEAR(vertices[4 * column + 2].textureCoord.x * 20, c.sources[column], 1e-4);
        }
        // Six indices for each column and four more: 4 columns give 28.
        EXPECT_EQ(grid->getIndexBuffer()->getIndexCount(), 2 * (4 + 3 * c.columns.size()) - 4);
    }
}

TEST(NinePatchGeometry, IsAQuadWhereNoGridCanBe) {
    Divisions most(254);
    std::iota(most.begin(), most.end(), 0);
    Divisions tooMany = most;
    tooMany.push_back(254);
    // 254 divisions and the two ends make 256 lines each way, and 256 * 256 = 65536 vertices are
    // as many as 16-bit indices can tell apart.
    EXPECT_EQ(getVertices(*makeGrid(most, most, {50, 50})).size(), 65536U);

    for (const auto& quad :
         {makeGrid({3}, {4}, {50, 50}), makeGrid(most, tooMany, {50, 50}), makeGrid({3, 5}, {4, 6}, {0, 50}),
          makeGrid({3, 5}, {4, 6}, {50, -1}), makeGrid({3, 5}, {4, 6}, {NAN, 50})}) {
        EXPECT_EQ(getVertices(*quad).size(), 4U);
    }
}

} // namespace
} // namespace Mirath::UIEngine
