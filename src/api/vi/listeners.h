#pragma once

// What surfaces and all kinds of layer tell the application. Java implements and owns the listeners; the
// engine calls their adapters, on the UI thread. A layer is passed as its handle, null when it has none.

#include "api/base/adapter.h"
#include "api/base/value_types.h"
#include "api/render/properties/property.h"
#include "api/vi/offered.h"
#include "ui/frame/background_property_cache_builder.h"
#include "ui/frame/picking.h"
#include "ui/frame/screenshot.h"
#include "ui/frame/surface_listeners.h"

#include <cstdint>
#include <vector>

namespace Qenx {

class VILayer;
class VISurface;
class Widget;

// Of surfaces

class SurfaceSizeChangeListener : public virtual AdapterOwner {
public:
    virtual ~SurfaceSizeChangeListener() = default;
    virtual void onResize(const Vector2f& size) = 0;
};

class SurfaceDrawFrameListener : public virtual AdapterOwner {
public:
    virtual ~SurfaceDrawFrameListener() = default;
    virtual void onFrameEnd() = 0;
};

class SurfaceListener : public SurfaceSizeChangeListener, public SurfaceDrawFrameListener {};

// In this class and the next ones, `getListenerImpl` gives the adapter for one request to a surface, whose
// proxy keeps the Java object until it is answered.
class SurfaceChangesDrawnListener : public AdapterOwner {
public:
    virtual ~SurfaceChangesDrawnListener() = default;
    virtual void onChangesDrawn() = 0;

    [[nodiscard]] SmartPtr<Mirath::UIEngine::ChangesDrawnCallback> getListenerImpl(const VISurface* surface);
};

class BackgroundPropertyListener : public AdapterOwner {
public:
    virtual ~BackgroundPropertyListener() = default;
    virtual void onFinish(const Property& property, std::uint32_t id) = 0;

    [[nodiscard]] SmartPtr<Mirath::UIEngine::BackgroundPropertyCacheBuilder::Listener>
    getListenerImpl(const VISurface* surface);
};

class BackgroundPropertyListenerBase : public BackgroundPropertyListener {
public:
    void onFinish(const Property& property, std::uint32_t id) override {
        onFinish(Offered(property).get(), id);
    }
    // The receiver owns the handle once it has taken it.
    virtual void onFinish(Property* property, std::uint32_t id) = 0;
};

// Of screenshots and rays

class AsyncScreenshotPropertyListener : public AdapterOwner {
public:
    virtual ~AsyncScreenshotPropertyListener() = default;
    virtual void onCompleted(Property& texture) = 0;

    [[nodiscard]] SmartPtr<Mirath::UIEngine::OnPropertyScreenshotListener>
    getListenerImpl(const VISurface* surface);
};

class AsyncScreenshotGraphicBufferListener : public AdapterOwner {
public:
    virtual ~AsyncScreenshotGraphicBufferListener() = default;
    virtual void onCompleted(Handle& graphicBuffer) = 0;

    [[nodiscard]] SmartPtr<Mirath::UIEngine::OnGraphicBufferScreenshotListener>
    getListenerImpl(const VISurface* surface);
};

class AsyncPickListener : public AdapterOwner {
public:
    virtual ~AsyncPickListener() = default;
    virtual void onCompleted(const std::vector<VILayer*>& layers) = 0;

    [[nodiscard]] SmartPtr<Mirath::UIEngine::OnPickListener> getListenerImpl(const VISurface* surface);
};

// False ends the trace.
class TraceRayListener : public AdapterOwner {
public:
    virtual ~TraceRayListener() = default;
    virtual bool onHit(VILayer* layer) = 0;
    virtual bool onHit(Widget* widget) = 0;
    virtual void onCompleted() = 0;
};

class TraceRayListenerBase : public TraceRayListener {
public:
    bool onHit(VILayer* layer) override { return onLayer(layer); }
    bool onHit(Widget* widget) override { return onWidget(widget); }
    virtual bool onLayer(VILayer* layer) = 0;
    virtual bool onWidget(Widget* widget) = 0;
};

// Of layers

class LayerAnimationListener : public AdapterOwner {
public:
    virtual ~LayerAnimationListener() = default;
    virtual void onStarted(VILayer* /*layer*/) {}
    virtual void onFinished(VILayer* /*layer*/) {}
};

} // namespace Qenx
