#pragma once

// Names the classes of the animation engine, and holds the few small types that pass between it and the
// layers.

#include "core/system/duration.h"
#include "core/system/smart_ptr.h"

#include <list>
#include <map>
#include <string>

namespace Mirath::UIEngine {

using System::SmartPtr;

class Bone;
class BoneParams;
class BoneParamsChangeListener;
class Transition;
class VisualLayer;
class WidgetLayer;

} // namespace Mirath::UIEngine

namespace Mirath::UIEngine::Animations {

using System::Duration;

// Descriptions
class AnimationBase;
class AnimationClip;
class AnimationGroup;
class AnimationTransaction;
class PoseAnimation;
class PropertyAnimation;
class SkeletalAnimation;
class SpriteAnimation;
class TransitionAnimation;
class IAnimationTimingFunction;
class IAnimationValueInterpolator;

// What runs them
class AnimationList;
class AnimationTarget;
class Animator;
class AnimationBlenderBase;
class IAnimationStatusEventListener;
class IPropertyAnimationHandle;
class VisualValue;
class VisualValueVisitor;

// The weights of a geometry's pose targets, by name.
using PoseWeights = std::map<std::string, float>;

// Animators that have something to tell: whoever drives the frames hands them to the UI thread, which calls
// `deliverEvents` on each.
using ChangedAnimators = std::list<SmartPtr<Animator>>;

// What a frame step reports.
struct StepResult {
    bool applied = false; // something moves, or will without anybody's help: another frame is wanted
    bool active = false;  // something is left, even if it only waits to be released

    StepResult& operator|=(StepResult other) {
        applied |= other.applied;
        active |= other.active;
        return *this;
    }
    bool operator==(const StepResult&) const = default;
};

} // namespace Mirath::UIEngine::Animations
