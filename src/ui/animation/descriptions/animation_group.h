#pragma once

// Describes several animations that run as one: all at once, or one after the other. It owns clones of its
// members. Threads as for `AnimationBase`.

#include "ui/animation/descriptions/animation_base.h"

#include <cstdint>
#include <vector>

namespace Mirath::UIEngine::Animations {

// Every code but `Parallel` means a sequence.
struct GroupMode {
    enum Code : uint32_t { Sequential = 0, Parallel = 1 };
};

class AnimationGroup : public AnimationBase {
public:
    using Members = std::vector<SmartPtr<AnimationBase>>;

    AnimationGroup() { setType(AnimationType::Group); }
    // Clones the members; they keep their ids.
    AnimationGroup(const AnimationGroup& source);
    AnimationGroup& operator=(const AnimationGroup&) = delete;

    // The clone runs forward and does not alternate.
    [[nodiscard]] SmartPtr<AnimationBase> clone() const override;
    // Prepares the members and makes the duration what they and the offset need. Answers for the last member.
    bool prepare(WidgetLayer* layer) override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::Animations::AnimationGroup";
    }

    void setGroupMode(unsigned mode) { groupMode = mode; }
    [[nodiscard]] unsigned getGroupMode() const { return groupMode; }
    [[nodiscard]] bool isParallel() const { return groupMode == GroupMode::Parallel; }

    [[nodiscard]] Members& getAnimations() { return members; }
    [[nodiscard]] const Members& getAnimations() const { return members; }
    // Both answer the id of the clone that they keep. What can't be a member, nothing or a transition, makes
    // the first throw; the second answers the invalid id, as it does for an index beyond the end. Both
    // throw where groups would nest too deeply.
    unsigned addAnimation(const SmartPtr<AnimationBase>& animation);
    unsigned insertAnimation(unsigned index, const SmartPtr<AnimationBase>& animation);
    bool removeAnimation(unsigned index);
    void removeAllAnimations() { members.clear(); }

    // The microseconds that the members take, without the group's offset; -1 when one of them is endless.
    [[nodiscard]] std::int64_t computeDuration() const;

private:
    // Members are handed out and may grow there, so each group must know how deep it lies.
    static void place(AnimationBase& member, std::size_t levels);

    std::size_t levelsAbove = 0;
    unsigned groupMode = GroupMode::Parallel;
    Members members;
};

} // namespace Mirath::UIEngine::Animations
