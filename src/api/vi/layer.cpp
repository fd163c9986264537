/*
 * Ties the layer handle that Java sees to the engine's WidgetLayer. The constructors attach a Body
 * to the engine's layer, and fromNative later finds the handle through it, which is how search
 * results, ray hits and animation events get back to Java. Changes of a layer's children go
 * through placeChild, which checks both sides and then clears the child's widget state. Calls that
 * may run Java code hold the layer, and where needed its surface, until they are done, while plain
 * getters use native() directly.
 */
#include "api/vi/layer.h"

#include "api/vi/conversions.h"
#include "api/vi/surface_ext.h"
#include "core/system/scope_exit.h"

#include <stdexcept>

namespace Qenx {

using UIEngine::WidgetLayer;

namespace {

// Thrown as invalid_argument for a child that may not be moved and as logic_error for a parent
// that takes no children. Catching logic_error gets both.
constexpr auto notAllowed = "Operation not allowed for this type of layer";

// Passes the engine's animation events to the Java listener. The handle is looked up at the time
// of the event, so the listener gets null for a layer whose handle has ended.
class LayerAnimationListenerImpl final : public AdapterOf<LayerAnimationListener>,
                                         public WidgetLayer::AnimationStateListener {
public:
    using AdapterOf::AdapterOf;

    void onStarted(const SmartPtr<WidgetLayer>& layer) override {
        call([&](LayerAnimationListener& listener) { listener.onStarted(VILayer::fromNative(layer)); });
    }
    void onFinished(const SmartPtr<WidgetLayer>& layer) override {
        call([&](LayerAnimationListener& listener) { listener.onFinished(VILayer::fromNative(layer)); });
    }
};

// A layer is tested before its children, and the first match ends the search. With a match deep
// under child 0 and another at child 1, the deep one wins. The result is a bare pointer that does
// not keep the layer alive.
template <typename Matches>
WidgetLayer* findLayer(WidgetLayer& root, const Matches& matches) {
    if (matches(root))
        return &root;
    for (std::size_t i = 0; i < root.getLayersCount(); ++i) {
        if (WidgetLayer* const found = findLayer(*root.getLayer(i), matches))
            return found;
    }
    return nullptr;
}

} // namespace

WidgetLayer* findLayerByName(WidgetLayer& root, const std::string& name) {
    return findLayer(root, [&](const WidgetLayer& layer) { return layer.getName() == name; });
}

WidgetLayer* findLayerById(WidgetLayer& root, std::uint32_t id) {
    return findLayer(root, [&](const WidgetLayer& layer) { return layer.getId() == id; });
}

VILayer::VILayer(std::unique_ptr<Native> layer) {
    // The body must be in place first, since native() and getNative() both go through it.
    setBody(new Body(*this, std::move(layer)));
    // Not left to `addLayer`: an animation that comes before the parent finds its layer by this.
    native().setWeakThis(getNative());
}

VILayer::VILayer(Native& surfaceOwned) {
    setBody(new Body(*this, surfaceOwned));
    // AttachedToWidget is set without a widget, so getLayerParent gives null: getParent finds
    // nothing, and bringToF and sendToB do nothing. The flags together are 4 + 16 = 20.
    body().set(SurfaceOwned | AttachedToWidget, true);
}

VILayer::~VILayer() {
    // The engine's layer may live on in its tree. With the owner cleared first, fromNative gives
    // null for it, so no event reaches a handle that is being destroyed.
    body().clearOwner();
    setLayerAnimationListener(nullptr);
}

void VILayer::setBounds(const Rect& bounds) {
    setSize(bounds.getSize());
    setPosition(bounds.x1, bounds.y1);
}

SmartPtr<WidgetLayer> VILayer::getNative() const {
    // The pointer counts the surface but points at the layer, which has no count of its own to
    // share.
    if (has(SurfaceOwned))
        return {VISurfaceExt::holdSurfaceOf(native()), &native()};
    return body().getShared();
}

SmartPtr<WidgetLayer> VILayer::getNativeForAttach() const {
    if (has(SurfaceOwned))
        throw std::invalid_argument(notAllowed);
    return getNative();
}

void VILayer::setAttachState(const Native& layer, const SmartPtr<UIEngine::Widget>& widget) {
    // A layer without a body has no place for this state. The widget is held weakly, so an
    // attached layer does not keep it alive.
    auto* const body = static_cast<Body*>(Body::of(&layer));
    if (body == nullptr)
        return;
    body->set(AttachedToWidget, static_cast<bool>(widget));
    if (widget)
        body->widget.emplace(widget);
    else
        body->widget.reset();
}

template <typename Place>
std::uint32_t VILayer::placeChild(const VILayer& child, Place place) {
    if (has(Camera))
        throw std::logic_error(notAllowed);
    // Taken before anything changes, so a refused child leaves the tree as it was. Placing may end
    // the child's handle, so from here on only this pointer is used and not `child`.
    const SmartPtr<Native> layer = child.getNativeForAttach();
    place(*getNative(), layer);
    setAttachState(*layer, nullptr);
    return layer->getId();
}

std::uint32_t VILayer::addL(const VILayer& child) {
    return placeChild(child, [](Native& parent, const auto& layer) { parent.addLayer(layer); });
}

std::uint32_t VILayer::addL(const VILayer& child, std::uint32_t index) {
    return placeChild(child, [index](Native& parent, const auto& layer) { parent.addLayer(layer, index); });
}

void VILayer::bringLayerToF(const VILayer& child) {
    placeChild(child, [](Native& parent, const auto& layer) { parent.bringLayerToFront(layer); });
}

void VILayer::sendLayerToB(const VILayer& child) {
    placeChild(child, [](Native& parent, const auto& layer) { parent.sendLayerToBack(layer); });
}

void VILayer::bringToF() {
    if (Native* const parent = getLayerParent())
        parent->bringLayerToFront(getNative());
}

void VILayer::sendToB() {
    if (Native* const parent = getLayerParent())
        parent->sendLayerToBack(getNative());
}

Base* VILayer::getParentWidget() const {
    // removeL leaves the remembered widget in the body, so it counts only while the engine's layer
    // has a parent. The locked pointer keeps the widget alive until its handle has been looked up.
    if (native().getParent() == nullptr || !body().widget)
        return nullptr;
    return Body::ownerOf<Base>(body().widget->lock().get());
}

VILayer* VILayer::findLayerByName(const std::string& name) const {
    // Null also when the first match has no handle; the search does not go on to a later layer of
    // the same name.
    return fromNative(Qenx::findLayerByName(native(), name));
}

VILayer* VILayer::findLayerById(std::uint32_t id) const {
    return fromNative(Qenx::findLayerById(native(), id));
}

VISurface* VILayer::getSurface() const {
    return VISurfaceExt::getSurfaceObject(native().getSurface());
}

void VILayer::setTransformationHint(std::uint32_t hint) {
    native().setTransformationHint(toNativeTransformationHint(hint));
}

std::uint32_t VILayer::getTransformationHint() const {
    return toJavaTransformationHint(native().getTransformationHint());
}

// A generator, which may be Java's, says which points lie on a layer.
VILayer* VILayer::getLayerAtPoint(const Vector2f& point) const {
    // Java code run by the call could delete the surface, so it is held until the result has been
    // turned into a handle.
    const SmartPtr<VISurfaceExt> surface = VISurfaceExt::holdSurfaceOf(native());
    return fromNative(getNative()->getLayerAtPoint(point));
}

Vector2f VILayer::getLocationInWindow(const Vector2f& point) const {
    Vector3f local;
    native().getLocationInWindow(point, local, false);
    return {local.x, local.y};
}

Rect VILayer::getScreenBounds() const {
    return toJavaRect(native().getScreenBounds());
}

Rect VILayer::getParentBounds() const {
    return toJavaRect(native().getParentBounds());
}

// Through an adapter, since the listener may be deleted on the way.
void VILayer::traceRay(const Ray& ray, TraceRayListener& listener) {
    InsideFrame::refuse();
    AdapterOf<TraceRayListener>& adapter = *adapterOf<AdapterOf<TraceRayListener>>(&listener);
    adapter.retain();
    // Pairs with retain on every way out, also when the trace or the listener throws. Being
    // declared before the surface and the hits, it runs after both are gone.
    const Mirath::System::ScopeExit release([&adapter] { adapter.unref(); });
    const SmartPtr<VISurfaceExt> surface = VISurfaceExt::holdSurfaceOf(native());
    UIEngine::PickHits hits;
    getNative()->traceRay(toNativeRay(ray), hits);

    bool goesOn = true;
    for (auto hit = hits.begin(); goesOn && hit != hits.end(); ++hit) {
        // Looked up hit by hit, so a layer whose handle an earlier onHit has ended is skipped. If
        // the second of three hits has no handle, the listener gets the first and, if it returned
        // true, the third.
        if (VILayer* const layer = fromNative(*hit))
            adapter.call([&](TraceRayListener& owner) { goesOn = owner.onHit(layer); });
    }
}

void VILayer::asyncTraceRay(const Ray& ray, AsyncPickListener& listener) {
    InsideFrame::refuse();
    const SmartPtr<VISurfaceExt> surface = VISurfaceExt::holdSurfaceOf(native());
    getNative()->asyncTraceRay(toNativeRay(ray),
                               listener.getListenerImpl(VISurfaceExt::getSurfaceObject(surface.get())));
}

void VILayer::setProgramProperty(const ShaderProgramProperty* program) {
    if (program != nullptr)
        getNative()->setProgramProperty(toNative<EngineModel::ProgramProperty>(*program));
    else
        removeProperty(EngineModel::PROPERTY_NAME_PROGRAM);
}

void VILayer::setFiltersOptions(bool depth, bool stencil) {
    // Both choices are stored as one value, so to change one, pass the other as its getter reports
    // it.
    native().setFiltersOptions(toFilterOptions(depth, stencil));
}

bool VILayer::isFiltersAttachDepthBuffer() const {
    return hasDepthBuffer(native().getFiltersOptions());
}

bool VILayer::isFiltersAttachStencilBuffer() const {
    return hasStencilBuffer(native().getFiltersOptions());
}

void VILayer::setLayerAnimationListener(LayerAnimationListener* listener) {
    // The destructor comes here too, with null, so this must work after the owner has been
    // cleared.
    body().animationListener.replace(adapterOf<LayerAnimationListenerImpl>(listener),
                                     [this](auto* adapter) { native().setAnimationStateListener(adapter); });
}

} // namespace Qenx
