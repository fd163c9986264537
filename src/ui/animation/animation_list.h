#pragma once

// The animators that run on one visual layer, which owns the list from its first animation until a step
// reports that nothing is left. It has no lock: everything runs under the draw controller's mutex,
// registration and removal on the UI thread, the rest on the thread that drives the frames.

#include "core/system/non_copyable.h"
#include "scene_model/fwd.h"
#include "ui/animation/fwd.h"

#include <array>
#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::UIEngine::Animations {

class AnimationList : private System::NonCopyable {
public:
    explicit AnimationList(VisualLayer* owner);
    explicit AnimationList(const SmartPtr<AnimationTarget>& target);
    // Stops nothing and tells nobody.
    virtual ~AnimationList();

    // A group, sprite or transition cancels the running one of its kind, a property animation that of the
    // same slot and name. False when there is no animator for it; one that does not fit the layer is logged.
    bool registerAnimation(const SmartPtr<AnimationBase>& animation, const Duration& startTime,
                           unsigned slot);
    bool registerAnimation(const SmartPtr<AnimationBase>& animation, const Duration& startTime,
                           SmartPtr<Animator>& animator, unsigned slot);
    // Releases a synchronised start. False when no animator has that id.
    bool startAnimation(unsigned id);

    void removeAnimation(unsigned id);
    bool removeAllAnimations();
    // For a property that was given a value: its animator is cancelled and shows nothing more.
    void removePropertyAnimator(unsigned slot, const std::string& name);
    // For a property of the layer that another object has replaced. Only an explicit animator goes on.
    void dropImplicitValue(const std::string& name);
    // Those of the layer's own properties show their ends.
    void settleImplicitAnimators();

    // One frame.
    StepResult animate(const Duration& frameTime, const Duration& now, ChangedAnimators& changed);
    // All that a hidden layer needs of a frame: the animators that were stopped show their last values, are
    // handed over and leave.
    void flushStoppedAnimators(const Duration& frameTime, const Duration& now, ChangedAnimators& changed);

    // True when an animator was paused, or resumed.
    bool suspendAnimations(ChangedAnimators& changed);
    bool resumeAnimations(ChangedAnimators& changed);
    // True when the list is empty afterwards.
    bool interruptAnimations(ChangedAnimators& changed);

    [[nodiscard]] std::size_t getAnimationsCount() const;
    // In filter passes and materials, which other layers may show too.
    void forEachAnimatedTwin(const std::function<void(const EngineModel::Property&)>& visit) const;
    [[nodiscard]] bool hasTransitionAnimation() const { return static_cast<bool>(singles[TransitionSlot]); }
    // Called with true before the changed layers are synchronised, which gives the source page, and with
    // false afterwards, which gives the target page and starts the transition.
    void updateTransition(bool sourceOnly);

private:
    friend class AnimatorGroup;

    // In the order of the steps: a group registers its members before the others are walked.
    enum SingleSlot { GroupSlot, SpriteSlot, TransitionSlot, SingleSlotCount };
    using PropertyKey = std::pair<unsigned, std::string>; // slot and name

    struct StoppedAnimator {
        SmartPtr<Animator> animator;
        std::optional<PropertyKey> key; // of a property animator
        bool overruled = false;         // the property has been given a value since
    };

    // Registration
    SmartPtr<Animator> createAnimator(const SmartPtr<AnimationBase>& animation, const Duration& startTime,
                                      unsigned slot);
    SmartPtr<Animator> createGroupAnimator(const SmartPtr<AnimationBase>& animation,
                                           const Duration& startTime);
    SmartPtr<Animator> registerPropertyAnimation(const SmartPtr<PropertyAnimation>& animation,
                                                 const Duration& startTime, unsigned slot);
    SmartPtr<Animator> registerNamedProperty(const SmartPtr<PropertyAnimation>& animation,
                                             const Duration& startTime, unsigned slot);
    SmartPtr<Animator> registerTransition(const SmartPtr<TransitionAnimation>& animation,
                                          const Duration& startTime);
    SmartPtr<Animator> occupy(SingleSlot slot, const SmartPtr<Animator>& animator);

    // Ends
    template <typename Predicate>
    void retireIf(Predicate ends);
    void retire(SingleSlot slot);
    void retire(const SmartPtr<Animator>& animator, std::optional<PropertyKey> key);
    void overruleStopped(const PropertyKey& key);
    void takeFinalSteps(const Duration& frameTime, const Duration& now);
    void flushBlenders(const Duration& now);
    void releaseInterruptedTransition();

    // Steps
    StepResult animate(const SmartPtr<Animator>& animator, const Duration& frameTime, const Duration& now);
    void step(const SmartPtr<Animator>& animator, const Duration& frameTime, const Duration& now);
    // Notes the animator for the next hand-over if it has new events.
    void report(const SmartPtr<Animator>& animator);
    template <typename Visit>
    void forEachAnimator(Visit visit);
    [[nodiscard]] std::vector<SmartPtr<Animator>> getNestedGroups() const;
    bool forEachSuspendable(bool (Animator::*action)(), ChangedAnimators& changed);
    // For a group, in the middle of `animate`; empty when the member is refused.
    SmartPtr<Animator> startMember(const SmartPtr<AnimationBase>& member, const Duration& startTime,
                                   const Duration& frameTime, const Duration& now);

    SmartPtr<AnimationTarget> target;
    SmartPtr<IPropertyAnimationHandle> defaultHandler; // of slot 0
    std::array<SmartPtr<Animator>, SingleSlotCount> singles;
    std::map<PropertyKey, SmartPtr<Animator>> propertyAnimators;
    SmartPtr<AnimationBlenderBase> skeletalBlender;
    SmartPtr<AnimationBlenderBase> poseBlender;

    std::vector<StoppedAnimator> stoppedAnimators; // they still owe their final step
    bool transitionInterrupted = false;            // the layer still shows a transition that was stopped
    ChangedAnimators reported;                     // not yet handed over
};

} // namespace Mirath::UIEngine::Animations
