#pragma once

// Looks into the engine for the Java tests of surfaces and layers.

#include "api/vi/layer.h"
#include "api/vi/surface.h"
#include "ui/frame/controllers/draw_controller.h"
#include "ui/frame/controllers/pacing.h"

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
