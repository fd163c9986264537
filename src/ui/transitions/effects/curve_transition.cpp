#include "ui/transitions/effects/curve_transition.h"

namespace Mirath::UIEngine {

void CurveTransition::createElements() {
    leaf.reset(new CurveTransitionElement(requireProgramStorage(), Program::CurvedPicture));
    firstHalf = createOldPage(Program::Picture);
    secondHalf = createOldPage(Program::Picture);
    for (const Page& half : {firstHalf, secondHalf}) {
        half->setPivot({0, 0, 0});
        half->disableDepthTest();
        addElement(half);
    }
    leaf->setPivot({0, 0, 0});
    addElement(leaf);
    if (!turns())
        return;

    cutAtSpine();
    // What the leaf uncovers shows the new page from the start.
    if (getDirection() == 2 || getDirection() == 3) {
        secondHalf->setSidesSwapped();
    } else {
        firstHalf->setSidesSwapped();
        leaf->setMirrored();
        leaf->setSidesSwapped();
    }
}

void CurveTransition::cutAtSpine() {
    const bool level = getDirection() >= 3;
    const Vector2f size = level ? Vector2f(1, 0.5F) : Vector2f(0.5F, 1);
    const Vector3f spine(Vector2f(1, 1) - size, 0);
    const Vector4f firstRegion(0, 0, size.x, size.y);
    const Vector4f secondRegion(spine.x, spine.y, size.x, size.y);
    const auto place = [&size](TransitionElement& piece, const Vector3f& position, const Vector4f& front,
                               const Vector4f& back) {
        piece.setScale({size, 1});
        piece.setPosition(position);
        piece.setFirstRegion(front);
        piece.setSecondRegion(back);
    };
    place(*firstHalf, {}, firstRegion, firstRegion);
    place(*secondHalf, spine, secondRegion, secondRegion);
    place(*leaf, spine, secondRegion, firstRegion);
    if (level)
        leaf->setRotated();
}

void CurveTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!leaf)
        return;
    const auto curve = getInterpolator() ? getInterpolator() : Animation::createEasing(0.2F);
    leaf->setTargetPosition(turns() ? Vector3f(0, 0.285F, 0) : Vector3f());
    leaf->animateTargetPositionTo(startTime, getDuration(), curve,
                                  turns() ? Vector3f(1, 0.5F, 0) : Vector3f());
}

} // namespace Mirath::UIEngine
