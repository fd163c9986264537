/*
 * Keeps the screens and state listeners of a layer surface and passes changes of its state on to
 * them. A screen enters through attachScreen, which ties it to the surface and puts its layer
 * under the root layer; removal first takes focus, touch and hover from it. Handlers may change
 * the screens or listeners in the middle of a call, so the loops that call them run over copies
 * and check each entry against the live state. The default screen is held apart from the list, so
 * methods that reach it name it separately.
 */
#include "ui/widgets/surface.h"

#include "core/logging/logging.h"
#include "core/runtime/exception.h"
#include "core/runtime/thread.h"
#include "core/system/scope_exit.h"
#include "ui/base/exception.h"
#include "ui/widgets/logged_step.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Mirath::UIEngine {

namespace {

constexpr ScreenShotOptions widgetScreenShotOptions{false, true, true};

// Builds a new list in the same order, which stays valid when the surface's own list changes
// later.
Surface::Screens select(const Surface::Screens& screens, bool (Widget::*ask)() const, bool answer) {
    Surface::Screens selected;
    std::ranges::copy_if(screens, std::back_inserter(selected),
                         [&](const SmartPtr<Screen>& screen) { return (*screen.*ask)() == answer; });
    return selected;
}

} // namespace

template <typename Visit>
void Surface::forEachScreen(Visit visit) {
    // The copy holds a reference to each screen, so none ends during the loop. A screen that an
    // earlier visit removed is skipped, and one added meanwhile is not visited.
    for (const SmartPtr<Screen>& screen : Screens(screens)) {
        if (isListed(screen.get()))
            visit(*screen);
    }
}

template <typename Visit>
void Surface::forEachListener(Visit visit) {
    for (SurfaceStateListener* const listener : std::set(listeners)) {
        // Listeners are not owned, so one that was removed during the loop may be gone already and
        // must not be called.
        if (listeners.contains(listener))
            visit(*listener);
    }
}

Surface::Surface(const Vector2f& size, bool separateRenderThread, unsigned pacingMode,
                 std::size_t backgroundThreadCount)
    : LayersSurface(size, separateRenderThread, pacingMode, backgroundThreadCount),
      log(Logging::getModule("Surface")) {
    logLife(" : Surface(). Created in thread ");
    createCursorLayer();
    log.debug() << static_cast<const void*>(this) << ": Started to create a surface\n";
    logLife(": Finished to create a surface. Thread ");
}

Surface::~Surface() {
    logLife(": Started to destroy a surface. Thread ");
    logLife(": Finished to destroy a surface. Thread ");
    destroy();
    // The cursor layer leaves its owner while that widget still exists, and the links to screens
    // are cleared before the screens end.
    hideCursor(cursorOwner.lock().get());
    focusedScreen.clear();
    touchedScreen.clear();
    hoveredScreen.clear();
    // The screens end here, while the surface is whole: they and their widgets' handlers still call it.
    const Screens listed = std::exchange(screens, {});
    // Locals end in reverse order, so the default screen is let go before the listed ones. Both
    // members are already empty by then.
    const SmartPtr<Screen> front = std::exchange(defaultScreen, nullptr);
}

void Surface::logLife(const char* step) const {
    log.debug() << static_cast<const void*>(this) << step << Runtime::Thread::getCurrentThreadKey() << "\n";
}

void Surface::attachScreen(const SmartPtr<Screen>& screen) {
    screen->attachToSurface(this);
    screen->setWeakThis(screen);
    getRootLayer()->addLayer(screen->getRootLayer());
}

void Surface::addScreen(const SmartPtr<Screen>& screen) {
    if (!screen)
        throw Runtime::NullPointerException("You are trying to add null screen");
    // This throws for a screen of another surface, and comes first so that the list stays
    // unchanged in that case.
    attachScreen(screen);
    screens.push_back(screen);
    screen->setOpacity(getOpacity());
}

// Taken by value, so the screen outlives its list entry even if the caller passed that very entry.
void Surface::removeScreen(SmartPtr<Screen> screen) {
    if (!screen)
        throw Runtime::NullPointerException("You are trying to remove null screen");
    const SmartPtr<WidgetLayer> layer = screen->getRootLayer();
    // Either sign of membership is enough. The default screen passes by its layer, as it is not in
    // the list.
    if (!isListed(screen.get()) && !getRootLayer()->hasLayer(layer))
        throw Exception("Layer is not in the list");
    // Done while the screen is still listed and its layer attached, since letting go of input may
    // run handlers.
    releaseInputOf(*screen);
    screens.remove(screen);
    // Asked again, because a handler may have taken the layer out by now, and the test above also
    // admits a screen without one here.
    if (getRootLayer()->hasLayer(layer))
        getRootLayer()->removeLayer(layer);
}

void Surface::releaseInputOf(Screen& screen) {
    if (screen.isInFocus())
        screen.clearFocus();
    if (touchedScreen.leadsTo(&screen))
        resetTouchedScreen();
    if (hoveredScreen.leadsTo(&screen))
        hoveredScreen.clear();
    screen.dropFocus();
}

Surface::Screens::const_iterator Surface::findScreen(const Widget* screen) const {
    return std::ranges::find_if(screens,
                                [screen](const SmartPtr<Screen>& entry) { return entry.get() == screen; });
}

Surface::Screens Surface::getVisibleScreens() const {
    return select(screens, &Widget::isVisible, true);
}

Surface::Screens Surface::getNotVisibleScreens() const {
    return select(screens, &Widget::isVisible, false);
}

Surface::Screens Surface::getEnabledScreens() const {
    return select(screens, &Widget::isEnabled, true);
}

Surface::Screens Surface::getDisabledScreens() const {
    return select(screens, &Widget::isEnabled, false);
}

SmartPtr<Screen> Surface::getDefaultScreen() {
    if (!defaultScreen) {
        defaultScreen.reset(new Screen(getSize(), {0, 0}));
        attachScreen(defaultScreen);
    }
    return defaultScreen;
}

Surface::Screens Surface::getCandidates() const {
    Screens candidates = getVisibleScreens();
    // Added last, as the front-most, and without a look at its visibility; isCandidate makes the
    // same exception.
    if (defaultScreen)
        candidates.push_back(defaultScreen);
    return candidates;
}

bool Surface::isCandidate(const SmartPtr<Screen>& screen) const {
    return screen == defaultScreen || (screen->isVisible() && isListed(screen.get()));
}

SmartPtr<Widget> Surface::getSharedWidget(Widget* widget) const {
    // The shared pointer comes from whoever holds the widget: its parent, or the list of screens
    // if it has no parent.
    if (widget != nullptr && widget->getParent() != nullptr)
        return widget->getParent()->getWidget(widget);
    const auto entry = findScreen(widget);
    return entry != screens.end() ? SmartPtr<Widget>(*entry) : nullptr;
}

Widget* Surface::getWidgetAtPoint(const Vector2f& point) const {
    Vector3f local;
    for (const SmartPtr<Screen>& screen : getCandidates()) {
        if (!screen->getRootLayer()->hitsRawPoint(point, local) || !isCandidate(screen))
            continue;
        Widget* const found = screen->getWidgetAtPoint(point);
        // The first screen that is hit decides. If it has no widget at the point the answer is
        // null, and the screens after it are not tried.
        return isCandidate(screen) ? found : nullptr; // a generator may have removed it
    }
    return nullptr;
}

void Surface::setOpacity(float newOpacity) {
    LayersSurface::setOpacity(newOpacity);
    forEachScreen([newOpacity](Screen& screen) { screen.setOpacity(newOpacity); });
}

void Surface::makeScreenShot(Widget* widget, GraphicBuffer* buffer, const Recti& rect) {
    makeScreenShot(widget != nullptr ? widget->getRootLayer().get() : nullptr, buffer, rect,
                   widgetScreenShotOptions);
}

SmartPtr<Property> Surface::makeScreenShot(Widget* widget, const Recti& rect, const Vector2i& textureSize) {
    return makeScreenShot(widget != nullptr ? widget->getRootLayer().get() : nullptr, rect, textureSize,
                          widgetScreenShotOptions);
}

void Surface::addListener(SurfaceStateListener* listener) {
    if (listener != nullptr)
        listeners.insert(listener);
}

void Surface::notifyModeChanged(int mode) {
    // Listeners get 1 or 2 unchanged and 0 for any other mode, so both 3 and -1 arrive as 0.
    const unsigned known = mode == 1 || mode == 2 ? unsigned(mode) : 0;
    forEachListener([known](SurfaceStateListener& listener) { listener.onSurfaceModeChanged(known); });
    cancelTouch();
}

void Surface::notifyA() {
    forEachListener([](SurfaceStateListener& listener) { listener.onSurfaceNotifyA(); });
}

void Surface::notifyB() {
    forEachListener([](SurfaceStateListener& listener) { listener.onSurfaceNotifyB(); });
}

void Surface::requestUpdateForScreenshot() {
    const Vector2f newSize = getSize();
    // Resized before the listeners are told, so they find the default screen at its new size.
    if (defaultScreen)
        defaultScreen->setSize(newSize);
    LayersSurface::requestUpdateForScreenshot();
    forEachListener([&](SurfaceStateListener& listener) { listener.onSurfaceSizeChanged(newSize); });
}

void Surface::onBeforeSync() {
    if (!defaultScreen)
        return;
    WidgetLayer& root = *getRootLayer();
    const SmartPtr<WidgetLayer> layer = defaultScreen->getRootLayer();
    // The last layer is the front-most. The index can't underflow, as hasLayer has just shown that
    // there is at least one; a layer already in front is left alone.
    if (root.hasLayer(layer) && root.getLayer(root.getLayersCount() - 1) != layer)
        root.bringLayerToFront(layer);
}

// The controller is suspended already, and the surface is marked so only afterwards. So nothing may be thrown
// here, and a handler's `suspend` comes here again.
void Surface::onSuspend() {
    // A nested call finds the flag set and returns, so listeners are not told twice for one
    // suspension.
    if (std::exchange(suspending, true))
        return;
    const System::ScopeExit done([this] { suspending = false; });
    // Each step is wrapped on its own, so an exception from one listener is logged and the next
    // ones are still called.
    const auto logged = [](auto step) { runLogged("Surface", "onSuspend", step); };
    logged([this] { cancelTouch(); });
    forEachListener([&](SurfaceStateListener& listener) { logged([&] { listener.onSurfaceSuspended(); }); });
}

void Surface::onResume() {
    forEachListener([](SurfaceStateListener& listener) { listener.onSurfaceResumed(); });
}

void Surface::onContextAttached() {
    forEachListener([](SurfaceStateListener& listener) { listener.onSurfaceContextAttached(); });
    forEachScreen([](Screen& screen) { screen.onSurfaceContextAttached(); });
    // Needs a call of its own, since forEachScreen covers just the list.
    if (defaultScreen)
        defaultScreen->onSurfaceContextAttached();
}

} // namespace Mirath::UIEngine
