/*
 * Plays the members of a group together or one after another, inside the cycles of the group's own
 * clock. An update reads that clock first; when it shows the end or a new cycle, the members of
 * the old cycle are run out before anything else. Otherwise nested groups are stepped, ended
 * members dropped and due ones started through the owning list. `running` holds what has been
 * started and not yet dropped, `nextMember` and `memberStart` what comes next and when.
 */
#include "ui/animation/animators/animator_group.h"

#include "ui/animation/animation_list.h"
#include "ui/animation/animators/visual_value.h"
#include "ui/animation/descriptions/animation_group.h"

#include <algorithm>

namespace Mirath::UIEngine::Animations {

static bool hasEndlessMember(const AnimationBase& animation);

// Calls itself through `hasEndlessMember`, down to the members that are not groups.
static bool neverEnds(const SmartPtr<AnimationBase>& animation) {
    return animation->isEndless() || hasEndlessMember(*animation);
}

static bool hasEndlessMember(const AnimationBase& animation) {
    const auto* const group = dynamic_cast<const AnimationGroup*>(&animation);
    return group != nullptr &&
           std::any_of(group->getAnimations().begin(), group->getAnimations().end(), neverEnds);
}

// Null for any other animator.
static AnimatorGroup* asGroup(const SmartPtr<Animator>& animator) {
    return dynamic_cast<AnimatorGroup*>(animator.get());
}

// An endless member makes the group's own length meaningless, so the clock loses its end. That has
// to come before `beginCycle`, which reads the delay from the clock.
AnimatorGroup::AnimatorGroup(AnimationList* owner, const SmartPtr<AnimationGroup>& group,
                             const Duration& startTime)
    : Animator(group, startTime), owner(owner), endless(hasEndlessMember(*group)) {
    if (endless)
        getClock().removeEnd(group->getOffset());
    beginCycle();
}

const AnimationGroup& AnimatorGroup::getGroup() const {
    return static_cast<const AnimationGroup&>(*getAnimation());
}

SmartPtr<VisualValue> AnimatorGroup::getCurrentValue() const {
    return makeOtherValue();
}

void AnimatorGroup::setStartTime(const Duration& time) {
    // Taken before the base class moves the start. From 100 to 130, running members shift by 30;
    // `memberStart` is relative and stays.
    const Duration delay = time - getStartTime();
    for (const SmartPtr<Animator>& member : running)
        member->setStartTime(member->getStartTime() + delay);
    Animator::setStartTime(time);
}

bool AnimatorGroup::hasMembersLeft() const {
    return nextMember < getGroup().getAnimations().size();
}

void AnimatorGroup::collectNestedGroups(std::vector<SmartPtr<Animator>>& groups) const {
    for (const SmartPtr<Animator>& member : running) {
        if (const AnimatorGroup* const group = asGroup(member)) {
            groups.push_back(member);
            group->collectNestedGroups(groups);
        }
    }
}

Animator::Progress AnimatorGroup::update(const Duration& frameTime, const Duration& now) {
    if (isFinished())
        return {};
    const Frame frame{frameTime, now};
    // Read before `computeProgress`, which may advance the clock to another cycle.
    const std::int64_t cycle = getClock().getCycle();
    const float raw = computeProgress(frameTime, now);
    if (isFinished()) {
        runOut(frame);
        return {};
    }
    // The old cycle must be run out before `beginCycle` resets the index, or its remaining members
    // would be skipped.
    if (getClock().getCycle() != cycle) {
        runOut(frame);
        beginCycle();
    }
    // Still in the delay, with no member started. Once one has been, members are stepped whatever
    // the progress.
    if (raw < 0 && nextMember == 0)
        return {};

    stepMembers(frame);
    if (endless && running.empty() && !hasMembersLeft())
        stop(false);
    return {raw, raw};
}

// With cycles of 1000 ms and a delay of 200 ms, the first member of the second cycle is due at
// 1200 ms.
void AnimatorGroup::beginCycle() {
    nextMember = 0;
    memberStart = getClock().getDelayEnd();
}

// Nested groups go first, so that one ending in this frame makes room for its successor at once.
// The second pass gives groups that were just started their first step in the same frame.
void AnimatorGroup::stepMembers(const Frame& frame) {
    stepNestedGroups(frame);
    dropEndedMembers(frame.now);
    if (!running.empty())
        return;
    startMembers(frame);
    stepNestedGroups(frame);
}

void AnimatorGroup::stepNestedGroups(const Frame& frame) {
    for (const SmartPtr<Animator>& member : running)
        if (asGroup(member) != nullptr)
            owner->step(member, frame.time, frame.now);
}

// A sequence keeps its schedule, however late it notices an end. Only a member that was cut short, or had no
// end of its own, moves it.
void AnimatorGroup::dropEndedMembers(const Duration& now) {
    if (!getGroup().isParallel() && !running.empty() && running.front()->isFinished()) {
        const SmartPtr<AnimationBase>& ended = running.front()->getAnimation();
        // A member due at 0 that runs twice for 300 ms makes the next one due at 600 ms, even if
        // its end is noticed at 650 ms. Had it been cancelled, the next would be due at 650 ms.
        if (running.front()->getState() == State::Cancelled || neverEnds(ended))
            memberStart = now - getStartTime();
        else
            memberStart += ended->getDuration() * static_cast<float>(ended->getRepeatCount());
    }
    std::erase_if(running, [](const SmartPtr<Animator>& member) { return member->isFinished(); });
}

// All of a parallel group; of a sequence the next one that the list does not refuse. However late the frame,
// they start when they were due, since the group ends on time.
void AnimatorGroup::startMembers(const Frame& frame) {
    const bool parallel = getGroup().isParallel();
    const Duration startTime = getStartTime() + memberStart;
    while (hasMembersLeft() && (parallel || running.empty())) {
        // The index moves on before the list is asked, so a refused member is passed over, and a
        // sequence tries the next one with the same start time.
        const SmartPtr<AnimationBase>& member = getGroup().getAnimations()[nextMember++];
        if (const SmartPtr<Animator> animator = owner->startMember(member, startTime, frame.time, frame.now))
            running.push_back(animator);
    }
}

// The time of a cycle is up. Whatever the frames have missed of it still runs, at once and in order, so that
// the layer is left where the last member leaves it.
void AnimatorGroup::runOut(const Frame& frame) {
    while (!running.empty() || hasMembersLeft()) {
        if (running.empty())
            startMembers(frame);
        for (const SmartPtr<Animator>& member : running) {
            // Gives the member its first step without showing anything; a stop before that step is
            // what `Discarded` stands for.
            if (member->getState() == State::Created)
                member->computeProgress(frame.time, frame.now);
            // `stop` finishes just the running members of a nested group, so those not yet started
            // must be run out first.
            if (AnimatorGroup* const group = asGroup(member); group != nullptr && !group->isFinished())
                group->runOut(frame);
            member->stop(false);
            owner->report(member);
        }
        dropEndedMembers(frame.now);
    }
}

void AnimatorGroup::finishMembers() {
    for (const SmartPtr<Animator>& member : running) {
        member->stop(false);
        owner->report(member);
    }
    running.clear();
}

bool AnimatorGroup::stop(bool cancel) {
    finishMembers();
    return Animator::stop(cancel);
}

} // namespace Mirath::UIEngine::Animations
