#pragma once

// While a transaction is open on a thread, the property changes that this thread makes are animated with the
// transaction's settings. Nothing is collected or committed. A transaction has no lock; each thread has its
// own stack of open transactions and its own defaults, and both end with the thread.

#include "core/runtime/thread_key.h"
#include "core/system/non_copyable.h"
#include "ui/animation/descriptions/animation_base.h"

namespace Mirath::UIEngine::Animations {

class AnimationTransaction : private System::NonCopyable {
public:
    using ReadyListener = AnimationBase::AnimationReadyListener;

    // 250 ms.
    AnimationTransaction();
    // A transaction that is still open leaves the thread that it was begun on, whichever thread destroys it.
    virtual ~AnimationTransaction();

    bool begin();
    // Closes the calling thread's innermost transaction, whichever that is; false when there is none. Throws,
    // and changes nothing, when the settings are unusable.
    bool end();

    // For a change that the calling thread makes now: the settings of its innermost transaction, else its
    // defaults if they are enabled, else an empty pointer.
    [[nodiscard]] static SmartPtr<AnimationBase> getCurrentSettings();

    // The settings may still change while the transaction is open.
    void setDuration(const Duration& duration) { settings->setDuration(duration); }
    [[nodiscard]] Duration getDuration() const { return settings->getDuration(); }
    void setOffset(const Duration& offset) { settings->setOffset(offset); }
    [[nodiscard]] Duration getOffset() const { return settings->getOffset(); }
    void setTimingFunction(const SmartPtr<IAnimationTimingFunction>& function) {
        settings->setTimingFunction(function);
    }
    [[nodiscard]] SmartPtr<IAnimationTimingFunction> getTimingFunction() const {
        return settings->getTimingFunction();
    }
    void setValueInterpolator(const SmartPtr<IAnimationValueInterpolator>& interpolator) {
        settings->setValueInterpolator(interpolator);
    }
    [[nodiscard]] SmartPtr<IAnimationValueInterpolator> getValueInterpolator() const {
        return settings->getValueInterpolator();
    }
    void setAnimationListener(IAnimationStatusEventListener* listener) {
        settings->setAnimationListener(listener);
    }
    void setAnimationListener(const SmartPtr<IAnimationStatusEventListener>& listener) {
        settings->setAnimationListener(listener);
    }
    [[nodiscard]] IAnimationStatusEventListener* getAnimationListener() const {
        return settings->getAnimationListener();
    }
    void setDeferredStartEnabled(bool enabled) { settings->setDeferredStartEnabled(enabled); }
    [[nodiscard]] bool isDeferredStartEnabled() const { return settings->isDeferredStartEnabled(); }
    void setOnSuspendBehaviour(unsigned behaviour) { settings->setOnSuspendBehaviour(behaviour); }
    [[nodiscard]] unsigned getOnSuspendBehaviour() const { return settings->getOnSuspendBehaviour(); }
    void setSynchronizedStartListener(ReadyListener* listener) {
        settings->setSynchronizedStartListener(listener);
    }
    [[nodiscard]] ReadyListener* getSynchronizedStartListener() const {
        return settings->getSynchronizedStartListener();
    }
    // Of the last animation that was made under this transaction.
    [[nodiscard]] unsigned getCurrentAnimationId() const { return settings->getId(); }

    // The calling thread's defaults. Their duration is 0 until it is set.
    static void setDefaultEnabled(bool enabled);
    [[nodiscard]] static bool getDefaultEnabled();
    static void setDefaultDuration(const Duration& duration) { getDefaults().setDuration(duration); }
    [[nodiscard]] static Duration getDefaultDuration() { return getDefaults().getDuration(); }
    static void setDefaultOffset(const Duration& offset) { getDefaults().setOffset(offset); }
    [[nodiscard]] static Duration getDefaultOffset() { return getDefaults().getOffset(); }
    static void setDefaultTimingFunction(const SmartPtr<IAnimationTimingFunction>& function) {
        getDefaults().setTimingFunction(function);
    }
    [[nodiscard]] static SmartPtr<IAnimationTimingFunction> getDefaultTimingFunction() {
        return getDefaults().getTimingFunction();
    }
    static void setDefaultValueInterpolator(const SmartPtr<IAnimationValueInterpolator>& interpolator) {
        getDefaults().setValueInterpolator(interpolator);
    }
    [[nodiscard]] static SmartPtr<IAnimationValueInterpolator> getDefaultValueInterpolator() {
        return getDefaults().getValueInterpolator();
    }
    static void setDefaultDeferredStartEnabled(bool enabled) {
        getDefaults().setDeferredStartEnabled(enabled);
    }
    [[nodiscard]] static bool isDefaultDeferredStartEnabled() {
        return getDefaults().isDeferredStartEnabled();
    }
    static void setDefaultOnSuspendBehaviour(unsigned behaviour) {
        getDefaults().setOnSuspendBehaviour(behaviour);
    }
    [[nodiscard]] static unsigned getDefaultOnSuspendBehaviour() {
        return getDefaults().getOnSuspendBehaviour();
    }
    static void setDefaultSynchronizedStartListener(ReadyListener* listener) {
        getDefaults().setSynchronizedStartListener(listener);
    }
    [[nodiscard]] static ReadyListener* getDefaultSynchronizedStartListener() {
        return getDefaults().getSynchronizedStartListener();
    }

private:
    enum class State { Created, Begun, Ended };

    static AnimationBase& getDefaults();

    SmartPtr<AnimationBase> settings;
    State state = State::Created;
    Runtime::ThreadKey begunOn = 0;
};

} // namespace Mirath::UIEngine::Animations
