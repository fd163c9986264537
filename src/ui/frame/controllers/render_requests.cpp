/*
 * Does the work of a request on the render thread and wraps the outcome in a Runnable, which tells
 * the listener when it runs later. The notifiers hold listener and picture by SmartPtr, so both
 * outlast the request; pick hits are held weakly, so waiting for delivery does not keep them
 * alive.
 */
#include "ui/frame/controllers/render_requests.h"

#include "scene_model/textures/texture_2d_attachment_property.h"
#include "ui/frame/visual_logic.h"

#include <utility>

namespace Mirath::UIEngine {

using Runtime::Runnable;

namespace {

template <typename Listener, typename Picture>
class ScreenshotNotifier final : public Runnable {
public:
    ScreenshotNotifier(const SmartPtr<Listener>& listener, const SmartPtr<Picture>& picture)
        : listener(listener), picture(picture) {}

    void run() override {
        // A request without a listener is still carried out; just the call is left out.
        if (listener)
            listener->onScreenshot(picture);
    }

private:
    const SmartPtr<Listener> listener;
    const SmartPtr<Picture> picture;
};

using GraphicBufferScreenshotNotifier =
    ScreenshotNotifier<OnGraphicBufferScreenshotListener, EngineModel::GraphicBuffer>;
using PropertyScreenshotNotifier = ScreenshotNotifier<OnPropertyScreenshotListener, Property>;

class PickNotifier final : public Runnable {
public:
    PickNotifier(const SmartPtr<OnPickListener>& listener, WeakPickHits found)
        : listener(listener), found(std::move(found)) {}

    void run() override {
        PickHits hits;
        // Hits that died since the ray was traced drop out here, so the listener may get an empty
        // list.
        appendLiveHits(found, hits);
        if (listener)
            listener->onPick(hits);
    }

private:
    const SmartPtr<OnPickListener> listener;
    const WeakPickHits found;
};

} // namespace

SmartPtr<Runnable> GraphicBufferScreenshotRequest::serve(VisualLogic& logic) const {
    logic.makeScreenShot(layer.get(), buffer.get(), rect, options);
    return SmartPtr<Runnable>(new GraphicBufferScreenshotNotifier(listener, buffer));
}

SmartPtr<Runnable> PropertyScreenshotRequest::serve(VisualLogic& logic) const {
    const SmartPtr<Property> texture = logic.makeScreenShot(layer.get(), rect, size, options);
    return SmartPtr<Runnable>(new PropertyScreenshotNotifier(listener, texture));
}

SmartPtr<Runnable> PickRequest::serve(VisualLogic& /*logic*/) const {
    // Works on the candidates stored in the request, so the visual logic is not needed.
    return SmartPtr<Runnable>(new PickNotifier(listener, VisualLogic::traceRay(candidates, ray)));
}

} // namespace Mirath::UIEngine
