#pragma once

// Holds the model lock of a surface for a scope: whoever touches a visual layer outside the synchronisation
// needs it. It comes before a layer's own lock, and must not be held around a call that waits for the render
// thread.

#include "ui/frame/controllers/draw_controller.h"
#include "ui/frame/layers_surface.h"

namespace Mirath::UIEngine {

class DrawControllerLock : private System::NonCopyable {
public:
    // Without a surface, or after its `destroy`, there is nobody to keep out.
    [[nodiscard]] explicit DrawControllerLock(const LayersSurface* surface)
        : controller(surface != nullptr ? surface->getDrawController() : nullptr) {
        if (controller)
            controller->lock();
    }
    ~DrawControllerLock() {
        if (controller)
            controller->unlock();
    }

private:
    const SmartPtr<DrawController> controller;
};

} // namespace Mirath::UIEngine
