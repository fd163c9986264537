/*
 * Checks the shape generators mainly by comparing two answers to one question: which pixels the
 * geometry covers when drawn, and which points the hit test accepts. Other tests pin down vertex
 * order, index counts and limits, and how the parameter and the layer's size change the outline.
 * The circle and the rounded shapes remember the aspect ratio of their last `generate`, so the
 * order of `generate` and hit tests matters here. The last test covers the change listeners of the
 * common base class.
 */
#include "platform/log/log_capture.h"
#include "testing/engine/allocation_count.h"
#include "testing/engine/geometry_contents.h"
#include "testing/engine/geometry_window.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/geometry/shapes/rect_geometry_generator.h"
#include "ui/geometry/shapes/round_border_geometry_generator.h"
#include "ui/geometry/shapes/round_rect_geometry_generator.h"
#include "ui/geometry/shapes/static_geometry_generator.h"
#include "ui/geometry/shapes/triangle_geometry_generator.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>

namespace Mirath::UIEngine {
namespace {

using namespace zel_testing;
using Floats = std::vector<float>;
using Indices = std::vector<uint32_t>;
using Math::Vector2f;

constexpr float wholeLayer[] = {0, 0, 1, 1};
constexpr float inset[] = {0.1F, 0.05F, 0.85F, 0.9F};

// Takes a temporary, so the returned geometry has to outlive the generator that made it. The named
// weight must have no effect on these shapes. Height comes before width, as in the generators.
SmartPtr<EngineModel::Geometry> generate(GeometryGenerator&& generator, float parameter = 1,
                                         float height = 100, float width = 100) {
    return generator.generate(parameter, {}, height, width, {{"ignored", 1}});
}

Vector2f getPosition(const EngineModel::Geometry& geometry, std::size_t vertex) {
    // Three floats for each vertex, of which z is dropped. `at` throws for a vertex that does not
    // exist.
    const Floats positions = getFloats(geometry);
    return {positions.at(3 * vertex), positions.at(3 * vertex + 1)};
}

// True if one of the up to eight neighbours differs from the pixel. Neighbours outside the picture
// are left out, so a shape that touches the picture's border has no edge there.
bool isAtEdge(const Picture& picture, int x, int y) {
    for (int row = std::max(y - 1, 0); row <= std::min(y + 1, picture.height - 1); ++row)
        for (int column = std::max(x - 1, 0); column <= std::min(x + 1, picture.width - 1); ++column)
            if (picture.at(column, row) != picture.at(x, y))
                return true;
    return false;
}

// Every row of these shapes is one run of ink, but for the border's hole.
Picture fillRows(Picture picture) {
    for (int y = 0; y < picture.height; ++y) {
        int left = 0;
        int right = picture.width - 1;
        // In a row without ink `left` runs past `right`, and then neither the second search nor
        // the filling does anything.
        while (left <= right && picture.at(left, y) != GeometryWindow::ink)
            ++left;
        while (left <= right && picture.at(right, y) != GeometryWindow::ink)
            --right;
        for (int x = left; x <= right; ++x)
            picture.set(x, y, GeometryWindow::ink);
    }
    return picture;
}

// Pixels at an edge are taken as they were drawn.
Picture drawHits(GeometryGenerator& generator, const Picture& drawn) {
    // Starting from the drawn picture leaves the edge pixels equal in both, as rasterising and hit
    // testing may round differently there.
    Picture hits = drawn;
    for (int y = 0; y < drawn.height; ++y) {
        for (int x = 0; x < drawn.width; ++x) {
            // The middle of the pixel as a fraction of the layer: column 0 of 200 gives 0.0025.
            const Vector2f center((x + 0.5F) / drawn.width, (y + 0.5F) / drawn.height);
            if (!isAtEdge(drawn, x, y))
                hits.set(x, y,
                         generator.isBelongsToGeometry(center) ? GeometryWindow::ink : GeometryWindow::paper);
        }
    }
    return hits;
}

TEST(Shapes, WhatIsDrawnIsHit) {
    CircleGeometryGenerator circle({0.45F, 0.55F}, 64, 0.4F);
    RectGeometryGenerator rect({0.1F, 0.2F}, {0, 0, 1, 1}, 0.7F, 0.5F);
    TriangleGeometryGenerator clockwise({0.1F, 0.1F}, {0.9F, 0.3F}, {0.4F, 0.9F});
    TriangleGeometryGenerator counterClockwise({0.1F, 0.1F}, {0.4F, 0.9F}, {0.9F, 0.3F});
    RoundRectGeometryGenerator roundRect(inset, 64, 0.1F, 0.6F);
    RoundBorderGeometryGenerator border(inset, 64, 0.1F, 0.6F, 0.1F, 0.2F);
    GeometryGenerator* const generators[] = {&circle,           &rect,      &clockwise,
                                             &counterClockwise, &roundRect, &border};

    for (const auto& [width, height] : {std::pair(200, 100), {100, 200}, {150, 150}}) {
        GeometryWindow window(width, height);
        // A reference to the array's own element, not a copy, since the trace below subtracts
        // `generators` from its address to get the shape's index.
        for (GeometryGenerator* const& generator : generators) {
            SCOPED_TRACE(testing::Message() << "shape " << &generator - generators << ", width " << width);
            // Has to come before the hit tests of this size, because it hands the generator the
            // aspect ratio they use.
            const Picture drawn = window.draw(generator->generate(1, {}, height, width));
            // The border alone leaves the middle of the window empty.
            EXPECT_EQ(drawn.at(width / 2, height / 2) == GeometryWindow::ink, generator != &border);
            // A border is also hit inside its hole, so its picture is filled before the
            // comparison.
            const Picture solid = generator == &border ? fillRows(drawn) : drawn;
            EXPECT_TRUE(samePicture(solid, drawHits(*generator, solid)));
        }
    }
}

TEST(Shapes, TheCircleIsRoundInPixelsAndGrowsWithTheParameter) {
    for (const auto& [width, height] : {std::pair(200.F, 100.F), {100.F, 200.F}}) {
        // The radius is the parameter times 0.4 of the shorter side, here 100 pixels: 0.5 gives
        // 20. A negative parameter gives 0, and 5 would give 200 but is held at 100, one whole
        // shorter side.
        for (const auto& [parameter, pixels] : {std::pair(-1.F, 0), {0.5F, 20}, {1.F, 40}, {5.F, 100}}) {
            const auto disc =
                generate(CircleGeometryGenerator({0.5F, 0.25F}, 7, 0.4F), parameter, height, width);
            // Vertex 0 is the centre, so the rim begins at 1. Scaling the distance by width and
            // height turns it into pixels, in which the disc must be round.
            for (int rim = 1; rim <= 7; ++rim)
                EXPECT_NEAR(
                    length((getPosition(*disc, rim) - Vector2f(0.5F, 0.25F)) * Vector2f(width, height)),
                    pixels, 1e-3);
        }
    }
}

TEST(Shapes, TheCircleHitsWithItsFullRadiusAndAllocatesNothingForIt) {
    CircleGeometryGenerator circle({0.5F, 0.5F}, 8, 0.25F);
    // Before the first `generate` width and height count alike, and a point exactly on the rim is
    // a hit.
    EXPECT_TRUE(circle.isBelongsToGeometry({0.75F, 0.5F}));
    (void)circle.generate(0, {}, 100, 200);
    const std::size_t before = getAllocationCount();
    // The size is now 200 by 100, so the radius is 25 pixels. The first point is 25 pixels below
    // the centre and still hit, the second 50 pixels to the right and missed. That the parameter
    // was 0 does not shrink the hit area. The answers are stored so that the test macros run after
    // the count.
    const bool hits[] = {circle.isBelongsToGeometry({0.5F, 0.75F}),
                         circle.isBelongsToGeometry({0.75F, 0.5F})};
    EXPECT_EQ(getAllocationCount(), before);
    EXPECT_TRUE(hits[0]);
    EXPECT_FALSE(hits[1]);
}

TEST(Shapes, TheRectangleHasItsBuffersInOrderAndLogsItsHitTests) {
    RectGeometryGenerator generator({0.25F, 0.25F}, {1, 2, 3, 4}, 0.5F, 0.25F);
    const auto rect = generator.generate(0, {}, 0, 0);
    // The corners go top left, bottom left, bottom right, top right. The texture coordinates
    // further down follow the same order.
    EXPECT_EQ(getFloats(*rect, rect->getBufferName(0)),
              (Floats{.25, .25, 0, .25, .5, 0, .75, .5, 0, .75, .25, 0}));
    EXPECT_EQ(getFloats(*rect, rect->getBufferName(1)), (Floats{0, 0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1}));
    EXPECT_EQ(getFloats(*rect, rect->getBufferName(2)), (Floats{1, 2, 1, 4, 3, 4, 3, 2}));
    EXPECT_EQ(getIndices(*rect->getIndexBuffer()), (Indices{0, 1, 2, 0, 2, 3}));
    // Each call makes a new geometry, unlike the static generator below.
    EXPECT_FALSE(rect == generator.generate(0, {}, 0, 0));

    const platform::LogCapture log;
    EXPECT_TRUE(generator.isBelongsToGeometry({0.75F, 0.5F}));
    // Compared before the next hit test, which could add a record of its own.
    EXPECT_EQ(log.records(), (std::vector<platform::LogRecord>{
                                 {4, "Rect Geometry generator ", "x = 0.750000   y = 0.500000  "}}));
    // The right edge at 0.75 belongs to the rectangle, and the very next float is already outside.
    EXPECT_FALSE(generator.isBelongsToGeometry({std::nextafter(0.75F, 1.F), 0.5F}));

    StaticGeometryGenerator fixed(rect);
    EXPECT_TRUE(fixed.generate(0, {}, 0, 0, {}) == rect);
    // The point lies within the rectangle, but a static generator reports no hit for any point.
    EXPECT_FALSE(fixed.isBelongsToGeometry({0.5F, 0.4F}));
}

TEST(Shapes, SegmentCountsStayWithinTheirLimitsAndTheRimsClose) {
    constexpr int most = std::numeric_limits<int>::max();
    const struct {
        SmartPtr<EngineModel::Geometry> geometry;
        std::size_t vertexCount;
        std::size_t indexCount;
        // The last indices. They show that the final triangles lead back to the first vertices of
        // the rim.
        Indices end;
    } cases[] = {
        {generate(CircleGeometryGenerator({}, 4, 1)), 6, 15, {0, 4, 5, 0, 5, 1}},
        {generate(CircleGeometryGenerator({}, most, 1)), 65536, 3 * 65535, {0, 65535, 1}},
        {generate(RoundRectGeometryGenerator(wholeLayer, -most, 1, 1)), 13, 36, {0, 11, 12, 0, 12, 1}},
        {generate(RoundRectGeometryGenerator(wholeLayer, 64, 0, 0.058F)), 17, 48, {0, 16, 1}},
        {generate(RoundRectGeometryGenerator(wholeLayer, most, 1, 1)), 65533, 12 * 16383, {0, 65532, 1}},
        {generate(RoundBorderGeometryGenerator(wholeLayer, 2, 0, 0, 0, 1)),
         24,
         72,
         {20, 21, 22, 22, 21, 23, 22, 23, 1, 0, 22, 1}},
        {generate(RoundBorderGeometryGenerator(wholeLayer, most, 1, 1, 1, 1)),
         65536,
         24 * 8192,
         {65534, 65535, 1, 0, 65534, 1}},
    };
    // A fan has its centre and then the rim: 6 vertices give 5 triangles, or 15 indices. Indices
    // of 16 bits reach 65535, which allows 65536 vertices. A rounded rectangle has equal corners,
    // so it stops at 1 + 4 * 16383 = 65533, as one more step in each corner would need 65537. A
    // border uses pairs of outer and inner vertices, 2 * 4 * 8192 = 65536, and six indices for
    // each pair.
    for (const auto& [geometry, vertexCount, indexCount, end] : cases) {
        const Indices indices = getIndices(*geometry->getIndexBuffer());
        EXPECT_EQ(getVertexBuffer(*geometry).getVertexCount(), vertexCount);
        EXPECT_EQ(geometry->getIndexBuffer()->getDataType(), EngineModel::BufferDataType::UnsignedShort);
        ASSERT_EQ(indices.size(), indexCount);
        EXPECT_EQ(Indices(indices.end() - end.size(), indices.end()), end);
    }
}

TEST(Shapes, RoundingAndBorderFollowTheParameter) {
    constexpr float narrow[] = {0, 0, 0.25F, 1};
    const struct {
        const float* rect;
        // The value runs from `start` to `end` with the parameter. Both ends are first held within
        // 0 to 1: -1 and 2 become 0 and 1, so a parameter of 0.25 gives 0.25. The radius is half
        // of that, 0.125 of the shorter side.
        float start, end, parameter;
        float radius, bandWidth;
    } cases[] = {
        {wholeLayer, 0.25F, 0.75F, 0.5F, 0.25F, 0.25F},
        {wholeLayer, 0.75F, 0.5F, 0, 0.25F, 0.25F}, // the start is lowered
        {wholeLayer, -1, 2, 0.25F, 0.125F, 0.125F},
        {wholeLayer, 0, 1, 2, 0.5F, 1}, // nothing bounds the band
        {narrow, 0, 1, 1, 0.125F, 0.5F},
    };
    for (const auto& [rect, start, end, parameter, radius, bandWidth] : cases) {
        const auto border =
            generate(RoundBorderGeometryGenerator(rect, 3, start, end, start, end), parameter, 100, 200);
        // The layer is 200 wide and 100 high, so a length given as a fraction of the height is
        // halved along x. Vertex 0 is the outer start of the bottom right corner and vertex 1 its
        // inner partner. With three steps to a corner, vertex 4 is its outer end.
        EXPECT_EQ(getPosition(*border, 0), Vector2f(rect[2], 1 - radius));
        EXPECT_EQ(getPosition(*border, 1), Vector2f(rect[2] - bandWidth / 2, 1 - radius));
        EXPECT_EQ(getPosition(*border, 4), Vector2f(rect[2] - radius / 2, 1));
    }
    // The corner point is hit because the radius is only worked out by `generate`, which has not
    // run.
    EXPECT_TRUE(RoundRectGeometryGenerator(wholeLayer, 8, 1, 1).isBelongsToGeometry({1, 1}))
        << "no radius yet";
}

TEST(Shapes, BadSizesKeepTheLastAspectRatioAndBadParametersDoNoHarm) {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    constexpr float infinity = std::numeric_limits<float>::infinity();
    CircleGeometryGenerator circle({0.5F, 0.5F}, 8, 0.5F);
    RoundRectGeometryGenerator roundRect(wholeLayer, 8, 0, 1);
    RoundBorderGeometryGenerator border(wholeLayer, 8, 0, 1, 0, 1);
    for (GeometryGenerator* generator : std::vector<GeometryGenerator*>{&circle, &roundRect, &border}) {
        // The reference, made with valid sizes. Each unusable size below has to give exactly these
        // positions, which shows that the ratio of 2 to 1 was kept.
        const Floats expected = getFloats(*generator->generate(1, {}, 100, 200));
        for (const float bad : {0.F, nan, infinity, -infinity}) {
            // For a bad parameter no particular shape is expected, just indices that refer to
            // existing vertices.
            EXPECT_TRUE(areIndicesInside(*generator->generate(bad, {}, 100, 200)));
            for (const auto& [height, width] : {std::pair(bad, 1.F), {1.F, bad}, {bad, bad}})
                EXPECT_EQ(getFloats(*generator->generate(1, {}, height, width)), expected);
            EXPECT_TRUE(generator->isBelongsToGeometry({0.6F, 0.9F}));
            EXPECT_FALSE(generator->isBelongsToGeometry({0.01F, 0.01F}));
        }
    }
}

TEST(GeometryGenerator, ListenersHearOnceAndInOrderAndMayLeaveMeanwhile) {
    // Passes the call on to a function object, so that each listener can react in its own way.
    struct Listener : GeometryGenerator::GeometryChangedListener {
        void onGeometryChanged(GeometryGenerator* generator) override { hear(*generator); }
        std::function<void(GeometryGenerator&)> hear;
    } a, b, c, stranger;
    std::string heard;
    a.hear = [&](GeometryGenerator& generator) {
        heard += 'a';
        // Changes the list while it is being walked. `b` must still get its turn, and `c`, removed
        // before its turn, must not.
        generator.removeGeometryChangedListener(&a);
        generator.removeGeometryChangedListener(&c);
    };
    b.hear = [&](GeometryGenerator&) { heard += 'b'; };
    c.hear = [&](GeometryGenerator&) { heard += 'c'; };

    StaticGeometryGenerator generator({});
    // A null listener is ignored, and `b` is heard once for each notification although it was
    // added twice.
    for (Listener* listener : std::vector<Listener*>{&a, nullptr, &b, &b, &c})
        generator.addGeometryChangedListener(listener);
    generator.removeGeometryChangedListener(&stranger);
    generator.notifyGeometryChanged();
    generator.notifyGeometryChanged();
    // The first notification gives "ab" and the second, with just `b` left, another "b".
    EXPECT_EQ(heard, "abb");
}

} // namespace
} // namespace Mirath::UIEngine
