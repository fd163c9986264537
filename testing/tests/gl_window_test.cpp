/*
 * Checks that a test window shows what OpenGL ES drew, and that its surface follows EGL in buffer
 * age, preserved buffers, resizing and damage. The tests fill with flat colors and compare either
 * the back buffer, read with drawn(), or the picture shown by the last swap, read with
 * window().picture(). OpenGL ES counts rows from the bottom and pictures from the top, so expected
 * rows are flipped. Driver settings are set before the window they are meant for is created.
 */
#include "testing/gl_window.h"

#include <EGL/eglext.h>
#include <GLES3/gl3.h>

#include <thread>
#include <vector>

#include "platform/egl/driver_settings.h"

using platform::WindowArea;
using zel_testing::GlWindow;
using zel_testing::Picture;
using zel_testing::Pixel;
using zel_testing::samePicture;

namespace {

// UNDEFINED is what a back buffer of age 0 is expected to hold. No test draws it, so it can't be
// mistaken for drawn content.
constexpr Pixel red{255, 0, 0, 255}, GREEN{0, 255, 0, 255}, BLUE{0, 0, 255, 255}, UNDEFINED{255, 0, 255, 255};

void fill(const Pixel& color) {
    glClearColor(color[0] / 255.f, color[1] / 255.f, color[2] / 255.f, color[3] / 255.f);
    glClear(GL_COLOR_BUFFER_BIT);
}

// Counted from the bottom left corner, like everything in OpenGL ES.
void fill(const Pixel& color, int x, int y, int width, int height) {
    // The scissor also limits glClear. It is turned off again so that later fills cover the whole
    // window.
    glEnable(GL_SCISSOR_TEST);
    glScissor(x, y, width, height);
    fill(color);
    glDisable(GL_SCISSOR_TEST);
}

// Stays -1 if the query fails, which differs from 0, the age of a buffer with undefined content.
EGLint bufferAge() {
    EGLint age = -1;
    eglQuerySurface(eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW), EGL_BUFFER_AGE_EXT, &age);
    return age;
}

} // namespace

TEST(GlWindow, showsWhatWasDrawnTheRightWayUp) {
    GlWindow window(20, 10);
    fill(BLUE);
    fill(red, 0, 0, 5, 2);
    Picture expected(20, 10, BLUE);
    // The red area covers rows 0 and 1 from the bottom, which are rows 9 and 8 of a picture 10
    // high.
    for (int x = 0; x < 5; ++x) {
        expected.set(x, 8, red);
        expected.set(x, 9, red);
    }
    EXPECT_TRUE(samePicture(expected, window.drawn()));
    window.swap();
    EXPECT_TRUE(samePicture(expected, window.window().picture()));
}

TEST(GlWindow, givesBackBuffersOfTheWantedAge) {
    for (const int age : {0, 1, 2, 3}) {
        platform::DriverSettings settings;
        settings.bufferAge = age;
        platform::setDriverSettings(settings);
        GlWindow window(8, 8);
        const Pixel colors[] = {red, GREEN, BLUE, red, GREEN, BLUE};
        for (int frame = 0; frame < 6; ++frame) {
            // With age 2, frames 0 and 1 have no frame old enough and report 0; frame 3 gets back
            // the buffer of frame 1, GREEN. Any three frames in a row differ in color, so a buffer
            // of the wrong age shows.
            const int known = age > 0 && frame >= age ? age : 0;
            EXPECT_EQ(bufferAge(), known);
            EXPECT_TRUE(samePicture(Picture(8, 8, known ? colors[frame - known] : UNDEFINED), window.drawn()))
                << "age " << age << ", frame " << frame;
            fill(colors[frame]);
            window.swap();
        }
    }
}

TEST(GlWindow, keepsPreservedBackBuffersAndFollowsTheWindowsSize) {
    GlWindow window(8, 8);
    const EGLDisplay display = eglGetCurrentDisplay();
    const EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
    ASSERT_TRUE(eglSurfaceAttrib(display, surface, EGL_SWAP_BEHAVIOR, EGL_BUFFER_PRESERVED));
    fill(GREEN);
    window.swap();
    EXPECT_EQ(bufferAge(), 1);
    EXPECT_TRUE(samePicture(Picture(8, 8, GREEN), window.drawn()));

    // The new size takes effect at the next swap. That buffer starts undefined although the
    // surface preserves its content.
    window.window()->setSize(12, 4);
    window.swap();
    EXPECT_EQ(bufferAge(), 0);
    EXPECT_TRUE(samePicture(Picture(12, 4, UNDEFINED), window.drawn()));
    fill(BLUE);
    window.swap();
    EXPECT_TRUE(samePicture(Picture(12, 4, BLUE), window.window().picture()));
}

TEST(GlWindow, showsOnlyTheDeclaredDamage) {
    GlWindow window(8, 8);
    const EGLDisplay display = eglGetCurrentDisplay();
    const EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
    const auto swapWithDamage = reinterpret_cast<PFNEGLSWAPBUFFERSWITHDAMAGEKHRPROC>(
        eglGetProcAddress("eglSwapBuffersWithDamageKHR"));
    ASSERT_TRUE(swapWithDamage);
    fill(BLUE);
    window.swap();
    fill(red);
    // Left, bottom, width and height. Counted from the top, the area begins at row 8 - 0 - 3 = 5.
    EGLint bottomLeft[] = {0, 0, 2, 3};
    ASSERT_TRUE(swapWithDamage(display, surface, bottomLeft, 1));

    const platform::WindowFrame frame = window.window()->lastFrame();
    EXPECT_EQ(frame.damage, (WindowArea{0, 5, 2, 3}));
    // The whole back buffer was red, but only columns 0 to 1 of rows 5 to 7 may change. The two
    // BLUE pixels lie just above and just right of that area.
    const Picture shown = window.window().picture();
    EXPECT_EQ(shown.at(0, 7), red);
    EXPECT_EQ(shown.at(0, 4), BLUE);
    EXPECT_EQ(shown.at(2, 7), BLUE);
}

TEST(GlWindowThreads, drawIntoTheirOwnWindows) {
    // Each jthread joins when the vector is destroyed, so the checks inside the threads finish
    // before the test ends.
    std::vector<std::jthread> threads;
    for (const Pixel& color : {red, GREEN, BLUE}) {
        threads.emplace_back([color] {
            GlWindow window(16, 16);
            for (int frame = 0; frame < 20; ++frame) {
                fill(color);
                window.swap();
            }
            EXPECT_TRUE(samePicture(Picture(16, 16, color), window.window().picture()));
        });
    }
}
