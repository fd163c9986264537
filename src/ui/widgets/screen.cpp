/*
 * Ties the top widget of a tree to its surface. Touch reset and focus clearing run on the widget's
 * own tree first and then on the surface, while a request for focus asks the surface first.
 */
#include "ui/widgets/screen.h"

#include "core/logging/logging.h"
#include "ui/base/exception.h"
#include "ui/widgets/surface.h"

namespace Mirath::UIEngine {

Screen::Screen(const Vector2f& size, const Vector2f& position) : Widget(size) {
    setSize(size);
    setPosition(position);
}

void Screen::attachToSurface(Surface* surface) {
    // Empty if no glue logic was set or it has ended, and then the check below lets the screen
    // pass.
    const SmartPtr<GlueLogic> own = glueLogic.lock();
    if (own && own != surface->getGlueLogic())
        throw Exception("Try to set glueLogic to screen, but it`s already set");
    setGlueLogic(surface->getGlueLogic());
}

void Screen::resetTouchTarget() {
    // Keeps the screen alive, as it is still used after the base class call.
    const SmartPtr<Widget> self = holdSelf();
    Widget::resetTouchTarget();
    if (Surface* const surface = getSurface())
        surface->resetTouchedScreen();
}

bool Screen::requestChildFocus(Widget* child) {
    // A refusal by the surface leaves focusedChild as it was.
    Surface* const surface = getSurface();
    if (surface == nullptr || !surface->setFocusedScreen(this))
        return false;
    const auto entry = findWidget(child);
    if (entry == children.end()) {
        Logging::getModule("Screen").error("Attempt to focus widget that is not in z-order list");
        return false;
    }
    focusedChild.set(*entry);
    return true;
}

void Screen::clearFocus() {
    const SmartPtr<Widget> self = holdSelf();
    Widget::clearFocus();
    if (Surface* const surface = getSurface())
        surface->clearFocus();
}

Widget* Screen::findFocus() {
    if (Widget* const own = Widget::findFocus())
        return own;
    const Surface* const surface = getSurface();
    return surface != nullptr ? surface->findFocus() : nullptr;
}

} // namespace Mirath::UIEngine
