#pragma once

// A wave of turning strips runs across the page: 15 upright ones in the directions 1 and 2, else 9 level
// ones. Each turns by a third, like a prism with the two pages on two of its faces. Threads as for
// Transition.

#include "ui/transitions/effects/strip_pairs.h"
#include "ui/transitions/effects/transition_effect.h"

#include <optional>

namespace Mirath::UIEngine {

class CurtainTransition final : public TransitionEffect<CurtainTransition> {
public:
    CurtainTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "CurtainTransition"; }

    void resetElements() override;

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;

    std::optional<StripPairs> strips;
};

} // namespace Mirath::UIEngine
