#pragma once

// Looks into the engine for the Java tests of widgets.

#include "api/ui/widget.h"

#include <atomic>
#include <sstream>
#include <string>

namespace Qenx {

class Within {
public:
    // The engine itself never calls these two.
    static void setFocusable(const Widget& widget) { widget.getNative()->setFocusable(true); }
    static void invalidateArea(const Widget& widget) { widget.getNative()->invalidate({1, 2, 3, 4}); }

    static int getLayersCount(const Widget& widget) { return int(widget.getNative()->getLayersCount()); }

    // A child of the engine's own, which takes the focus and notes each key.
    static void addKeyProbe(const Widget& widget) {
        const SmartPtr<UIEngine::Widget> probe(new KeyProbe);
        widget.getNative()->addWidget(probe);
        probe->requestFocus();
    }
    static std::string getProbedKey() { return probedKey; }

    static void watchEnd(const Widget& widget) {
        widget.getNative()->setHeldObject(SmartPtr<EndWatcher>(new EndWatcher));
    }
    static int getEndsOnUiThread() { return endsOnUiThread; }
    static int getEndsElsewhere() { return endsElsewhere; }

private:
    struct KeyProbe final : UIEngine::Widget {
        KeyProbe() : UIEngine::Widget({1, 1}) {}

        bool onKeyEvent(const UIEngine::KeyEvent& e) override {
            std::ostringstream text;
            text << e.getKeyCode() << ' ' << e.getKeyAction() << ' ' << e.getKeyFlag() << ' '
                 << e.getRepeatCount() << ' ' << e.getEventTime() << ' ' << e.getDownTime() << ' '
                 << e.getCharacter() << ' ';
            for (const bool on : {e.isLeftCtrlPressed(), e.isRightCtrlPressed(), e.isLeftShiftPressed(),
                                  e.isRightShiftPressed(), e.isLeftAltPressed(), e.isRightAltPressed(),
                                  e.isFunctionPressed(), e.isMetaPressed(), e.isSymPressed(), e.isNumLockOn(),
                                  e.isCapsLockOn(), e.isScrollLockOn(), e.isSystem(), e.isPrintable()})
                text << on;
            probedKey = text.str();
            return true;
        }
    };

    struct EndWatcher {
        ~EndWatcher() { ++(queue.isOwnerThread() ? endsOnUiThread : endsElsewhere); }

        const UIDeleteQueue& queue = UIDeleteQueue::requireBinding();
    };

    static inline std::string probedKey;
    static inline std::atomic<int> endsOnUiThread = 0;
    static inline std::atomic<int> endsElsewhere = 0;
};

} // namespace Qenx
