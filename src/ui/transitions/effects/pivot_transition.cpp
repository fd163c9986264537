#include "ui/transitions/effects/pivot_transition.h"

#include "core/math/rotations.h"
#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

void PivotTransition::createElements() {
    const float sense = getSense();
    const auto place = [](QuadTransitionElement& page, const Vector3f& corner, const Vector3f& pivot,
                          const Quaternionf& turn) {
        page.setPosition(corner);
        page.setPivot(pivot);
        page.setRotation(turn);
        page.setScale({1, 1, 0});
    };
    const Quaternionf outside = Math::axisQuaternion(Math::Axis::Z, sense * 1.5707964F);

    outgoing = createOldPage(Program::Picture);
    outgoing->disableDepthTest();
    place(*outgoing, {0, 1, 0}, {0, 1, 0}, Quaternionf::identity());
    incoming = createNewPage(Program::Picture);
    place(*incoming, {1, 1, 0}, {1, 1, 0}, outside);
    shadow = createShadow({0.2F, 0.2F, 0.2F, 0.7F});
    place(*shadow, {1, 1, 0}, {1 + sense * 0.015F, 1 - sense * 0.015F, 0}, outside);

    addElement(outgoing);
    addElement(shadow);
    addElement(incoming);
}

void PivotTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!outgoing)
        return;
    const auto easing = Animation::createEasing();
    outgoing->animateRotationTo(startTime, getDuration(), easing, {0, 0, getSense() * sine45, sine45});
    for (const Page& page : {incoming, shadow})
        page->animateRotationTo(startTime, toDuration(getMilliseconds() * 0.7F), easing,
                                Quaternionf::identity());
}

} // namespace Mirath::UIEngine
