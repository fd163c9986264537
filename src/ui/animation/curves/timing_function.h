#pragma once

// Maps the linear progress of an animation to the eased progress at which its key frames are sampled.
// Animations share a function and call it on the thread that drives their frames; evaluation changes nothing,
// and nothing locks the setters.

namespace Mirath::UIEngine::Animations {

class IAnimationTimingFunction {
public:
    virtual ~IAnimationTimingFunction() = default;

    // Animators ask only for t in [0, 1]; Java may ask for anything.
    virtual float getInterpolationTime(float t) = 0;
    [[nodiscard]] virtual const char* getClassName() const {
        return "Mirath::UIEngine::Animations::IAnimationTimingFunction";
    }
};

} // namespace Mirath::UIEngine::Animations
