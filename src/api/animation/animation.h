#pragma once

// The handle behind every animation of Java, with the settings that all kinds share. It shares the engine's
// description, which `toNative<Animations::AnimationBase>` gives and a layer clones. One thread at a time.

#include "api/animation/callbacks/animation_listener.h"
#include "api/animation/callbacks/timing_function.h"
#include "api/animation/callbacks/value_interpolator.h"
#include "api/animation/settings.h"

namespace Qenx {

class Animation : public HandleOf<Animations::AnimationBase> {
public:
    enum class Type { Group, Property, Sprite, Transition };

    Animation() = default;
    explicit Animation(const Handle& handle) : HandleOf(handle) {}

    [[nodiscard]] Type getType() const;
    // Of a property animation: the engine's code, for the types that have a class here.
    [[nodiscard]] int getValueType() const;

    void setDuration(int milliseconds) { native().setDuration(AnimationWrapper::toDuration(milliseconds)); }
    [[nodiscard]] int getDuration() const { return AnimationWrapper::toMilliseconds(native().getDuration()); }
    void setOffset(int milliseconds) { native().setOffset(AnimationWrapper::toOffset(milliseconds)); }
    [[nodiscard]] int getOffset() const { return AnimationWrapper::toMilliseconds(native().getOffset()); }

    // Below 1 it is endless, which reads as -1.
    void setRepeatCount(int count) {
        native().setRepeatCount(count < 1 ? Native::endlessRepeatCount : unsigned(count));
    }
    [[nodiscard]] int getRepeatCount() const { return int(native().getRepeatCount()); }
    void setAutoReverseEnabled(bool enabled) { native().setAutoReverseEnabled(enabled); }
    [[nodiscard]] bool isAutoReverseEnabled() const { return native().isAutoReverseEnabled(); }
    void setFpsLimit(unsigned limit) { native().setFpsLimit(limit); }
    [[nodiscard]] unsigned getFpsLimit() const { return unsigned(native().getFpsLimit()); }
    void setDirection(int direction) { native().setDirection(direction != 0); }
    [[nodiscard]] int getDirection() const { return native().getDirection() != 0; }

    void setFillBeforeEnabled(bool enabled) { native().setFillBeforeEnabled(enabled); }
    [[nodiscard]] bool isFillBeforeEnabled() const { return native().isFillBeforeEnabled(); }
    // An unknown mode counts as the natural one.
    void setFillAfterMode(int mode);
    [[nodiscard]] int getFillAfterMode() const;
    void setOnSuspendBehaviour(int behaviour) { native().setOnSuspendBehaviour(unsigned(behaviour)); }
    [[nodiscard]] int getOnSuspendBehaviour() const { return int(native().getOnSuspendBehaviour()); }

    void setDeferredStartEnabled(bool enabled) { native().setDeferredStartEnabled(enabled); }
    [[nodiscard]] bool isDeferredStartEnabled() const { return native().isDeferredStartEnabled(); }
    void setSynchronizedStartEnabled(bool enabled) {
        native().setSynchronizedStartListener(AnimationWrapper::toReadyListener(enabled));
    }
    [[nodiscard]] bool isSynchronizedStartEnabled() const { return native().isSynchronizedStartEnabled(); }

    void setAnimationListener(AnimationListener* listener) {
        native().setAnimationListener(toEngine(listener));
    }
    [[nodiscard]] AnimationListener* getAnimationListener() const {
        return getOwnerOf(native().getAnimationListener());
    }
    void setValueInterpolator(AnimationValueInterpolator* interpolator) {
        native().setValueInterpolator(toEngine(interpolator));
    }
    [[nodiscard]] AnimationValueInterpolator* getValueInterpolator() const {
        return getOwnerOf(native().getValueInterpolator().get());
    }
    void setTimingFunction(AnimationTimingFunction* function) {
        native().setTimingFunction(toEngine(function));
    }
    [[nodiscard]] AnimationTimingFunction* getTimingFunction() const {
        return getOwnerOf(native().getTimingFunction().get());
    }
};

// The kinds that move a property, bones and pose weights among them.
class PropertyAnimation : public Animation {
public:
    using Animation::Animation;
};

} // namespace Qenx
