/*
 * Checks the meshes that a morph between two surfaces gives, from vertex order and index width to
 * bad input, hit tests and use by several threads. `sheet` builds flat nets over known x ranges,
 * so that expected values follow from plain arithmetic, and `between` wraps two surfaces in a
 * generator. The tests call `generate` with a parameter, a height and a width, then read the
 * buffers back or draw them into a small window.
 */
#include "platform/log/log_capture.h"
#include "testing/engine/geometry_contents.h"
#include "testing/engine/geometry_window.h"
#include "ui/geometry/morph/nurbs_morphing_geometry_generator.h"

#include <cmath>
#include <gtest/gtest.h>
#include <thread>

namespace Mirath::UIEngine {
namespace {

using namespace zel_testing;
using Surface = NurbsMorphingGeometryGenerator::Surface;
using Floats = std::vector<float>;

// Evenly spaced control points; u runs along x from `left` to `right`, and v along y from 0 to 1.
Surface::Net sheet(int rows, int columns, float left = 0, float right = 1) {
    // Needs at least two rows and two columns, since one of either would divide zero by zero.
    Surface::Net net(rows);
    for (int i = 0; i < rows; ++i)
        for (int j = 0; j < columns; ++j)
            net[i].emplace_back(std::lerp(left, right, float(i) / float(rows - 1)),
                                float(j) / float(columns - 1), 0.5F);
    return net;
}

// Copies both surfaces, so one passed as source and as target becomes two objects.
NurbsMorphingGeometryGenerator between(const Surface& source, const Surface& target) {
    return {SmartPtr<Surface>(new Surface(source)), SmartPtr<Surface>(new Surface(target))};
}

TEST(NurbsMorphingGeometryGenerator, VerticesRunFastestInUAndGiveTheTextureCoordinates) {
    const Surface surface(sheet(2, 3), {}, 2, 3);
    const auto geometry = between(surface, surface).generate(0.5, {}, 1, 1);
    const Floats positions = getFloats(*geometry);
    const Floats textureCoords = getFloats(*geometry, "QETextureCoords");
    // Two rows and three columns give 3 * 2 - 2 = 4 vertices along u and 3 * 3 - 2 = 7 along v,
    // with three floats each.
    ASSERT_EQ(positions.size(), 4u * 7 * 3);
    for (int i = 0; i < 4 * 7; ++i) {
        // The integer steps come before the division: vertex 6 is the third in the second row, at
        // x = 2/3 and y = 1/6.
        EXPECT_NEAR(positions[3 * i], i % 4 / 3.0, 1e-6);
        EXPECT_NEAR(positions[3 * i + 1], i / 4 / 6.0, 1e-6);
        EXPECT_NEAR(positions[3 * i + 2], 0.5, 1e-6);
        EXPECT_TRUE(std::equal(&positions[3 * i], &positions[3 * i + 2], &textureCoords[2 * i]));
    }
    std::vector<uint32_t> indices = getIndices(*geometry->getIndexBuffer());
    EXPECT_EQ(indices.size(), 6u * 3 * 6);
    indices.resize(9);
    // Vertex 4 lies above vertex 0, so the first cell is 0, 1, 4 and 1, 5, 4, and the next one
    // begins at 1.
    EXPECT_EQ(indices, (std::vector<uint32_t>{0, 1, 4, 1, 5, 4, 1, 2, 5}));
}

TEST(NurbsMorphingGeometryGenerator, TheFrameShowsTheSourceTheTargetAndWhatLiesBetweenAndBeyond) {
    auto generator =
        between({sheet(2, 4, 0, 0.2), {}, 2, 3}, {sheet(6, 3, 0.4, 0.8), {}, 4, 2, {}, {0, 0, 0.2, 1, 1}});
    GeometryWindow window(40, 10);
    // The left edge moves from 0 to 0.4 and the right one from 0.2 to 0.8, on a width of 40: at
    // 1.25 they reach 0.5 and 0.95, which are columns 20 and 38.
    const std::tuple<float, int, int> frames[] = {{0, 0, 8}, {0.5, 8, 20}, {1, 16, 32}, {1.25, 20, 38}};
    for (const auto& [parameter, left, right] : frames) {
        Picture expected(40, 10, GeometryWindow::paper);
        for (int x = left; x < right; ++x)
            for (int y = 0; y < 10; ++y)
                expected.set(x, y, GeometryWindow::ink);
        EXPECT_TRUE(samePicture(expected, window.draw(generator.generate(parameter, {}, 10, 40))))
            << parameter;
    }
}

TEST(NurbsMorphingGeometryGenerator, IndicesWidenWhereSixteenBitsDoNotReach) {
    // 86 rows give 256 * 256 vertices, whose last index 65535 still fits into 16 bits; 87 rows
    // give 259 * 256 and a last index of 66303.
    for (const int rows : {86, 87}) {
        const Surface surface(sheet(rows, 86), {}, 2, 2);
        const auto indices = between(surface, surface).generate(0.5, {}, 1, 1)->getIndexBuffer();
        EXPECT_EQ(indices->getDataType() == EngineModel::BufferDataType::UnsignedInt, rows == 87);
        EXPECT_EQ(std::ranges::max(getIndices(*indices)), (3u * rows - 2) * 256 - 1);
    }
}

TEST(NurbsMorphingGeometryGenerator, BadInputGivesNoVerticesOrIndicesInsideThem) {
    Surface::Net ragged = sheet(3, 3);
    ragged[1].pop_back();
    const auto withKnots = [](const Floats& knots) { return Surface(sheet(5, 3), {}, 2, 2, knots); };
    const std::pair<Surface, bool> surfaces[] = {
        // and whether it is valid
        {{ragged, {}, 2, 2}, false},
        {withKnots({1, 1, 1, 1, 1, 1, 1}), false},
        {withKnots({0, 0, 0.2, NAN, 0.8, 1, 1}), false},
        {withKnots({0, 0, 0.5, 0.5, 0.5, 1, 1}), true},
        {withKnots({0, 0, 0, 0, 0, 1, 1}), true},
        {withKnots({0, 0, 1, 1, 1, 1, 1}), true},
        {withKnots({0, 0, 1e-45, 3e-45, 0.99999994, 1, 1}), true},
        {{sheet(2, 2), {{0, 0}, {1, -1}}, 2, 2}, true},
        {{sheet(2, 2), {{NAN, 1}, {1, INFINITY}}, 2, 2}, true},
    };
    for (const auto& [bad, isValid] : surfaces) {
        for (const Surface& good : {Surface(sheet(3, 4), {}, 2, 2), Surface(sheet(6, 4), {}, 5, 4)}) {
            for (const float t : {0.0F, 0.5F, 1.0F, NAN, INFINITY, -INFINITY}) {
                const auto from = between(bad, good).generate(t, {}, 0, NAN);
                const auto to = between(good, bad).generate(1 - t, {}, INFINITY, 0);
                for (const auto& geometry : {from, to}) {
                    EXPECT_TRUE(areIndicesInside(*geometry));
                    if (!isValid || t == 0) {
                        // At 1 both calls show only the good surface, so vertices are expected
                        // even beside an invalid one. At the other parameters, NaN and the
                        // infinities included, an invalid surface must leave the geometry empty.
                        EXPECT_EQ(getFloats(*geometry).empty(), !isValid && t != 1);
                    }
                }
            }
        }
    }
}

TEST(NurbsMorphingGeometryGenerator, TheUnitSquareHitsAndEachTestIsLogged) {
    auto generator = between({}, {});
    EXPECT_TRUE(generator.generate(0, {}, 20, 30));
    // Starts after `generate`, so that the records hold the hit test alone. The sizes it logs are
    // those given to that earlier call.
    const platform::LogCapture log;
    EXPECT_TRUE(generator.isBelongsToGeometry({1, 0.25}));
    EXPECT_EQ(log.records(), (std::vector<platform::LogRecord>{
                                 {4, "Nurbs Morphing Geometry generator ",
                                  "x = 1.000000   y = 0.250000   sizeX = 30.000000   sizeY = 20.000000"}}));
    EXPECT_FALSE(generator.isBelongsToGeometry({-0.01, 0.5}) || generator.isBelongsToGeometry({0.5, NAN}));
}

TEST(NurbsMorphingGeometryGeneratorThreads, TwoThreadsGenerateWhileAThirdTestsPoints) {
    auto generator = between({sheet(3, 4), {}, 2, 3}, {sheet(4, 3, 1, 2), {}, 4, 2});
    const auto positionsAt = [&](int step) {
        return getFloats(*generator.generate(float(step) / 2, {}, 1, step));
    };
    // Computed before the threads start, as the reference for what they generate at the same time.
    const Floats expected[] = {positionsAt(0), positionsAt(1), positionsAt(2)};
    const auto generate = [&] {
        for (int i = 0; i < 60; ++i)
            EXPECT_EQ(positionsAt(i % 3), expected[i % 3]);
    };
    // Joined at the end of the test, before the generator and the expected values they refer to
    // are destroyed.
    const std::jthread threads[] = {std::jthread(generate), std::jthread(generate)};
    for (int i = 0; i < 20; ++i)
        EXPECT_TRUE(generator.isBelongsToGeometry({0.5, 0.5}));
}

} // namespace
} // namespace Mirath::UIEngine
