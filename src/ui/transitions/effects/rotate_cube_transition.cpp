#include "ui/transitions/effects/rotate_cube_transition.h"

#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

namespace {

constexpr Vector4f turnedAway = shade(0.5F);

} // namespace

void RotateCubeTransition::createElements() {
    const float sense = getSense();
    const Vector3f edge(sense > 0 ? 0 : 1, 1, 0); // where the faces meet
    outgoing = createOldPage(Program::Picture);
    outgoing->setPosition(edge);
    outgoing->setPivot(edge);
    incoming = createNewPage(Program::Picture);
    incoming->setPosition(edge);
    incoming->setPivot({1 - edge.x, 1, 0});
    incoming->setRotation({0, -sense * sine45, 0, sine45});
    resetElements();

    addElement(incoming);
    addElement(outgoing);
}

void RotateCubeTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!outgoing)
        return;
    const auto easing = Animation::createEasing();
    const Vector3f edge = outgoing->getPosition() + Vector3f(getSense(), 0, 0);
    const auto animate = [&](QuadTransitionElement& face, const Vector4f& color, const Quaternionf& turn) {
        face.animateFirstColorTo(startTime, getDuration(), color);
        face.animateRotationTo(startTime, getDuration(), easing, turn);
        face.animatePositionTo(startTime, getDuration(), easing, edge);
    };
    animate(*outgoing, turnedAway, {0, getSense() * sine45, 0, sine45});
    animate(*incoming, shade(1), Quaternionf::identity());
}

void RotateCubeTransition::resetElements() {
    if (!outgoing)
        return;
    outgoing->setFirstColor(shade(1));
    incoming->setFirstColor(turnedAway);
}

} // namespace Mirath::UIEngine
