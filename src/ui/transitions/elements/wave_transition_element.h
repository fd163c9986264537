#pragma once

// A flat page whose front is drawn through rings of water that run outward from a centre. Its effect owns it,
// on the thread that drives the frames.

#include "ui/transitions/elements/quad_transition_element.h"

namespace Mirath::UIEngine {

class WaveTransitionElement final : public QuadTransitionElement,
                                    public TimeFloatPropertyHolder,
                                    public RatioFloatPropertyHolder,
                                    public CenterVec2PropertyHolder,
                                    public WidgetRatioVec2PropertyHolder {
public:
    explicit WaveTransitionElement(TransitionProgramPropertyStorage* programStorage);

    void setCenter(const Vector2f& center) override { centerProperty->set(center); }
    // Shortens the displacement along x or y.
    void setWidgetRatio(const Vector2f& ratio) override { widgetRatioProperty->set(ratio); }
    // The phase of the rings.
    void setTime(const float& time) override { timeProperty->set(time); }
    [[nodiscard]] float getTime() const { return timeProperty->get(); }
    // Their strength.
    void setRatio(const float& ratio) override { ratioProperty->set(ratio); }
    [[nodiscard]] float getRatio() const { return ratioProperty->get(); }

    ZEL_ELEMENT_ANIMATIONS(Time, Float)
    ZEL_ELEMENT_ANIMATIONS(Ratio, Float)

private:
    const Uniform<float> timeProperty = createUniform<float>();
    const Uniform<float> ratioProperty = createUniform<float>();
    const Uniform<Vector2f> centerProperty = createUniform<Vector2f>();
    const Uniform<Vector2f> widgetRatioProperty = createUniform<Vector2f>();
};

} // namespace Mirath::UIEngine
