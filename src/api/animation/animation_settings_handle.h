/*
 * Gives animations and transactions one set of accessors over the engine object that the handle
 * shares. Nothing is cached here: setters convert and write through native(), and getters read the
 * engine's value back and convert it again. Times pass through the AnimationWrapper conversions,
 * and callback objects through toEngine and getOwnerOf, which map between an API object and its
 * engine adapter.
 */
#pragma once

// Base of the handles of an animation and of a transaction: the settings that both have. One thread at a
// time.

#include "api/animation/callbacks/animation_listener.h"
#include "api/animation/callbacks/timing_function.h"
#include "api/animation/callbacks/value_interpolator.h"
#include "api/animation/settings.h"

namespace Qenx {

// Kind is the engine class behind the handle and must offer every setting used below, though a
// member is instantiated only when it is called.
template <typename Kind>
class AnimationSettingsHandle : public HandleOf<Kind> {
public:
    void setDuration(int milliseconds) { native().setDuration(AnimationWrapper::toDuration(milliseconds)); }
    [[nodiscard]] int getDuration() const { return AnimationWrapper::toMilliseconds(native().getDuration()); }
    void setOffset(int milliseconds) { native().setOffset(AnimationWrapper::toOffset(milliseconds)); }
    [[nodiscard]] int getOffset() const { return AnimationWrapper::toMilliseconds(native().getOffset()); }
    // No range check: a negative behaviour wraps to a large unsigned value and is converted back
    // on reading.
    void setOnSuspendBehaviour(int behaviour) { native().setOnSuspendBehaviour(unsigned(behaviour)); }
    [[nodiscard]] int getOnSuspendBehaviour() const { return int(native().getOnSuspendBehaviour()); }

    void setDeferredStartEnabled(bool enabled) { native().setDeferredStartEnabled(enabled); }
    [[nodiscard]] bool isDeferredStartEnabled() const { return native().isDeferredStartEnabled(); }
    // The engine has no flag for this, only a listener, so the flag is stored as the presence of
    // one and read back by comparing with null.
    void setSynchronizedStartEnabled(bool enabled) {
        native().setSynchronizedStartListener(AnimationWrapper::toReadyListener(enabled));
    }
    [[nodiscard]] bool isSynchronizedStartEnabled() const {
        return native().getSynchronizedStartListener() != nullptr;
    }

    void setAnimationListener(AnimationListener* listener) {
        native().setAnimationListener(toEngine(listener));
    }
    // Null also when the engine's listener is not an adapter of an API object, so null does not
    // prove that no listener is set.
    [[nodiscard]] AnimationListener* getAnimationListener() const {
        return getOwnerOf(native().getAnimationListener());
    }
    void setValueInterpolator(AnimationValueInterpolator* interpolator) {
        native().setValueInterpolator(toEngine(interpolator));
    }
    [[nodiscard]] AnimationValueInterpolator* getValueInterpolator() const {
        return getOwnerOf(native().getValueInterpolator().get());
    }
    // Null does not clear the curve: toEngine supplies a SimpleTimingFunction in its place, for
    // which the getter returns null again.
    void setTimingFunction(AnimationTimingFunction* function) {
        native().setTimingFunction(toEngine(function));
    }
    [[nodiscard]] AnimationTimingFunction* getTimingFunction() const {
        return getOwnerOf(native().getTimingFunction().get());
    }

protected:
    // Protected, so that only derived handles can be made.
    AnimationSettingsHandle() = default;
    explicit AnimationSettingsHandle(const Handle& handle) : HandleOf<Kind>(handle) {}

    using HandleOf<Kind>::native;
};

} // namespace Qenx
