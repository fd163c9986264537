#include "ui/transitions/effects/cube2_transition.h"

#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

namespace {

constexpr StripPairs::Layout fromLeft{{2, 1}, {0, 0.5F}, {0, -sine45, 0, sine45}};
constexpr StripPairs::Layout fromRight{{2, 1}, {1, 0.5F}, {0, sine45, 0, sine45}};
constexpr StripPairs::Layout layouts[] = {fromLeft, fromRight, fromRight, fromLeft};

} // namespace

void Cube2Transition::createElements() {
    halves.emplace(requireProgramStorage(), layouts[getDirectionIndex()], isAlphaBlendingEnabled());
    addElement(halves->getSource());
    addElement(halves->getTarget());
}

void Cube2Transition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!halves)
        return;
    const auto easing = Animation::createEasing();
    const Duration length = toDuration(getMilliseconds() * 0.9F);
    halves->schedule(0, startTime, length, easing);
    halves->schedule(1, startTime + toDuration(getMilliseconds() * 0.1F), length, easing);
}

void Cube2Transition::resetElements() {
    if (halves)
        halves->reset();
}

} // namespace Mirath::UIEngine
