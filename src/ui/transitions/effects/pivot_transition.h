#pragma once

// The old page swings out of the view about its lower left corner while the new one, with a shadow, swings in
// about the lower right: counter-clockwise in the directions 1 and 3, else clockwise. Threads as for
// Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class PivotTransition final : public TransitionEffect<PivotTransition> {
public:
    PivotTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, true) {}

    [[nodiscard]] static const char* getTypeName() { return "PivotTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    [[nodiscard]] float getSense() const { return getDirection() == 1 || getDirection() == 3 ? -1 : 1; }

    Page outgoing;
    Page incoming;
    Page shadow;
};

} // namespace Mirath::UIEngine
