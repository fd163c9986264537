#pragma once

// Hears how animations get on, each by its id. Java implements and owns it; the engine holds its adapter, and
// calls on the UI thread.

#include "api/animation/callbacks/visual_value_receiver.h"
#include "api/base/adapter.h"
#include "api/render/handles.h"

namespace Qenx {

class AnimationListener : public AdapterOwner {
public:
    virtual ~AnimationListener() = default;

    virtual void onStarted(int /*animationId*/) {}
    virtual void onRepeated(int /*animationId*/) {}
    virtual void onCancelled(int /*animationId*/) {}
    virtual void onFinished(int /*animationId*/) {}
    virtual void onDiscarded(int /*animationId*/) {}

    // Shows the value of the last event; nothing before the first.
    void getCurrentValue(VisualValueReceiver& receiver) const;
};

// The listener's Java object lives as long as the result; once it is deleted, nobody hears. Empty for null.
[[nodiscard]] SmartPtr<Animations::IAnimationStatusEventListener> toEngine(AnimationListener* listener);
// Null for what did not come from an object, and when that is deleted.
[[nodiscard]] AnimationListener* getOwnerOf(Animations::IAnimationStatusEventListener* listener);

} // namespace Qenx
