// The cursor is one image layer, which becomes an own layer of the widget that shows it. It neither fades nor
// glides, whatever animations the application has asked for.

#include "ui/widgets/surface.h"

#include "ui/base/exception.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

namespace Mirath::UIEngine {

namespace {

// Throws rather than give the blinker an empty timer. The blinker is a member, so this makes the
// construction of the whole surface fail.
SmartPtr<Runtime::Timer> requireTimer(const LayersSurface& surface) {
    const SmartPtr<Runtime::Timer> timer(surface.createTimer());
    if (!timer)
        throw Exception("There is no timer for the cursor");
    return timer;
}

} // namespace

Surface::CursorBlinker::CursorBlinker(Surface& surface)
    : surface(surface), timerGroup(requireTimer(surface)) {
    timerGroup.registerListener(this);
}

Surface::CursorBlinker::~CursorBlinker() {
    timerGroup.unregisterListener(this);
}

void Surface::CursorBlinker::start() {
    // The step flips the flag before it uses it, so false here gives opacity 1 at the first step
    // and 0 one interval later.
    visible = false;
    timerGroup.invoke(this);
}

void Surface::CursorBlinker::onInvoke(const System::DateTime& /*now*/) {
    // With the owner gone no further step is scheduled, so the blinking ends by itself until the
    // next start.
    if (!surface.cursorOwner.lock())
        return;
    visible = !visible;
    // Must live across the layer write below, which it keeps free of animation.
    const WidgetLayer::PlainChanges plain;
    surface.cursorLayer->setOpacity(visible ? 1 : 0);
    timerGroup.invokeWithDelay(this, interval);
}

void Surface::createCursorLayer() {
    const WidgetLayer::PlainChanges plain;
    cursorLayer.reset(new WidgetLayerImage);
    cursorLayer->setName("__cursor__");
    cursorLayer->setColor(Image::Color(0xFF000000));
    cursorLayer->setOpacity(1);
    cursorLayer->setAlphaBlendingEnabled(true);
}

bool Surface::isCursorAt(const Vector2f& cursorSize, const Vector2f& position) const {
    // Positions have three coordinates, but only x and y are compared.
    const Vector3f at = cursorLayer->getPosition();
    return Vector2f(at.x, at.y) == position && cursorLayer->getSize() == cursorSize;
}

void Surface::placeCursor(const Vector2f& cursorSize, const Vector2f& position, const Image::Color& color) {
    const WidgetLayer::PlainChanges plain;
    cursorLayer->setPosition(position);
    cursorLayer->setSize(cursorSize);
    cursorLayer->setColor(color);
}

void Surface::showCursor(Widget* widget, const Vector2f& cursorSize, const Vector2f& position,
                         const Image::Color& color) {
    // Empty for a widget that has neither a parent nor a place in the list of screens, and then
    // nothing is shown.
    const SmartPtr<Widget> owner = getSharedWidget(widget);
    if (!owner)
        return;
    // Also true if the same widget still owns the cursor but has lost the layer, which is then
    // added again.
    if (!cursorOwner.leadsTo(widget) || !owner->isChildLayer(cursorLayer)) {
        // The former owner gives up the layer before the new one takes it, as there is just one.
        hideCursor(cursorOwner.lock().get());
        const WidgetLayer::PlainChanges plain;
        owner->addLayer(cursorLayer);
        cursorOwner.set(owner);
    } else if (isCursorAt(cursorSize, position)) {
        // Nothing has moved, so the blinking keeps its rhythm.
        return;
    }
    placeCursor(cursorSize, position, color);
    // Restarted after the move, so the cursor is visible at its new place at once. moveCursor
    // leaves the rhythm alone.
    cursorBlinker.start();
}

void Surface::moveCursor(Widget* widget, const Vector2f& cursorSize, const Vector2f& position,
                         const Image::Color& color) {
    if (cursorOwner.leadsTo(widget) && getSharedWidget(widget) && !isCursorAt(cursorSize, position))
        placeCursor(cursorSize, position, color);
}

void Surface::hideCursor(Widget* widget) {
    if (!cursorOwner.leadsTo(widget))
        return;
    // Cleared before the layer is removed, so the widget no longer counts as the owner during that
    // call.
    cursorOwner.clear();
    cursorBlinker.stop();
    // The layer may have left the widget already, so this is asked first.
    if (widget->isChildLayer(cursorLayer))
        widget->getRootLayer()->removeLayer(cursorLayer);
}

} // namespace Mirath::UIEngine
