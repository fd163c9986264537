#pragma once

// The new page glides onto the old one like a sheet dropped on a desk: askew from a corner, a little too far,
// and back into place, with its shadow below it. A direction outside 1 to 4 counts as 3. Threads as for
// Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class CoverWithNextPageTransition final : public TransitionEffect<CoverWithNextPageTransition> {
public:
    CoverWithNextPageTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, true) {}

    [[nodiscard]] static const char* getTypeName() { return "CoverWithNextPageTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    Page currentPage;
    Page nextPage;
    Page shadow;
};

} // namespace Mirath::UIEngine
