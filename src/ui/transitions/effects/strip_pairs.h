#pragma once

// Both pages cut into the same strips. The two strips of a place meet at a hinge, like two faces of a prism:
// while the hinge slides across the place, the old one turns away and darkens and the new one comes to lie
// flat. The effect owns it.

#include "ui/transitions/elements/grid_transition_element.h"

namespace Mirath::UIEngine {

class StripPairs {
public:
    struct Layout {
        GridSize grid;
        Vector2f hinge;   // at the start, in fractions of the strip; it slides to the opposite side
        Quaternionf turn; // of the new strip at the start; the old one ends turned the other way
    };

    StripPairs(TransitionProgramPropertyStorage* storage, const Layout& layout, bool alphaBlending);

    [[nodiscard]] const SmartPtr<GridTransitionElement>& getSource() const { return sourceElement; }
    [[nodiscard]] const SmartPtr<GridTransitionElement>& getTarget() const { return targetElement; }
    [[nodiscard]] std::size_t getCount() const { return sourceElement->getElementCount(); }

    // The starting layout.
    void reset();
    void schedule(std::size_t index, const Duration& start, const Duration& length,
                  const SmartPtr<Animation::Interpolator>& curve);

private:
    [[nodiscard]] Vector2f getOppositeSide() const { return Vector2f(1, 1) - layout.hinge; }

    const Layout layout;
    const SmartPtr<GridTransitionElement> sourceElement;
    const SmartPtr<GridTransitionElement> targetElement;
};

} // namespace Mirath::UIEngine
