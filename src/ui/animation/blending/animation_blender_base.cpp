/*
 * Keeps animators in two places: a map by id, which answers requests from outside, and the queues,
 * which are stepped and mixed. A new animator enters both, the queue through `onAnimatorAdded`.
 * Each frame steps the queues, stops what is covered, weighs what has a value, sweeps out what has
 * ended and then passes the result to `update`. Stopping an animator does not take it out of its
 * queue; the next mix does, so that `update` still hears of its end.
 */
#include "ui/animation/blending/animation_blender_base.h"

#include "core/math/nearly_equal.h"

#include <algorithm>

namespace Mirath::UIEngine::Animations {

// Ids above the signed range become negative keys, but two different ids still never share a key.
static std::int32_t toKey(unsigned id) {
    return static_cast<std::int32_t>(id);
}

static void report(const SmartPtr<Animator>& animator, ChangedAnimators& changed) {
    if (animator->takeChanged())
        changed.push_back(animator);
}

// One that has finished still counts, once, with its last value.
static bool contributes(const Animator& animator) {
    return animator.hasShownValue() &&
           (!animator.isFinished() || animator.getState() == Animator::State::Finished);
}

AnimationBlenderBase::AnimationBlenderBase(const SmartPtr<IPropertyAnimationHandle>& targetHandle)
    : targetHandle(targetHandle), defaultHandle(new AnimationHandlerDefault) {}

SmartPtr<Animator> AnimationBlenderBase::registerAnimation(const SmartPtr<AnimationBase>& animation,
                                                           const Duration& startTime) {
    const SmartPtr<Animator> animator = createAnimator(animation, startTime);
    // Inserts only if the id is free. An entry that has not finished stays, and the caller gets an
    // animator that is in neither the map nor a queue.
    const auto [entry, isNew] = animators.try_emplace(toKey(animation->getId()), animator);
    if (!isNew && !entry->second->isFinished())
        return animator;
    // The finished predecessor may still stand in its queue; only the map forgets it here.
    entry->second = animator;
    onAnimatorAdded(animator);
    return animator;
}

bool AnimationBlenderBase::startAnimation(unsigned id) {
    const auto entry = animators.find(toKey(id));
    if (entry == animators.end())
        return false;
    entry->second->consumeReady();
    return true;
}

bool AnimationBlenderBase::removeAnimation(unsigned id) {
    // Leaves the map first, while the queue still holds the animator until the next mix. True only
    // if the id was known and `stop` answered true.
    const auto entry = animators.extract(toKey(id));
    return entry && entry.mapped()->stop(true);
}

void AnimationBlenderBase::removeAllAnimations() {
    for (const auto& [id, animator] : animators)
        animator->stop(true);
    animators.clear();
}

void AnimationBlenderBase::removeFromMap(const SmartPtr<Animator>& animator) {
    const auto entry = animators.find(toKey(animator->getAnimation()->getId()));
    // The id may already belong to a newer animator, registered after this one finished, so the
    // entry goes only if it is this very animator.
    if (entry != animators.end() && entry->second == animator)
        animators.erase(entry);
}

bool AnimationBlenderBase::interruptAnimations(ChangedAnimators& changed) {
    for (const auto& [id, animator] : animators)
        if (animator->interrupt())
            report(animator, changed);
    // Erased after the loop, as erasing inside it would invalidate the iterator in use.
    std::erase_if(animators, [](const auto& entry) { return entry.second->isFinished(); });
    return animators.empty();
}

bool AnimationBlenderBase::hasStoppedAnimators() const {
    // Looks through the queues and not the map, since removed animators have already left the map.
    for (const Queue& queue : queues)
        for (const SmartPtr<Animator>& animator : queue)
            if (animator->isFinished())
                return true;
    return false;
}

bool AnimationBlenderBase::forEachSuspendable(const std::function<bool(Animator&)>& action,
                                              ChangedAnimators& changed) {
    bool any = false;
    for (const auto& [id, animator] : animators) {
        if (animator->pausesOnSuspension() && action(*animator)) {
            report(animator, changed);
            any = true;
        }
    }
    return any;
}

void AnimationBlenderBase::onSuspend() {
    // A repeated suspension keeps the first moment, so that the whole pause is skipped on
    // resuming.
    if (!suspendTime)
        suspendTime = AnimationClock::now();
}

void AnimationBlenderBase::onResume() {
    if (suspendTime)
        skipTime(AnimationClock::now() - *suspendTime);
    suspendTime.reset();
}

StepResult AnimationBlenderBase::animate(const Duration& frameTime, const Duration& now,
                                         ChangedAnimators& changed) {
    if (queues.empty()) // as on most layers
        return {};
    for (const Queue& queue : queues) {
        stepQueue(queue, frameTime, now, changed);
        // Must come before the mix, so that animators stopped here get no weight in this frame and
        // are swept out in it.
        cancelCovered(queue, now);
    }
    return mix(now, changed);
}

void AnimationBlenderBase::flushStoppedAnimators(const Duration& now, ChangedAnimators& changed) {
    if (hasStoppedAnimators())
        mix(now, changed);
}

StepResult AnimationBlenderBase::mix(const Duration& now, ChangedAnimators& changed) {
    frame.inputs.clear();
    frame.moving = false;
    for (Queue& queue : queues) {
        // Weighing comes before sweeping, or an animator that has just finished would be gone
        // before its last value is mixed.
        weighQueue(queue, now);
        sweepQueue(queue, changed);
    }
    std::erase_if(queues, [](const Queue& queue) { return queue.empty(); });

    update(frame, now);
    // Cleared only after `update`: the inputs hold plain pointers, and `ended` keeps alive the
    // animators that have left map and queue. `started` was filled while stepping, so clearing it
    // at the top of the mix would lose it.
    frame.started.clear();
    frame.ended.clear();
    const bool busy = frame.moving || !frame.inputs.empty();
    return {busy, busy};
}

void AnimationBlenderBase::stepQueue(const Queue& queue, const Duration& frameTime, const Duration& now,
                                     ChangedAnimators& changed) {
    for (const SmartPtr<Animator>& animator : queue) {
        if (animator->markReady())
            changed.push_back(animator);
        if (animator->isReady() || animator->isFinished())
            continue;
        const bool hadValue = animator->hasShownValue();
        animator->step(frameTime, now);
        if (!hadValue && animator->hasShownValue())
            frame.started.push_back(animator.get());
    }
}

float AnimationBlenderBase::getFactor(const Animator& animator, const Duration& now) const {
    // Counted from the first value and not from the start time, so a delay uses up none of the
    // fade.
    return blendFactor(animator.getFirstValueTime(), now, getTimeToBlend(animator));
}

// Those behind one that is fully faded in will never be seen again.
void AnimationBlenderBase::cancelCovered(const Queue& queue, const Duration& now) const {
    bool covered = false;
    for (auto entry = queue.rbegin(); entry != queue.rend(); ++entry) {
        if (!contributes(**entry))
            continue;
        if (covered)
            (*entry)->stop(true);
        // Set after the check, so the covering animator does not stop itself. Comparing with 1 is
        // exact because `blendFactor` clamps to that very value.
        covered = covered || getFactor(**entry, now) == 1;
    }
}

// From the newest to the oldest, each takes its factor of what the newer ones have left.
void AnimationBlenderBase::weighQueue(const Queue& queue, const Duration& now) {
    // An index and not an iterator, as inserting may reallocate. Inserting at this place puts the
    // queue's inputs oldest first, behind those of earlier queues.
    const auto first = static_cast<std::ptrdiff_t>(frame.inputs.size());
    float left = 1;
    for (auto entry = queue.rbegin(); entry != queue.rend(); ++entry) {
        const Animator& animator = **entry;
        if (!contributes(animator))
            continue;
        const float factor = getFactor(animator, now);
        frame.inputs.insert(frame.inputs.begin() + first, {&animator, factor * left});
        // With factors 0.25, 0.5 and 1 from newest to oldest, the fractions are 0.25, 0.375 and
        // 0.375, which add up to 1. If the oldest is still fading in, the sum stays below 1.
        left *= 1 - factor;
    }
}

void AnimationBlenderBase::sweepQueue(Queue& queue, ChangedAnimators& changed) {
    for (const SmartPtr<Animator>& animator : queue) {
        report(animator, changed);
        if (!animator->isFinished()) {
            frame.moving |= !animator->isReady();
            continue;
        }
        frame.ended.push_back(animator);
        // One that got its first value and ended in the same frame is reported as ended only.
        std::erase(frame.started, animator.get());
        removeFromMap(animator);
    }
    std::erase_if(queue, [](const SmartPtr<Animator>& animator) { return animator->isFinished(); });
}

float AnimationBlenderBase::blendFactor(const Duration& startTime, const Duration& now,
                                        const Duration& blendTime) {
    const Ticks length = toTicks(blendTime);
    // Without a blend time the value counts in full at once, and the division by zero is avoided.
    if (length <= 0)
        return 1;
    const float factor = static_cast<float>(toTicks(now - startTime)) / static_cast<float>(length);
    // 25 ms into a blend of 100 ms gives 0.25. The lower bound also covers a start that lies after
    // `now`, and keeps the factor from being 0.
    return std::clamp(factor, Math::epsilon, 1.0F);
}

Duration AnimationBlenderBase::fitTimeToBlend(const Animator& added, const Animator& predecessor) const {
    const auto whole = [](Duration time) { return Duration::fromMilliseconds(time.toMilliseconds()); };
    const AnimationBase& older = *predecessor.getAnimation();
    Duration remaining = whole(older.getDuration());
    if (!older.isEndless()) {
        // Saturates, so that a long duration with a high repeat count does not wrap around.
        const Duration total(saturatingProduct(remaining.toMicroseconds(), older.getRepeatCount()));
        // An older animation of 2 cycles of 300 ms that started at 1000 ms, met by a first value
        // at 1400 ms, has 1000 - 1400 + 600 = 200 ms left. A blend time of 250 ms is then cut to
        // 200 ms. An endless one allows up to one cycle.
        remaining = whole(predecessor.getStartTime()) - whole(added.getFirstValueTime()) + total;
    }
    // A predecessor that should be over already gives a negative remainder, which becomes no blend
    // at all.
    return whole(std::max(std::min(getTimeToBlend(added), remaining), Duration()));
}

} // namespace Mirath::UIEngine::Animations
