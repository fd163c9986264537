#pragma once

// The pages are two faces of a cube that makes a quarter turn: to the left in the directions 2 and 3, else to
// the right. Its lower half follows the upper one a little later, so it seems to twist. Threads as for
// Transition.

#include "ui/transitions/effects/strip_pairs.h"
#include "ui/transitions/effects/transition_effect.h"

#include <optional>

namespace Mirath::UIEngine {

class Cube2Transition final : public TransitionEffect<Cube2Transition> {
public:
    Cube2Transition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "Cube2Transition"; }

    void resetElements() override;

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;

    std::optional<StripPairs> halves;
};

} // namespace Mirath::UIEngine
