/*
 * Keeps a tree of animation descriptions in which each group stores clones. An animation that is
 * added gets cloned, placed at its depth and given an id of its own before it joins the members.
 * To run, a group prepares its members first and computes its own duration afterwards, because a
 * nested group sets its duration only while it is prepared.
 */
#include "ui/animation/descriptions/animation_group.h"

#include "core/runtime/exception.h"
#include "ui/animation/animation_clock.h"
#include "ui/base/exception.h"
#include "ui/base/tree_levels.h"

#include <algorithm>

namespace Mirath::UIEngine::Animations {

AnimationGroup::AnimationGroup(const AnimationGroup& source)
    : AnimationBase(source), levelsAbove(source.levelsAbove), groupMode(source.groupMode) {
    members.reserve(source.members.size());
    for (const SmartPtr<AnimationBase>& member : source.members)
        members.push_back(member->clone());
}

SmartPtr<AnimationBase> AnimationGroup::clone() const {
    const SmartPtr<AnimationBase> copy(new AnimationGroup(*this));
    copy->setDirection(AnimationDirection::Forward);
    copy->setAutoReverseEnabled(false);
    return copy;
}

bool AnimationGroup::prepare(WidgetLayer* layer) {
    // An empty group is refused before its stored duration is touched.
    if (members.empty())
        return false;
    bool accepted = false;
    for (const SmartPtr<AnimationBase>& member : members) {
        // A member has no handle by which it could be released: it starts with its group.
        member->setSynchronizedStartListener(nullptr);
        // The loop goes on after a refusal, so the later members are prepared too.
        accepted = member->prepare(layer);
    }

    // Only what is stored: the animator of such a group waits for its members.
    constexpr Duration endlessDuration(0x7FFFFFFF);
    const Duration total(computeDuration());
    // Members that take 700 ms and an offset of 100 ms store 800 ms. The endless value is stored
    // without the offset.
    setDuration(total.isNegative() ? endlessDuration : total + getOffset());
    return accepted;
}

unsigned AnimationGroup::addAnimation(const SmartPtr<AnimationBase>& animation) {
    if (!animation)
        throw Runtime::NullPointerException("Can not add null to Animation Group");
    if (animation->getType() == AnimationType::Transition)
        throw Exception("Can not add TransitionAnimation to Animation Group");
    return insertAnimation(static_cast<unsigned>(members.size()), animation);
}

unsigned AnimationGroup::insertAnimation(unsigned index, const SmartPtr<AnimationBase>& animation) {
    if (index > members.size() || !animation || animation->getType() == AnimationType::Transition)
        return getInvalidId();
    const SmartPtr<AnimationBase> member = animation->clone();
    // Runs on the clone before it is stored, so a throw for too deep a tree leaves this group's
    // members as they were.
    place(*member, levelsAbove + 1);
    member->generateId();
    members.insert(members.begin() + index, member);
    return member->getId();
}

// Renumbers a whole subtree: a group put into a top-level group gets 1, and a group inside that
// one gets 2. The cast asks for the class because a type code can be set to anything.
void AnimationGroup::place(AnimationBase& member, std::size_t levels) {
    checkTreeLevel(levels);
    auto* const group = dynamic_cast<AnimationGroup*>(&member);
    if (group == nullptr)
        return;
    group->levelsAbove = levels;
    for (const SmartPtr<AnimationBase>& inner : group->members)
        place(*inner, levels + 1);
}

bool AnimationGroup::removeAnimation(unsigned index) {
    if (index >= members.size())
        return false;
    members.erase(members.begin() + index);
    return true;
}

// Repeats count: 200 ms run twice and 300 ms run once make 400 + 300 = 700 ms in sequence, but 400
// ms in parallel, where the longest member decides.
std::int64_t AnimationGroup::computeDuration() const {
    Duration total;
    for (const SmartPtr<AnimationBase>& member : members) {
        if (member->isEndless())
            return -1;
        // Nobody has validated the members.
        const Duration cycle = std::max(member->getDuration(), Duration());
        const Duration length(saturatingProduct(cycle.toMicroseconds(), member->getRepeatCount()));
        total = isParallel() ? std::max(total, length) : total + length;
    }
    return total.toMicroseconds();
}

} // namespace Mirath::UIEngine::Animations
