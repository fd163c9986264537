#pragma once

// Looks into the engine for the Java tests of surfaces and layers.

#include "api/vi/layer.h"
#include "api/vi/surface.h"
#include "platform/egl/driver_settings.h"
#include "platform/window/native_window.h"
#include "ui/frame/controllers/draw_controller.h"
#include "ui/frame/controllers/pacing.h"

#include <GLES2/gl2.h>
#include <android/native_window_jni.h>
#include <atomic>
#include <thread>
#include <vector>

namespace Qenx {

class Inside {
public:
    // Counts where the engine's layer ends, through a hidden child that ends with it.
    static void watchEnd(const VILayer& layer) {
        const SmartPtr<UIEngine::WidgetLayer> watcher(new EndWatcher);
        watcher->setVisibility(false);
        layer.getNative()->addLayer(watcher);
    }
    static int getEndsOnUiThread() { return endsOnUiThread; }
    static int getEndsElsewhere() { return endsElsewhere; }

    // As a thread of the engine may.
    static void hold(const VILayer& layer) { held.push_back(layer.getNative()); }
    static void letGoOnAnotherThread() {
        std::thread([] { held.clear(); }).join();
    }

    // Before the first frame of the process: only one vendor's driver is trusted with partial redraws.
    static void trustTheDriver() {
        platform::DriverSettings settings;
        settings.glVendor = "Qualcomm";
        settings.bufferAge = 2;
        platform::setDriverSettings(settings);
    }
    // How many pixels of an android.view.Surface its last frame has declared as changed.
    static int getDamage(jobject surface) {
        ANativeWindow* const window =
            ANativeWindow_fromSurface(Mirath::Runtime::JavaMachine::getEnv(), surface);
        const platform::WindowArea damage = window->lastFrame().damage;
        window->release();
        return damage.width * damage.height;
    }

    // For a renderer, since Java has no OpenGL ES here. Rows count from the bottom.
    static void clearRows(int first, int count, std::uint32_t argb) {
        const Vector4f color = Mirath::Image::Color(argb).toVector4f();
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, first, 1024, count);
        glClearColor(color.x, color.y, color.z, color.w);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    // Of its drawing context, in the order of the record.
    static std::vector<int> getConfiguration(const VISurface& surface) {
        const auto c = surface.getNative()->getContext()->getConfiguration();
        return {c.redSize,
                c.greenSize,
                c.blueSize,
                c.alphaSize,
                c.depthSize,
                c.stencilSize,
                c.sampleBuffers,
                c.samples,
                c.recreateSurfaceOnSizeChange,
                c.dirtyBoxVisualization,
                c.simpleClipping};
    }
    static Vector2f getRootScreenSize(const VISurface& surface) {
        return surface.getNative()->getRootScreen().getSize();
    }
    static long long getLastVsync() { return static_cast<long long>(UIEngine::getVsyncStamp().lastVsync); }
    static bool isTouchSignalled(const VISurface& surface) {
        return *surface.getNative()->getDrawController().*&OpenController::touchSignalled;
    }

private:
    struct OpenController : UIEngine::DrawController {
        using DrawController::touchSignalled;
    };

    struct EndWatcher final : UIEngine::WidgetLayer {
        ~EndWatcher() override { ++(queue.isOwnerThread() ? endsOnUiThread : endsElsewhere); }

        const UIDeleteQueue& queue = UIDeleteQueue::requireBinding();
    };

    static inline std::atomic<int> endsOnUiThread = 0;
    static inline std::atomic<int> endsElsewhere = 0;
    static inline std::vector<SmartPtr<UIEngine::WidgetLayer>> held;
};

} // namespace Qenx
