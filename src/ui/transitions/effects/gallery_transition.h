#pragma once

// The pages step back onto a slanted wall, each over its faint mirror image, slide along it by one page, and
// come forward again. The new one comes from the left in the directions 1 and 3, from the right in 2 and 4.
// Threads as for Transition.

#include "ui/transitions/effects/transition_effect.h"

namespace Mirath::UIEngine {

class GalleryTransition final : public TransitionEffect<GalleryTransition> {
public:
    GalleryTransition(unsigned direction, const Duration& duration)
        : TransitionEffect(direction, duration, false) {}

    [[nodiscard]] static const char* getTypeName() { return "GalleryTransition"; }

private:
    void createElements() override;
    void setUp(VisualLayer* layer, const Duration& startTime) override;
    [[nodiscard]] bool needsDepthBuffer() const override { return false; }

    Page outgoing;
    Page incoming;
    Page outgoingMirror;
    Page incomingMirror;
};

} // namespace Mirath::UIEngine
