#pragma once

// Hears how an animation gets on. Called on the UI thread, without any lock, with the animation's id. Every
// run ends with exactly one of `onFinished`, `onCancelled` and `onDiscarded`.

#include "ui/animation/fwd.h"

namespace Mirath::UIEngine::Animations {

class IAnimationStatusEventListener {
public:
    virtual ~IAnimationStatusEventListener() = default;

    virtual void onStarted(unsigned id) = 0;
    virtual void onRepeated(unsigned id) = 0;
    virtual void onCancelled(unsigned id) = 0;
    virtual void onFinished(unsigned id) = 0;
    virtual void onPaused(unsigned id) = 0;
    virtual void onResumed(unsigned id) = 0;
    // Stopped before its first step.
    virtual void onDiscarded(unsigned id) = 0;

    void setCurrentValue(const SmartPtr<VisualValue>& value) { currentValue = value; }
    // Shows the visitor the value that the animation had at the last event, if there is one.
    void getCurrentValue(VisualValueVisitor& visitor) const;

private:
    SmartPtr<VisualValue> currentValue;
};

} // namespace Mirath::UIEngine::Animations
