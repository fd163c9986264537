/*
 * Manages the parameter block behind an animation description: who shares it, what it starts with
 * and whether it is usable. Copy construction duplicates the block, whereas assignment makes both
 * objects point to the same one, so a later setter call on either shows in both.
 */
#include "ui/animation/descriptions/animation_base.h"

#include "ui/animation/curves/simple_timing_function.h"
#include "ui/animation/curves/value_interpolator.h"
#include "ui/base/exception.h"

#include <atomic>

namespace Mirath::UIEngine::Animations {

static SmartPtr<IAnimationTimingFunction> makeIdentity() {
    const SmartPtr<SimpleTimingFunction> function(new SimpleTimingFunction);
    // A new SimpleTimingFunction is an S curve, so the identity must be chosen explicitly.
    function->setKind(SimpleTimingFunction::Identity);
    return function;
}

AnimationBase::AnimationParameters::AnimationParameters()
    : timingFunction(makeIdentity()), valueInterpolator(new LinearInterpolator) {}

AnimationBase::AnimationBase() : parameters(new AnimationParameters) {}

// Only the block itself is duplicated; the timing function, interpolator and listeners in it are
// still shared with the source.
AnimationBase::AnimationBase(const AnimationBase& source)
    : parameters(new AnimationParameters(*source.parameters)),
      handle(source.handle),
      id(source.id),
      implicit(source.implicit) {}

AnimationBase& AnimationBase::operator=(const AnimationBase& source) {
    parameters = source.parameters;
    id = source.id;
    return *this;
}

AnimationBase::~AnimationBase() = default;

SmartPtr<AnimationBase> AnimationBase::clone() const {
    return SmartPtr<AnimationBase>(new AnimationBase(*this));
}

void AnimationBase::validate() const {
    if (getDuration().isNegative())
        throw Exception("Negative animation duration is not allowed");
    // A zero duration passes only with a repeat count of exactly 1.
    if (getRepeatCount() != 1 && !getDuration().isNonZero())
        throw Exception("Zero animation duration is not allowed for repeated animation");
}

void AnimationBase::generateId() {
    static std::atomic<unsigned> lastId = 0;
    // The counter is atomic, so threads that ask at the same time get different ids.
    id = ++lastId;
}

void AnimationBase::notifyReady() const {
    // A copy: the listener may have the animation discarded.
    if (const SmartPtr<Handle> kept = handle; kept && isSynchronizedStartEnabled())
        parameters->readyListener->onReady(kept);
}

} // namespace Mirath::UIEngine::Animations
