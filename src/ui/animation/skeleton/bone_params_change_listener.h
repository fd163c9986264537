#pragma once

// Hears of each pose that an animation gives a skeleton layer. Called on the thread that drives the frames,
// under the draw controller's mutex; the layer and its partner each hold a reference to it.

#include "ui/animation/fwd.h"

namespace Mirath::UIEngine {

class BoneParamsChangeListener {
public:
    virtual ~BoneParamsChangeListener() = default;

    // The root of the layer's own copy of the skeleton. What the listener changes there counts for this pose.
    virtual void onBoneParamsChanged(const SmartPtr<Bone>& skeleton) = 0;

    // The partner keeps a replaced listener until the layer's next synchronisation, or its own end.
    virtual void takeReference() {}
    virtual void dropReference() {}
};

} // namespace Mirath::UIEngine
