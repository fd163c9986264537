#pragma once

// What a surface tells applications, and the records that go with it. All are called on the UI thread, except
// the frame-rate indicator.

#include "core/runtime/runnable.h"
#include "ui/base/fwd.h"

#include <string>
#include <vector>

namespace Mirath::UIEngine {

// Each is 1 divided by a time in seconds.
struct FrameStatistics {
    float renderingRate = 0; // of the last frame, without its swap
    float instantFrameRate = 0;
    float averageFrameRate = 0; // over about a second
    float redrawCanvasesRate = 0;
    float uiSyncRate = 0;
    float renderSyncRate = 0;
    float animationRate = 0;
};

class FPSIndicator {
public:
    virtual ~FPSIndicator() = default;
    // On the thread that draws, under the model lock. The same node again leaves the scene as it is.
    [[nodiscard]] virtual SmartPtr<EngineModel::Group> updateNode(const FrameStatistics& statistics,
                                                                  const Vector2i& surfaceSize) = 0;
};

class ChangesDrawnCallback {
public:
    virtual ~ChangesDrawnCallback() = default;
    virtual void onChangesDrawn() = 0;
};
using ChangesDrawnCallbacks = std::vector<SmartPtr<ChangesDrawnCallback>>;

class DrawControllerEndFrameCallback {
public:
    virtual ~DrawControllerEndFrameCallback() = default;
    virtual void onFrameEnd() = 0;
};

class AtTerminateCallback {
public:
    virtual ~AtTerminateCallback() = default;
    // A frame has failed; the process ends when this returns.
    virtual void onTerminate(const std::string& message) = 0;
};

// A posted task that tells a listener of animations. It runs even if the surface has ended meanwhile.
class AnimationReport : public Runtime::Runnable {};

class SizeChangedListener {
public:
    virtual ~SizeChangedListener() = default;
    virtual void onSizeChanged(const Vector2f& size) = 0;
};

} // namespace Mirath::UIEngine
