#pragma once

// The base of the handles of surfaces, layers and widgets, which all take screenshots in the same eleven
// ways. Their bodies are context-bound. UI thread only.

#include "api/base/value_types.h"
#include "api/vi/context_bound.h"
#include "api/vi/listeners.h"

#include <jni.h>

namespace Qenx {

class VISurface;

class Capturable : public Base {
public:
    // For the proxy, before it ends this handle: see ContextBoundBody.
    void tellOfEngineEnd(jobject node) { getBoundBody().tellOfEngineEnd(node); }

    void setScreenShotOptions(bool depth, bool stencil);
    [[nodiscard]] bool isScreenShotAttachDepthBuffer() const {
        return has(ContextBoundBody::ScreenshotDepth);
    }
    [[nodiscard]] bool isScreenShotAttachStencilBuffer() const {
        return has(ContextBoundBody::ScreenshotStencil);
    }

    // A region is in the layer's pixels. A negative side of a size is the layer's own.
    void makeScreenShot(jobject bitmap);
    void makeScreenShot(jobject bitmap, const Recti& region);
    Property makeScreenShot();
    Property makeScreenShot(const Vector2i& size);
    Property makeScreenShot(const Recti& region) { return makeScreenShot(region, Vector2i()); }
    // Here alone, a side below 1 makes both the layer's own.
    Property makeScreenShot(const Recti& region, const Vector2i& size);
    void makeScreenShot(jobject bitmap, AsyncScreenshotGraphicBufferListener& listener);
    void makeScreenShot(jobject bitmap, const Recti& region, AsyncScreenshotGraphicBufferListener& listener);
    void makeScreenShot(AsyncScreenshotPropertyListener& listener);
    void makeScreenShot(const Vector2i& size, AsyncScreenshotPropertyListener& listener);
    void makeScreenShot(const Recti& region, const Vector2i& size, AsyncScreenshotPropertyListener& listener);

protected:
    // The result keeps it alive while a canvas draws, which may end this handle.
    [[nodiscard]] virtual SmartPtr<UIEngine::WidgetLayer> getCapturedLayer() const = 0;
    [[nodiscard]] virtual bool capturesClearColor() const { return false; }

    [[nodiscard]] bool has(std::uint32_t flag) const { return getBoundBody().has(flag); }

private:
    [[nodiscard]] ContextBoundBody& getBoundBody() const {
        return *static_cast<ContextBoundBody*>(getBody());
    }
    // Null when it has none: the engine refuses the request then.
    [[nodiscard]] const VISurface* getAnsweringSurface() const;
    template <typename... Arguments>
    auto capture(const Arguments&... arguments);
};

} // namespace Qenx
