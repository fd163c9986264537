/*
 * Checks which layers a ray finds, in which order, and what hides a layer from it. Each test
 * builds a stage, sends rays through pick or traceRay and compares the list of hits. Where
 * triangles matter, a ready mesh is handed to a tile through Given and the ray has
 * isGeometryIntersect set; without that flag the tile's box is enough for a hit. The expected hits
 * on the turned mesh are worked out separately, in doubles, from the tile's world matrix.
 */
#include "ui/frame/tests/stage.h"

#include "core/math/rotations.h"
#include "core/math/transform.h"
#include "ui/geometry/generated_geometry.h"
#include "ui/geometry/meshes/widget_geometry.h"
#include "ui/widget_layers/tests/tinted.h"

#include <random>

namespace Mirath::UIEngine {

namespace {

using EngineModel::PrimitiveType;
using Point = Math::Vector<double, 3>;

using Picking = WithBothControllers;
RUN_WITH_BOTH_CONTROLLERS(Picking);

// Returns the same geometry whatever size it is asked for, and says yes to every point, so that
// this question never rules out a hit.
struct Given : GeometryGenerator {
    explicit Given(const SmartPtr<Geometry>& geometry) : geometry(geometry) {}
    using GeometryGenerator::generate;
    SmartPtr<Geometry> generate(float, const SmartPtr<Geometry>&, float, float) override { return geometry; }
    bool isBelongsToGeometry(const Vector2f&) override { return true; }
    const SmartPtr<Geometry> geometry;
};

// Only the positions get values; the other two buffers are just sized for as many points. The
// indices go in unchecked, even those beyond the points, and ReadsNothingBeyondItsBuffers relies
// on that.
SmartPtr<WidgetGeometry> makeMesh(const std::vector<Vector3f>& points, uint32_t type,
                                  const std::vector<uint16_t>& indices) {
    const SmartPtr<WidgetGeometry> mesh(new WidgetGeometry);
    mesh->setBufferData(points.size(), points.data(), EngineModel::PROPERTY_NAME_POSITIONS);
    mesh->resizeBuffer(points.size(), EngineModel::PROPERTY_NAME_TEXTURE_COORDS);
    mesh->resizeBuffer(points.size(), EngineModel::PROPERTY_NAME_NORMALS);
    mesh->createIndexBuffer(type);
    SmartPtr<GIndexBuffer>(mesh->getIndexBuffer())->setData(indices.size(), indices.data());
    return mesh;
}

void giveShape(WidgetLayer& layer, const SmartPtr<EngineModel::Geometry>& geometry) {
    layer.setGeometryGenerator(SmartPtr<GeometryGenerator>(new Given(geometry)));
}

Point precise(const Vector3f& v) {
    return {v.x, v.y, v.z};
}

// The least of the three weights with which the corners give the point where the ray meets their plane.
double getDepthInside(const Point& a, const Point& b, const Point& c, const Ray& ray) {
    const Point origin = precise(ray.origin);
    const auto volume = [&](const Point& p, const Point& q) {
        return dot(cross(p - origin, q - origin), precise(ray.direction));
    };
    const double whole = volume(a, b) + volume(b, c) + volume(c, a);
    return std::min({volume(a, b) / whole, volume(b, c) / whole, volume(c, a) / whole});
}

} // namespace

TEST_P(Picking, AgreesWithBruteForceOnATurnedAndScaledMesh) {
    std::mt19937 random(7);
    const auto any = [&] { return float(random() % 10000) / 10000; };
    std::vector<Vector3f> points;
    std::vector<uint16_t> indices;
    for (uint16_t i = 0; i < 24; ++i) {
        points.push_back({any(), any(), any() * 10});
        indices.push_back(uint16_t(23 - i));
    }
    Stage stage({.drawing = GetParam()});
    const auto parent = stage.add({5, 3}, {10, 10});
    parent->setScale(Vector2f(1.5F, 0.75F));
    const auto tile = stage.addTile({4, 4, 44, 34}, red, parent.get());
    tile->setRotation(Math::eulerQuaternion({0.4F, -0.3F, 0.7F}, Math::RotationOrder::XYZ));
    tile->setScale(Vector3f(0.8F, 1.3F, 2));
    // The mesh is given in units of the tile's size, here 44 - 4 = 40 by 34 - 4 = 30, while its z
    // is not stretched by it.
    const Matrix4f world = tile->getWorldTransform() * Math::scaling({40, 30, 1});
    const auto corner = [&](std::size_t i) { return precise(world.transformPoint(points[indices[i]])); };

    for (const uint32_t type : {PrimitiveType::Triangles, PrimitiveType::TriangleStrip}) {
        const bool isList = type == PrimitiveType::Triangles;
        const SmartPtr<WidgetGeometry> mesh = makeMesh(points, type, indices);
        giveShape(*tile, isList ? SmartPtr<EngineModel::Geometry>(mesh) : interleaveStrip(*mesh));
        int outcomes[2] = {};
        for (int i = 0; i < 500; ++i) {
            Ray ray = rayAt(any() * 200 - 100, any() * 200 - 100);
            // The target is inside the box in x and y and halfway up the mesh, whose z runs from 0
            // to 10. The factor makes the direction 0.1 to 1.1 times as long as the way to the
            // target, so picking can't count on a unit length.
            ray.direction = (world.transformPoint({any(), any(), 5}) - ray.origin) * (0.1F + any());
            ray.isGeometryIntersect = true;
            double depth = -1;
            // The 24 indices make 8 separate triangles as a list and 22 overlapping ones as a
            // strip. The ray hits the mesh if it is inside at least one, hence the greatest depth.
            for (std::size_t k = 0; k + 3 <= indices.size(); k += isList ? 3 : 1)
                depth = std::max(depth, getDepthInside(corner(k), corner(k + 1), corner(k + 2), ray));
            // So close to an edge, rounding to float may decide either way.
            if (std::abs(depth) < 1e-3)
                continue;
            ASSERT_EQ(pick(stage.root(), ray).size(), depth > 0 ? 1U : 0U) << type << ", ray " << i;
            ++outcomes[depth > 0];
        }
        // Agreement means little unless hits and misses are both common among the rays.
        EXPECT_GT(std::min(outcomes[0], outcomes[1]), 50);
    }
}

TEST_P(Picking, ListsVisibleLayersWithParentsFirst) {
    Stage stage({.drawing = GetParam()});
    const auto first = stage.addTile({0, 0, 8, 8}, red);
    const auto second = stage.addTile({0, 0, 8, 8}, red);
    const auto child = stage.addTile({0, 0, 8, 8}, red, first.get());
    stage.addTile({20, 0, 28, 8}, red);
    Ray ray = rayAt(1, 1);
    // The list starts with an entry to show that traceRay adds to it and clears nothing.
    PickHits hits{second};
    stage.root().traceRay(ray, hits);
    EXPECT_EQ(hits, (PickHits{second, first, child, second}));

    child->setVisibilityMask(2);
    // The child's mask is 2 and the ray has every bit but that one, so they share none and the
    // child drops out.
    ray.objectVisibilityMask = ~uint64_t(2);
    EXPECT_EQ(pick(*first, ray), PickHits{first});

    first->setVisibility(false);
    EXPECT_EQ(pick(stage.root(), rayAt(1, 1)), PickHits{second});
    // A hidden parent hides the child even when the search starts at the child itself.
    EXPECT_EQ(pick(*child, rayAt(1, 1)), PickHits());

    stage.surface->suspend();
    EXPECT_EQ(pick(stage.root(), rayAt(1, 1)), PickHits());
}

// Their content is drawn at the origin of a scene of its own.
TEST_P(Picking, FindsFilteredLayersWhereTheyShow) {
    Stage stage({.drawing = GetParam()});
    const auto card = stage.addTile({30, 20, 50, 40}, red);
    const auto mark = stage.addTile({10, 10, 20, 20}, blue, card.get());
    const SmartPtr<Filter> filter(new Filter);
    filter->addFilterPass(Tinted().makePass({}));
    card->addFilter(filter);
    EXPECT_EQ(pick(stage.root(), rayAt(35, 25)), PickHits{card});
    EXPECT_EQ(pick(stage.root(), rayAt(45, 35)), (PickHits{card, mark}));
    // The mark covers (15, 15) in the card's own scene, but in the window it is at (40, 30) to
    // (50, 40), so nothing may be found here.
    EXPECT_EQ(pick(stage.root(), rayAt(15, 15)), PickHits());
}

TEST_P(Picking, ReadsNothingBeyondItsBuffers) {
    Stage stage({.drawing = GetParam()});
    const auto tile = stage.addTile({0, 0, 10, 10}, red);
    tile->setVisibilityMask(1ULL << 40); // no camera draws it
    stage.surface->getDefaultCamera()->setVisibilityMask(1);
    const std::vector<Vector3f> points{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
    GeneratedVertices<2> flat(3);
    flat[1] = {1, 0};
    flat[2] = {0, 1};
    GeneratedTriangles one(1, 3);
    one.add(0, 1, 2);
    // The first case has seven indices: the triangle with 60000 is passed over, 0, 1, 2 is hit,
    // and the last 0 is too little for a triangle. In the second, 3 is the first index beyond
    // three points.
    const struct {
        const char* name;
        SmartPtr<EngineModel::Geometry> geometry;
        bool hit;
    } cases[] = {
        {"a bad index first", makeMesh(points, PrimitiveType::Triangles, {0, 1, 60000, 0, 1, 2, 0}), true},
        {"a bad index only", makeMesh(points, PrimitiveType::Triangles, {0, 1, 3}), false},
        {"too short a strip", makeMesh(points, PrimitiveType::TriangleStrip, {0, 1}), false},
        {"a fan", makeMesh(points, PrimitiveType::TriangleFan, {0, 1, 2}), false},
        {"two components", makeGeometry(one, flat.getBuffer(), flat.getBuffer()), false},
    };
    Ray ray = rayAt(1, 1);
    ray.isGeometryIntersect = true;
    for (const auto& each : cases) {
        giveShape(*tile, each.geometry);
        EXPECT_EQ(pick(*tile, ray).size(), each.hit ? 1U : 0U) << each.name;
    }
    giveShape(*tile, cases[0].geometry);
    // On a tile of 10 by 10 this is (0.9, 0.9) of the mesh, beyond the slanted edge where x + y =
    // 1. The earlier ray at (1, 1) came to (0.1, 0.1), well inside.
    ray.origin = {9, 9, 100};
    EXPECT_TRUE(pick(*tile, ray).empty());
    EXPECT_FALSE(pick(*tile, rayAt(9, 9)).empty()) << "the empty corner of the box";
}

} // namespace Mirath::UIEngine
