/*
 * Binds a path of values to one setter of a target, so that a list can drive position, colour or
 * time alike through AnimationProperty. The creator macros take the value at the call as the start
 * of a straight segment, and pass the path to create, which sets the holder's flag and makes the
 * property. After that, getKey tells which properties count as the same, takeAnimator swaps in
 * another path, and apply evaluates the path and calls the setter. The holder's flag is shared by
 * all its properties of that kind.
 */
#pragma once

// The kinds of animation property, one for each holder. A property shares its path and does not own its
// holder. A list owns it, on the thread that drives the frames.

#include "ui/transitions/timing/animation_property.h"
#include "ui/transitions/timing/property_holders.h"
#include "ui/transitions/timing/segment_animator.h"

#include <concepts>

namespace Mirath::UIEngine {

template <typename Holder>
class TypedAnimationProperty final : public AnimationProperty {
public:
    using Value = typename Holder::Value;
    using Path = SmartPtr<SegmentAnimator<Value>>;

    // The start comes before the duration here but after it in the base constructor; both are
    // Durations, so the compiler does not notice a swap. Unlike create, the constructors leave the
    // holder's flag alone, so getKey goes by its current value.
    TypedAnimationProperty(Holder* holder, const Duration& start, const Duration& duration,
                           const SmartPtr<Animation::Interpolator>& interpolator, const Path& animator)
        : AnimationProperty(duration, interpolator, start), holder(holder), animator(animator) {}
    TypedAnimationProperty(Holder* holder, const SmartPtr<AnimationParam>& param, const Path& animator,
                           const Duration& start)
        : AnimationProperty(param, start), holder(holder), animator(animator) {}

    // Only a `SharedHolder` heeds `exclusive`.
    [[nodiscard]] static SmartPtr<AnimationProperty>
    create(Holder* holder, const Duration& start, const Duration& duration,
           const SmartPtr<Animation::Interpolator>& interpolator, const Path& animator,
           bool exclusive = true) {
        // Forwards to the overload below, so that the flag is set in one place only.
        return create(holder, SmartPtr<AnimationParam>(new AnimationParam(duration, interpolator)), start,
                      animator, exclusive);
    }
    [[nodiscard]] static SmartPtr<AnimationProperty> create(Holder* holder,
                                                            const SmartPtr<AnimationParam>& param,
                                                            const Duration& start, const Path& animator,
                                                            bool exclusive = true) {
        // In an ExclusiveHolder the flag is a static constant and an assignment would not compile,
        // so the branch has to be discarded at compile time.
        if constexpr (std::derived_from<Holder, SharedHolder>)
            holder->exclusiveAnimation = exclusive;
        return SmartPtr<AnimationProperty>(new TypedAnimationProperty(holder, param, animator, start));
    }

    // An exclusive property answers with the address of its kind's static, which equals that of
    // any other property of the kind, even one for another holder; the key therefore tells
    // properties apart only within the list of a single target. Otherwise its own address makes it
    // unique. The flag is read at each call, so a later create on the same holder also changes the
    // answer of earlier properties.
    [[nodiscard]] Key getKey() const override {
        return holder->exclusiveAnimation ? Key(&kindKey) : Key(this);
    }
    // The cast is unchecked: other must be of the same kind, which equal kind keys ensure. Only
    // the path is taken over, while the holder and the timing stay as they are.
    void takeAnimator(const AnimationProperty& other) override {
        animator = static_cast<const TypedAnimationProperty&>(other).animator;
    }
    // The member pointer names a pure virtual setter, so the call reaches the target's override,
    // such as TransitionElement::setPosition. With a createPath of 0 at time 0, 10 at 0.5 and 30
    // at 1, a fraction of 0.75 lies halfway through the second segment and sets 20. A path made
    // from fewer than two points has no keys and throws here.
    void apply(float fraction) override { (holder->*Holder::write)(animator->animate(fraction)); }

private:
    static inline char kindKey = 0; // not constant, so that no linker folds those of the kinds into one

    // Dereferenced without a check by getKey and apply, so it must not be null and must outlive
    // the property.
    Holder* const holder;
    Path animator;
};

using AnimationPropertyFirstColorVec4f = TypedAnimationProperty<FirstColorVec4fPropertyHolder>;
using AnimationPropertyFirstRegionVec4f = TypedAnimationProperty<FirstRegionVec4fPropertyHolder>;
using AnimationPropertyPivotVec3f = TypedAnimationProperty<PivotVec3fPropertyHolder>;
using AnimationPropertyPositionVec3f = TypedAnimationProperty<PositionVec3fPropertyHolder>;
using AnimationPropertyRatioFloat = TypedAnimationProperty<RatioFloatPropertyHolder>;
using AnimationPropertyRotationQuatf = TypedAnimationProperty<RotationQuatfPropertyHolder>;
using AnimationPropertyScaleVec3f = TypedAnimationProperty<ScaleVec3fPropertyHolder>;
using AnimationPropertySecondColorVec4f = TypedAnimationProperty<SecondColorVec4fPropertyHolder>;
using AnimationPropertySecondRegionVec4f = TypedAnimationProperty<SecondRegionVec4fPropertyHolder>;
using AnimationPropertySwipeVec3f = TypedAnimationProperty<SwipeVec3fPropertyHolder>;
using AnimationPropertyTargetPositionVec3f = TypedAnimationProperty<TargetPositionVec3fPropertyHolder>;
using AnimationPropertyTimeFloat = TypedAnimationProperty<TimeFloatPropertyHolder>;

// The four ways to animate the value `Name` of `this`, each taking a start and a duration: `along` a path, or
// straight `to` a target from the value that it has at the call; with an interpolator, or linearly. `use` is
// given the new property.
#define ZEL_ANIMATION_CREATORS(along, to, Name, Kind, use, exclusive)                                        \
    auto along(const Duration& start, const Duration& duration,                                              \
               const SmartPtr<Animation::Interpolator>& interpolator, const Kind::Path& animator) {          \
        return use(Kind::create(this, start, duration, interpolator, animator, exclusive));                  \
    }                                                                                                        \
    auto along(const Duration& start, const Duration& duration, const Kind::Path& animator) {                \
        return along(start, duration, Animation::getDefaultInterpolator(), animator);                        \
    }                                                                                                        \
    auto to(const Duration& start, const Duration& duration,                                                 \
            const SmartPtr<Animation::Interpolator>& interpolator, const Kind::Value& target) {              \
        return along(start, duration, interpolator, createSegment(get##Name(), target));                     \
    }                                                                                                        \
    auto to(const Duration& start, const Duration& duration, const Kind::Value& target) {                    \
        return to(start, duration, Animation::getDefaultInterpolator(), target);                             \
    }

} // namespace Mirath::UIEngine
