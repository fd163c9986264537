#pragma once

// How long an animation property runs, how often its curve repeats in that time, and which curve it is.
// Properties may share one; it belongs to the thread that steps them.

#include "ui/base/fwd.h"
#include "ui/transitions/timing/interpolator.h"

#include <cstdint>

namespace Mirath::UIEngine {

class AnimationParam {
public:
    AnimationParam() : AnimationParam(Duration::fromMilliseconds(500), Animation::createEasing()) {}
    AnimationParam(const Duration& duration, const SmartPtr<Animation::Interpolator>& interpolator)
        : interpolator(interpolator) {
        setDuration(duration);
    }
    virtual ~AnimationParam() = default;

    [[nodiscard]] static const char* getClassName() { return "AnimationParam"; }

    // Of the period and the repeat count, the one that was set last stays and the other follows.
    void setDuration(const Duration& newDuration);
    [[nodiscard]] const Duration& getDuration() const { return duration; }
    void setPeriod(const Duration& newPeriod);
    [[nodiscard]] const Duration& getPeriod() const { return period; }
    void setRepeatCount(int64_t count);
    [[nodiscard]] int64_t getRepeatCount() const { return repeatCount; }

    void setInterpolator(const SmartPtr<Animation::Interpolator>& curve) { interpolator = curve; }
    [[nodiscard]] const SmartPtr<Animation::Interpolator>& getInterpolator() const { return interpolator; }
    // Unless it is 0, a list reports the property when it removes it as finished.
    void setCompletionListener(uint64_t handle) { completionListener = handle; }
    [[nodiscard]] uint64_t getCompletionListener() const { return completionListener; }

private:
    Duration duration;
    SmartPtr<Animation::Interpolator> interpolator;
    uint64_t completionListener = 0;
    Duration period;
    int64_t repeatCount = 1;
    bool periodFromCount = true;
};

} // namespace Mirath::UIEngine
