#pragma once

// Tells the listener of a layer or a widget, on the UI thread, that its animations have started or finished.
// It does not keep that owner alive, and asks for the listener only when it runs.

#include "ui/frame/surface_listeners.h"

namespace Mirath::UIEngine {

// `Link` is a weak reference to the owner, `getListener` a member of the owner.
template <typename Link, auto getListener>
class AnimationStateTask final : public AnimationReport {
public:
    AnimationStateTask(const Link& owner, bool started) : owner(owner), started(started) {}

    void run() override {
        const auto alive = owner.lock();
        auto* const listener = alive ? (*alive.*getListener)() : nullptr;
        if (listener == nullptr)
            return;
        if (started)
            listener->onStarted(alive);
        else
            listener->onFinished(alive);
    }

private:
    const Link owner;
    const bool started;
};

} // namespace Mirath::UIEngine
