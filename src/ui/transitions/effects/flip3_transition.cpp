#include "ui/transitions/effects/flip3_transition.h"

#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

void Flip3Transition::createElements() {
    const Vector3f hinge(swingsAboutRightEdge() ? 1 : 0, 0.5F, 0);
    page = createOldPage(Program::Picture, true);
    page->setPivot(hinge);
    page->setPosition(hinge);
    // After the pivot, which would flip the front too.
    page->setBackTextureFlip(true, false);
    addElement(page);
}

void Flip3Transition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!page)
        return;
    const Vector3f hinge = page->getPivot();
    page->addPositionAnimation(
        startTime, getDuration(),
        createPath<Vector3f>({{0, hinge}, {0.5F, {hinge.x, hinge.y, -0.3F}}, {1, hinge}}));

    // A quarter turn about x, then an eighth about y.
    const float swing = swingsAboutRightEdge() ? -0.27059805F : 0.27059805F;
    const Quaternionf halfWay(0.65328145F, swing, -swing, 0.65328145F);
    page->addRotationAnimation(
        startTime, getDuration(), Animation::createEasing(),
        createPath<Quaternionf>({{0, Quaternionf::identity()}, {0.5F, halfWay}, {1, {1, 0, 0, cosine90}}}));
}

} // namespace Mirath::UIEngine
