#pragma once

// Half of the page turns over like the leaf of a book, about a spine through the middle: to the right, to the
// left, up or down, in the directions 1 to 4. In any other direction nothing turns. Threads as for
// Transition.

#include "ui/transitions/effects/transition_effect.h"
#include "ui/transitions/elements/curve_transition_element.h"

namespace Mirath::UIEngine {

class CurveTransition final : public TransitionEffect<CurveTransition> {
public:
    CurveTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "CurveTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;

    [[nodiscard]] bool turns() const { return getDirection() >= 1 && getDirection() <= 4; }
    void cutAtSpine();

    SmartPtr<CurveTransitionElement> leaf;
    Page firstHalf; // the left or upper one
    Page secondHalf;
};

} // namespace Mirath::UIEngine
