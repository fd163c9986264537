#pragma once

// Runs all animations of one kind on a layer and hands the layer only their mix. Its animators stand in
// queues: each fades in over the older ones of its queue, and the queues run side by side. An animation list
// owns it; threads as there.

#include "core/system/non_copyable.h"
#include "ui/animation/animators/animator.h"
#include "ui/animation/animators/property_handles.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

namespace Mirath::UIEngine::Animations {

class AnimationBlenderBase : private System::NonCopyable {
public:
    explicit AnimationBlenderBase(const SmartPtr<IPropertyAnimationHandle>& targetHandle);
    // Stops nothing and tells nobody.
    virtual ~AnimationBlenderBase() = default;

    // While an animator of the same id has not ended, the new one is never run. Throws for a description of
    // another kind.
    SmartPtr<Animator> registerAnimation(const SmartPtr<AnimationBase>& animation, const Duration& startTime);
    // Releases a synchronised start. False when no animator has that id.
    bool startAnimation(unsigned id);
    [[nodiscard]] std::size_t getAnimationCount() const { return animators.size(); }

    // Stopped animators are not counted any more, but leave their queues only in the next frame or flush.
    bool removeAnimation(unsigned id);
    void removeAllAnimations();
    // True when none is left.
    bool interruptAnimations(ChangedAnimators& changed);

    // Calls the action for the animators that pause on a suspension. True when it did something.
    bool forEachSuspendable(const std::function<bool(Animator&)>& action, ChangedAnimators& changed);
    void onSuspend();
    // May come without a suspension.
    void onResume();

    // One frame. Animators that wait for a synchronised start count for neither flag.
    StepResult animate(const Duration& frameTime, const Duration& now, ChangedAnimators& changed);
    // Takes out the animators that were stopped, after the last values of those that have finished. The
    // others are not stepped.
    void flushStoppedAnimators(const Duration& now, ChangedAnimators& changed);

    // Rises from just above 0 to 1 over the blend time.
    [[nodiscard]] static float blendFactor(const Duration& startTime, const Duration& now,
                                           const Duration& blendTime);

protected:
    using Queue = std::vector<SmartPtr<Animator>>; // oldest first

    // An animator that has a value in this frame, and its fraction in its queue.
    struct Input {
        const Animator* animator;
        float fraction;
    };

    // What a step has found. The animators live until it is over.
    struct Frame {
        std::vector<Input> inputs;
        std::vector<const Animator*> started; // have their first value, and go on
        std::vector<SmartPtr<Animator>> ended;
        bool moving = false;
    };

    [[nodiscard]] virtual SmartPtr<Animator> createAnimator(const SmartPtr<AnimationBase>& animation,
                                                            const Duration& startTime) = 0;
    // Puts it into a queue.
    virtual void onAnimatorAdded(const SmartPtr<Animator>& animator) = 0;
    [[nodiscard]] virtual Duration getTimeToBlend(const Animator& animator) const = 0;
    // Mixes the inputs, if there are any, and hands the mix to the target.
    virtual void update(const Frame& frame, const Duration& now) = 0;
    // A suspension of that length has ended.
    virtual void skipTime(const Duration& /*suspended*/) {}

    // The blend time of a new animator, cut to what its predecessor still has to run, in whole milliseconds.
    [[nodiscard]] Duration fitTimeToBlend(const Animator& added, const Animator& predecessor) const;

    [[nodiscard]] const SmartPtr<IPropertyAnimationHandle>& getTargetHandle() const { return targetHandle; }
    // For the animators: it takes their values nowhere.
    [[nodiscard]] const SmartPtr<IPropertyAnimationHandle>& getDefaultHandle() const { return defaultHandle; }

    std::vector<Queue> queues;

private:
    void stepQueue(const Queue& queue, const Duration& frameTime, const Duration& now,
                   ChangedAnimators& changed);
    void cancelCovered(const Queue& queue, const Duration& now) const;
    StepResult mix(const Duration& now, ChangedAnimators& changed);
    void weighQueue(const Queue& queue, const Duration& now);
    void sweepQueue(Queue& queue, ChangedAnimators& changed);
    void removeFromMap(const SmartPtr<Animator>& animator);
    [[nodiscard]] float getFactor(const Animator& animator, const Duration& now) const;
    [[nodiscard]] bool hasStoppedAnimators() const;

    std::map<std::int32_t, SmartPtr<Animator>> animators; // by id
    const SmartPtr<IPropertyAnimationHandle> targetHandle;
    const SmartPtr<IPropertyAnimationHandle> defaultHandle;
    std::optional<Duration> suspendTime;
    Frame frame; // kept for its storage
};

} // namespace Mirath::UIEngine::Animations
