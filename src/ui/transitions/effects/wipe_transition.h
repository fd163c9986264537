#pragma once

// An edge that softens as it goes wipes the old page off the new one: to the right, to the left, up or down,
// in the directions 1 to 4. Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class WipeTransition final : public TransitionEffect<WipeTransition> {
public:
    WipeTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "WipeTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    Page outgoing;
    Page incoming;
};

} // namespace Mirath::UIEngine
