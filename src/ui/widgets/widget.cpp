/*
 * Builds a widget around its root layer, takes it apart again and can replace that layer. The
 * constructor makes the layer before it sets the size, which is kept there. The destructor first
 * cuts the link to the thread that draws, then lets go of the children, and of the surface last.
 */
#include "ui/widgets/widget.h"

#include "ui/widgets/logged_step.h"

#include <atomic>

namespace Mirath::UIEngine {

namespace {

std::atomic<uint32_t> lastId = 0;

} // namespace

Widget::Widget(const Vector2f& size) : id(++lastId) {
    const SmartPtr<WidgetLayer> layer(new WidgetLayer);
    layer->setName("root");
    setRootLayer(layer);
    setStates({{StatesItem::Created, true}, {StatesItem::Hovered, hovered}});
    setSize(size);
}

Widget::~Widget() {
    leavePartner();
    const auto logged = [](auto step) { runLogged("Widget", "~Widget", step); };
    forEachChild([&](const SmartPtr<Widget>& child) {
        // Each step is guarded on its own: when a handler throws here, the child is still
        // detached.
        logged([&] { releaseInputOf(*child); });
        if (isParentOf(child))
            logged([&] { detachChild(child); });
    });
    // What handlers have added meanwhile; asking them again might never end.
    while (!children.empty())
        logged([&] { unlinkChild(SmartPtr<Widget>(children.back())); });
    logged([&] { rootLayer->detachFromGlueLogic(); });
}

void Widget::setWeakThis(const WeakPtr<Widget>& self) {
    const Runtime::LockGuard lock(animationListenerMutex);
    weakThis.set(self);
}

void Widget::setRootLayer(SmartPtr<WidgetLayer> layer) {
    if (!layer)
        return;
    leavePartner();
    layer->setWeakThis(layer);
    if (WidgetLayer* const above = rootLayer ? rootLayer->getParent() : nullptr) {
        // Read before the removal, so that the new layer takes the old one's place.
        const std::size_t position = above->getLayerPosition(rootLayer);
        above->removeLayer(rootLayer);
        above->addLayer(layer, position);
    }
    rootLayer = layer;
}

void Widget::setEnabled(bool newEnabled) {
    enabled = newEnabled;
    onSurfaceContextAttached();
}

void Widget::setStates(const std::vector<StatesItem>& items) {
    if (!states.setStates(items))
        return;
    // A handler may drop the last reference to the widget while this method still runs.
    const SmartPtr<Widget> self = holdSelf();
    const std::vector<StatesItem> changed = getStates(); // a handler may set others
    if (statesListener == nullptr || !statesListener->onStatesChanged(changed, this))
        onStatesChanged(changed);
}

} // namespace Mirath::UIEngine
