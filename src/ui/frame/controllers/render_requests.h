#pragma once

// Screenshots and picks that wait for the render thread. The UI thread makes them; the render thread serves
// them and lets them go under the model lock, and posts the notifier that `serve` gives back to the UI
// thread.

#include "core/runtime/runnable.h"
#include "ui/frame/picking.h"
#include "ui/frame/screenshot.h"

namespace Mirath::UIEngine {

struct GraphicBufferScreenshotRequest {
    SmartPtr<OnGraphicBufferScreenshotListener> listener;
    SmartPtr<VisualLayer> layer;
    SmartPtr<EngineModel::GraphicBuffer> buffer;
    Recti rect;
    ScreenShotOptions options;

    [[nodiscard]] SmartPtr<Runtime::Runnable> serve(VisualLogic& logic) const;
};

struct PropertyScreenshotRequest {
    SmartPtr<OnPropertyScreenshotListener> listener;
    SmartPtr<VisualLayer> layer;
    Recti rect;
    Vector2i size;
    ScreenShotOptions options;

    [[nodiscard]] SmartPtr<Runtime::Runnable> serve(VisualLogic& logic) const;
};

struct PickRequest {
    SmartPtr<OnPickListener> listener;
    PickCandidates candidates;
    Ray ray;

    [[nodiscard]] SmartPtr<Runtime::Runnable> serve(VisualLogic& logic) const;
};

} // namespace Mirath::UIEngine
