#pragma once

// Hears of each pose that an animation gives a skeleton layer. Called on the thread that drives the frames,
// under the draw controller's mutex; the layer does not own it.

#include "ui/animation/fwd.h"

namespace Mirath::UIEngine {

class BoneParamsChangeListener {
public:
    virtual ~BoneParamsChangeListener() = default;

    // The root of the layer's own copy of the skeleton.
    virtual void onBoneParamsChanged(const SmartPtr<Bone>& skeleton) = 0;
};

} // namespace Mirath::UIEngine
