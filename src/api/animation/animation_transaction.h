#pragma once

// Animates the changes of properties that a thread makes between `begin` and `end`. The handle shares the
// engine's transaction; one thread at a time. The static members are the calling thread's defaults.

#include "api/animation/animation.h"
#include "ui/animation/descriptions/animation_transaction.h"

namespace Qenx {

class AnimationTransaction : public HandleOf<Animations::AnimationTransaction> {
public:
    AnimationTransaction() : HandleOf(makeHandleOfNew<Native>()) {
        native().setDuration(AnimationWrapper::defaultDuration);
    }

    bool begin() { return native().begin(); }
    bool end() { return native().end(); }
    [[nodiscard]] unsigned getCurrentAnimationId() const { return native().getCurrentAnimationId(); }

    void setDuration(int milliseconds) { native().setDuration(AnimationWrapper::toDuration(milliseconds)); }
    [[nodiscard]] int getDuration() const { return AnimationWrapper::toMilliseconds(native().getDuration()); }
    void setOffset(int milliseconds) { native().setOffset(AnimationWrapper::toOffset(milliseconds)); }
    [[nodiscard]] int getOffset() const { return AnimationWrapper::toMilliseconds(native().getOffset()); }
    void setOnSuspendBehaviour(int behaviour) { native().setOnSuspendBehaviour(unsigned(behaviour)); }
    [[nodiscard]] int getOnSuspendBehaviour() const { return int(native().getOnSuspendBehaviour()); }

    void setDeferredStartEnabled(bool enabled) { native().setDeferredStartEnabled(enabled); }
    [[nodiscard]] bool isDeferredStartEnabled() const { return native().isDeferredStartEnabled(); }
    void setSynchronizedStartEnabled(bool enabled) {
        native().setSynchronizedStartListener(AnimationWrapper::toReadyListener(enabled));
    }
    [[nodiscard]] bool isSynchronizedStartEnabled() const {
        return native().getSynchronizedStartListener() != nullptr;
    }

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

    static void setDefaultEnabled(bool enabled) { Native::setDefaultEnabled(enabled); }
    [[nodiscard]] static bool getDefaultEnabled() { return Native::getDefaultEnabled(); }

    static void setDefaultDuration(int milliseconds) {
        Native::setDefaultDuration(AnimationWrapper::toDuration(milliseconds));
    }
    [[nodiscard]] static int getDefaultDuration() {
        return AnimationWrapper::toMilliseconds(Native::getDefaultDuration());
    }
    static void setDefaultOffset(int milliseconds) {
        Native::setDefaultOffset(AnimationWrapper::toOffset(milliseconds));
    }
    [[nodiscard]] static int getDefaultOffset() {
        return AnimationWrapper::toMilliseconds(Native::getDefaultOffset());
    }
    static void setDefaultOnSuspendBehaviour(int behaviour) {
        Native::setDefaultOnSuspendBehaviour(unsigned(behaviour));
    }
    [[nodiscard]] static int getDefaultOnSuspendBehaviour() {
        return int(Native::getDefaultOnSuspendBehaviour());
    }

    static void setDefaultDeferredStartEnabled(bool enabled) {
        Native::setDefaultDeferredStartEnabled(enabled);
    }
    [[nodiscard]] static bool isDefaultDeferredStartEnabled() {
        return Native::isDefaultDeferredStartEnabled();
    }
    static void setDefaultSynchronizedStartEnabled(bool enabled) {
        Native::setDefaultSynchronizedStartListener(AnimationWrapper::toReadyListener(enabled));
    }
    [[nodiscard]] static bool isDefaultSynchronizedStartEnabled() {
        return Native::getDefaultSynchronizedStartListener() != nullptr;
    }

    static void setDefaultValueInterpolator(AnimationValueInterpolator* interpolator) {
        Native::setDefaultValueInterpolator(toEngine(interpolator));
    }
    [[nodiscard]] static AnimationValueInterpolator* getDefaultValueInterpolator() {
        return getOwnerOf(Native::getDefaultValueInterpolator().get());
    }
    static void setDefaultTimingFunction(AnimationTimingFunction* function) {
        Native::setDefaultTimingFunction(toEngine(function));
    }
    [[nodiscard]] static AnimationTimingFunction* getDefaultTimingFunction() {
        return getOwnerOf(Native::getDefaultTimingFunction().get());
    }
};

} // namespace Qenx
