/*
 * Compares three answers to what lies at a point: the picture that was drawn, the receiver of a
 * touch and the surface's own search. Each widget has a colour of its own, so a pixel names its
 * widget. The received point is also projected back to the window and must land where the tap was.
 * Further tests cover widgets that have not been drawn yet, children outside their parents,
 * removal during a search, points that are no numbers and the number of allocations per touch.
 */
#include "ui/widgets/tests/widget_stage.h"

#include "core/math/rotations.h"
#include "testing/engine/allocation_count.h"
#include "ui/widgets/kinds/widget_image.h"

#include <limits>
#include <map>
#include <numbers>
#include <random>
#include <set>

namespace Mirath::UIEngine {
namespace {

using zel_testing::Pixel;

Quaternionf aboutY(float degrees) {
    return Math::axisQuaternion(Vector3f(0, 1, 0), degrees * std::numbers::pi_v<float> / 180);
}

// Flat widgets that take every touch, on a window of 200 by 200.
struct Hits : testing::Test, TouchEventListener {
    SmartPtr<WidgetImage> add(Widget& parent, const Vector2f& position, const Vector2f& size) {
        // The number of widgets so far makes the colour: the first is 20, 250, 90 and the second
        // 45, 230, 90. Ten fit; with the eleventh, red would pass 255 and wrap.
        const Pixel color{uint8_t(20 + 25 * owners.size()), uint8_t(250 - 20 * owners.size()), 90, 255};
        const auto widget =
            addChild<WidgetImage>(parent, position, size, Image::Color(255, color[0], color[1], color[2]));
        widget->setTouchListener(this);
        owners[color] = widget.get();
        return widget;
    }

    bool onTouchEvent(const TouchEvent& event, Widget* widget) override {
        receiver = widget;
        local = {event.getX(), event.getY()};
        return true;
    }

    Widget* tap(const Vector2f& point) {
        receiver = nullptr;
        stage.surface->onTouchEvent(touch(down, point.x, point.y));
        // Kept from the down, so that the up can be compared with it in both the receiver and the
        // point.
        const auto first = std::pair(receiver, local);
        stage.surface->onTouchEvent(touch(up, point.x, point.y));
        EXPECT_EQ(std::pair(receiver, local), first); // the chain leads where the search did
        return receiver;
    }

    // Where the last receiver's point is drawn.
    [[nodiscard]] Vector2f projectReceivedPoint() const {
        // A widget is flat, so its point has z = 0. Double precision keeps the chain of transforms
        // from adding to the error that is measured.
        Math::Vector4d point(local.x, local.y, 0, 1);
        for (const Widget* widget = receiver; widget != nullptr; widget = widget->getParent())
            point = Math::matrixCast<double>(widget->getFullTransform()) * point;
        point = stage.surface->getDefaultCamera()->getViewProjection() * point;
        // Dividing by w gives -1 to 1 across the window, scaled here to its 200 pixels. As y
        // points up there, 0.5 becomes 150 in x but 50 in y.
        return {float((point.x / point.w + 1) * 100), float((1 - point.y / point.w) * 100)};
    }

    WidgetStage stage{{.width = 200, .height = 200}};
    std::map<Pixel, Widget*> owners;
    Widget* receiver = nullptr;
    Vector2f local;
};

TEST_F(Hits, ATouchReachesTheWidgetThatIsDrawnUnderIt) {
    const auto ground = add(*stage.screen, {0, 0}, {200, 200});
    const auto scaled = add(*ground, {10, 10}, {50, 100});
    scaled->setScale(Vector2f(1.6F, 0.7F));
    add(*scaled, {10, 20}, {25, 50})->setRotation(0.3F);
    const auto turned = add(*ground, {70, 60}, {110, 110});
    turned->setRotationPivot(Vector2f(0.5F, 0.5F));
    turned->setRotation(aboutY(40));
    add(*add(*turned, {20, 20}, {70, 70}), {30, 10}, {30, 40});
    const auto hidden = add(*ground, {20, 40}, {150, 120});
    add(*hidden, {10, 10}, {50, 50});
    // Hides the child with it: neither may be drawn or hit.
    hidden->setVisibility(Visibility::Gone);
    const auto edgeOn = add(*ground, {100, 0}, {80, 200});
    // Swaps the x and z axes, so the widget is seen from its edge and leaves nothing in the
    // picture.
    edgeOn->setLocalTransform(Matrix4f{0, 0, 1, 0, 0, 1, 0, 0, -1, 0, 0, 0, 0, 0, 0, 1});
    edgeOn->setPosition(Vector2f(100, 0));
    const auto behindTheCamera = add(*ground, {0, 0}, {200, 200});
    // Twice as far out as the camera, so it lies at its back. A search that followed the ray
    // backwards would find it.
    behindTheCamera->setPosition(Vector3f(0, 0, 2 * stage.surface->getDefaultCamera()->getPosition().z));

    const zel_testing::Picture picture = stage.draw();
    std::mt19937 random(1);
    std::set<Widget*> reached;
    for (int tried = 0; tried < 1000;) {
        const int x = 1 + int(random() % 198), y = 1 + int(random() % 198);
        // At an edge the picture and the exact geometry may differ by a pixel. Such points are not
        // counted, so 1000 real ones are tried.
        if (!picture.isAwayFromEdges(x, y))
            continue;
        ++tried;
        // The centre of the pixel, which is where its colour was decided.
        const Vector2f point(float(x) + 0.5F, float(y) + 0.5F);
        Widget* const drawn = owners.at(picture.at(x, y));
        ASSERT_EQ(tap(point), drawn) << x << ", " << y;
        ASSERT_EQ(stage.surface->getWidgetAtPoint(point), drawn) << x << ", " << y;
        ASSERT_LT(length(projectReceivedPoint() - point), 0.01F) << x << ", " << y;
        reached.insert(drawn);
    }
    // The ground, the scaled widget and its child, the turned one and the two nested in it. The
    // other four must never be reached.
    EXPECT_EQ(reached.size(), 6U);

    // In the column where the ray lies in its plane.
    EXPECT_EQ(refusalOf([&] {
                  (void)edgeOn->getLocationInWindow({100, 5}, false);
              }),
              "Hit test impossible! Ray in the z = 0 plain");
    // Asked directly, the widget refuses with an exception; a search passes over it and finds the
    // ground behind.
    EXPECT_EQ(tap({100, 5}), ground.get());
    EXPECT_EQ(stage.surface->getWidgetAtPoint({100, 5}), ground.get());
}

TEST_F(Hits, ANewWidgetDoesNotShieldItsSiblings) {
    const auto old = add(*stage.screen, {0, 0}, {50, 50});
    stage.waitUntilDrawn();
    add(*stage.screen, {100, 100}, {50, 50});
    // Makes sure that the tap comes before the new child has been dealt with by a frame; otherwise
    // the test would show nothing.
    ASSERT_TRUE(stage.screen->isChildrenInvalid());
    EXPECT_EQ(tap({10, 10}), old.get());
}

TEST_F(Hits, OnlyTheSearchFindsAChildOutsideItsParentAndItBeginsWithTheBackScreen) {
    const auto outside = add(*add(*stage.screen, {0, 0}, {50, 50}), {100, 0}, {50, 50});
    // A touch goes down through parents that are hit, and this point misses the parent.
    EXPECT_EQ(tap({110, 10}), nullptr);
    const auto inFront = add(*stage.addScreen({}, {200, 200}), {100, 0}, {50, 50});
    EXPECT_EQ(tap({110, 10}), inFront.get());
    // The same point now has a widget on the front screen, yet the search names the one on the
    // back screen.
    EXPECT_EQ(stage.surface->getWidgetAtPoint({110, 10}), outside.get());
}

TEST_F(Hits, NoSearchNamesWhatAGeneratorHasRemoved) {
    struct Remover final : GeometryGenerator {
        SmartPtr<Geometry> generate(float, const SmartPtr<Geometry>& current, float, float) override {
            return current;
        }
        // Removes the screen in the midst of the hit test and then reports a hit, so the search
        // holds a widget that no longer belongs to the surface.
        bool isBelongsToGeometry(const Vector2f& /*point*/) override { return remove(), true; }

        std::function<void()> remove;
    };
    const SmartPtr<Remover> remover(new Remover);
    // Reads stage.screen when it is called, so it also serves for the second screen below.
    remover->remove = [&] { stage.surface->removeScreen(stage.screen); };
    add(*stage.screen, {0, 0}, {50, 50})->getRootLayer()->setGeometryGenerator(remover);
    EXPECT_EQ(stage.surface->getWidgetAtPoint({10, 10}), nullptr);

    stage.screen = stage.addScreen({}, {200, 200});
    add(*stage.screen, {0, 0}, {50, 50})->getRootLayer()->setGeometryGenerator(remover);
    EXPECT_EQ(stage.surface->getLayerAtPoint({10, 10}), nullptr);
}

TEST_F(Hits, PointsThatAreNoNumbersHitNothingAndEdgesSaturate) {
    const auto widget = add(*stage.screen, {0, 0}, {200, 200});
    constexpr float infinity = std::numeric_limits<float>::infinity();
    for (const Vector2f& point :
         {Vector2f(std::nanf(""), 5), Vector2f(5, infinity), Vector2f(-infinity, infinity)}) {
        EXPECT_EQ(tap(point), nullptr);
        EXPECT_EQ(stage.surface->getWidgetAtPoint(point), nullptr);
    }
    // Neither value fits an int, and C++ leaves such a conversion undefined; the edges must
    // therefore stop at the limits.
    widget->setPosition(Vector2f(1e30F, -infinity));
    EXPECT_EQ(widget->getRight(), std::numeric_limits<int>::max());
    EXPECT_EQ(widget->getBottom(), std::numeric_limits<int>::min());
}

TEST_F(Hits, ATouchAllocatesNoMoreAmongAThousandSiblingsThanAmongTen) {
    if (!zel_testing::countsAllocations)
        GTEST_SKIP();
    // Added first, it lies behind all its siblings, and a touch gets to it only after those under
    // the finger have refused.
    const auto backMost = add(*stage.screen, {0, 0}, {10, 10});
    const auto countAmong = [&](unsigned siblings) {
        // Every other one lies under the finger, and refuses.
        while (stage.screen->getWidgetsCount() < siblings)
            addChild(*stage.screen, {float(stage.screen->getWidgetsCount() % 2 * 50), 0}, {10, 10});
        std::vector<std::size_t> counts;
        for (const TouchEvent& event : {touch(down, 5, 5), touch(move, 6, 6), touch(up, 6, 6)}) {
            const std::size_t before = zel_testing::getAllocationCount();
            const bool consumed = stage.surface->onTouchEvent(event);
            // Read before the count is stored and checked, since both of these may allocate.
            const std::size_t count = zel_testing::getAllocationCount() - before;
            counts.push_back(count);
            EXPECT_TRUE(consumed && receiver == backMost.get());
        }
        return counts;
    };
    // A first run whose counts are dropped: what is allocated once and then kept must not weigh on
    // the comparison.
    countAmong(10);
    const auto amongTen = countAmong(10);
    // Compared for down, move and up separately, so a search that allocates per sibling cannot
    // hide in a sum.
    EXPECT_EQ(countAmong(1000), amongTen);
}

} // namespace
} // namespace Mirath::UIEngine
