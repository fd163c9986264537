#include "ui/transitions/effects/scale_transition.h"

#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

namespace {

constexpr Vector3f point(0, 0, 1);

} // namespace

void ScaleTransition::createElements() {
    outgoing = createOldPage(Program::Picture);
    outgoing->setPivot({0.5F, 0.5F, 0});
    outgoing->setPosition({0.5F, 0.5F, 0});

    incoming = createNewPage(Program::Picture);
    incoming->setPivot({0.5F, 0.5F, 0});
    incoming->setPosition({0.5F, 0.5F, 0.0001F});
    incoming->setScale(point);
    incoming->setFirstColor(fade(0));
    incoming->setAlphaBlendingEnabled(true);

    addElement(outgoing);
    addElement(incoming);
}

void ScaleTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!incoming)
        return;
    const auto easing = Animation::createEasing(0.2F);
    incoming->addScaleAnimation(startTime, getDuration(), easing, createSegment(point, {1, 1, 1}));
    incoming->addFirstColorAnimation(startTime, getDuration(), easing, createSegment(fade(0), fade(1)));
}

} // namespace Mirath::UIEngine
