#pragma once

// The old page folds in two like a screen and is pushed out of the view by the new one, which comes in
// slightly folded and flattens. The seam between them travels right, left, up or down, in the directions 1
// to 4. Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class FoldingTransition final : public TransitionEffect<FoldingTransition> {
public:
    FoldingTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "FoldingTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    void onFrame(const Duration& now, bool finished) override;

    Page sourceFarHalf;
    Page sourceSeamHalf; // the one that is driven; the others hang on it
    Page targetSeamHalf;
    Page targetFarHalf;
    Vector2f pixel{1, 1}; // in pages: by so much the halves overlap
};

} // namespace Mirath::UIEngine
