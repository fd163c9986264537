#pragma once

// The old page fades out while the new one fades in over it, in whatever direction. Threads as for
// Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class FadeInOutTransition final : public TransitionEffect<FadeInOutTransition> {
public:
    FadeInOutTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "FadeInOutTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    Page outgoing;
    Page incoming;
};

} // namespace Mirath::UIEngine
