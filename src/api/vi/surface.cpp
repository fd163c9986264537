/*
 * Carries out the calls of the Java surface handle on the engine's surface that its body shares.
 * Widget calls go to the single root screen, ray tracing goes to the root layer, and textures go
 * to the background builder. Calls that may run Java first take a shared pointer, so the engine's
 * surface outlives a handle deleted meanwhile. Those that end, wait for or begin a frame also
 * refuse to run inside one. The two listeners are reached through adapters kept in the body.
 */
#include "api/vi/surface.h"

#include "api/render/bitmap.h"
#include "api/ui/widget.h"
#include "api/vi/conversions.h"
#include "api/vi/fps_indicator.h"
#include "api/vi/layer.h"
#include "ui/widgets/profile_information_provider.h"

#include <cmath>
#include <stdexcept>

namespace Qenx {

namespace {

class SurfaceSizeChangeListenerImpl final : public AdapterOf<SurfaceSizeChangeListener>,
                                            public UIEngine::SizeChangedListener {
public:
    using AdapterOf::AdapterOf;

    void onSizeChanged(const Vector2f& size) override {
        call([&](SurfaceSizeChangeListener& listener) { listener.onResize(size); });
    }
};

class SurfaceDrawFrameListenerImpl final : public AdapterOf<SurfaceDrawFrameListener>,
                                           public UIEngine::DrawControllerEndFrameCallback {
public:
    using AdapterOf::AdapterOf;

    void onFrameEnd() override {
        call([](SurfaceDrawFrameListener& listener) { listener.onFrameEnd(); });
    }
};

// Cuts off the fraction: 1080.7 by 1919.5 becomes 1080 by 1919.
Vector2f toWholePixels(const Vector2f& size) {
    return {std::floor(size.x), std::floor(size.y)};
}

} // namespace

VISurface::VISurface(const Vector2f& size, const SurfaceConfiguration& configuration) {
    setBody(new Body(*this, makeBound<VISurfaceExt>(toWholePixels(size), configuration)));
    body().setExtraMemory(20'000'000); // its buffers, and what its context holds
}

// A shared pointer from `getNative` can keep the engine's surface alive after this handle, so the
// link to the owner and both listeners are taken off here and not left to the surface's own end.
VISurface::~VISurface() {
    body().clearOwner();
    setDrawFrameListener(nullptr);
    setSizeChangeListener(nullptr);
}

void VISurface::setSize(const Vector2f& size) {
    getNativeBetweenFrames()->setSize(toWholePixels(size));
}

void VISurface::destroy() {
    // Held in a local because ending the surface can run Java, which may delete this handle.
    const SmartPtr<VISurfaceExt> surface = getNativeBetweenFrames();
    surface->destroy();
    // The body is found from the held surface, since `this` may no longer exist here.
    Body::of(surface.get())->setExtraMemory(1'000'000); // what is left of it
}

void VISurface::dumpProfilingInformation(std::uint32_t kind) {
    UIEngine::ProfileInformationProvider::dump(*getNative(), toNativeProfilingMask(kind));
}

bool VISurface::addW(Widget& widget) {
    // The temporary shared pointer lives to the end of the statement, so the surface lasts through
    // the whole call. The other widget calls below rely on the same.
    return getNative()->getRootScreen().addWidget(toNative(&widget));
}

bool VISurface::addW(Widget& widget, std::uint32_t position) {
    return getNative()->getRootScreen().addWidget(toNative(&widget), position);
}

void VISurface::removeW(const Widget& widget) {
    getNative()->getRootScreen().removeWidget(toNative(&widget));
}

Widget* VISurface::getChild(std::uint32_t index) const {
    return fromNative(getNative()->getRootScreen().getWidget(index));
}

void VISurface::bringWToF(const Widget& widget) {
    getNative()->getRootScreen().bringWidgetToFront(toNative(&widget));
}

void VISurface::sendWToB(const Widget& widget) {
    getNative()->getRootScreen().sendWidgetToBack(toNative(&widget));
}

Widget* VISurface::getWidgetAtPoint(const Vector2f& point) const {
    return fromNative(getNative()->getRootScreen().getWidgetAtPoint(point));
}

bool VISurface::onKeyEvent(const KeyEvent& event) {
    return getNative()->onKeyEvent(toEvent<UIEngine::KeyEvent>(event));
}

// Null takes the indicator away, a new one is wrapped for the engine, and the one already
// installed keeps its wrapper.
void VISurface::setFpsIndicator(FpsIndicator* indicator) {
    const SmartPtr<VISurfaceExt> surface = getNativeBetweenFrames();
    if (indicator == nullptr)
        surface->setFpsIndicator(nullptr);
    else if (indicator != getFpsIndicator())
        surface->setFpsIndicator(SmartPtr<UIEngine::FPSIndicator>(new FPSIndicatorImpl(*indicator)));
    // Stands outside the branches so that passing the installed indicator again shows it if it was
    // hidden.
    surface->setFpsIndicatorVisible(true);
}

FpsIndicator* VISurface::getFpsIndicator() const {
    // The cast gives null both when no indicator is set and when the engine's indicator is not one
    // of ours, so the caller gets null in either case.
    const auto* const installed = dynamic_cast<FPSIndicatorImpl*>(native().getFpsIndicator().get());
    return installed != nullptr ? installed->getOwner() : nullptr;
}

void VISurface::setSizeChangeListener(SurfaceSizeChangeListener* listener) {
    // The body's slot takes the adapter and the lambda sets it on the engine's surface, so the two
    // change together. A null listener, as the destructor passes, goes the same way.
    body().sizeChangeListener.replace(adapterOf<SurfaceSizeChangeListenerImpl>(listener),
                                      [this](auto* adapter) { native().setSizeChangeListener(adapter); });
}

void VISurface::setDrawFrameListener(SurfaceDrawFrameListener* listener) {
    body().drawFrameListener.replace(adapterOf<SurfaceDrawFrameListenerImpl>(listener),
                                     [this](auto* adapter) { native().setDrawFrameListener(adapter); });
}

void VISurface::traceRay(const Ray& ray, TraceRayListener& listener) {
    getRoot()->traceRay(ray, listener);
}

void VISurface::asyncTraceRay(const Ray& ray, AsyncPickListener& listener) {
    getRoot()->asyncTraceRay(ray, listener);
}

void VISurface::enqueueTexture(jobject bitmap, bool recycle, BackgroundPropertyListener& listener,
                               std::uint32_t id) {
    // Checked before the bitmap is touched, so a surface without a builder refuses the request and
    // leaves the bitmap as it was.
    UIEngine::BackgroundPropertyCacheBuilder* const builder = native().getBackgroundPropertyCacheBuilder();
    if (builder == nullptr)
        throw std::runtime_error(
            "Impossible to convert bitmap into the texture. Seems that You've hadn't set additional threads");
    BitmapArgument buffer(bitmap, recycle);
    builder->createRequest(buffer.get(), listener.getListenerImpl(this), id);
    // Comes last: when `createRequest` throws, the bitmap has not been accepted and is not
    // recycled.
    buffer.accept();
}

void VISurface::pushQueue() {
    // Without a builder nothing can have been queued, so this does nothing where `enqueueTexture`
    // throws.
    if (UIEngine::BackgroundPropertyCacheBuilder* const builder =
            native().getBackgroundPropertyCacheBuilder())
        builder->pushQueue();
}

} // namespace Qenx
