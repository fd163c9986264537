#include "ui/transitions/effects/wipe_transition.h"

namespace Mirath::UIEngine {

namespace {

struct Course {
    TransitionProgramPropertyStorage::Kind program;
    Vector3f firstSwipe;
    Vector3f lastSwipe;
};

constexpr Course courses[] = {
    {TransitionProgramPropertyStorage::SwipeHorizontal, {0, 0, 0}, {1, 0.3F, 0}},
    {TransitionProgramPropertyStorage::SwipeHorizontal, {1, 0, 1}, {-0.3F, 0.3F, 1}},
    {TransitionProgramPropertyStorage::SwipeVertical, {1, 0, 1}, {-0.3F, 0.3F, 1}},
    {TransitionProgramPropertyStorage::SwipeVertical, {0, 0, 0}, {1, 0.3F, 0}},
};

} // namespace

void WipeTransition::createElements() {
    const Program::Kind program = courses[getDirectionIndex()].program;
    outgoing = createOldPage(program);
    outgoing->setPivot({0, 0, 0});
    outgoing->setPosition({0, 0, 0.001F});
    outgoing->setAlphaBlendingEnabled(true);
    incoming = createNewPage(program);
    incoming->setPivot({0, 0, 0});

    addElement(incoming);
    addElement(outgoing);
}

void WipeTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!outgoing)
        return;
    const Course& course = courses[getDirectionIndex()];
    outgoing->addSwipeAnimation(startTime, getDuration(), createSegment(course.firstSwipe, course.lastSwipe));
}

} // namespace Mirath::UIEngine
