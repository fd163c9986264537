/*
 * Leads touches and hovers to screens and remembers, separately, the one that holds the gesture
 * and the one under the pointer. The first touch is offered from the front to the screens it hits;
 * whichever consumes it gets the rest of the gesture without another hit test, until the last
 * pointer ends, an event is refused or the touch is cancelled. Hover is searched anew with each
 * event, and the screen left behind gets an exit. Handlers may remove screens or call back in, so
 * references are emptied before such calls and membership is tested again.
 */
#include "ui/widgets/surface.h"

#include "core/logging/logging.h"
#include "core/system/scope_exit.h"
#include "ui/frame/controllers/draw_controller.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using MessageController::TouchAction;

namespace {

void logTouchEvent(Logging::Module& log, const char* tag, const TouchEvent& event) {
    if (!Logging::Logging::isDebugInfoEnabled())
        return;
    Logging::ModuleStream record = log.debug();
    record << tag << ", time - " << event.getEventTime().toString() << ", pointer count - "
           << event.getPointerCount() << ", pointers: ";
    int32_t number = 0;
    for (const TouchEvent::Pointer& p : event.getPointers()) {
        record << " number - " << number++ << ", action - " << int32_t(p.action) << ", id - " << int32_t(p.id)
               << ", x - " << p.x << ", y - " << p.y << ", z - " << p.z << ", rawX - " << p.rawX
               << ", rawY - " << p.rawY << ", rawZ - " << p.rawZ << ", pressure - " << p.pressure
               << ", pointerType - " << int32_t(p.pointerType);
    }
    record << "." << Logging::endMessage;
}

// One finger up while another moves does not end the gesture. An event without pointers counts as
// an end.
bool endsGesture(const TouchEvent& event) {
    return std::ranges::all_of(event.getPointers(), [](const TouchEvent::Pointer& pointer) {
        return TouchAction::endsPointer(pointer.action) || pointer.action == TouchAction::HoverExit;
    });
}

} // namespace

// To those under the event, front first, until one consumes it.
template <typename Offer>
bool Surface::offerToScreens(const TouchEvent& event, Offer offer) {
    TouchEvent local = event;
    const Screens candidates = getCandidates();
    return std::any_of(candidates.rbegin(), candidates.rend(), [&](const SmartPtr<Screen>& screen) {
        // The second test is not idle: the hit test or an earlier handler may have removed the
        // screen from the surface since the candidates were gathered.
        return screen->mapPointersIfHit(local) && isCandidate(screen) && offer(screen, local);
    });
}

bool Surface::onTouchEvent(const TouchEvent& event) {
    logTouchEvent(log, "onTouchEvent", event);
    return TouchAction::isHover(event.getAction()) ? dispatchHoverToScreens(event)
                                                   : dispatchTouchToScreens(event);
}

bool Surface::dispatchTouchToScreens(const TouchEvent& event) {
    const SmartPtr<Screen> screen = touchedScreen.lock();
    bool consumed = false;
    try {
        if (screen) {
            TouchEvent local = event;
            // Converts without asking for a hit, so the target follows the finger outside itself,
            // where its coordinates may be negative.
            screen->convertPointersToLocal(local, false);
            consumed = screen->dispatchTouchEvent(local);
        } else {
            consumed = pickTouchedScreen(event);
        }
    } catch (...) {
        // After an exception the target stays for the events still to come. After the last event
        // none would release it, and the next gesture would go to it.
        if (endsGesture(event))
            resetTouchedScreen();
        throw;
    }
    if (!consumed || endsGesture(event))
        resetTouchedScreen();
    return consumed;
}

bool Surface::pickTouchedScreen(const TouchEvent& event) {
    return offerToScreens(event, [this](const SmartPtr<Screen>& screen, const TouchEvent& local) {
        screen->prepareForNewGesture();
        // Set before the dispatch so that the handler can already ask for the touch target or
        // cancel. If it throws, the caller above decides whether the target stays.
        touchedScreen.set(screen);
        const bool consumed = screen->dispatchTouchEvent(local);
        if (!consumed)
            touchedScreen.clear();
        return consumed;
    });
}

bool Surface::dispatchHoverToScreens(const TouchEvent& event) {
    const bool consumed = offerToScreens(event, [&](const SmartPtr<Screen>& screen, const TouchEvent& local) {
        // Both forms are needed: the new screen reads its local one, the previous screen gets its
        // exit from the unconverted one.
        return offerHover(screen, local, event);
    });
    if (!consumed)
        Widget::sendHoverExit(hoveredScreen.take(), event);
    return consumed;
}

bool Surface::offerHover(const SmartPtr<Screen>& screen, const TouchEvent& local, const TouchEvent& event) {
    if (hoveredScreen.leadsTo(screen.get())) {
        const bool consumed = screen->dispatchGenericMotionEvent(local);
        // A screen that refuses is forgotten here, so the search that goes on sends it no exit.
        if (!consumed)
            hoveredScreen.clear();
        return consumed;
    }
    if (!screen->acceptsHoverEntry(local))
        return false;
    const SmartPtr<Screen> previous = hoveredScreen.take();
    if (screen == defaultScreen || isListed(screen.get())) // else a handler has removed it
        hoveredScreen.set(screen);
    // The exit comes after the entry: acceptsHoverEntry has already told the new screen.
    Widget::sendHoverExit(previous, event);
    return true;
}

void Surface::cancelTouch() {
    // The order matters: without a touched screen the flag must not be raised, since nothing below
    // would lower it. A cancel asked for by a handler of the cancel ends here.
    if (!hasTouchedScreen() || std::exchange(cancellingTouch, true))
        return;
    const System::ScopeExit done([this] { cancellingTouch = false; });
    TouchEvent cancel;
    cancel.setEventTime(System::DateTime::now());
    // The pointer has no position, so the target gets the window's origin in its own coordinates:
    // -60,-10 for a widget at 60,10.
    cancel.getPointers().push_back({.action = TouchAction::Cancel, .pointerType = 1});
    onTouchEvent(cancel);
}

void Surface::resetTouchedScreen() {
    if (const SmartPtr<Screen> screen = touchedScreen.take()) // the screen calls this again
        screen->resetTouchTarget();
}

Widget* Surface::getTouchTarget() const {
    const SmartPtr<Screen> screen = touchedScreen.lock();
    return screen ? screen->getTouchTarget() : nullptr;
}

void Surface::signalTouchEvent(bool touching) {
    if (getDrawController())
        getDrawController()->signalTouchEvent(touching);
}

} // namespace Mirath::UIEngine
