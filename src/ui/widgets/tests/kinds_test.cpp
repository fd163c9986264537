/*
 * Draws canvases, images and videos through a WidgetStage and compares single pixels of the result
 * with the expected colours. Painters and videos take their colour from plain fields, so a test
 * changes the field, invalidates the widget and draws again to see whether the new content
 * arrives. Animations are started through glide and observed through AnimationCounts. The last
 * test mixes all of this in a long random run and then ends the surface while glides are still
 * under way.
 */
#include "ui/widgets/tests/widget_stage.h"

#include "testing/engine/layer_contents.h"
#include "ui/animation/descriptions/animation_transaction.h"
#include "ui/widgets/kinds/widget_bitmap.h"
#include "ui/widgets/kinds/widget_image.h"
#include "ui/widgets/kinds/widget_video.h"

#include <random>

namespace Mirath::UIEngine {
namespace {

using namespace std::chrono_literals;
using namespace zel_testing;

constexpr Pixel red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};

// Hands each draw call to the painter, which fills the bitmap from its current pattern and keeps a
// list of the drawings. Tests change the pattern directly, but nothing reaches the screen until
// the canvas is invalidated.
struct Canvas : WidgetBitmap {
    explicit Canvas(const Vector2f& size) : WidgetBitmap(size, CanvasFormat::RGBA8888) { setSize(size); }

    void onDraw(jobject bitmap) override {
        painter.onRedraw(static_cast<WidgetLayerBitmap*>(getRootLayer().get()), bitmap);
    }

    CanvasPainter painter{flat(red)};
};

TEST(WidgetKinds, ACanvasDrawsWhatIsInvalidWhileItHasAParent) {
    using Drawings = std::vector<CanvasPainter::Drawing>;
    WidgetStage stage;
    const auto canvas = addChild<Canvas>(*stage.screen, {10, 10}, {40, 30});
    EXPECT_EQ(stage.draw().at(20, 20), red);
    canvas->painter.pattern = flat(green);
    // The rectangle is given by its edges in the canvas's own coordinates. With the canvas at 10,
    // 10 it covers screen pixels 20 to 25, so 22 turns green while 26 keeps the old red.
    canvas->invalidate({10, 10, 15, 15});
    const Picture patched = stage.draw();
    EXPECT_EQ(std::pair(patched.at(22, 22), patched.at(26, 22)), std::pair(green, red));
    // The exchange also empties the list, so the check after the removal sees only later drawings.
    // The journal holds width and height: edges 10 to 15 become a size of 5 by 5.
    EXPECT_EQ(std::exchange(canvas->painter.drawings, {}),
              (Drawings{{true, 0, 0, 40, 30}, {false, 10, 10, 5, 5}}));

    stage.screen->removeWidget(canvas);
    canvas->painter.pattern = flat(blue);
    // Without a parent the invalidation draws nothing, yet it isn't lost: once the canvas is added
    // again, the blue pattern shows up with no further call.
    canvas->invalidate();
    stage.waitUntilDrawn();
    EXPECT_EQ(canvas->painter.drawings, Drawings());
    stage.screen->addWidget(canvas);
    EXPECT_EQ(stage.draw().at(40, 30), blue);
    EXPECT_EQ(refusalOf([&] { canvas->onRedraw(nullptr, nullptr); }), "Can`t redraw not own layer");
}

TEST(WidgetKinds, AnImageShowsItsPictureAndAVideoItsNewestFrame) {
    // Declared before the stage and the player, so it is destroyed after both; the widget is given
    // only its address.
    ColorVideo video(red);
    WidgetStage stage;
    const auto image =
        addChild<WidgetImage>(*stage.screen, {0, 0}, {40, 40}, paintImage(4, 4, flat({255, 255, 0, 255})));
    const SmartPtr<WidgetVideo> player(new WidgetVideo({40, 40}, &video));
    player->setPosition(Vector2f(50, 0));
    stage.screen->addWidget(player);
    stage.screen->invalidate();
    const Picture before = stage.draw();
    EXPECT_EQ(std::pair(before.at(35, 35), before.at(55, 35)), std::pair(Pixel{255, 255, 0, 255}, red));

    // The colour multiplies the picture: yellow (255, 255, 0) times cyan (0, 255, 255) leaves only
    // green.
    image->setColor(Image::Color(0xFF00FFFF));
    video.color = blue;
    // One invalid pixel is enough to bring in the whole new frame: the pixel checked at 55, 35 is
    // 5, 35 within the player, far outside the rectangle.
    player->invalidate({0, 0, 1, 1});
    const Picture after = stage.draw();
    EXPECT_EQ(std::pair(after.at(35, 35), after.at(55, 35)), std::pair(green, blue));
}

struct AnimationCounts : Widget::WidgetAnimationStateListener {
    void onStarted(const SmartPtr<Widget>& /*widget*/) override { ++started; }
    void onFinished(const SmartPtr<Widget>& /*widget*/) override { ++finished; }

    int started = 0;
    int finished = 0;
};

// The position has to change between begin and end, as that is what makes the transaction animate
// it over the given time.
void glide(Widget& widget, const Vector2f& to, int milliseconds) {
    Animations::AnimationTransaction transaction;
    transaction.setDuration(Duration::fromMilliseconds(milliseconds));
    transaction.begin();
    widget.setPosition(to);
    transaction.end();
}

TEST(WidgetKinds, AListenerThatWasSetBeforeTheAttachmentHearsOfAnimations) {
    AnimationCounts counts;
    WidgetStage stage;
    const SmartPtr<Widget> widget(new WidgetImage(Image::Color(0xFFFF0000), {10, 10}));
    widget->setWidgetAnimationListener(&counts);
    stage.screen->addWidget(widget);
    stage.waitUntilDrawn();
    glide(*widget, {50, 50}, 20);
    EXPECT_TRUE(stage.vm.runUntil([&] { return counts.finished == 1; }));
    EXPECT_EQ(counts.started, 1);
}

TEST(WidgetThreads, AnimatedWidgetsMoveAndEndWhileFramesAreDrawnAndThenTheSurfaceEnds) {
    AnimationCounts counts;
    ColorVideo video(red);
    WidgetStage stage;
    const SmartPtr<Widget> parents[] = {stage.screen, addChild(*stage.screen, {}, {100, 100}),
                                        stage.surface->getDefaultScreen()};
    const std::function<Widget*()> kinds[] = {[] {
                                                  return new Widget({20, 20});
                                              },
                                              [] {
                                                  return new WidgetImage(Image::Color(0xFF00FF00), {20, 20});
                                              },
                                              [] {
                                                  return new Canvas({20, 20});
                                              },
                                              [&] {
                                                  return new WidgetVideo({20, 20}, &video);
                                              }};
    std::mt19937 random(2);
    Widget::Widgets widgets(8);
    // Runs at least 400 rounds and goes on until 20 animations have finished. The cap inside turns
    // a run in which they never finish into a failure instead of an endless loop.
    for (int round = 0; round < 400 || counts.finished < 20; ++round) {
        ASSERT_LT(round, 50'000);
        const std::size_t index = random() % widgets.size();
        SmartPtr<Widget>& widget = widgets[index];
        // A filled slot is renewed in about one round of four. Its widget surely has a parent by
        // then, because each round ends with the widget added somewhere, so getParent can be used
        // unchecked.
        if (!widget || random() % 4 == 0) {
            if (widget)
                widget->getParent()->removeWidget(widget);
            widget.reset(kinds[index % 4]());
        }
        // A widget that already has a parent is added to another one without being removed first,
        // so moves between parents are covered too.
        if (widget->getParent() == nullptr || random() % 3 == 0)
            parents[random() % 3]->addWidget(widget);
        widget->setWidgetAnimationListener(random() % 8 != 0 ? &counts : nullptr);
        widget->invalidate();
        glide(*widget, {float(random() % 80), float(random() % 80)}, int(1 + random() % 10));
        // Glides last 1 to 10 ms but a round runs for only 1 ms, so widgets are often moved,
        // replaced or given a new glide in the middle of an earlier one.
        stage.vm.runFor(1ms);
    }

    // The field outlives the surface; its screen, which nobody else holds, ends with it.
    const auto field = addFocusable(*stage.addScreen({}, {100, 100}), {}, {100, 100});
    field->onEvent = [](const TouchEvent&) { return true; };
    field->setFocus();
    field->showCursor({2, 10}, {}, Image::Color(0xFF000000));
    EXPECT_TRUE(stage.surface->onTouchEvent(touch(down, 5, 5)));
    // An hour is far longer than the test, so these glides are still running when the surface is
    // reset.
    for (const SmartPtr<Widget>& widget : widgets)
        glide(*widget, {}, 3'600'000);
    stage.waitUntilDrawn();
    stage.surface.reset();
    EXPECT_TRUE(field->getParent() == nullptr && !field->isInFocus() && !field->hasSurface());
    EXPECT_EQ(field->getLayersCount(), 0U);
    // Lets the loop run on after the surface is gone, so that work still queued for it gets its
    // turn within the test.
    stage.vm.runFor(10ms);
}

} // namespace
} // namespace Mirath::UIEngine
