#pragma once

// Runs a group: it keeps the group's clock, and starts and finishes the members. It steps the members that
// are groups itself; the others go into the animation list like any animation. Only `deliverEvents` may be
// called once that list is gone. Threads as for `Animator`.

#include "ui/animation/animators/animator.h"

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::UIEngine::Animations {

class AnimatorGroup final : public Animator {
public:
    AnimatorGroup(AnimationList* owner, const SmartPtr<AnimationGroup>& group, const Duration& startTime);

    // The progress is not eased.
    Progress update(const Duration& frameTime, const Duration& now) override;
    // The running members are finished, also when the group is cancelled; the others are dropped.
    bool stop(bool cancel) override;
    [[nodiscard]] SmartPtr<VisualValue> getCurrentValue() const override;
    // The running members move along.
    void setStartTime(const Duration& time) override;

    // The groups that run below this one, parents first.
    void collectNestedGroups(std::vector<SmartPtr<Animator>>& groups) const;

private:
    struct Frame {
        Duration time;
        Duration now;
    };

    [[nodiscard]] const AnimationGroup& getGroup() const;
    [[nodiscard]] bool hasMembersLeft() const;

    void beginCycle();
    void stepMembers(const Frame& frame);
    void stepNestedGroups(const Frame& frame);
    void dropEndedMembers(const Duration& now);
    void startMembers(const Frame& frame);
    void runOut(const Frame& frame);
    void finishMembers();

    AnimationList* const owner;
    const bool endless; // has an endless member at some depth: the members decide when the group ends
    std::vector<SmartPtr<Animator>> running; // at most one in a sequence
    std::size_t nextMember = 0;
    // When the next member is due. It counts from the group's start time, and so moves with it.
    Duration memberStart;
};

} // namespace Mirath::UIEngine::Animations
