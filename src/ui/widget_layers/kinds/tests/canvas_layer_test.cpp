/*
 * Runs a bitmap widget layer in a test window and checks which parts its redraw listener is asked
 * for, what is uploaded and which pixels appear. The fixture joins a recording painter with a 40 x
 * 30 canvas in the window's corner; drawings() gives the requests since the last call and shown()
 * the resulting pixels. A new canvas is dirty all over, so many tests call drawings() first to get
 * that full redraw out of the way. They then invalidate, hide, detach or reshape the canvas and
 * expect neither lost nor needless drawing.
 */
#include "core/logging/logging.h"
#include "platform/gles/call_capture.h"
#include "platform/log/log_capture.h"
#include "testing/engine/layer_contents.h"
#include "testing/engine/layer_window.h"
#include "testing/engine/refusal.h"
#include "testing/gl_library.h"

#include <cmath>
#include <random>

namespace zel_testing {

// GoogleTest finds this by argument-dependent lookup and uses it in failure messages, so it stands
// outside the unnamed namespace.
void PrintTo(const CanvasPainter::Drawing& d, std::ostream* out) {
    *out << (d.full ? "all " : "patch ") << d.width << " x " << d.height << " at " << d.x << ", " << d.y;
}

namespace {

using namespace Mirath::UIEngine;
using Mirath::Math::Rectangle;
using Mirath::System::refusalOf;
using Drawings = std::vector<CanvasPainter::Drawing>;

constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel blue{0, 0, 255, 255};

class CanvasLayer : public testing::Test {
protected:
    CanvasLayer() { canvas->setRedrawListener(&painter); }

    // What the listener was asked for since the last call, with the next frame.
    Drawings drawings() {
        // The exchange leaves the painter's list empty, so the next call answers only for what
        // comes after this one.
        stage.waitUntilDrawn();
        return std::exchange(painter.drawings, {});
    }

    // The layer's own pixels.
    Picture shown() {
        const Picture window = stage.draw();
        Picture part(40, 30);
        for (int y = 0; y < part.height; ++y) {
            for (int x = 0; x < part.width; ++x)
                part.set(x, y, window.at(x, y));
        }
        return part;
    }

    static inline const Drawings whole{{true, 0, 0, 40, 30}};
    const RecordingLibrary recording;
    // Declared before the stage and the canvas, and so destroyed after them: the canvas holds a
    // plain pointer to this listener.
    CanvasPainter painter{flat(red)};
    LayerWindow stage;
    SmartPtr<WidgetLayerBitmap> canvas =
        stage.add<WidgetLayerBitmap>({0, 0}, {40, 30}, nullptr, CanvasFormat::RGBA8888);
};

class CanvasAtScale : public CanvasLayer, public testing::WithParamInterface<float> {};

// Makes random changes to a document, lets the canvas follow them with patches, then compares the
// result with one full redraw of the same document. A patch that is too small, misplaced or
// forgotten leaves old pixels behind and shows up as a difference.
TEST_P(CanvasAtScale, PatchesAddUpToOneFullRedraw) {
    const float scale = GetParam();
    canvas->setCanvasScale({scale, scale});
    canvas->setSize({31.5F, 27});
    canvas->setScale(Vector2f(2, 2)); // every pixel of the picture is seen
    // A fixed seed, so that a failing round can be repeated.
    std::mt19937 random(5);
    const auto between = [&](float low, float high) {
        return std::uniform_real_distribution(low, high)(random);
    };

    // The application's document: a new rectangle changes every pixel that it touches.
    Picture document(64, 64, red);
    painter.pattern = [&](int x, int y) { return document.at(x, y); };
    const auto change = [&] {
        // Corners may lie outside the layer on any side, so rectangles are also clipped or missed
        // altogether. The sides are at least 0.05 long, because an empty rectangle would be
        // refused.
        const Vector2f corner(between(-8, 36), between(-8, 32));
        const Rectangle r{corner.x, corner.y, corner.x + between(0.05F, 7), corner.y + between(0.05F, 7)};
        const Pixel color{uint8_t(random()), uint8_t(random()), uint8_t(random()), 255};
        for (int y = 0; y < 64; ++y) {
            for (int x = 0; x < 64; ++x) {
                // Pixel x covers x to x + 1 and changes if it overlaps the scaled rectangle at
                // all. With a scale of 2, a left edge of 1.2 lies at 2.4, so pixel 2 is the first
                // to change.
                if (x + 1 > r.left * scale && x < r.right * scale && y + 1 > r.top * scale &&
                    y < r.bottom * scale)
                    document.set(x, y, color);
            }
        }
        canvas->invalidate(r);
    };
    // The number of coming drawings during which the document changes once more. Such a change
    // arrives when the listener has already painted, so the canvas must keep it for another redraw
    // instead of clearing it with the finished one.
    int withinRedraw = 0;
    painter.afterDrawing = [&] {
        if (withinRedraw > 0 && withinRedraw-- > 0)
            change();
    };
    const auto setVisible = [&](bool visible) { // not by the setter, which would redraw all
        canvas->setProperty("QEVisibility", makeProperty(visible));
    };

    for (int round = 0; round < 10; ++round) {
        // The canvas is dirty all over here, at first because it is new and later through the
        // invalidate() that ends a round. This full redraw gets a change from within, and is then
        // forgotten so that only patches are counted.
        withinRedraw = 1;
        stage.waitUntilDrawn();
        painter.drawings.clear();
        for (int step = 0; step < 20; ++step) {
            // Turn 0 changes the document within two drawings, 1 while the layer is detached, 2
            // while it is hidden. Turn 3 does not wait, so its change joins that of the next step.
            // The other two are plain changes.
            const auto turn = random() % 6;
            withinRedraw = turn == 0 ? 2 : withinRedraw;
            if (turn == 1)
                stage.root().removeLayer(canvas);
            if (turn == 2)
                setVisible(false);
            change();
            if (turn != 3)
                stage.waitUntilDrawn();
            if (turn == 1)
                stage.root().addLayer(canvas);
            if (turn == 2)
                setVisible(true);
        }
        // From here on the document must stand still, or the two pictures compared below would
        // show different states of it.
        withinRedraw = 0;
        const Picture patched = stage.draw();
        EXPECT_FALSE(painter.drawings.empty());
        // Without this check, a canvas that redrew everything each time would pass the comparison
        // too.
        EXPECT_TRUE(std::ranges::none_of(painter.drawings, &CanvasPainter::Drawing::full));
        canvas->invalidate();
        ASSERT_TRUE(samePicture(stage.draw(), patched)) << round;
        canvas->invalidate(); // the next round changes the document inside a full redraw
    }
}

// With 1.5, the edges of whole layer pixels can fall in the middle of picture pixels.
INSTANTIATE_TEST_SUITE_P(Scales, CanvasAtScale, testing::Values(1.0F, 1.5F, 2.0F));

TEST_F(CanvasLayer, DrawsAndUploadsOnlyTheBoxOfWhatIsDirty) {
    canvas->invalidate({5, 5, 5, 5}); // not looked at while all is dirty
    EXPECT_EQ(drawings(), whole);
    // Setting the scale and visibility that it already has must not cause a redraw.
    canvas->setCanvasScale({1, 1});
    canvas->setVisibility(true);
    // Both rectangles miss the layer. The first starts at its right edge and is clipped to the
    // columns 40 to 40, the second ends left of column 0.
    canvas->invalidate({40, 0, 50, 10});
    canvas->invalidate({-9, -9, -1, 5});
    EXPECT_EQ(drawings(), Drawings());
    canvas->setCanvasScale({1.5F, 2});
    EXPECT_EQ(drawings(), (Drawings{{true, 0, 0, 60, 60}}));

    // Started only after the full redraw, so that its upload is not among the calls.
    platform::GlCallCapture capture;
    canvas->invalidate({1, 2, 2, 3});
    EXPECT_EQ(drawings(), (Drawings{{false, 1, 4, 2, 2}}));
    canvas->invalidate({10.5F, 20, 11, 21});
    canvas->invalidate({30, 25, INFINITY, 1e30F});
    // The two rectangles become the boxes 10, 20 to 11, 21 and 30, 25 to 40, 30, the infinite and
    // huge ends being cut at the layer. Their union 10, 20 to 40, 30 is scaled by 1.5 and 2 to 15,
    // 40 to 60, 60, which is 45 x 20 pixels.
    EXPECT_EQ(drawings(), (Drawings{{false, 15, 40, 45, 20}}));
    Drawings uploads;
    for (const platform::GlCall& call : capture.take()) {
        // Arguments 2 to 5 of glTexSubImage2D are the offsets and the size. In glTexImage2D they
        // mean something else, but its mere presence already fails the comparison through the
        // first field.
        const auto number = [&](std::size_t index) { return int(call.arguments[index].number); };
        if (call.is("glTexImage2D") || call.is("glTexSubImage2D"))
            uploads.push_back({call.is("glTexImage2D"), number(2), number(3), number(4), number(5)});
    }
    EXPECT_EQ(uploads, (Drawings{{false, 1, 4, 2, 2}, {false, 15, 40, 45, 20}}));
}

TEST_F(CanvasLayer, RedrawsAllAfterEachChangeOfItsPicturesShape) {
    const std::function<void()> changes[] = {
        [&] { canvas->setFormat(canvas->getFormat()); },
        [&] {
            canvas->setSize({40, 30});
        },
        [&] { canvas->getProperty("QESize")->notifyListeners(); },
        [&] { canvas->setProperty("QESize", makeProperty(Vector2f(40.9F, 30))); },
        [&] {
            canvas->setVisibility(false);
            canvas->setVisibility(true);
        },
    };
    drawings();
    for (const auto& change : changes) {
        // Some partial dirt comes first, to see that the change widens it to the whole picture.
        canvas->invalidate({1, 1, 2, 2});
        change();
        EXPECT_EQ(drawings(), whole) << &change - changes;
    }
}

// Premultiplied colour is added to what the background keeps. With alpha 128, the green of 200
// keeps 127/255 and becomes 100, while red stays 132. Opacity 0.5 halves red to 66 and the
// coverage to about a quarter, leaving 150 of the green. RGB565 has no alpha and covers fully, and
// BGRA8888 shows the painter's red as blue.
TEST_F(CanvasLayer, BlendsPremultipliedPixelsOfEachFormat) {
    stage.surface->getDefaultCamera()->setClearColor(Mirath::Image::Color(0xFF00C800));
    painter.pattern = flat({132, 0, 0, 128});
    const struct {
        uint32_t format;
        float opacity;
        Pixel expected;
    } cases[] = {
        {CanvasFormat::RGB565, 1, {132, 0, 0, 255}},     {CanvasFormat::RGBA8888, 1, {132, 100, 0, 255}},
        {CanvasFormat::BGRA8888, 1, {0, 100, 132, 255}}, {CanvasFormat::RGBA8888, 0.5F, {66, 150, 0, 255}},
        {CanvasFormat::RGB565, 0.5F, {66, 100, 0, 255}},
    };
    for (const auto& c : cases) {
        canvas->setOpacity(c.opacity);
        stage.waitUntilDrawn();
        canvas->setFormat(c.format);
        stage.waitUntilDrawn();
        // A patch on top of the full redraw, so that both ways of filling the picture are seen in
        // each format.
        canvas->invalidate({3, 3, 8, 9});
        EXPECT_TRUE(samePicture(Picture(40, 30, c.expected), shown(), 1)) << &c - cases;
    }
}

TEST_F(CanvasLayer, KeepsPictureAndDirtWhileNobodyDraws) {
    drawings();
    painter.pattern = flat(green);
    painter.listening = false;
    canvas->invalidate();
    EXPECT_EQ(shown(), Picture(40, 30, red));
    EXPECT_EQ(canvas->getBackBufferWidth(), 0xFFFFFFFF);
    painter.listening = true;
    EXPECT_EQ(drawings(), Drawings());
    // Listening again does not cause a drawing by itself. One small rectangle does, and the whole
    // picture turns green, because the earlier full invalidation was kept.
    canvas->invalidate({1, 1, 2, 2});
    EXPECT_EQ(shown(), Picture(40, 30, green));
}

TEST_F(CanvasLayer, CatchesUpWhenItIsSeenAgain) {
    const Drawings patch{{false, 1, 1, 1, 1}};
    drawings();
    stage.root().removeLayer(canvas);
    canvas->invalidate({1, 1, 2, 2});
    EXPECT_EQ(drawings(), Drawings());
    stage.root().addLayer(canvas);
    EXPECT_EQ(drawings(), patch);

    canvas->setVisibility(false);
    canvas->invalidate({1, 1, 2, 2});
    EXPECT_EQ(drawings(), Drawings());
    // Set through the property, as the setter would redraw all and hide whether the small patch
    // had been remembered.
    canvas->setProperty("QEVisibility", makeProperty(true));
    EXPECT_EQ(drawings(), patch);
}

TEST_F(CanvasLayer, ShowsNothingOfADrawingThatThrew) {
    canvas->setBackBufferMode(0);
    drawings();
    painter.pattern = flat(green);
    painter.afterDrawing = [] { throw Exception("from the listener"); };
    canvas->invalidate({0, 0, 39, 30});
    EXPECT_EQ(refusalOf([&] { canvas->redraw(); }), "from the listener");
    EXPECT_EQ(shown(), Picture(40, 30, red));
    painter.afterDrawing = {};
    // The failed drawing left 39 columns dirty. Joined with this pixel in the last column, the box
    // spans the whole picture, so green everywhere shows that nothing was forgotten.
    canvas->invalidate({39, 0, 40, 1});
    EXPECT_EQ(shown(), Picture(40, 30, green));
}

TEST_F(CanvasLayer, LosesNoDrawingWhateverComesBetweenItAndTheFrame) {
    canvas->redraw();
    // The first drawing has not been on screen yet when a patch follows it. The pixels outside the
    // patch must still arrive.
    canvas->invalidate({1, 1, 2, 2});
    EXPECT_EQ(shown(), Picture(40, 30, red)) << "a second redraw";

    painter.pattern = flat(green);
    painter.afterDrawing = [&] {
        // Only the first drawing finds green here; it switches to blue and forces a
        // synchronization from inside the listener. Later drawings find blue and return, which
        // ends the recursion.
        if (std::exchange(painter.pattern, flat(blue))(0, 0) != green)
            return;
        canvas->invalidate();
        stage.surface->forceSynchronization();
    };
    canvas->invalidate();
    stage.waitUntilDrawn();
    EXPECT_EQ(shown(), Picture(40, 30, blue)) << "a synchronisation from within the listener";
}

TEST_F(CanvasLayer, KeepsItsBitmapOnlyWhenAskedTo) {
    drawings();
    EXPECT_EQ(std::pair(canvas->getBackBufferFormat(), canvas->getBackBufferDataType()), std::pair(12U, 8U));
    canvas->setBackBufferMode(0);
    canvas->invalidate();
    drawings();
    EXPECT_EQ(std::pair(canvas->getBackBufferWidth(), canvas->getBackBufferHeight()), std::pair(40U, 30U));

    // The comma makes the canvas dirty before its buffer is fetched: the buffer still holds the
    // last drawing and is not redrawn for the caller.
    auto* const pixels = (canvas->invalidate(), static_cast<Pixel*>(canvas->getBackBuffer()));
    EXPECT_EQ(pixels[0], red) << "the last drawing";
    // Without a listener nobody paints over the pixels that are written by hand. Rows are filled
    // by the stride, which need not equal 40 pixels.
    canvas->setRedrawListener(nullptr);
    fillRows(pixels, canvas->getBackBufferStride(), 40, 30, flat(blue));
    canvas->unlockBackBuffer();
    EXPECT_EQ(shown(), Picture(40, 30, blue));
}

TEST_F(CanvasLayer, TakesWhatWasDrawnBeforeItHadASurfaceUnlessThatIsStale) {
    stage.root().removeLayer(canvas);
    for (const bool stale : {false, true}) {
        const SmartPtr<WidgetLayer> page(new WidgetLayer);
        canvas.reset(new WidgetLayerBitmap(CanvasFormat::RGBA8888));
        canvas->setSize({40, 30});
        canvas->setRedrawListener(&painter);
        page->addLayer(canvas);
        EXPECT_EQ(refusalOf([&] { canvas->redraw(); }), "No GlueLogic is set for the layer");
        painter.pattern = flat(green);
        page->redrawIfDetached();
        EXPECT_EQ(std::exchange(painter.drawings, {}), whole);

        // Blue from now on, so that the colour tells which drawing is shown: green is the one made
        // while detached, blue a new one. A single stale pixel is enough to have everything drawn
        // anew.
        painter.pattern = flat(blue);
        if (stale)
            canvas->invalidate({1, 1, 2, 2});
        stage.root().addLayer(page);
        EXPECT_EQ(shown(), Picture(40, 30, stale ? blue : green));
    }
}

TEST_F(CanvasLayer, RefusesBadInputAndStaysClean) {
    const std::string badRectangle =
        "WidgetLayerBitmap, invalidate rectangle error, - Rectangle width and height must be > 0";
    const std::string badSize = "Widget scaled size (canvasScale * size) must be greater or equal 0.0f";
    // The first redraw must be over, since rectangles are not checked while all is dirty.
    drawings();
    for (const Rectangle& bad : {Rectangle{5, 5, 5, 9}, Rectangle{5, 9, 8, 5}, Rectangle{0, 0, NAN, 5}})
        EXPECT_EQ(refusalOf([&] { canvas->invalidate(bad); }), badRectangle);
    EXPECT_EQ(refusalOf([&] { canvas->setCanvasScale({1, -1}); }), badSize);
    EXPECT_EQ(canvas->getCanvasScale(), Vector2f(1, 1));
    EXPECT_EQ(canvas->getInvalidationMask(), 0U);
    EXPECT_EQ(refusalOf([&] { canvas->setSize({-1, 30}); }), badSize);
    EXPECT_EQ(drawings(), Drawings());
}

TEST_F(CanvasLayer, LogsAPictureThatCannotBeAndRecovers) {
    Mirath::Logging::Logging::setDebugInfoEnabled(true);
    Mirath::Logging::Logging::getInstance().setPriority(Mirath::Logging::Priority::Debug);
    const std::string tooLarge = "Widget`s on bitmap size exceeds maxWidgetResolution limit";
    const struct {
        uint32_t format;
        Vector2f size;
        float scale;
        std::string complaint; // none for a picture of one pixel
    } cases[] = {
        {3, {40, 30}, 1, "WidgetLayerBitmap::getBackBuffer() Unknown image format"},
        {0, {float(stage.surface->getMaxTextureSize() + 1), 1}, 1, tooLarge},
        {0, {1, INFINITY}, 1, tooLarge},
        {0, {40, 30}, 1e30F, tooLarge},
        {0, {0, 0}, 1, ""},
        {0, {NAN, NAN}, 1, ""},
        {0, {40, 30}, NAN, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const platform::LogCapture log;
        canvas->setFormat(c.format);
        canvas->setSize(c.size);
        canvas->setCanvasScale({c.scale, c.scale});
        EXPECT_EQ(drawings(), (c.complaint.empty() ? Drawings{{true, 0, 0, 1, 1}} : Drawings()));
        // For an empty complaint the second search matches any text, so the check then demands
        // that no redraw error was logged at all.
        EXPECT_EQ(std::ranges::any_of(log.records(),
                                      [&](const auto& record) {
                                          return record.text.find("Redraw error: ") != std::string::npos &&
                                                 record.text.find(c.complaint) != std::string::npos;
                                      }),
                  !c.complaint.empty());
        canvas->invalidate({1, 1, 2, 2});
        EXPECT_EQ(drawings(), Drawings());
    }
    // The last case left a valid format and size, so a valid scale is all that is needed to
    // recover.
    canvas->setCanvasScale({1, 1});
    EXPECT_EQ(shown(), Picture(40, 30, red));
}

// The canvas gets time to want a redraw while its surface has no native window, and must still be
// drawn once the window comes, with a render thread and without.
TEST(CanvasBeforeContext, IsDrawnWhenTheContextComes) {
    for (const bool renderThread : {true, false}) {
        CanvasPainter painter(flat(red));
        LayerWindow stage;
        stage.surface->destroy();
        stage.surface.reset(new LayersSurface({64, 64}, renderThread, 2, 0));
        stage.add<WidgetLayerBitmap>({0, 0}, {8, 8}, nullptr, 0)->setRedrawListener(&painter);
        stage.vm.runFor(std::chrono::milliseconds(30));
        attachToNativeWindow(stage.surface, stage.window.share(), {});
        stage.surface->setSize({64, 64});
        EXPECT_EQ(stage.draw().at(4, 4), red);
    }
}

} // namespace
} // namespace zel_testing
