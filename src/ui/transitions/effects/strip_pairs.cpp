#include "ui/transitions/effects/strip_pairs.h"

#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

namespace {

constexpr Vector4f turnedAway = shade(0.7F);

} // namespace

StripPairs::StripPairs(TransitionProgramPropertyStorage* storage, const Layout& layout, bool alphaBlending)
    : layout(layout),
      sourceElement(
          new GridTransitionElement(storage, layout.grid, TransitionProgramPropertyStorage::ColoredGrid)),
      targetElement(
          new GridTransitionElement(storage, layout.grid, TransitionProgramPropertyStorage::ColoredGrid)) {
    targetElement->setSidesSwapped();
    sourceElement->setAlphaBlendingEnabled(alphaBlending);
    targetElement->setAlphaBlendingEnabled(alphaBlending);
    reset();
}

// Here and in `schedule` the position comes last: it is what writes a turned quad into the mesh.
void StripPairs::reset() {
    for (std::size_t index = 0; index < getCount(); ++index) {
        const auto place = [&](QuadElement& quad, const Vector2f& pivot, const Vector4f& color,
                               const Quaternionf& turn) {
            quad.setPivot({pivot, 0});
            quad.setFirstColor(color);
            quad.setRotation(turn);
            quad.setPosition(sourceElement->getPagePoint(index, layout.hinge));
        };
        place(*sourceElement->getElement(index), layout.hinge, shade(1), Quaternionf::identity());
        place(*targetElement->getElement(index), getOppositeSide(), turnedAway, layout.turn);
    }
}

void StripPairs::schedule(std::size_t index, const Duration& start, const Duration& length,
                          const SmartPtr<Animation::Interpolator>& curve) {
    const auto animate = [&](GridTransitionElement& grid, const Vector4f& color, const Quaternionf& turn) {
        QuadElement& quad = *grid.getElement(index);
        grid.addQuadAnimation(quad.createColorAnimationTo(start, length, curve, color));
        grid.addQuadAnimation(quad.createRotationAnimationTo(start, length, curve, turn));
        grid.addQuadAnimation(quad.createPositionAnimationTo(start, length, curve,
                                                             grid.getPagePoint(index, getOppositeSide())));
    };
    animate(*sourceElement, turnedAway, reversed(layout.turn));
    animate(*targetElement, shade(1), Quaternionf::identity());
}

} // namespace Mirath::UIEngine
