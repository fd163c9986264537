// The adapters of requests. Those that stay installed are with the surface and the layer.

#include "api/vi/listeners.h"

#include "api/vi/layer.h"
#include "api/vi/pending_request.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Qenx {

namespace {

class ChangesDrawnCallback final : public AdapterOf<SurfaceChangesDrawnListener>,
                                   public UIEngine::ChangesDrawnCallback {
public:
    using AdapterOf::AdapterOf;

    void onChangesDrawn() override {
        call([](SurfaceChangesDrawnListener& listener) { listener.onChangesDrawn(); });
    }
};

class BackgroundPropertyListenerImpl final : public AdapterOf<BackgroundPropertyListener>,
                                             public UIEngine::BackgroundPropertyCacheBuilder::Listener {
public:
    using AdapterOf::AdapterOf;

    void onFinish(const SmartPtr<EngineModel::Property>& property, std::uint32_t id) override {
        call([&](BackgroundPropertyListener& listener) {
            // The Property is a temporary that ends when onFinish returns. A listener derived from
            // BackgroundPropertyListenerBase gets a copy of its own through Offered, which it may
            // keep.
            listener.onFinish(Property(makeHandle(property)), id);
        });
    }
};

// Has the same short name as the engine interface it implements. Within this file the unqualified
// name means this adapter and the one with UIEngine:: the interface; the screenshot and pick
// adapters below follow the same pattern.
class OnPropertyScreenshotListener final : public AdapterOf<AsyncScreenshotPropertyListener>,
                                           public UIEngine::OnPropertyScreenshotListener {
public:
    using AdapterOf::AdapterOf;

    void onScreenshot(const SmartPtr<EngineModel::Property>& texture) override {
        // A named object is needed because onCompleted takes a non-const reference, which can not
        // bind to a temporary. It lives until onScreenshot returns, so a receiver that wants the
        // texture for longer has to copy the handle.
        Property handle(makeHandle(texture));
        call([&](AsyncScreenshotPropertyListener& listener) { listener.onCompleted(handle); });
    }
};

class OnGraphicBufferScreenshotListener final : public AdapterOf<AsyncScreenshotGraphicBufferListener>,
                                                public UIEngine::OnGraphicBufferScreenshotListener {
public:
    using AdapterOf::AdapterOf;

    void onScreenshot(const SmartPtr<EngineModel::GraphicBuffer>& buffer) override {
        // Lives during the call only, like the texture's handle above; the listener gets a plain
        // Handle and no more specific type.
        Handle handle = makeHandle(buffer);
        call([&](AsyncScreenshotGraphicBufferListener& listener) { listener.onCompleted(handle); });
    }
};

class OnPickListener final : public AdapterOf<AsyncPickListener>, public UIEngine::OnPickListener {
public:
    using AdapterOf::AdapterOf;

    void onPick(const UIEngine::PickHits& hits) override {
        std::vector<VILayer*> layers;
        layers.reserve(hits.size());
        // Adds one entry for each hit, in the order of the hits. A layer without a handle leaves a
        // null entry and is not skipped: three hits, the second without a handle, give three
        // entries with null in the middle.
        for (const SmartPtr<UIEngine::WidgetLayer>& hit : hits)
            layers.push_back(VILayer::fromNative(hit));
        call([&](AsyncPickListener& listener) { listener.onCompleted(layers); });
    }
};

} // namespace

SmartPtr<UIEngine::ChangesDrawnCallback>
SurfaceChangesDrawnListener::getListenerImpl(const VISurface* surface) {
    // The result points to the adapter but shares ownership of the PendingRequest. When the engine
    // drops its last reference, the request is destroyed, and its destructor lets the listener go.
    return PendingRequest::create<UIEngine::ChangesDrawnCallback>(surface,
                                                                  *adapterOf<ChangesDrawnCallback>(this));
}

SmartPtr<UIEngine::BackgroundPropertyCacheBuilder::Listener>
BackgroundPropertyListener::getListenerImpl(const VISurface* surface) {
    return PendingRequest::create<UIEngine::BackgroundPropertyCacheBuilder::Listener>(
        surface, *adapterOf<BackgroundPropertyListenerImpl>(this));
}

SmartPtr<UIEngine::OnPropertyScreenshotListener>
AsyncScreenshotPropertyListener::getListenerImpl(const VISurface* surface) {
    return PendingRequest::create<UIEngine::OnPropertyScreenshotListener>(
        surface, *adapterOf<OnPropertyScreenshotListener>(this));
}

SmartPtr<UIEngine::OnGraphicBufferScreenshotListener>
AsyncScreenshotGraphicBufferListener::getListenerImpl(const VISurface* surface) {
    return PendingRequest::create<UIEngine::OnGraphicBufferScreenshotListener>(
        surface, *adapterOf<OnGraphicBufferScreenshotListener>(this));
}

SmartPtr<UIEngine::OnPickListener> AsyncPickListener::getListenerImpl(const VISurface* surface) {
    return PendingRequest::create<UIEngine::OnPickListener>(surface, *adapterOf<OnPickListener>(this));
}

} // namespace Qenx
