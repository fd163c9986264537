/*
 * Drives contexts on native test windows and on offscreen surfaces, then compares what reached the
 * window with expected pictures, texture names and error texts. Most tests follow one path: bind a
 * context, fill, swap, read the window's picture back. A binding made with makeCurrent is given
 * back by makeDefaultCurrent, and several tests check what is bound afterwards. Driver settings
 * have to be changed before the context that should feel them is made, since they stand in for
 * what the platform offers or refuses.
 */
#include "platform/egl/driver_settings.h"
#include "platform/log/log_capture.h"
#include "renderer/context/context_android_opengles2.h"
#include "renderer/context/graphics_engine_manager.h"
#include "renderer/context/offscreen_context_android_opengles2.h"
#include "renderer/gl_loader/gl.h"
#include "renderer/tests/fill.h"
#include "testing/engine/refusal.h"
#include "testing/gl_window.h"

#include <algorithm>
#include <thread>

using namespace Mirath::GraphicsEngine;
using Mirath::System::refusalOf;
using zel_testing::NativeWindow;
using zel_testing::Picture;
using zel_testing::Pixel;

// Windows and contexts that are never released are found by the leak sanitizer.
namespace {

constexpr Pixel red{255, 0, 0, 255}, green{0, 255, 0, 255};

// The window is the base class, so it exists before share() is called for the context, and the
// context is destroyed before it.
struct WindowContext : NativeWindow {
    explicit WindowContext(int width = 8, int height = 8) : NativeWindow(width, height), context(share()) {
        context.init();
    }

    // Shows one frame and gives back the binding found on entry, so callers need not have anything
    // bound.
    void show(const Pixel& color) {
        context.makeCurrent();
        fill(color);
        context.swapBuffers();
        context.makeDefaultCurrent();
    }

    ContextAndroidOpenGLES2 context;
};

// Needs a current context. The bind matters: glGenTextures merely reserves a name, and glIsTexture
// denies a name that was never bound.
GLuint makeTexture() {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    return texture;
}

// Starts from default settings on each call, so changes made by an earlier call do not add up, and
// a callable that does nothing restores the defaults.
void changeSettings(auto change) {
    platform::DriverSettings settings;
    change(settings);
    platform::setDriverSettings(settings);
}

} // namespace

TEST(Context, outlivesTheOthersOfTheProcess) {
    WindowContext window;
    window.context.makeCurrent();
    {
        // Three further contexts, made in three different ways, end at the closing brace while the
        // first stays bound. None of them may take down what the whole process uses.
        WindowContext other;
        const std::unique_ptr<Context> offscreen(window.context.createOffscreenContext(1, 1));
        const std::unique_ptr<Context> shared(window.context.createShared());
    }
    ASSERT_TRUE(GraphicsEngineManager::getInstance().getGLInfo().isValid());
    fill(red); // still current
    window.context.swapBuffers();
    EXPECT_TRUE(samePicture(Picture(8, 8, red), window.picture()));
}

TEST(Context, keepsItsObjectsWithoutAWindow) {
    WindowContext window;
    window.context.makeCurrent();
    const GLuint texture = makeTexture();
    window.context.makeDefaultCurrent();

    // Without its surface the context reports itself invalid and has no width, yet it can still be
    // bound by force, and its textures live on.
    window.context.releaseWindowSurface();
    EXPECT_FALSE(window.context.isValid());
    EXPECT_EQ(window.context.getWidth(), 0);
    window.context.forceMakeCurrent();
    EXPECT_TRUE(glIsTexture(texture));
    window.context.makeDefaultCurrent();

    // The new window has another size than the first, so a width of 12 can only come from the new
    // one.
    const NativeWindow next(12, 4);
    window.context.setNativeWindow(next.share());
    EXPECT_EQ(window.context.getWidth(), 12);
    window.context.makeCurrent();
    EXPECT_TRUE(glIsTexture(texture));
    fill(green);
    window.context.swapBuffers();
    EXPECT_TRUE(samePicture(Picture(12, 4, green), next.picture()));
}

TEST(Context, letsItsWindowBeTakenWhileItIsCurrent) {
    WindowContext window;
    const NativeWindow other(8, 8);
    // The rows run in order on one context: the same window again, the same after a release,
    // another window, and back without a release. The last row expects red on a window that showed
    // green last, so an old frame cannot pass for the new one.
    const struct {
        bool releasesFirst;
        const NativeWindow& next;
        Pixel color;
    } cases[] = {{false, window, red}, {true, window, green}, {true, other, red}, {false, window, red}};
    for (const auto& [releasesFirst, next, color] : cases) {
        // The surface has to be bound when its window is replaced, as this is the case under test.
        window.context.makeCurrent();
        if (releasesFirst)
            window.context.releaseWindowSurface();
        window.context.setNativeWindow(next.share());
        window.show(color);
        // makeCurrent ran twice in this round, here and in show, but one makeDefaultCurrent is
        // enough to leave nothing bound.
        EXPECT_EQ(eglGetCurrentContext(), EGL_NO_CONTEXT);
        EXPECT_TRUE(samePicture(Picture(8, 8, color), next.picture()));
    }
}

// The platform lists the configurations with the most colours first.
TEST(Context, takesTheConfigurationThatWastesLeast) {
    const NativeWindow window(4, 4);
    ContextAndroidOpenGLES2 context(window.share());
    // Depth is a lower bound: 8 bits are asked for and 16 are found below. Red has to be exactly
    // 5, so taking the first configuration in the platform's list would not do.
    context.init({.redSize = 5, .greenSize = 5, .blueSize = 5, .alphaSize = 0, .depthSize = 8});
    context.makeCurrent();
    for (const auto& [name, expected] :
         {std::pair(GL_RED_BITS, 5), {GL_DEPTH_BITS, 16}, {GL_STENCIL_BITS, 0}}) {
        // No expected value is negative, so a query that fails and writes nothing is noticed.
        GLint bits = -1;
        glGetIntegerv(GLenum(name), &bits);
        EXPECT_EQ(bits, expected);
    }
    context.makeDefaultCurrent();
}

TEST(Context, givesBackTheBindingFromBeforeTheFrame) {
    WindowContext outer;
    WindowContext inner;
    outer.context.makeCurrent();
    inner.context.makeCurrent();
    // Binding again must not make the context remember itself as the one before: a single
    // makeDefaultCurrent still leads back to outer.
    inner.context.makeCurrent();
    EXPECT_EQ(eglGetCurrentContext(), inner.context.getNativeContext());
    inner.context.makeDefaultCurrent();
    EXPECT_EQ(eglGetCurrentContext(), outer.context.getNativeContext());
    outer.context.makeDefaultCurrent();
    EXPECT_EQ(eglGetCurrentContext(), EGL_NO_CONTEXT);
}

TEST(Context, drawsOnAfterTheWindowsSurfaceWasRecreated) {
    WindowContext window;
    {
        // What was bound before is gone by then.
        WindowContext earlier;
        earlier.context.makeCurrent();
        window.context.makeCurrent();
    }
    // The context learns of the new size when its surface is recreated; a height of 10 shows that
    // it did.
    window->setSize(6, 10);
    window.context.recreateSurface();
    EXPECT_EQ(window.context.getHeight(), 10);
    window.show(red);
    EXPECT_TRUE(samePicture(Picture(6, 10, red), window.picture()));
}

TEST(Context, sharesTexturesWithAllOthers) {
    WindowContext window;
    window.context.makeCurrent();
    const GLuint texture = makeTexture();
    // A new thread starts with no context bound, so each context has to be made current there
    // before it can be asked for the texture. Joining at once keeps the captured references alive.
    std::thread([&] {
        // The list is evaluated before the first round, so all three contexts exist before one is
        // bound. The cast gives its elements a common type.
        for (Context* const made :
             {window.context.createOffscreenContext(1, 1),
              static_cast<Context*>(window.context.createShared()), createOffscreen(1, 1, {}, nullptr)}) {
            const std::unique_ptr<Context> context(made);
            context->makeCurrent();
            EXPECT_TRUE(glIsTexture(texture));
            context->makeDefaultCurrent();
        }
    }).join();
}

TEST(Context, showsTheMixedSamplesOfEachPixel) {
    NativeWindow window(8, 8);
    ContextAndroidOpenGLES2 context(window.share());
    context.init({.sampleBuffers = 1, .samples = 4});
    context.makeCurrent();
    const GLuint program = glCreateProgram();
    const auto addShader = [program](GLenum type, const char* source) {
        const GLuint shader = glCreateShader(type);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    };
    addShader(GL_VERTEX_SHADER,
              "#version 300 es\nvoid main() {" // the half of the window below a diagonal
              "gl_Position = vec4(ivec2(gl_VertexID & 1, gl_VertexID >> 1) * 2 - 1, 0, 1); }");
    addShader(GL_FRAGMENT_SHADER, "#version 300 es\nout lowp vec4 color; void main() { color = vec4(1); }");
    glLinkProgram(program);
    glUseProgram(program);
    fill({0, 0, 0, 255});
    // Needs no vertex buffer: the ids 0, 1 and 2 become the corners (-1, -1), (1, -1) and (-1, 1),
    // which is the lower left half.
    glDrawArrays(GL_TRIANGLES, 0, 3);
    context.swapBuffers();
    const Picture picture = window.picture();
    // Rows count from the top, so (1, 6) lies well inside the triangle and (6, 1) well outside.
    EXPECT_EQ(picture.at(1, 6)[0], 255);
    EXPECT_EQ(picture.at(6, 1)[0], 0);
    // The diagonal cuts this pixel. With one to three of its four samples covered it gets about 64
    // to 191; without mixing it would be 0 or 255.
    EXPECT_NEAR(picture.at(4, 4)[0], 128, 64);
    context.makeDefaultCurrent();
}

TEST(Context, usesTheBufferAgeAndDamageOfThePlatform) {
    changeSettings([](platform::DriverSettings& settings) { settings.bufferAge = 1; });
    WindowContext window;
    window.context.makeCurrent();
    int age = -1;
    EXPECT_TRUE(window.context.age(age));
    // Age 0 means that the buffer's content is undefined, as before the first swap. Age 1 means
    // that it holds the previous frame.
    EXPECT_EQ(age, 0);
    fill(red);
    window.context.swapBuffers();
    EXPECT_TRUE(window.context.age(age));
    EXPECT_EQ(age, 1);

    EXPECT_TRUE(window.context.isDamageRegionSupported());
    EXPECT_TRUE(window.context.setDamageRegion(4, 1, 2, 3));
    fill(green);
    EXPECT_TRUE(window.context.swapBuffersWithDamage(4, 1, 2, 3));
    // The context takes rows from the top and the platform from the bottom: in a window 8 high, 8
    // - 1 - 3 = 4.
    EXPECT_EQ(window->lastFrame().damage, (platform::WindowArea{4, 4, 2, 3}));
    EXPECT_EQ(window->lastFrame().damageRegion, (platform::WindowArea{4, 4, 2, 3}));
    EXPECT_FALSE(window.context.setSurfaceUpdateRect(0, 0, 1, 1));
}

TEST(Context, doesWithoutWhatThePlatformLacks) {
    changeSettings([](platform::DriverSettings& settings) {
        settings.missing = {"EGL_EXT_buffer_age", "eglSetDamageRegionKHR", "eglSwapBuffersWithDamageKHR"};
        settings.preservesBackBuffer = false;
    });
    WindowContext window;
    window.context.makeCurrent();
    // An arbitrary value that has to survive, because a refused query must leave its argument
    // alone.
    int age = 7;
    EXPECT_FALSE(window.context.age(age));
    EXPECT_EQ(age, 7);
    EXPECT_FALSE(window.context.isDamageRegionSupported());
    EXPECT_FALSE(window.context.setDamageRegion(0, 0, 1, 1));
    EXPECT_FALSE(window.context.swapBuffersWithDamage(0, 0, 1, 1));
    // The refused swap must not have presented a frame; the caller still has to swap in the plain
    // way.
    EXPECT_EQ(window->lastFrame().number, 0U);
    EXPECT_FALSE(window.context.isBufferPreserveSupported());

    // With the defaults back, a new context does report preserved buffers, so the refusal above
    // came from the setting.
    changeSettings([](platform::DriverSettings&) {});
    EXPECT_TRUE(WindowContext().context.isBufferPreserveSupported());
}

TEST(Context, saysWhatFailedAndReleasesTheRest) {
    // Each row makes one EGL function fail and gives the message for either kind of context. The
    // text "nothing was thrown" marks functions whose failure that kind survives or never meets: a
    // window context needs no pbuffer, an offscreen one no window surface.
    constexpr struct {
        const char* function;
        const char* inWindow;
        const char* offscreen;
    } cases[] = {
        {"eglInitialize", "ContextAndroidOpenGLES2::init : eglInitialize failed.", "eglInitialize() failed"},
        {"eglChooseConfig", "ContextAndroidOpenGLES2::init : eglChooseConfig failed.",
         "eglChooseConfig() failed"},
        {"eglGetConfigAttrib", "ContextAndroidOpenGLES2::init: eglGetConfigAttrib(EGL_RED_SIZE) failed.",
         "nothing was thrown"},
        {"eglCreateContext", "ContextAndroidOpenGLES2::init : eglCreateContext <No context> returned.",
         "eglCreateContext() returned no context"},
        {"eglCreateWindowSurface", "ContextAndroidOpenGLES2::init : OpenGL ES2 context initialization error.",
         "nothing was thrown"},
        {"eglCreatePbufferSurface", "nothing was thrown",
         "eglCreatePbufferSurface() failed (EGL_BAD_ALLOC)."},
    };
    for (const auto& [function, inWindow, offscreen] : cases) {
        changeSettings([&function = function](platform::DriverSettings& settings) {
            settings.failures = {{function, EGL_BAD_ALLOC}};
        });
        EXPECT_EQ(refusalOf([] { WindowContext(); }), inWindow);
        // The delete frees the context in the rows where its creation succeeds.
        EXPECT_EQ(refusalOf([] { delete createOffscreen(1, 1, {}, nullptr); }), offscreen);
    }
    // Ends the failure left by the last row. What follows is another case: EGL answers, but no
    // configuration has 999 bits of depth.
    changeSettings([](platform::DriverSettings&) {});
    ContextConfiguration impossible;
    impossible.depthSize = 999;
    const NativeWindow window(4, 4);
    EXPECT_EQ(
        refusalOf([&] { ContextAndroidOpenGLES2(window.share()).init(impossible); }),
        "ContextAndroidOpenGLES2::init : can not choose appropriate context configuration (try change some "
        "context configuration parameters)");
}

TEST(Context, thatIsOffscreenHasNoFrames) {
    // createOffscreen returns a context that is already initialized, hence the refusal of a second
    // init. A plain swap throws, while one with damage just returns false, and the width is 0
    // although 16 was asked for.
    const std::unique_ptr<Context> context(createOffscreen(16, 16, {}, nullptr));
    EXPECT_EQ(refusalOf([&] { context->init(); }), "Context is already initialized");
    EXPECT_EQ(refusalOf([&] { context->swapBuffers(); }), "Illegal action for current context type");
    EXPECT_FALSE(context->swapBuffersWithDamage(0, 0, 1, 1));
    EXPECT_EQ(context->getWidth(), 0);
}

TEST(Context, logsTheFrameRateOnceInTwentySwaps) {
    WindowContext window;
    const platform::LogCapture log;
    // Counts by the start of the text, so other messages in the log do not disturb the result.
    const auto countRates = [&log] {
        return std::ranges::count_if(log.records(), [](const platform::LogRecord& record) {
            return record.text.starts_with("SwapBuffer calculated FPS: ");
        });
    };
    // Twenty swaps stay silent and the one after them logs the rate, so the exact number of swaps
    // matters here.
    for (int frame = 0; frame < 20; ++frame)
        window.show(red);
    EXPECT_EQ(countRates(), 0);
    window.show(red);
    EXPECT_EQ(countRates(), 1);
}

// Surfaces and workers come and go on their own threads while others draw.
TEST(ContextThreads, startAndEndWhileOthersDraw) {
    WindowContext window;
    // Stays bound through the whole test without being bound again, so a worker that disturbed
    // this thread's binding would spoil the final picture.
    window.context.makeCurrent();
    std::vector<std::thread> threads;
    for (int i = 0; i < 3; ++i) {
        threads.emplace_back([] {
            // Three threads with five rounds each make and destroy 15 windows and contexts, and
            // ask for the shared GL info in between.
            for (int round = 0; round < 5; ++round) {
                WindowContext().show(green);
                EXPECT_TRUE(GraphicsEngineManager::getInstance().getGLInfo().isValid());
            }
        });
    }
    for (int frame = 0; frame < 20; ++frame) {
        fill(red);
        window.context.swapBuffers();
    }
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_TRUE(samePicture(Picture(8, 8, red), window.picture()));
}

TEST(GLInfo, isAskedForAgainAfterAFailure) {
    // Without a pbuffer the manager cannot ask the driver, so it hands out an invalid info whose
    // getters throw.
    changeSettings([](platform::DriverSettings& settings) {
        settings.failures = {{"eglCreatePbufferSurface", EGL_BAD_ALLOC}};
    });
    GraphicsEngineManager& manager = GraphicsEngineManager::getInstance();
    EXPECT_EQ(refusalOf([&] { (void)manager.getGLInfo().getMaxTextureSize(); }),
              "Can't get max texture size due to invalid context.");
    EXPECT_EQ(refusalOf([&] { (void)manager.getGLInfo().getExtensions(); }),
              "Can'tlist supported OpenGL extensions due to invalid context.");

    // The vendor name is set after the failure, so finding it proves that the driver was asked
    // anew and the invalid info was not kept.
    changeSettings([](platform::DriverSettings& settings) { settings.glVendor = "Somebody"; });
    const GLInfo& info = manager.getGLInfo();
    EXPECT_GE(info.getMaxTextureSize(), 2048);
    EXPECT_EQ(info.getVendor(), "Somebody");
    EXPECT_TRUE(info.getVersion().starts_with("OpenGL ES "));
    EXPECT_NE(info.getEGLExtensions().find("EGL_KHR_"), std::string::npos);

    GraphicsEngineManager::destroy();
    // A second call finds nothing left to destroy and has to be harmless.
    GraphicsEngineManager::destroy();
    EXPECT_FALSE(GLInfo().isValid());
}
