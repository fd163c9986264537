#pragma once

// The pages are two faces of a box that makes a quarter turn: to the left in the directions 2 and 4, else to
// the right. A face is half as bright when it is turned away. Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class RotateCubeTransition final : public TransitionEffect<RotateCubeTransition> {
public:
    RotateCubeTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "RotateCubeTransition"; }

    void resetElements() override;

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;

    [[nodiscard]] float getSense() const { return getDirectionIndex() % 2 == 0 ? 1 : -1; }

    Page outgoing;
    Page incoming;
};

} // namespace Mirath::UIEngine
