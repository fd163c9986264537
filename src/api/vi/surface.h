#pragma once

// The handle of a surface, which the proxy owns. An attached thread may make one; from its first window on it
// is touched on the UI thread alone, except for `onVsync`.

#include "api/vi/capturable.h"
#include "api/vi/surface_ext.h"

#include <cstdint>
#include <jni.h>

namespace Qenx {

class FpsIndicator;
class KeyEvent;

class VISurface : public Capturable {
public:
    // Sizes are cut down to whole pixels.
    VISurface(const Vector2f& size, const SurfaceConfiguration& configuration);
    ~VISurface() override;

    // Keeps the surface alive whatever Java deletes meanwhile.
    [[nodiscard]] SmartPtr<VISurfaceExt> getNative() const { return body().getShared(); }
    // The same for what ends, waits for or begins a frame; refuses a call-back inside one.
    [[nodiscard]] SmartPtr<VISurfaceExt> getNativeBetweenFrames() const {
        InsideFrame::refuse();
        return getNative();
    }
    [[nodiscard]] VILayer* getRoot() const { return &native().getRootLayerObject(); }
    [[nodiscard]] VILayerCamera* getDefaultCamera() const { return &native().getDefaultCameraObject(); }

    void setSize(const Vector2f& size);
    [[nodiscard]] Vector2f getSize() const { return native().getSize(); }
    void setOpacity(float opacity) { getNative()->setOpacity(opacity); }
    [[nodiscard]] float getOpacity() const { return native().getOpacity(); }
    void setFpsLimit(int limit) { native().setFpsLimit(limit); }
    [[nodiscard]] int getFpsLimit() const { return native().getFpsLimit(); }
    void setFpsIndicatorVisible(bool visible) { native().setFpsIndicatorVisible(visible); }
    [[nodiscard]] bool isFpsIndicatorVisible() const { return native().isFpsIndicatorVisible(); }
    // Also shows it. Null removes it.
    void setFpsIndicator(FpsIndicator* indicator);
    [[nodiscard]] FpsIndicator* getFpsIndicator() const;
    void suspend() { getNativeBetweenFrames()->suspend(); }
    void resume() { getNativeBetweenFrames()->resume(); }
    void setAffinityMask(int mask) { native().setAffinityMask(mask); }
    [[nodiscard]] int getAffinityMask() const { return native().getAffinityMask(); }
    void setPartialUpdateEnabled(bool enabled) { native().setPartialUpdateEnabled(enabled); }
    [[nodiscard]] bool isPartialUpdateEnabled() const { return native().isPartialUpdateEnabled(); }
    void setContextPreservationEnabled(bool enabled) { native().setContextPreservationEnabled(enabled); }
    [[nodiscard]] bool isContextPreservationEnabled() const {
        return native().isContextPreservationEnabled();
    }
    void signalTouchEvent(bool touching) { native().signalTouchEvent(touching); }
    void onVsync(std::int64_t nanoseconds) { VISurfaceExt::onVsync(std::uint64_t(nanoseconds)); }
    void pauseAnimations(bool wait) { getNativeBetweenFrames()->pauseAnimations(wait); }
    void resumeAnimations(bool wait) { getNativeBetweenFrames()->resumeAnimations(wait); }
    void destroy();
    void dumpProfilingInformation(std::uint32_t kind);

    // Of its one screen.
    bool addW(Widget& widget);
    bool addW(Widget& widget, std::uint32_t position);
    void removeW(const Widget& widget);
    void removeW(std::uint32_t index) { getNative()->getRootScreen().removeWidget(index); }
    [[nodiscard]] Widget* getChild(std::uint32_t index) const;
    void bringWToF(const Widget& widget);
    void sendWToB(const Widget& widget);
    [[nodiscard]] Widget* getWidgetAtPoint(const Vector2f& point) const;
    bool onKeyEvent(const KeyEvent& event);
    [[nodiscard]] std::uint32_t getWidgetsCount() const { return native().getRootScreen().getWidgetsCount(); }
    void setFocus(bool focused) { getNative()->setFocus(focused); }

    // Null removes these two.
    void setSizeChangeListener(SurfaceSizeChangeListener* listener);
    void setDrawFrameListener(SurfaceDrawFrameListener* listener);
    void addChangesDrawnListener(SurfaceChangesDrawnListener& listener) {
        native().addChangesDrawnListener(listener.getListenerImpl(this));
    }

    void traceRay(const Ray& ray, TraceRayListener& listener);
    void asyncTraceRay(const Ray& ray, AsyncPickListener& listener);
    // No worker sees a request before `pushQueue`.
    void enqueueTexture(jobject bitmap, bool recycle, BackgroundPropertyListener& listener, std::uint32_t id);
    void pushQueue();

private:
    struct Body final : BodyOf<VISurfaceExt> {
        using BodyOf::BodyOf;

        InstalledAdapter sizeChangeListener;
        InstalledAdapter drawFrameListener;
    };

    [[nodiscard]] Body& body() const { return *static_cast<Body*>(getBody()); }
    // For what runs no Java.
    [[nodiscard]] VISurfaceExt& native() const { return body().native(); }
    [[nodiscard]] SmartPtr<UIEngine::WidgetLayer> getCapturedLayer() const override {
        return {getNative(), native().getRootLayer()};
    }
    [[nodiscard]] bool capturesClearColor() const override { return true; }
};

} // namespace Qenx
