#include "ui/transitions/effects/fade_in_out_transition.h"

#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

void FadeInOutTransition::createElements() {
    outgoing = createOldPage(Program::FadingPicture);
    incoming = createNewPage(Program::FadingPicture);
    incoming->setFirstColor(fade(0));
    incoming->setSecondColor(fade(0));
    incoming->setAlphaBlendingEnabled(true);
    for (const Page& page : {outgoing, incoming}) {
        page->setPosition({0.5F, 0.5F, 0});
        page->setScale({1, 1, 0});
        page->disableDepthTest();
        addElement(page);
    }
}

void FadeInOutTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!outgoing)
        return;
    incoming->animateFirstColorTo(startTime, getDuration(), fade(1));
    // What does not blend stays whole under the new page.
    outgoing->animateFirstColorTo(startTime, getDuration(), fade(isAlphaBlendingEnabled() ? 0 : 1));
}

} // namespace Mirath::UIEngine
