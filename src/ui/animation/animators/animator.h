#pragma once

// One run of an animation on one layer: its clock, its state and the events for its listener. Subclasses know
// what is animated. Everything runs under the draw controller's mutex, on the UI thread or on the one that
// drives the frames, except `deliverEvents`.

#include "core/runtime/fast_mutex.h"
#include "core/system/non_copyable.h"
#include "ui/animation/animators/cycle_clock.h"
#include "ui/animation/descriptions/animation_base.h"

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <optional>
#include <vector>

namespace Mirath::UIEngine::Animations {

class Animator : private System::NonCopyable {
public:
    enum class State : uint32_t {
        Created = 0,
        Started = 1,
        Repeated = 2,
        Running = 3,
        Paused = 4,
        Resumed = 5,
        Cancelled = 6,
        Finished = 7,
        Discarded = 8, // stopped before its first step
    };

    struct Progress {
        float raw = noProgress;
        float eased = noProgress;
    };

    // The description must exist. Its times, directions and fills are read here, once.
    Animator(const SmartPtr<AnimationBase>& animation, const Duration& startTime);
    virtual ~Animator() = default;

    // Moves the clock and the state. The update that finishes the animation shows the last value itself, so
    // that the event can carry it.
    virtual Progress update(const Duration& frameTime, const Duration& now);
    // Shows the value at an eased progress.
    virtual bool applyProgress(float /*progress*/) { return true; }
    // Cancels, or finishes with the fill-after value. Does nothing once the animator has ended; what showing
    // the value throws is logged, and it ends all the same.
    virtual bool stop(bool cancel);
    // Only while `Running`.
    virtual bool pause();
    virtual bool resume();
    [[nodiscard]] virtual bool isRunning() const;
    // Has ended, in whichever way.
    [[nodiscard]] virtual bool isFinished() const { return state >= State::Cancelled; }
    // A new cycle has begun, in the same direction.
    virtual void onRepeat() {}
    [[nodiscard]] virtual SmartPtr<VisualValue> getCurrentValue() const { return {}; }
    // Asked in each step once the time is over; false shows the end and waits.
    virtual bool canFinish() { return true; }

    // `update`, and what follows from it. What the application's code throws is logged and cancels the
    // animation.
    void step(const Duration& frameTime, const Duration& now);
    // How many steps the frame-rate limit allows in this frame.
    [[nodiscard]] int takeDueSteps(const Duration& now);

    // What a suspension of the surface, and its end, mean for an animation that pauses.
    bool suspend();
    bool resumeFromSuspension();
    [[nodiscard]] bool pausesOnSuspension() const;
    // Ends the animation if its description asks for that. True when it has ended, now or earlier.
    bool interrupt();

    [[nodiscard]] const SmartPtr<AnimationBase>& getAnimation() const { return animation; }
    // For one of the same class, before the first step.
    void setAnimation(const SmartPtr<AnimationBase>& replacement) { animation = replacement; }
    [[nodiscard]] Duration getStartTime() const { return startTime; }
    virtual void setStartTime(const Duration& time);
    // The start, or the end of a delay in which nothing is shown.
    [[nodiscard]] Duration getFirstValueTime() const { return startTime + clock.getBlankTime(); }
    [[nodiscard]] Duration getTimeLeft(const Duration& now) const {
        return clock.getTotalTime() - std::max(now - startTime, Duration());
    }
    [[nodiscard]] bool hasShownValue() const { return valueShown; }
    [[nodiscard]] bool isImplicit() const { return animation->isImplicit(); }
    // Whatever its state. What the application's code throws is logged.
    void showEnd();
    // `former` moved the same property. The value of an implicit one is owed until an explicit one has shown
    // its own.
    void takePlaceOf(const SmartPtr<Animator>& former);
    // At its end. Does nothing unless there is such a value still.
    void showOwedValue();
    void dropOwedValue() { owed = nullptr; }
    [[nodiscard]] State getState() const { return state; }
    // Whether there are new events.
    bool takeChanged();
    // The raw progress of `update`, with the same changes of state, but nothing is eased or shown.
    float computeProgress(const Duration& frameTime, const Duration& now);

    // On the UI thread, without the draw controller's mutex. The first call for a synchronised start only
    // tells that the animator is ready.
    void deliverEvents();

    // A synchronised start: the first frame marks the animator ready, and it is not stepped until that is
    // consumed.
    bool markReady();
    [[nodiscard]] bool isReady() const { return syncState == SyncState::Ready; }
    bool consumeReady();

protected:
    [[nodiscard]] CycleClock& getClock() { return clock; }

private:
    enum class SyncState { Free, Waiting, Ready };

    struct StatusEvent {
        unsigned id;
        State state;
        SmartPtr<VisualValue> value;
    };

    struct Reading {
        float raw;
        bool finishes = false;
    };

    Reading readClock(const Duration& frameTime, const Duration& now);
    void takeLateStartTime(const Duration& frameTime);
    void settleToRunning();
    [[nodiscard]] float getFillAfterProgress(float natural) const;
    void show(float progress) { valueShown |= applyProgress(progress); }

    void setState(State newState);
    void queueEvent();
    std::optional<StatusEvent> takeEvent();
    void deliver(const StatusEvent& event, IAnimationStatusEventListener& listener);

    SmartPtr<AnimationBase> animation;
    CycleClock clock;
    const unsigned repeatCount;
    const unsigned fillAfterMode;
    Duration startTime;
    Duration pauseTime;
    bool deferredPending = false;
    Duration fpsLastTime;
    Duration fpsAccumulator;

    State state = State::Created;
    bool changed = false;
    bool valueShown = false;
    SmartPtr<Animator> owed; // the implicit one that it has replaced
    SyncState syncState;

    // Shared with `deliverEvents`.
    Runtime::FastMutex eventsLock;
    std::vector<StatusEvent> events;
    std::atomic<bool> readyNotified;
    std::int64_t repeatsReported = 1; // the cycles that the listener knows of; only `deliverEvents` uses it
};

} // namespace Mirath::UIEngine::Animations
