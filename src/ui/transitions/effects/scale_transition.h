#pragma once

// The new page grows out of the middle of the old one and fades in as it grows, in whatever direction.
// Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class ScaleTransition final : public TransitionEffect<ScaleTransition> {
public:
    ScaleTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "ScaleTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    Page outgoing;
    Page incoming;
};

} // namespace Mirath::UIEngine
