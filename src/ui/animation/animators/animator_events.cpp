// The way from an animator's changes of state to its listener on the UI thread.

#include "ui/animation/animators/animation_listener.h"
#include "ui/animation/animators/animator.h"
#include "ui/animation/animators/visual_value.h"
#include "ui/animation/guarded.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine::Animations {

// The new state is stored before the event is queued, since the event copies it. Setting the
// current state again leaves no trace, so a listener isn't told twice.
void Animator::setState(State newState) {
    if (state == newState)
        return;
    state = newState;
    changed = true;
    queueEvent();
}

bool Animator::takeChanged() {
    return std::exchange(changed, false);
}

// Without a listener nothing is kept, so one that is set later does not hear of earlier changes.
// The value is cloned because an animator may overwrite its own in later frames, before the UI
// thread takes the event.
void Animator::queueEvent() {
    if (animation->getAnimationListener() == nullptr)
        return;
    const SmartPtr<VisualValue> value = getCurrentValue();
    const StatusEvent event{animation->getId(), state, value ? value->clone() : value};
    Runtime::LockGuard guard(eventsLock);
    events.push_back(event);
}

void Animator::deliverEvents() {
    if (!readyNotified.exchange(true)) {
        guarded("The start of an animation", [this] { animation->notifyReady(); });
        return;
    }
    IAnimationStatusEventListener* const listener = animation->getAnimationListener();
    if (listener == nullptr)
        return;

    // One at a time: a listener may end the surface, which has it told the rest at once.
    while (const std::optional<StatusEvent> event = takeEvent())
        deliver(*event, *listener);
}

// Oldest first. The lock is released before the listener is called, so a listener that causes a
// nested delivery can empty the queue, and the outer loop then finds nothing.
std::optional<Animator::StatusEvent> Animator::takeEvent() {
    Runtime::LockGuard guard(eventsLock);
    if (events.empty())
        return std::nullopt;
    const StatusEvent first = events.front();
    events.erase(events.begin());
    return first;
}

void Animator::deliver(const StatusEvent& event, IAnimationStatusEventListener& listener) {
    using Listener = IAnimationStatusEventListener;
    // The value goes to the listener before the call, so that the callback can already read it.
    const auto tell = [&](void (Listener::*call)(unsigned)) {
        listener.setCurrentValue(event.value);
        guarded("A call of an animation's listener", [&] { (listener.*call)(event.id); });
    };

    switch (event.state) {
    case State::Started:
        return tell(&Listener::onStarted);
    case State::Repeated:
        ++repeatsReported;
        return tell(&Listener::onRepeated);
    case State::Paused:
        return tell(&Listener::onPaused);
    case State::Resumed:
        return tell(&Listener::onResumed);
    case State::Cancelled:
        return tell(&Listener::onCancelled);
    case State::Discarded:
        return tell(&Listener::onDiscarded);
    case State::Finished: {
        // Cycles that no step has seen are told of now. An endless count is negative here.
        constexpr std::int64_t mostMadeUp = 100000;
        // The first cycle counts as reported. With a count of 5 and one repeat delivered, 5 - 2 =
        // 3 calls are made up, with the id and value of the finishing event.
        const std::int64_t missing = static_cast<std::int32_t>(repeatCount) - repeatsReported;
        for (std::int64_t i = 0; i < std::min(missing, mostMadeUp); ++i)
            tell(&Listener::onRepeated);
        return tell(&Listener::onFinished);
    }
    // Queued like the other states, but a listener has no call for them.
    case State::Created:
    case State::Running:
        return;
    }
}

bool Animator::markReady() {
    if (syncState != SyncState::Waiting)
        return false;
    syncState = SyncState::Ready;
    return true;
}

// Succeeds once: the state goes on to Free, from which `markReady` does not return to Ready.
bool Animator::consumeReady() {
    if (!isReady())
        return false;
    syncState = SyncState::Free;
    return true;
}

} // namespace Mirath::UIEngine::Animations
