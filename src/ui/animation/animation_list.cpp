/*
 * Registers, steps and ends the animators of one target and collects those whose state has
 * changed. Group, sprite and transition have a single place each, named properties have one for
 * each pair of slot and name, and bone and pose animations go to two blenders. An animator that
 * loses its place waits in stoppedAnimators until takeFinalSteps lets it show its last value.
 * Changes gather in reported, and animating, interrupting, flushing, suspending and resuming move
 * them to the caller's list at their end.
 */
#include "ui/animation/animation_list.h"

#include "ui/animation/animation_target.h"
#include "ui/animation/animators/animator_group.h"
#include "ui/animation/animators/animator_sprite.h"
#include "ui/animation/animators/animator_transition.h"
#include "ui/animation/animators/custom_property_animator.h"
#include "ui/animation/blending/pose_animation_blender.h"
#include "ui/animation/blending/skeletal_animation_blender.h"
#include "ui/animation/descriptions/animation_group.h"
#include "ui/animation/descriptions/description_cast.h"
#include "ui/animation/descriptions/sprite_animation.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/animation/guarded.h"

#include <algorithm>
#include <iterator>

namespace Mirath::UIEngine::Animations {

using State = Animator::State;

AnimationList::AnimationList(VisualLayer* owner) : AnimationList(makeAnimationTarget(*owner)) {}

// Members are initialised in the order the class declares them, so defaultHandler has to stand
// there before the blenders, which are given it.
AnimationList::AnimationList(const SmartPtr<AnimationTarget>& target)
    : target(target),
      defaultHandler(target->createHandle(0, false)),
      skeletalBlender(new SkeletalAnimationBlender(defaultHandler, target->getBoneParams())),
      poseBlender(new PoseAnimationBlender(defaultHandler)) {}

AnimationList::~AnimationList() = default;

std::size_t AnimationList::getAnimationsCount() const {
    // Empty places hold null. Animators that are stopped and only wait for their final step are
    // not counted.
    const auto occupied = singles.size() - std::count(singles.begin(), singles.end(), nullptr);
    return occupied + propertyAnimators.size() + skeletalBlender->getAnimationCount() +
           poseBlender->getAnimationCount();
}

void AnimationList::forEachAnimatedTwin(
    const std::function<void(const EngineModel::Property&)>& visit) const {
    for (const auto& entry : propertyAnimators) {
        const auto& [slot, name] = entry.first;
        // Slot 0 is left out, so only properties of the other slots are visited, and only where
        // the target still has one.
        if (slot == 0)
            continue;
        if (const SmartPtr<EngineModel::Property> property = target->getProperty(name, slot))
            visit(*property);
    }
}

// Those of the single slots and of the properties, in the order of their steps.
template <typename Visit>
void AnimationList::forEachAnimator(Visit visit) {
    for (const SmartPtr<Animator>& animator : singles)
        if (animator)
            visit(animator);
    for (const auto& entry : propertyAnimators)
        visit(entry.second);
}

// Nested groups occupy no place of their own and can be reached only through the outer group.
// Without one the result is empty.
std::vector<SmartPtr<Animator>> AnimationList::getNestedGroups() const {
    std::vector<SmartPtr<Animator>> groups;
    if (singles[GroupSlot])
        static_cast<const AnimatorGroup&>(*singles[GroupSlot]).collectNestedGroups(groups);
    return groups;
}

void AnimationList::report(const SmartPtr<Animator>& animator) {
    if (animator->takeChanged())
        reported.push_back(animator);
}

// Registration

bool AnimationList::registerAnimation(const SmartPtr<AnimationBase>& animation, const Duration& startTime,
                                      unsigned slot) {
    SmartPtr<Animator> animator;
    return registerAnimation(animation, startTime, animator, slot);
}

bool AnimationList::registerAnimation(const SmartPtr<AnimationBase>& animation, const Duration& startTime,
                                      SmartPtr<Animator>& animator, unsigned slot) {
    // Resetting on failure keeps the caller from taking a pointer it passed in for the new
    // animator. An unsupported type ends in null as well, and so in false.
    if (!animation ||
        !guarded("An animation", [&] { animator = createAnimator(animation, startTime, slot); }))
        animator.reset();
    return static_cast<bool>(animator);
}

// What throws has replaced nothing.
SmartPtr<Animator> AnimationList::createAnimator(const SmartPtr<AnimationBase>& animation,
                                                 const Duration& startTime, unsigned slot) {
    switch (animation->getType()) {
    case AnimationType::Group:
        // The new animator is built before occupy retires the old one, so an exception in its
        // construction leaves the old one running.
        return occupy(GroupSlot, createGroupAnimator(animation, startTime));
    case AnimationType::Property:
        return registerPropertyAnimation(descriptionCast<PropertyAnimation>(animation), startTime, slot);
    case AnimationType::Sprite:
        return occupy(SpriteSlot, SmartPtr<Animator>(new CustomAnimatorSprite(
                                      descriptionCast<SpriteAnimation>(animation), startTime, defaultHandler,
                                      target->getBaseRect())));
    case AnimationType::Transition:
        return registerTransition(descriptionCast<TransitionAnimation>(animation), startTime);
    default:
        return {};
    }
}

SmartPtr<Animator> AnimationList::createGroupAnimator(const SmartPtr<AnimationBase>& animation,
                                                      const Duration& startTime) {
    // Only builds the group and takes no place, so that startMember can use it for a nested group
    // too.
    return SmartPtr<Animator>(new AnimatorGroup(this, descriptionCast<AnimationGroup>(animation), startTime));
}

SmartPtr<Animator> AnimationList::registerPropertyAnimation(const SmartPtr<PropertyAnimation>& animation,
                                                            const Duration& startTime, unsigned slot) {
    switch (animation->getPropertyType()) {
    case PropertyType::BoneParams:
        return skeletalBlender->registerAnimation(animation, startTime);
    case PropertyType::PoseParams:
        return poseBlender->registerAnimation(animation, startTime);
    case PropertyType::Custom:
        return registerNamedProperty(animation, startTime, slot);
    default:
        return {};
    }
}

SmartPtr<Animator> AnimationList::registerNamedProperty(const SmartPtr<PropertyAnimation>& animation,
                                                        const Duration& startTime, unsigned slot) {
    const std::string& name = animation->getPropertyName();
    // Creation and lookups come before the map is touched, so a failure here leaves the former
    // animator in its place.
    const SmartPtr<Animator> animator = createCustomPropertyAnimator(
        animation, startTime, target->getProperty(name, slot),
        slot == 0 ? defaultHandler : target->createHandle(slot, animation->isImplicit()));
    // Leaves an existing entry as it is. The old animator is then swapped out below, under the
    // same key.
    const auto [entry, isNew] = propertyAnimators.try_emplace({slot, name}, animator);
    if (!isNew) {
        const SmartPtr<Animator> former = std::exchange(entry->second, animator);
        if (slot == 0) // the surface sees to the others
            animator->takePlaceOf(former);
        // The key goes along, so that overruleStopped can find the former animator while it waits.
        retire(former, entry->first);
    }
    // Has to follow retire, so that the animator just replaced is overruled too and can't write
    // its last value over the new one.
    if (animator->isImplicit()) // it brings a new value
        overruleStopped(entry->first);
    return animator;
}

SmartPtr<Animator> AnimationList::registerTransition(const SmartPtr<TransitionAnimation>& animation,
                                                     const Duration& startTime) {
    // Thrown before occupy, so a transition that is already running stays.
    if (!animation->getTransition())
        throw Exception("The transition animation has no transition");
    return occupy(TransitionSlot, target->createTransitionAnimator(animation, startTime));
}

SmartPtr<Animator> AnimationList::occupy(SingleSlot slot, const SmartPtr<Animator>& animator) {
    if (singles[slot])
        retire(slot);
    singles[slot] = animator;
    return animator;
}

// Members follow each other within one frame when a group runs out. So that the newest has the last word,
// whatever has ended before shows its last value first.
SmartPtr<Animator> AnimationList::startMember(const SmartPtr<AnimationBase>& member,
                                              const Duration& startTime, const Duration& frameTime,
                                              const Duration& now) {
    flushBlenders(now);
    SmartPtr<Animator> animator;
    // A nested group must not go through registerAnimation: it would occupy the group slot and
    // retire the outer group.
    if (member->getType() == AnimationType::Group)
        guarded("An animation", [&] { animator = createGroupAnimator(member, startTime); });
    else
        registerAnimation(member, startTime, animator, 0);
    // Comes after the registration, so that whatever the member has just replaced shows its last
    // value now and not in a later frame.
    takeFinalSteps(frameTime, now);
    return animator;
}

bool AnimationList::startAnimation(unsigned id) {
    bool found = false;
    forEachAnimator([&](const SmartPtr<Animator>& animator) {
        // The walk can't be cut short, so the flag makes sure that just the first match is
        // started. The blenders are asked only if there was none.
        if (!found && animator->getAnimation()->getId() == id) {
            animator->consumeReady();
            found = true;
        }
    });
    return found || skeletalBlender->startAnimation(id) || poseBlender->startAnimation(id);
}

// Ends

// Cancels an animator that has left its place, unless it has ended.
void AnimationList::retire(const SmartPtr<Animator>& animator, std::optional<PropertyKey> key) {
    animator->stop(true);
    stoppedAnimators.push_back({animator, std::move(key)});
}

void AnimationList::retire(SingleSlot slot) {
    // Adds to the flag instead of setting it, so retiring a sprite does not forget a transition
    // interrupted before.
    transitionInterrupted |= slot == TransitionSlot;
    retire(std::exchange(singles[slot], nullptr), std::nullopt);
}

// The predicate may act as well as judge: interruptAnimations passes one that interrupts each
// animator and retires those that answer true.
template <typename Predicate>
void AnimationList::retireIf(Predicate ends) {
    for (const SingleSlot slot : {GroupSlot, SpriteSlot, TransitionSlot})
        if (singles[slot] && ends(*singles[slot]))
            retire(slot);
    std::erase_if(propertyAnimators, [&](const auto& entry) {
        if (!ends(*entry.second))
            return false;
        // The waiting list takes its own reference and a copy of the key, so both survive the
        // removal of the entry.
        retire(entry.second, entry.first);
        return true;
    });
}

void AnimationList::removeAnimation(unsigned id) {
    const auto matches = [id](const Animator& animator) { return animator.getAnimation()->getId() == id; };
    bool found = false;
    // The match is tested first, so the flag is set by a real match and further animators with the
    // same id stay.
    retireIf([&](const Animator& animator) { return matches(animator) && !std::exchange(found, true); });
    if (found || skeletalBlender->removeAnimation(id) || poseBlender->removeAnimation(id))
        return;
    // Tried last. Such a group has no place to empty, so it is only stopped and queued for its
    // end.
    for (const SmartPtr<Animator>& group : getNestedGroups())
        if (matches(*group))
            return retire(group, std::nullopt);
}

bool AnimationList::removeAllAnimations() {
    retireIf([](const Animator&) { return true; });
    skeletalBlender->removeAllAnimations();
    poseBlender->removeAllAnimations();
    return true;
}

void AnimationList::removePropertyAnimator(unsigned slot, const std::string& name) {
    const PropertyKey key(slot, name);
    if (const auto entry = propertyAnimators.extract(key))
        retire(entry.mapped(), key);
    // Runs even if no animator was found, since earlier ones may still be waiting. After retire,
    // it also covers the one just removed.
    overruleStopped(key);
}

// Also those that were stopped earlier, or their fill-after values would overwrite the new one.
void AnimationList::overruleStopped(const PropertyKey& key) {
    // Animators without a key, such as groups and sprites, never compare equal and keep their
    // final step.
    for (StoppedAnimator& stopped : stoppedAnimators)
        stopped.overruled |= stopped.key == key;
}

void AnimationList::dropImplicitValue(const std::string& name) {
    const auto entry = propertyAnimators.find({0, name});
    if (entry == propertyAnimators.end())
        return;
    // An implicit animator is removed together with its value. Any other goes on and only gives up
    // the value it owes.
    if (entry->second->isImplicit())
        removePropertyAnimator(0, name);
    else
        entry->second->dropOwedValue();
}

void AnimationList::settleImplicitAnimators() {
    for (const auto& [key, animator] : propertyAnimators) {
        if (key.first == 0 && animator->isImplicit())
            animator->showEnd();
    }
}

bool AnimationList::interruptAnimations(ChangedAnimators& changed) {
    // Groups first, and the outer before the inner: their members finish with them.
    if (singles[GroupSlot])
        singles[GroupSlot]->interrupt();
    // retireIf does not reach nested groups, so their change is reported here.
    for (const SmartPtr<Animator>& group : getNestedGroups())
        if (group->interrupt())
            report(group);
    retireIf([](Animator& animator) { return animator.interrupt(); });
    skeletalBlender->interruptAnimations(reported);
    poseBlender->interruptAnimations(reported);

    // No frame is being drawn, so the present moment also serves as the frame time.
    const Duration now = AnimationClock::now();
    flushStoppedAnimators(now, now, changed);
    return getAnimationsCount() == 0;
}

void AnimationList::flushStoppedAnimators(const Duration& frameTime, const Duration& now,
                                          ChangedAnimators& changed) {
    // The members of a group that was stopped have ended in their places.
    retireIf([](const Animator& animator) { return animator.isFinished(); });
    flushBlenders(now);
    takeFinalSteps(frameTime, now);
    changed.splice(changed.end(), reported);
}

// One that has finished has shown its last value itself.
void AnimationList::takeFinalSteps(const Duration& frameTime, const Duration& now) {
    // The list is emptied before the walk, so an animator stopped during a step is queued for the
    // next call and does not disturb this one.
    for (const StoppedAnimator& stopped : std::exchange(stoppedAnimators, {})) {
        if (stopped.animator->getState() == State::Cancelled && !stopped.overruled)
            stopped.animator->step(frameTime, now);
        // An overruled animator neither steps nor shows a value, but its change is still reported
        // below.
        if (!stopped.overruled)
            stopped.animator->showOwedValue();
        report(stopped.animator);
    }
    // Comes after the loop, so that an interrupted transition takes its last step before the node
    // is released.
    releaseInterruptedTransition();
}

void AnimationList::flushBlenders(const Duration& now) {
    for (AnimationBlenderBase* const blender : {skeletalBlender.get(), poseBlender.get()})
        blender->flushStoppedAnimators(now, reported);
}

// Transitions

void AnimationList::releaseInterruptedTransition() {
    // Clears the flag as it reads it, so the node is released once, however many transitions were
    // retired since.
    if (std::exchange(transitionInterrupted, false))
        target->releaseNode();
}

void AnimationList::updateTransition(bool sourceOnly) {
    if (!hasTransitionAnimation())
        return;
    // Gives back the node of an interrupted transition before the next one starts.
    releaseInterruptedTransition();
    auto& animator = static_cast<AnimatorTransition&>(*singles[TransitionSlot]);
    if (guarded("A transition", [&] { animator.startTransition(sourceOnly); }))
        return;
    // A second try would fail too: the layer shows its own content.
    retire(TransitionSlot);
    // Needed a second time because retire has just set the flag again.
    releaseInterruptedTransition();
}

// Frames

StepResult AnimationList::animate(const Duration& frameTime, const Duration& now, ChangedAnimators& changed) {
    // Stopped animators go before the running ones, so that newer values are written last.
    takeFinalSteps(frameTime, now);

    StepResult result;
    for (const SingleSlot slot : {GroupSlot, SpriteSlot, TransitionSlot}) {
        if (!singles[slot])
            continue;
        result |= animate(singles[slot], frameTime, now);
        if (!singles[slot]->isFinished())
            continue;
        // One that finished by itself is dropped without retire, as it needs no further step. The
        // interruption flag is therefore not set, and the node of a transition has to be released
        // right here.
        singles[slot].reset();
        if (slot == TransitionSlot)
            target->releaseNode();
    }
    // Comes after the group's step, so properties that its members registered during that step are
    // animated in the same frame.
    std::erase_if(propertyAnimators, [&](const auto& entry) {
        result |= animate(entry.second, frameTime, now);
        if (!entry.second->isFinished())
            return false;
        entry.second->showOwedValue();
        return true;
    });
    for (AnimationBlenderBase* const blender : {skeletalBlender.get(), poseBlender.get()}) {
        result |= blender->animate(frameTime, now, reported);
        // A blender counts as active for as long as it holds an animation, even if this frame
        // applied nothing.
        result.active |= blender->getAnimationCount() != 0;
    }

    // No final step is left over: what a group's member replaces takes it at once.
    changed.splice(changed.end(), reported);
    return result;
}

StepResult AnimationList::animate(const SmartPtr<Animator>& animator, const Duration& frameTime,
                                  const Duration& now) {
    if (animator->markReady())
        reported.push_back(animator);
    // A ready animator waits until startAnimation is called with its id. It takes no steps
    // meanwhile but keeps the list active.
    if (animator->isReady())
        return {.applied = false, .active = true};
    // Several steps may be due at once. If three are due and the second finishes the animator, the
    // third is not taken.
    for (int steps = animator->takeDueSteps(now); steps > 0 && !animator->isFinished(); --steps)
        step(animator, frameTime, now);
    const bool goesOn = !animator->isFinished();
    return {goesOn, goesOn};
}

// A group is heard to start before its members, and to end after them.
void AnimationList::step(const SmartPtr<Animator>& animator, const Duration& frameTime, const Duration& now) {
    const std::size_t earlier = reported.size();
    animator->step(frameTime, now);
    if (!animator->takeChanged())
        return;
    // Counts what the step itself has reported. A group that starts while reporting two members is
    // inserted before those two. In any other state the count is 0 and the animator goes to the
    // end.
    const std::size_t members = animator->getState() == State::Started ? reported.size() - earlier : 0;
    reported.insert(std::prev(reported.end(), static_cast<std::ptrdiff_t>(members)), animator);
}

// Suspension

bool AnimationList::suspendAnimations(ChangedAnimators& changed) {
    skeletalBlender->onSuspend();
    poseBlender->onSuspend();
    return forEachSuspendable(&Animator::suspend, changed);
}

bool AnimationList::resumeAnimations(ChangedAnimators& changed) {
    skeletalBlender->onResume();
    poseBlender->onResume();
    return forEachSuspendable(&Animator::resumeFromSuspension, changed);
}

bool AnimationList::forEachSuspendable(bool (Animator::*action)(), ChangedAnimators& changed) {
    bool any = false;
    const auto act = [&](const SmartPtr<Animator>& animator) {
        // The action is called only on animators that pause on suspension, and only a true answer
        // is reported.
        if (animator->pausesOnSuspension() && (*animator.*action)()) {
            report(animator);
            any = true;
        }
    };
    forEachAnimator(act);
    // The walk above covers just the outer group, so the nested ones are added here.
    for (const SmartPtr<Animator>& group : getNestedGroups())
        act(group);
    // Written with |= and not ||, so both blenders are reached even if something has already
    // answered true.
    any |= skeletalBlender->forEachSuspendable(action, reported);
    any |= poseBlender->forEachSuspendable(action, reported);
    changed.splice(changed.end(), reported);
    return any;
}

} // namespace Mirath::UIEngine::Animations
