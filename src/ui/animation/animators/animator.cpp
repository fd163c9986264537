/*
 * Runs one animation as a state machine driven by frame times. `readClock` turns the time since
 * the start into raw progress and moves the state, `update` adds easing and shows the finishing
 * value, and `step` shows the others and cancels the animation when a step fails. Pauses and late
 * starts work by moving the start time, and the time of the fps limit has to move with it.
 */
#include "ui/animation/animators/animator.h"

#include "core/math/saturate.h"
#include "ui/animation/curves/timing_function.h"
#include "ui/animation/guarded.h"

#include <utility>

namespace Mirath::UIEngine::Animations {

Animator::Animator(const SmartPtr<AnimationBase>& animation, const Duration& startTime)
    : animation(animation),
      clock(*animation),
      repeatCount(animation->getRepeatCount()),
      fillAfterMode(animation->getFillAfterMode()),
      startTime(startTime),
      fpsLastTime(startTime),
      syncState(animation->isSynchronizedStartEnabled() ? SyncState::Waiting : SyncState::Free),
      readyNotified(!animation->isSynchronizedStartEnabled()) {}

void Animator::setStartTime(const Duration& time) {
    startTime = time;
    fpsLastTime = time;
    fpsAccumulator = Duration();
}

bool Animator::isRunning() const {
    return state == State::Started || state == State::Repeated || state == State::Running ||
           state == State::Resumed;
}

// The states that only announce something last for one step.
void Animator::settleToRunning() {
    if (Animator::isRunning())
        state = State::Running;
}

// A deferred start is taken again in the second step: the first frame may have been a long one.
void Animator::takeLateStartTime(const Duration& frameTime) {
    // With a deferred start and frames at 100 and 400, the start time becomes 100 and then 400, so
    // the time between the two steps does not count as progress.
    if (state == State::Created) {
        deferredPending = animation->isDeferredStartEnabled();
        if (deferredPending || animation->isSynchronizedStartEnabled())
            setStartTime(frameTime);
    } else if (std::exchange(deferredPending, false)) {
        setStartTime(frameTime);
    }
}

float Animator::getFillAfterProgress(float natural) const {
    if (fillAfterMode == FillAfterMode::StartValue)
        return 0;
    return fillAfterMode == FillAfterMode::EndValue ? 1 : natural;
}

Animator::Reading Animator::readClock(const Duration& frameTime, const Duration& now) {
    if (state == State::Discarded)
        return {noProgress};
    // A cancelled animation has no natural end: the fill modes StartValue and EndValue still yield
    // 0 or 1, otherwise `noProgress` passes through.
    if (isFinished())
        return {getFillAfterProgress(state == State::Finished ? clock.getNaturalEnd() : noProgress)};

    takeLateStartTime(frameTime);
    const Ticks ticks = toTicks(now - startTime);
    // The first step reports Started even when the time is already over. Finishing waits for a
    // later step, so that both states can be seen.
    if (state == State::Created) {
        setState(State::Started);
        return {clock.isOver(ticks) ? getFillAfterProgress(clock.getNaturalEnd()) : clock.advanceTo(ticks)};
    }

    settleToRunning();
    if (clock.isOver(ticks)) {
        if (!canFinish())
            return {clock.getNaturalEnd()};
        return {getFillAfterProgress(clock.getNaturalEnd()), true};
    }
    const std::int64_t cycle = clock.getCycle();
    const float raw = clock.advanceTo(ticks);
    // A jump over several cycles in one step, say from 1 to 4, gives a single Repeated.
    if (clock.getCycle() != cycle)
        setState(State::Repeated);
    return {raw};
}

float Animator::computeProgress(const Duration& frameTime, const Duration& now) {
    const Reading reading = readClock(frameTime, now);
    if (reading.finishes)
        setState(State::Finished);
    return reading.raw;
}

Animator::Progress Animator::update(const Duration& frameTime, const Duration& now) {
    const Reading reading = readClock(frameTime, now);
    Progress progress{reading.raw, reading.raw};
    if (animation->getTimingFunction() && reading.raw >= 0)
        progress.eased = animation->getTimingFunction()->getInterpolationTime(reading.raw);
    // The last value is shown before the state changes, and `step` skips Finished so as not to
    // show it twice.
    if (reading.finishes) {
        show(progress.eased);
        setState(State::Finished);
    }
    return progress;
}

void Animator::step(const Duration& frameTime, const Duration& now) {
    const bool stepped = guarded("An animation", [&] {
        const Progress progress = update(frameTime, now);
        if (state == State::Repeated && !animation->isAutoReverseEnabled())
            onRepeat();
        // A cancelled animator still passes here, so a final step shows its fill value.
        if (progress.raw >= 0 && state != State::Finished)
            show(progress.eased);
    });
    if (!stepped)
        stop(true);
}

void Animator::showEnd() {
    guarded("The last value of an animation", [this] { applyProgress(1); });
}

void Animator::takePlaceOf(const SmartPtr<Animator>& former) {
    // If explicit B replaces implicit A, and explicit C replaces B before B has shown anything, C
    // ends up owing A's end. An implicit successor owes nothing, and what the former one owed is
    // dropped.
    const SmartPtr<Animator> inherited = std::exchange(former->owed, nullptr);
    if (!isImplicit())
        owed = former->isImplicit() ? former : former->valueShown ? nullptr : inherited;
}

void Animator::showOwedValue() {
    if (const SmartPtr<Animator> implicit = std::exchange(owed, nullptr); implicit && !valueShown)
        implicit->showEnd();
}

int Animator::takeDueSteps(const Duration& now) {
    const std::uint64_t limit = animation->getFpsLimit();
    if (limit == 0)
        return 1;
    // With a limit of 25 the interval is 40000: frames 16000 apart give 0, 0 and 1 step, and 8000
    // carries over.
    fpsAccumulator += now - std::exchange(fpsLastTime, now);

    // All steps of a frame are given the same time, so more of them would show nothing new.
    constexpr int mostSteps = 16;
    const Duration interval(Math::saturate<std::int64_t>(1e6 / static_cast<double>(limit)));
    int steps = 0;
    for (; steps < mostSteps && fpsAccumulator >= interval; ++steps)
        fpsAccumulator -= interval;
    // Drops the backlog of a long stall, which would otherwise spill into the next frames.
    if (steps == mostSteps)
        fpsAccumulator = Duration();
    return steps;
}

bool Animator::stop(bool cancel) {
    if (isFinished())
        return true;
    readyNotified = true;
    syncState = SyncState::Free;
    // Before its first step an animator is discarded, whatever `cancel` says.
    if (state == State::Created || cancel) {
        setState(state == State::Created ? State::Discarded : State::Cancelled);
        return true;
    }
    guarded("The last value of an animation", [this] { show(getFillAfterProgress(clock.getNaturalEnd())); });
    setState(State::Finished);
    return true;
}

bool Animator::pause() {
    if (state != State::Running)
        return false;
    setState(State::Paused);
    pauseTime = AnimationClock::now();
    return true;
}

bool Animator::resume() {
    if (state != State::Paused)
        return false;
    setState(State::Resumed);
    // Started at 100, paused at 300 and resumed at 500, the start moves to 300, so the elapsed
    // time is still 200.
    const Duration pause = AnimationClock::now() - pauseTime;
    startTime += pause;
    fpsLastTime += pause;
    return true;
}

bool Animator::pausesOnSuspension() const {
    return animation->getOnSuspendBehaviour() == OnSuspendBehaviour::Pause;
}

bool Animator::suspend() {
    // `pause` accepts only Running, so a Started, Repeated or Resumed animator has to settle
    // first.
    settleToRunning();
    return pause();
}

bool Animator::resumeFromSuspension() {
    // An animator that was never stepped begins now; `resume` then returns false, as nothing was
    // paused.
    if (state == State::Created)
        setStartTime(AnimationClock::now());
    return resume();
}

bool Animator::interrupt() {
    const unsigned behaviour = animation->getOnSuspendBehaviour();
    // Any other behaviour leaves the animator as it is.
    if (behaviour == OnSuspendBehaviour::Cancel || behaviour == OnSuspendBehaviour::Finish)
        stop(behaviour == OnSuspendBehaviour::Cancel);
    return isFinished();
}

} // namespace Mirath::UIEngine::Animations
