/*
 * Places counting wrappers between a surface and the factories that make its renderer and timers.
 * Watching installs the wrapping factories for the current thread before the LayersSurface part of
 * WatchedSurface is built, and the originals return right after. From then on the wrapped renderer
 * and timers report to one shared Watch, through which a test counts frames, holds them up or
 * makes timer requests fail. Stage joins such a surface with a window and adds tiles and waits
 * with a time limit, while Listener records the callbacks. The free functions make and read the
 * pictures that tests compare.
 */
#pragma once

// A surface whose frames, timers and synchronisations a test can count or hold up, and a listener for all
// that a surface tells.

#include "core/runtime/runtime_manager.h"
#include "core/runtime/timer.h"
#include "renderer/context/graphics_engine_manager.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "testing/engine/layer_window.h"
#include "testing/engine/refusal.h"
#include "ui/animation/animators/animation_listener.h"
#include "ui/animation/descriptions/property_animation.h"
#include "ui/frame/background_property_cache_builder.h"
#include "ui/widget_layers/kinds/widget_layer_bitmap.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <atomic>
#include <cstring>
#include <mutex>
#include <thread>
#include <unistd.h>

namespace Mirath::UIEngine {

using namespace std::chrono_literals;
using EngineModel::GraphicBuffer;
using Image::Color;
using System::refusalOf;
using zel_testing::Drawing;
using zel_testing::Picture;
using zel_testing::Pixel;
using zel_testing::samePicture;
using zel_testing::SurfaceOptions;

inline constexpr Color red(0xFFFF0000);
inline constexpr Color green(0xFF00FF00);
inline constexpr Color blue(0xFF0000FF);
// The limit of one wait. It is a tenth of the Watchdog's 600 seconds, so a single wait that runs
// out can still report its failure before the process is ended.
inline constexpr auto patience = 60s;

// Right and bottom are exclusive, and the area is clipped to the picture. The colour is taken
// apart from ARGB into RGBA bytes: 0xFFFF0000 becomes 255, 0, 0, 255. Pixels are replaced, not
// blended.
inline void paint(Picture& picture, const Recti& area, Color color) {
    const uint32_t argb = color.getValue();
    const Pixel pixel{uint8_t(argb >> 16), uint8_t(argb >> 8), uint8_t(argb), uint8_t(argb >> 24)};
    for (int y = std::max(area.top, 0); y < std::min(area.bottom, picture.height); ++y)
        for (int x = std::max(area.left, 0); x < std::min(area.right, picture.width); ++x)
            picture.set(x, y, pixel);
}

inline SmartPtr<GraphicBuffer> makeBuffer(int width, int height, uint32_t rowLength = 0) {
    return SmartPtr<GraphicBuffer>(new EngineModel::GraphicBufferRawMemory(
        uint32_t(width), uint32_t(height), Image::ColorConfig::RGBA, Image::ColorConfig::Byte, rowLength));
}

// Copies all rows at once, so the buffer needs 4 bytes a pixel and no padding between rows. The
// temporary lock lasts until the copy is done.
inline Picture toPicture(GraphicBuffer& buffer) {
    Picture picture(int(buffer.getWidth()), int(buffer.getHeight()));
    std::memcpy(picture.rgba.data(), EngineModel::GraphicBufferLock(buffer).get(), picture.rgba.size());
    return picture;
}

inline Picture shoot(WidgetLayer& layer, const Recti& rect, int width, int height,
                     const ScreenShotOptions& options = {}) {
    const SmartPtr<GraphicBuffer> buffer = makeBuffer(width, height);
    layer.makeScreenShot(buffer.get(), rect, options);
    return toPicture(*buffer);
}

// Fractions of the layer's size are cut off: a width of 10.5 gives 10 pixels.
inline Picture shoot(WidgetLayer& layer) {
    const int width = int(layer.getSize().x);
    const int height = int(layer.getSize().y);
    return shoot(layer, {0, 0, width, height}, width, height);
}

inline Ray rayAt(float x, float y) {
    Ray ray;
    ray.origin = {x, y, 100};
    ray.direction = {0, 0, -1};
    return ray;
}

inline PickHits pick(WidgetLayer& root, const Ray& ray) {
    PickHits hits;
    root.traceRay(ray, hits);
    return hits;
}

// To the right, by 40 pixels.
inline SmartPtr<Animations::AnimationBase> makeSlide(Duration duration,
                                                     const std::string& property = PROPERTY_NAME_POSITION) {
    const SmartPtr<Animations::PropertyAnimationT<Vector3f>> slide(
        new Animations::CustomPropertyAnimation<Animations::PropertyAnimationT<Vector3f>>(property));
    slide->setStartValue({0, 0, 0});
    slide->setEndValue({40, 0, 0});
    slide->setDuration(duration);
    return slide;
}

// Whatever it hears, it counts and does its action. Of animations it hears the end.
struct Listener : Runtime::Runnable,
                  ChangesDrawnCallback,
                  DrawControllerEndFrameCallback,
                  SizeChangedListener,
                  OnPickListener,
                  OnGraphicBufferScreenshotListener,
                  OnPropertyScreenshotListener,
                  LayerBitmapRedrawListener,
                  BackgroundPropertyCacheBuilder::Listener,
                  Animations::IAnimationStatusEventListener {
    Listener() = default;
    explicit Listener(std::function<void()> action) : action(std::move(action)) {}

    // Counts first, so the action already sees the call it runs in. Without an action the call is
    // only counted.
    void run() override {
        ++calls;
        if (action)
            action();
    }
    void onChangesDrawn() override { run(); }
    void onFrameEnd() override { run(); }
    void onSizeChanged(const Vector2f&) override { run(); }
    void onPick(const PickHits& found) override {
        hits = found;
        run();
    }
    void onScreenshot(const SmartPtr<GraphicBuffer>&) override { run(); }
    void onScreenshot(const SmartPtr<Property>& made) override { onFinish(made, 0); }
    void onRedraw(WidgetLayerBitmap*, jobject) override { run(); }
    // The result is stored before run(), so that the action can use it. A screenshot made as a
    // property comes through here with the id 0.
    void onFinish(const SmartPtr<Property>& made, uint32_t finished) override {
        texture = made;
        id = finished;
        run();
    }
    // Start, pause and resume only leave a letter in events and do not count. Finishing,
    // cancelling and discarding all count as a call, so a test that needs to know which of them
    // came cannot tell from calls.
    void onStarted(unsigned) override { events += 'S'; }
    void onRepeated(unsigned) override {}
    void onCancelled(unsigned) override { run(); }
    void onFinished(unsigned) override { run(); }
    void onPaused(unsigned) override { events += 'p'; }
    void onResumed(unsigned) override { events += 'r'; }
    void onDiscarded(unsigned) override { run(); }

    // Picks one of the two screenshot interfaces where a plain Listener pointer would fit both
    // overloads.
    OnGraphicBufferScreenshotListener* forBuffer() { return this; }
    OnPropertyScreenshotListener* forTexture() { return this; }

    std::function<void()> action;
    int calls = 0;
    PickHits hits;
    SmartPtr<Property> texture;
    uint32_t id = 0;
    std::string events;
};

// A rectangle of one colour.
struct Tile : WidgetLayerImage {
    explicit Tile(Color color) { setColor(color); }

    void syncWithVisualModel() override {
        // Counted before the failure, so syncs holds the attempts. A failing tile does not reach
        // the synchronisation of its base class.
        ++syncs;
        if (fails)
            throw std::runtime_error("the tile fails");
        WidgetLayerImage::syncWithVisualModel();
    }

    int syncs = 0;
    bool fails = false;
};

// What the renderer and the timers of a WatchedSurface report to.
struct Watch {
    // Runs on the thread that draws, before each frame of the window.
    void setBeforeFrame(std::function<void()> action) {
        const std::lock_guard lock(mutex);
        beforeFrame = std::move(action);
    }
    void onFrame() {
        ++frames;
        std::unique_lock lock(mutex);
        // The action is copied under the lock and run without it. It may therefore block for long,
        // or call setBeforeFrame() itself, while the test's thread can still set another; the new
        // one applies from the next frame.
        const std::function<void()> action = beforeFrame;
        lock.unlock();
        if (action)
            action();
    }

    std::atomic<int> frames = 0;
    std::atomic<int> timerRequests = 0;
    std::atomic<int> refusals = 0; // of the next timer requests, as without memory in Java
    std::mutex mutex;
    std::function<void()> beforeFrame;
};

// Stands in for the thread's two factories while a surface is made.
class Watching {
protected:
    // The members have already fetched the original factories when this body runs; fetched later,
    // they would be the wrapping ones. One object serves as both factories.
    Watching() {
        const SmartPtr<Factories> own(new Factories(watch, renders, timers));
        install(own, own);
    }
    void restoreFactories() const { install(renders, timers); }

private:
    using RenderFactory = SmartPtr<GraphicsEngine::RenderFactory>;
    using TimerFactory = SmartPtr<Runtime::TimerFactory>;

    struct Render : GraphicsEngine::RenderOpenGL {
        // Only the data provider is taken from the model, which createRender() destroys as soon as
        // this renderer is made.
        Render(const RenderOpenGL& model, const SmartPtr<Watch>& watch)
            : RenderOpenGL(model.getRenderDataProvider()), watch(watch) {
            getStateTracker().setBase<GraphicsEngine::GLState::DepthTest>(false);
        }
        using RenderOpenGL::draw;
        void draw(EngineModel::Node& root, const CameraList& cameras) override {
            // Reported before drawing, so an action that blocks holds up the frame, and a frame
            // that then fails has been counted.
            watch->onFrame();
            RenderOpenGL::draw(root, cameras);
        }
        const SmartPtr<Watch> watch;
    };

    struct Timer : Runtime::Timer, Runtime::TimerListener {
        Timer(Runtime::Timer* real, const SmartPtr<Watch>& watch) : real(real), watch(watch) {
            // The real timer reports to this wrapper, whose onInvoke() passes the event on to the
            // wrapper's own listener.
            real->setListener(this);
        }
        void invokeImpl(const Duration& delay) override { request().invokeWithDelay(delay); }
        void forceInvokeImpl() override { request().forceInvoke(); }
        void cancelImpl() override { real->cancel(); }
        void onInvoke(const System::DateTime& now) override { fire(now); }
        // Both kinds of invocation pass through here, cancelling does not. With refusals at 2, the
        // next two requests throw and the third reaches the real timer; timerRequests has then
        // grown by 3.
        Runtime::Timer& request() const {
            ++watch->timerRequests;
            if (watch->refusals > 0) {
                --watch->refusals;
                throw std::runtime_error("the timer fails");
            }
            return *real;
        }
        const std::unique_ptr<Runtime::Timer> real;
        const SmartPtr<Watch> watch;
    };

    struct Factories : GraphicsEngine::RenderFactory, Runtime::TimerFactory {
        Factories(const SmartPtr<Watch>& watch, const Watching::RenderFactory& renders,
                  const Watching::TimerFactory& timers)
            : watch(watch), renders(renders), timers(timers) {}
        GraphicsEngine::Render* createRender() override {
            const std::unique_ptr<GraphicsEngine::Render> model(renders->createRender());
            // The cast requires that the original factory makes a RenderOpenGL.
            return new Render(static_cast<GraphicsEngine::RenderOpenGL&>(*model), watch);
        }
        Runtime::Timer* createTimer() override { return new Timer(timers->createTimer(), watch); }

        const SmartPtr<Watch> watch;
        const Watching::RenderFactory renders;
        const Watching::TimerFactory timers;
    };

    // The return type selects the part of the RuntimeManager that keeps timer factories.
    static Runtime::Manager<Runtime::TimerFactory>& getTimers() {
        return Runtime::RuntimeManager::getInstance();
    }
    void install(const RenderFactory& newRenders, const TimerFactory& newTimers) const {
        GraphicsEngine::GraphicsEngineManager::getInstance().set(newRenders, thread);
        getTimers().set(newTimers, thread);
    }

    // Keep this above renders and timers, whose initialisers look up the factories by this key.
    const Runtime::ThreadKey thread = Runtime::Thread::getCurrentThreadKey();
    const RenderFactory renders = GraphicsEngine::GraphicsEngineManager::getInstance().get(thread);
    const TimerFactory timers = getTimers().get(thread);

public:
    // Renderer and timers share ownership, so the Watch lives as long as the last of them.
    const SmartPtr<Watch> watch{new Watch};
};

// The order of the bases matters: Watching has to come first for its factories to be in place when
// LayersSurface is constructed.
struct WatchedSurface : Watching, LayersSurface {
    WatchedSurface(const Vector2f& size, bool separateRenderThread, unsigned pacingMode, std::size_t workers)
        : LayersSurface(size, separateRenderThread, pacingMode, workers) {
        restoreFactories();
    }

    void onBeforeSync() override { ++syncs; }
    void requestUpdateForScreenshot() override {
        ++resizes;
        LayersSurface::requestUpdateForScreenshot();
    }

    int syncs = 0;
    // Counts the calls of requestUpdateForScreenshot(), which still go on to the base class.
    int resizes = 0;
};

// Ends the process of a test that hangs.
struct Watchdog {
    // When the time is up, SIGALRM ends the process by default. A process has a single alarm, so
    // each new Stage starts the 600 seconds again. As the first base of Stage it also covers the
    // making and the destruction of the window.
    Watchdog() { alarm(600); }
    ~Watchdog() { alarm(0); }
};

struct Stage : Watchdog, zel_testing::SurfaceWindow<WatchedSurface> {
    explicit Stage(const SurfaceOptions& options = {}) : SurfaceWindow(options) {}

    SmartPtr<Tile> addTile(const Recti& area, Color color, WidgetLayer* parent = nullptr) {
        return add<Tile>({float(area.left), float(area.top)},
                         {float(area.right - area.left), float(area.bottom - area.top)}, parent, color);
    }

    // Its picture stays transparent.
    SmartPtr<WidgetLayerBitmap> addCanvas(Listener& listener) {
        const auto canvas = add<WidgetLayerBitmap>({60, 60}, {2, 2}, nullptr, CanvasFormat::RGBA8888);
        canvas->setRedrawListener(&listener);
        return canvas;
    }

    void attach() {
        attachToNativeWindow(surface, window.share(), {});
        surface->setSize(surface->getSize());
    }

    // Counts from the listener's creation, not from this call: after one call, asking for 2 waits
    // for one more. The result is false when patience runs out.
    [[nodiscard]] bool hears(const Listener& listener, int calls = 1) const {
        return vm.runUntil([&] { return listener.calls >= calls; }, patience);
    }

    // Without asking for a frame.
    [[nodiscard]] testing::AssertionResult comesToShow(const Picture& expected) const {
        // The result of the wait is dropped because the comparison below fails as well in that
        // case, and it returns an assertion result for the test to report.
        static_cast<void>(vm.runUntil([&] { return window.picture() == expected; }, patience));
        return samePicture(expected, window.picture());
    }

    // Relies on executeOnRenderThread() having run the listener before it returns, since the
    // listener and the variable it writes are both local.
    [[nodiscard]] std::thread::id getDrawingThread() const {
        std::thread::id thread;
        Listener ask([&] { thread = std::this_thread::get_id(); });
        surface->executeOnRenderThread(&ask);
        return thread;
    }
};

using WithBothControllers = testing::TestWithParam<Drawing>;

// The names follow the order of the values, so the two lists have to be changed together.
#define RUN_WITH_BOTH_CONTROLLERS(suite)                                                                     \
    INSTANTIATE_TEST_SUITE_P(, suite, testing::Values(Drawing::OnRenderThread, Drawing::OnTimer),            \
                             [](const auto& each) { return each.index == 0 ? "RenderThread" : "Timer"; })

} // namespace Mirath::UIEngine
