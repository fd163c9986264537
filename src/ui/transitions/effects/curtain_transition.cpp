#include "ui/transitions/effects/curtain_transition.h"

namespace Mirath::UIEngine {

namespace {

constexpr float sine60 = 0x1.BB67Bp-1F;
constexpr float cosine60 = 0.49999997F;

struct Course {
    StripPairs::Layout layout;
    float step = 0;         // from the start of one strip to that of the next, in durations
    bool backwards = false; // the last strip is the first to turn
};

constexpr Course courses[] = {
    {{{1, 15}, {1, 0.5F}, {0, sine60, 0, cosine60}}, 0.03F, false},
    {{{1, 15}, {0, 0.5F}, {0, -sine60, 0, cosine60}}, 0.03F, true},
    {{{9, 1}, {0.5F, 0}, {sine60, 0, 0, cosine60}}, 0.05F, true},
    {{{9, 1}, {0.5F, 1}, {-sine60, 0, 0, cosine60}}, 0.05F, false},
};

} // namespace

void CurtainTransition::createElements() {
    strips.emplace(requireProgramStorage(), courses[getDirectionIndex()].layout, isAlphaBlendingEnabled());
    addElement(strips->getSource());
    addElement(strips->getTarget());
}

void CurtainTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!strips)
        return;
    const Course& course = courses[getDirectionIndex()];
    const float step = getMilliseconds() * course.step;
    const auto count = int(strips->getCount());
    for (int index = 0; index < count; ++index) {
        // Backwards, the first strip has been turning for one step when the transition starts.
        const int steps = course.backwards ? count - 2 - index : index + 1;
        strips->schedule(std::size_t(index), startTime + toDuration(float(steps) * step),
                         toDuration(float(count) * step), Animation::getDefaultInterpolator());
    }
}

void CurtainTransition::resetElements() {
    if (strips)
        strips->reset();
}

} // namespace Mirath::UIEngine
