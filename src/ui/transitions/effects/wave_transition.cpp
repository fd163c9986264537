#include "ui/transitions/effects/wave_transition.h"

#include "ui/transitions/effects/page_values.h"
#include "ui/visual_layers/visual_layer.h"

namespace Mirath::UIEngine {

void WaveTransition::createElements() {
    const auto addPage = [this](float depth) {
        const SmartPtr<WaveTransitionElement> page(new WaveTransitionElement(requireProgramStorage()));
        page->setPivot({0, 0, 0});
        page->setPosition({0, 0, depth});
        page->setCenter({0.5F, 0.5F});
        addElement(page);
        return page;
    };
    outgoing = addPage(0.0001F);
    outgoing->setAlphaBlendingEnabled(isAlphaBlendingEnabled());
    // It is drawn last, so it must always blend.
    incoming = addPage(-0.0001F);
    incoming->setFirstColor(fade(0));
    incoming->setSidesSwapped();
}

void WaveTransition::setUp(VisualLayer* layer, const Duration& startTime) {
    if (!outgoing)
        return;
    const Vector2f size = layer->getSize();
    const Vector2f widgetRatio =
        size.x > size.y ? Vector2f(1, size.y / size.x) : Vector2f(size.x / size.y, 1);
    const auto time = createSegment(-3.14F, 3.14F);
    const auto strength = createPath<float>({{0, 0}, {0.5F, 1}, {1, 0}});
    const auto animate = [&](WaveTransitionElement& page, const Vector4f& color) {
        page.setWidgetRatio(widgetRatio);
        page.animateFirstColorTo(startTime, getDuration(), color);
        page.addTimeAnimation(startTime, getDuration(), time);
        page.addRatioAnimation(startTime, getDuration(), strength);
    };
    // What does not blend stays whole under the new page.
    animate(*outgoing, fade(isAlphaBlendingEnabled() ? 0 : 1));
    animate(*incoming, fade(1));
}

} // namespace Mirath::UIEngine
