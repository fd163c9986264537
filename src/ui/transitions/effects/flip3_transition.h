#pragma once

// One sheet with the new page on its back turns over about its level centre line. On the way it recedes and
// swings about its right edge, or in the directions 2 and 4 about its left one. Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class Flip3Transition final : public TransitionEffect<Flip3Transition> {
public:
    Flip3Transition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "Flip3Transition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    [[nodiscard]] bool swingsAboutRightEdge() const { return getDirectionIndex() % 2 == 0; }

    Page page;
};

} // namespace Mirath::UIEngine
