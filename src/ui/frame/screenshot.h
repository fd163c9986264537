#pragma once

// What describes a screenshot of a layer, and who hears of one on the UI thread.

#include "ui/base/fwd.h"

#include <cstdint>

namespace Mirath::UIEngine {

// A part of a layer, in its pixels.
struct Recti {
    int32_t left = 0;
    int32_t top = 0;
    int32_t right = 0;
    int32_t bottom = 0;
};

struct ScreenShotOptions {
    bool useSurfaceClearColor = false; // else transparent black; a camera layer clears as it always does
    bool depth = true;
    bool stencil = true;
};

class OnGraphicBufferScreenshotListener {
public:
    virtual ~OnGraphicBufferScreenshotListener() = default;
    virtual void onScreenshot(const SmartPtr<EngineModel::GraphicBuffer>& buffer) = 0;
};

class OnPropertyScreenshotListener {
public:
    virtual ~OnPropertyScreenshotListener() = default;
    virtual void onScreenshot(const SmartPtr<Property>& texture) = 0;
};

} // namespace Mirath::UIEngine
