/*
 * Draws the overlay that marks the dirty rectangle and checks both its pixels and the lines it
 * logs. The fixture switches on debug logging for the overlay's text, and show() sets the
 * rectangle on the render, draws the overlay alone and returns the captured text. The overlay
 * keeps a running average between calls, so the steps of the first test depend on their order. The
 * second test lets the scene draw the overlay itself and looks at the GL state left behind.
 */
#include "core/logging/appender_android.h"
#include "core/logging/logging.h"
#include "platform/log/log_capture.h"
#include "renderer/damage/dirty_rect_overlay.h"
#include "renderer/tests/quad_scene.h"

#include <gtest/gtest.h>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;
using Mirath::Logging::Logging;

namespace {

class DirtyRectOverlayTest : public testing::Test {
protected:
    DirtyRectOverlayTest() {
        appenders.push_back(
            Mirath::System::SmartPtr<Mirath::Logging::Appender>(new Mirath::Logging::AppenderAndroid));
        scene.draw();
        Logging::setDebugInfoEnabled(true);
    }
    // The appender list belongs to the global root module, so whatever is left in it would reach
    // the tests that follow.
    ~DirtyRectOverlayTest() override {
        Logging::setDebugInfoEnabled(false);
        appenders.clear();
    }

    // What it logs, in a row.
    std::string show(const DirtyRect& rect, bool full = false) {
        scene.render.dirtyRect = rect;
        scene.render.dirtyRectFull = full;
        const platform::LogCapture log;
        overlay.draw(QuadScene::width, QuadScene::height);
        std::string text;
        // Cuts off all up to the first " - " and ends each record with a bar: "x - Dirty rect:
        // empty" becomes "Dirty rect: empty|".
        for (const platform::LogRecord& record : log.records())
            text += record.text.substr(record.text.find(" - ") + 3) + "|";
        return text;
    }

    Mirath::Logging::Module::Appenders& appenders = Logging::getInstance().getRootModule().getAppenders();
    QuadScene scene;
    DirtyRectOverlay overlay{scene.render};
};

} // namespace

TEST_F(DirtyRectOverlayTest, marksWhatWasDrawnAgain) {
    constexpr Pixel magenta{255, 0, 255, 255};
    // 40 by 48 pixels of 256 by 192, from the top left.
    const std::string first = show({100, 20, 140, 68});
    EXPECT_NE(first.find("Dirty rect: 100,20-140,68|"), std::string::npos) << first;
    // 40 * 48 = 1920 of 256 * 192 = 49152 pixels, which is 3.90625%.
    EXPECT_NE(first.find("(now: 3.90625% avg:3.90625%)"), std::string::npos) << first;
    // The centre of the rectangle is (120, 44); at() counts rows from the other end, hence 192 -
    // 44 = 148.
    EXPECT_EQ(QuadScene::at(120, QuadScene::height - 44), magenta); // the diagonals cross
    EXPECT_EQ(QuadScene::at(128, 96), white);

    scene.draw();
    // Left equals right and top equals bottom, so nothing is dirty. The average is now (3.90625 +
    // 0) / 2 = 1.953125, printed with six digits.
    const std::string second = show({0, 192, 0, 192});
    EXPECT_NE(second.find("Dirty rect: empty|"), std::string::npos) << second;
    EXPECT_NE(second.find("(now: 0% avg:1.95312%)"), std::string::npos) << second;
    EXPECT_EQ(QuadScene::at(128, 96), green);
    EXPECT_EQ(QuadScene::at(20, 20), white);

    const std::string third = show({0, 0, 256, 192}, true);
    EXPECT_NE(third.find("Dirty rect: 0,0-256,192| [FULL]|"), std::string::npos) << third;
    EXPECT_EQ(QuadScene::at(128, 96), red);
    // A quarter of the way along both sides, so on a diagonal of the full window.
    EXPECT_EQ(QuadScene::at(64, 48), red);
}

TEST_F(DirtyRectOverlayTest, changesNothingForWhatIsDrawnNext) {
    const SmartPtr<Quad> quad = scene.addQuad(blue, 10, 10, 20, 20);
    scene.render.dirtyRectVisualization = true;
    scene.render.partialUpdateEnabled = true;
    scene.settle();
    quad->setColor(red);
    scene.draw();
    EXPECT_EQ(QuadScene::at(12, 22), red);

    // Width 1 and no scissor test are GL's initial values.
    GLfloat width = 0;
    glGetFloatv(GL_LINE_WIDTH, &width);
    EXPECT_EQ(width, 1);
    EXPECT_FALSE(glIsEnabled(GL_SCISSOR_TEST));
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}
