#pragma once

// The pages cross-fade under rings of water, which swell until half-way and then die down, in whatever
// direction. Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"
#include "ui/transitions/elements/wave_transition_element.h"

namespace Mirath::UIEngine {

class WaveTransition final : public TransitionEffect<WaveTransition> {
public:
    WaveTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "WaveTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    SmartPtr<WaveTransitionElement> outgoing;
    SmartPtr<WaveTransitionElement> incoming;
};

} // namespace Mirath::UIEngine
