/*
 * Wraps an engine transaction and exposes the engine's defaults beside it. Instance settings come
 * from the shared base class and affect only this transaction, while the static setters write
 * defaults that the engine keeps. Both use the same conversions, so a value means the same in
 * either place. Set up the handle first, then call begin, change properties and call end on the
 * same thread.
 */
#pragma once

// Animates the changes of properties that a thread makes between `begin` and `end`. The handle shares the
// engine's transaction; one thread at a time. The static members are the calling thread's defaults.

#include "api/animation/animation.h"
#include "ui/animation/descriptions/animation_transaction.h"

namespace Qenx {

class AnimationTransaction : public AnimationSettingsHandle<Animations::AnimationTransaction> {
public:
    // The duration is written over whatever the engine's constructor chose, so a value given to
    // setDefaultDuration is not what a new handle starts with.
    AnimationTransaction() : AnimationSettingsHandle(makeHandleOfNew<Native>()) {
        native().setDuration(AnimationWrapper::defaultDuration);
    }

    // The results of begin and end are the engine's own and should be checked, since nothing here
    // throws or retries when one is false.
    bool begin() { return native().begin(); }
    bool end() { return native().end(); }
    [[nodiscard]] unsigned getCurrentAnimationId() const { return native().getCurrentAnimationId(); }

    static void setDefaultEnabled(bool enabled) { Native::setDefaultEnabled(enabled); }
    [[nodiscard]] static bool getDefaultEnabled() { return Native::getDefaultEnabled(); }

    // Takes milliseconds like setDuration and converts them the same way; the getter converts
    // back.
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
    // The cast keeps the bits, so a negative code comes back unchanged from the getter if the
    // engine stores it as it is.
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
    // As with the instance setting, on and off are stored as a listener or none.
    static void setDefaultSynchronizedStartEnabled(bool enabled) {
        Native::setDefaultSynchronizedStartListener(AnimationWrapper::toReadyListener(enabled));
    }
    [[nodiscard]] static bool isDefaultSynchronizedStartEnabled() {
        return Native::getDefaultSynchronizedStartListener() != nullptr;
    }

    static void setDefaultValueInterpolator(AnimationValueInterpolator* interpolator) {
        Native::setDefaultValueInterpolator(toEngine(interpolator));
    }
    // Null when the engine's default is not an adapter of an API object, or when its owner is
    // gone.
    [[nodiscard]] static AnimationValueInterpolator* getDefaultValueInterpolator() {
        return getOwnerOf(Native::getDefaultValueInterpolator().get());
    }
    // Null installs the SimpleTimingFunction that toEngine makes, not an empty pointer.
    static void setDefaultTimingFunction(AnimationTimingFunction* function) {
        Native::setDefaultTimingFunction(toEngine(function));
    }
    [[nodiscard]] static AnimationTimingFunction* getDefaultTimingFunction() {
        return getOwnerOf(Native::getDefaultTimingFunction().get());
    }
};

} // namespace Qenx
