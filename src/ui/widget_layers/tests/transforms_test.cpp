/*
 * Compares the transforms and bounds that layers report with results worked out independently.
 * `getExpected` multiplies elementary matrices in double precision from a layer up to an ancestor,
 * without any cache, and `isNear` compares the product with the engine's. The random tests change
 * one input at a time in small trees, so that a cache that was not invalidated shows up as a wrong
 * matrix. The tests of bounds use fixed numbers instead.
 */
#include "ui/widget_layers/tests/layer_kit.h"

#include "core/math/rotations.h"
#include "core/math/transform.h"
#include "ui/geometry/geometry_generator.h"
#include "ui/geometry/shapes/rect_geometry_generator.h"

namespace Mirath::UIEngine {
namespace {

using Math::Matrix4d;
using Math::matrixCast;

// The elements are listed row by row, so the translation stands in elements 3, 7 and 11.
Matrix4d shift(const Vector3f& v) {
    return {{1, 0, 0, v.x, 0, 1, 0, v.y, 0, 0, 1, v.z, 0, 0, 0, 1}};
}

Matrix4d stretch(const Vector3f& s) {
    return {{s.x, 0, 0, 0, 0, s.y, 0, 0, 0, 0, s.z, 0, 0, 0, 0, 1}};
}

// By axis and angle, and so not as the engine does it.
Matrix4d turn(const Quaternionf& q) {
    // The quaternion need not have unit length, because `atan2` uses only the ratio: (0, 0, 1, 1)
    // gives a sine of 1 and an angle of 2 * 45 = 90 degrees.
    const double sine = std::hypot(double(q.x), double(q.y), double(q.z));
    // Without a vector part there is no axis, and the divisions below would be by zero.
    if (sine == 0)
        return Matrix4d::identity();
    const double angle = 2 * std::atan2(sine, double(q.w));
    const double x = q.x / sine, y = q.y / sine, z = q.z / sine;
    // Multiplying by this matrix is the cross product with the axis. The rotation is identity +
    // sin * cross + (1 - cos) * square; for 90 degrees about z that takes the x axis to the y
    // axis.
    const Matrix4d cross{{0, -z, y, 0, z, 0, -x, 0, -y, x, 0, 0, 0, 0, 0, 0}};
    const Matrix4d square = cross * cross;
    Matrix4d result = Matrix4d::identity();
    for (std::size_t i = 0; i < 16; ++i)
        result[i] += std::sin(angle) * cross[i] + (1 - std::cos(angle)) * square[i];
    return result;
}

// `ancestor` has to be null or on the chain of parents. With null the recursion ends above the
// root, where `layer` is null as well.
Matrix4d getExpected(const WidgetLayer* layer, const WidgetLayer* ancestor) {
    if (layer == ancestor)
        return Matrix4d::identity();
    // The x and y of a pivot are fractions of the size and its z is a length: (0.5, 0.5, 2) in a
    // layer of 100 by 50 is the point (50, 25, 2).
    const auto at = [size = layer->getSize()](const Vector3f& p) {
        return Vector3f(p.x * size.x, p.y * size.y, p.z);
    };
    const auto about = [&](const Vector3f& pivot, const Matrix4d& m) {
        return shift(at(pivot)) * m * shift(-at(pivot));
    };
    // The right-most factor acts first: local transform, scale, rotation, then the shifts by pivot
    // and position, and last the parents.
    return getExpected(layer->getParent(), ancestor) * shift(layer->getPosition()) *
           shift(-at(layer->getPositionPivot3f())) *
           about(layer->getRotationPivot3f(), turn(layer->getRotation())) *
           about(layer->getScalePivot3f(), stretch(layer->getScale3f())) *
           matrixCast<double>(layer->getLocalTransform());
}

testing::AssertionResult isNear(const Matrix4d& expected, const Matrix4f& actual) {
    for (std::size_t i = 0; i < 16; ++i) {
        // The last column holds lengths, which grow with positions and sizes, so float rounding
        // weighs more there than in the other elements.
        const double tolerance = i % 4 == 3 ? 5e-3 : 1e-4;
        // Written as a negation so that a NaN, for which every comparison is false, fails too.
        if (!(std::abs(expected[i] - actual[i]) <= tolerance))
            return testing::AssertionFailure()
                   << "element " << i << " is " << actual[i] << ", not " << expected[i];
    }
    return testing::AssertionSuccess();
}

// One input at a time, so that each has to invalidate the caches by itself.
void changeOneInput(WidgetLayer& layer, Dice& dice, bool flat) {
    // Flat trees leave out the last two cases, the rotation and its pivot, as a 2D transform
    // consists of a shift and a scale.
    switch (dice.below(flat ? 6 : 8)) {
    case 0:
        return layer.setPosition(dice.vector(-50, 50));
    case 1:
        return layer.setSize({dice.between(1, 60), dice.between(1, 60)});
    case 2:
        return layer.setScale(dice.vector(0.7F, 1.3F));
    case 3:
        return layer.setPositionPivot(dice.vector(-1, 1));
    case 4:
        return layer.setScalePivot(dice.vector(-1, 1));
    case 5:
        return layer.setLocalTransform(Math::translation(dice.vector(-9, 9)) *
                                       Math::scaling(dice.vector(0.8F, 1.2F)));
    case 6:
        return layer.setRotationPivot(dice.vector(-1, 1));
    default:
        // The w stays positive, so the quaternion can't be zero.
        return layer.setRotation(
            {dice.between(-1, 1), dice.between(-1, 1), dice.between(-1, 1), dice.between(0.1F, 2)});
    }
}

std::vector<Layer> makeTree(Dice& dice) {
    std::vector<Layer> layers{make<WidgetLayer>()};
    while (layers.size() < 12) {
        // A copy, because `emplace_back` may move the vector's elements while the parent is still
        // in use.
        const Layer parent = dice.oneOf(layers);
        parent->addLayer(layers.emplace_back(new WidgetLayer));
    }
    return layers;
}

TEST(LayerTransforms, AreProductsOfElementaryMatrices) {
    Dice dice(1);
    for (int tree = 0; tree < 10; ++tree) {
        const bool flat = tree % 2 == 1;
        const std::vector<Layer> layers = makeTree(dice);
        for (int change = 0; change < 300; ++change) {
            changeOneInput(*dice.oneOf(layers), dice, flat);
            // Chosen independently of the changed layer, so a change further up also has to reach
            // the caches of descendants.
            const WidgetLayer* const layer = dice.oneOf(layers).get();
            const WidgetLayer* ancestor = layer->getParent();
            while (ancestor != nullptr && !dice.oneIn(3))
                ancestor = ancestor->getParent();
            const Matrix4d expected = getExpected(layer, ancestor);
            ASSERT_TRUE(isNear(expected, layer->getRelativeTransform(ancestor)));
            if (!flat)
                continue;
            const auto [t, s] = layer->getRelativeTransform2D(ancestor);
            // The z parts are filled in from the expected matrix, so this compares x and y alone.
            ASSERT_TRUE(isNear(expected, Math::translation({t.x, t.y, float(expected(2, 3))}) *
                                             Math::scaling({s.x, s.y, float(expected(2, 2))})));
        }
    }
}

TEST(LayerTransforms, ALayerKeepsItsPlaceUnderAnotherParent) {
    Dice dice(2);
    for (int round = 0; round < 100; ++round) {
        const std::vector<Layer> from = makeTree(dice);
        const std::vector<Layer> to = makeTree(dice);
        for (int change = 0; change < 200; ++change)
            changeOneInput(*dice.oneOf(dice.oneIn(2) ? from : to), dice, false);
        // The scale alone brings the determinant down to 0.004 cubed, or 6.4e-8.
        if (round % 2 == 1)
            to[0]->setScale(Vector3f(0.004F, 0.004F, 0.004F)); // too small for a plain inverse
        const Layer moved = dice.oneOf(from);
        const Layer parent = round % 2 == 1 ? to[0] : dice.oneOf(to);
        const Matrix4d before = getExpected(moved.get(), nullptr);

        // Has to come before `addLayer`: the transform is worked out from the place under the old
        // parent, which is lost once the layer has moved.
        moved->setLocalTransform(moved->getRelativeToAnotherParentTransform(parent.get()));
        parent->addLayer(moved);
        ASSERT_TRUE(isNear(before, moved->getWorldTransform())) << round;
    }
}

void expectBounds(const Math::Rectangle& bounds, const Vector4f& expected) {
    const Vector4f actual(bounds.left, bounds.top, bounds.right, bounds.bottom);
    for (std::size_t i = 0; i < 4; ++i)
        EXPECT_NEAR(actual[i], expected[i], 0.01) << i;
}

TEST(LayerBounds, AreInTheParentsCoordinatesOrInTheWindows) {
    LayerWindow stage({.width = 80, .height = 40});
    const Layer parent = stage.add({3, 4}, {400, 400});
    const Layer layer = stage.add({10, 20}, {100, 50}, parent.get());
    expectBounds(layer->getParentBounds(), {10, 20, 110, 70});
    expectBounds(layer->getScreenBounds(), {13, 24, 113, 74});

    // A quarter turn takes (x, y) to (-y, x), so 100 by 50 covers -50 to 0 across and 0 to 100
    // down; the position (10, 20) is then added.
    layer->setRotation(Math::axisQuaternion(Vector3f(0, 0, 1), float(M_PI / 2)));
    expectBounds(layer->getParentBounds(), {-40, 20, 10, 120});
    parent->setPosition(
        Vector3f(30, 0, -LayersSurface::cameraDistance)); // half as large, about the window's middle
    // Under the parent at (30, 0) the bounds are {-10, 20, 40, 120}. Halving the distances from
    // the middle (40, 20) gives 40 - 50 / 2 = 15 on the left and 20 + 100 / 2 = 70 at the bottom.
    expectBounds(layer->getScreenBounds(), {15, 20, 40, 70});
}

TEST(LayerBounds, TheBoxIsThatOfTheGeneratedGeometryOrElseOfTheLayer) {
    struct Generator : GeometryGenerator {
        SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current, float height,
                                    float width) override {
            // Keeps the width before the height, although the arguments come the other way round.
            asked = {parameter, width, height};
            return parameter > 0 ? half.generate(parameter, current, height, width) : nullptr;
        }
        bool isBelongsToGeometry(const Vector2f&) override { return true; }
        RectGeometryGenerator half{{0, 0}, {0, 0, 1, 1}, 0.5F, 0.5F};
        Vector3f asked;
    };
    const auto generator = make<Generator>();
    WidgetLayer layer;
    layer.setGeometryGenerator(generator);
    layer.setSize({100, 50});
    layer.setPosition(Vector3f(1, 2, 3));
    // The generator returned null, so the layer's own size counts: 1 + 100 and 2 + 50.
    EXPECT_EQ(layer.getBoundingBox().maximum, Vector3f(101, 52, 3));

    layer.setGeometryGeneratorParam(1);
    layer.invalidateTransformCache();
    EXPECT_EQ(layer.getBoundingBox().minimum, Vector3f(1, 2, 3));
    // Now the geometry covers half of each side: 1 + 50 and 2 + 25.
    EXPECT_EQ(layer.getBoundingBox().maximum, Vector3f(51, 27, 3));
    EXPECT_EQ(generator->asked, Vector3f(1, 100, 50));
}

} // namespace
} // namespace Mirath::UIEngine
