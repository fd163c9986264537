#include "ui/transitions/elements/wave_transition_element.h"

namespace Mirath::UIEngine {

WaveTransitionElement::WaveTransitionElement(TransitionProgramPropertyStorage* programStorage)
    : QuadTransitionElement(programStorage, TransitionProgramPropertyStorage::Wave, true) {
    TransitionMaterial& front = *getFaces()[Front].material;
    front.setTime(timeProperty);
    front.setRatio(ratioProperty);
    front.setCenter(centerProperty);
    front.setWidgetRatio(widgetRatioProperty);
}

} // namespace Mirath::UIEngine
