#pragma once

// The viewer seems to pass through the old page: its tiles fly closer and fade, while those of the new page
// come up from behind. A ripple starts them from the middle outward, in whatever direction, and they always
// blend. Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"
#include "ui/transitions/elements/grid_transition_element.h"

namespace Mirath::UIEngine {

class ThroughTransition final : public TransitionEffect<ThroughTransition> {
public:
    ThroughTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "ThroughTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;

    SmartPtr<GridTransitionElement> outgoingGrid;
    SmartPtr<GridTransitionElement> incomingGrid;
};

} // namespace Mirath::UIEngine
