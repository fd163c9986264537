// The vendor is looked at once in a process, so each of these tests needs its own.

#include "ui/frame/tests/stage.h"

#include "core/math/rotations.h"
#include "platform/egl/driver_settings.h"

#include <random>

namespace Mirath::UIEngine {

namespace {

using PartialRedraw = WithBothControllers;
RUN_WITH_BOTH_CONTROLLERS(PartialRedraw);

constexpr int side = 256;

// The same seed gives the same changes.
struct ChangingStage : Stage {
    ChangingStage(Drawing drawing, bool partial, unsigned seed)
        : Stage({.width = side, .height = side, .drawing = drawing}), partial(partial), random(seed) {
        surface->setPartialUpdateEnabled(partial);
        surface->suspend(); // the set-up runs again after it
        surface->resume();
        // Tiles 6, 7 and 8 go inside tiles 0, 1 and 2, so a change to one of those three also
        // affects what it holds.
        for (std::size_t i = 0; i < 9; ++i)
            tiles.push_back(addTile({0, 0, 20, 12}, getAnyColor(), i < 6 ? nullptr : tiles[i - 6].get()));
    }

    // The numbers taken from random may depend only on what both compared stages share, such as a
    // tile's visibility, its parent or the window's width. A choice that looked at partial would
    // send the two sequences apart, and the pictures would differ through no fault of the redraw.
    void change() {
        const SmartPtr<Tile> tile = tiles[random() % tiles.size()];
        const float reach = tile->getParent() == &root() ? side : 16;
        switch (random() % 16) {
        case 0:
            return tile->setColor(getAnyColor());
        case 1:
            return tile->setOpacity(upTo(1));
        case 2:
            // A hidden tile comes back for certain and a visible one is hidden half the time,
            // which keeps the scene from emptying.
            return tile->setVisibility(!tile->getVisibility() || random() % 2 == 0);
        case 3:
            return tile->setRotation(Math::axisQuaternion(Math::Axis::Z, upTo(6)));
        case 4:
            return tile->setSize({upTo(50), upTo(50)});
        case 5:
            return tile->getParent()->bringLayerToFront(tile);
        case 6:
            return tile->setChildrenClipping(!tile->isChildrenClippingEnabled());
        case 7: // which takes the change before the window does
            tile->setColor(getAnyColor());
            return void(shoot(root(), {0, 0, side, side}, 8, 8));
        case 8:
            return disturb();
        default:
            return tile->setPosition(Vector2f(upTo(reach), upTo(reach)));
        }
    }

    void disturb() {
        switch (random() % 4) {
        case 0:
            surface->suspend();
            return surface->resume();
        case 1: // new buffers under a surface of the same size
            // The width goes from 256 to 248 and, at the next such call, back to 256.
            return window->setSize(window->getWidth() == side ? side - 8 : side, side);
        case 2:
            surface->setPartialUpdateEnabled(false);
            tiles[0]->setColor(getAnyColor());
            // The change has to reach the window before partial updates return, or it would not be
            // drawn as a whole.
            waitUntilDrawn();
            return surface->setPartialUpdateEnabled(partial);
        default:
            return surface->getDefaultCamera()->setClearColor(getAnyColor());
        }
    }

    // Steps of a thousandth that stop short of the limit: upTo(50) gives 0 to 49.95.
    float upTo(float limit) { return float(random() % 1000) / 1000 * limit; }
    Color getAnyColor() { return Color(uint32_t(random()) | 0x80000000); }

    const bool partial;
    std::mt19937 random;
    std::vector<SmartPtr<Tile>> tiles;
};

// Called before a stage is built. Within one test the vendor stays the same and just the age
// changes.
void setDriver(const std::string& vendor, int bufferAge) {
    platform::DriverSettings settings;
    settings.glVendor = vendor;
    settings.bufferAge = bufferAge;
    platform::setDriverSettings(settings);
}

// Puts two stages through equal changes and compares them after every step, so that a stale pixel
// is caught at the change that left it. The age is also the seed, which gives each age a sequence
// of its own.
void expectSameAsWhole(Drawing drawing, const std::string& vendor, std::initializer_list<int> ages) {
    for (const int age : ages) {
        setDriver(vendor, age);
        ChangingStage whole(drawing, false, unsigned(age));
        ChangingStage partial(drawing, true, unsigned(age));
        for (int step = 0; step < 120; ++step) {
            whole.change();
            partial.change();
            ASSERT_TRUE(samePicture(whole.draw(), partial.draw())) << "age " << age << ", step " << step;
        }
    }
}

// Tile 5 is 20 by 12, has no children and moves one unit a frame, so its old and new places
// together cover 21 by 12. The limit of 4096 pixels is a sixteenth of the window's 65536, which a
// whole redraw would exceed.
platform::WindowFrame moveSmallSquare(Drawing drawing, const std::string& vendor) {
    setDriver(vendor, 2);
    ChangingStage stage(drawing, true, 0);
    for (int frame = 0; frame < 6; ++frame) {
        stage.tiles[5]->setPosition(Vector2f(float(frame), 0));
        stage.waitUntilDrawn();
    }
    const platform::WindowFrame frame = stage.window->lastFrame();
    EXPECT_LE(frame.damage.width * frame.damage.height, 64 * 64);
    return frame;
}

constexpr platform::WindowArea wholeWindow{0, 0, side, side};

} // namespace

TEST_P(PartialRedraw, EqualsTheWholeOnAnyDriver) {
    expectSameAsWhole(GetParam(), "", {1, 2, 3});
    EXPECT_EQ(moveSmallSquare(GetParam(), "").damageRegion, wholeWindow);
}

TEST_P(PartialRedraw, EqualsTheWholeByBufferAge) {
    // In EGL an age of 0 means that the buffer's contents are undefined, so nothing in it can be
    // kept.
    expectSameAsWhole(GetParam(), "Qualcomm", {0, 1, 2, 3, 4});
    const platform::WindowFrame frame = moveSmallSquare(GetParam(), "Qualcomm");
    EXPECT_EQ(frame.damageRegion, frame.damage);
}

TEST_P(PartialRedraw, DeclaresNoRegionForAVendorThatOnlyBeginsSo) {
    EXPECT_EQ(moveSmallSquare(GetParam(), "Qualcomm Inc.").damageRegion, wholeWindow);
}

TEST(VendorOfTheStandInDeathTest, ComesFromTheEnvironment) {
    // This style runs the test binary anew for the statement, instead of forking a process that
    // may have read its settings already.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto ask = [] {
        setenv("ZEL_GL_VENDOR", "Somebody", 1);
        _exit(platform::driverSettings().glVendor == "Somebody" ? 0 : 1);
    };
    EXPECT_EXIT(ask(), testing::ExitedWithCode(0), "");
}

} // namespace Mirath::UIEngine
