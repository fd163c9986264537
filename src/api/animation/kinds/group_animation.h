#pragma once

// Several animations that run as one. The group keeps clones of what it is given, and hands out those clones
// themselves. Threads as for `Animation`.

#include "api/animation/animation.h"
#include "ui/animation/descriptions/animation_group.h"

#include <stdexcept>

namespace Qenx {

class GroupAnimation : public HandleOf<Animations::AnimationGroup, Animation> {
public:
    GroupAnimation() = default;
    explicit GroupAnimation(const Handle& handle) : HandleOf(handle) {}

    [[nodiscard]] bool isParallel() const { return native().isParallel(); }

    // Both answer the clone's id.
    unsigned addAnimation(const Animation& animation) {
        return native().addAnimation(toNative<Animations::AnimationBase>(animation));
    }
    unsigned insertAnimation(unsigned index, const Animation& animation) {
        return native().insertAnimation(index, toNative<Animations::AnimationBase>(animation));
    }

    [[nodiscard]] unsigned getAnimationCount() const { return unsigned(native().getAnimations().size()); }
    [[nodiscard]] Animation getAnimation(unsigned index) const {
        if (index >= getAnimationCount())
            throw std::out_of_range("GroupAnimation::getAnimation(index) : Index out of bounds!");
        return Animation(makeHandle(native().getAnimations()[index]));
    }

    bool removeAnimation(unsigned index) { return native().removeAnimation(index); }
    void removeAllAnimations() { native().removeAllAnimations(); }
};

} // namespace Qenx
