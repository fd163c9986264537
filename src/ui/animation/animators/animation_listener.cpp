/*
 * Shows a visitor the stored value, holding its own reference in case the value is replaced during
 * the visit.
 */
#include "ui/animation/animators/animation_listener.h"

#include "ui/animation/animators/visual_value.h"

namespace Mirath::UIEngine::Animations {

void IAnimationStatusEventListener::getCurrentValue(VisualValueVisitor& visitor) const {
    if (const SmartPtr<VisualValue> value = currentValue)
        value->accept(visitor);
}

} // namespace Mirath::UIEngine::Animations
