#pragma once

// What the effects share. An effect holds its elements itself, since the transition lets go of those
// that stand still; until it has made them, it does nothing. Threads as for Transition.

#include "core/math/saturate.h"
#include "ui/transitions/elements/quad_transition_element.h"
#include "ui/transitions/transition.h"

namespace Mirath::UIEngine {

template <typename Effect>
class TransitionEffect : public Transition {
public:
    [[nodiscard]] static SmartPtr<Transition> create(unsigned direction, const Duration& duration) {
        return SmartPtr<Transition>(new Effect(direction, duration));
    }

protected:
    using Program = TransitionProgramPropertyStorage;
    using Page = SmartPtr<QuadTransitionElement>;

    using Transition::Transition;

    // It shows the old page, or with `createNewPage` the new one, and blends if the transition does.
    [[nodiscard]] Page createOldPage(Program::Kind program, bool twoSided = false) const {
        const Page page(new QuadTransitionElement(requireProgramStorage(), program, twoSided));
        page->setAlphaBlendingEnabled(isAlphaBlendingEnabled());
        return page;
    }
    [[nodiscard]] Page createNewPage(Program::Kind program, bool twoSided = false) const {
        const Page page = createOldPage(program, twoSided);
        page->setSidesSwapped();
        return page;
    }
    [[nodiscard]] Page createShadow(const Vector4f& color) const {
        const Page shadow(new QuadTransitionElement(requireProgramStorage(), Program::Shadow, false));
        shadow->setFirstColor(color);
        shadow->disableDepthTest();
        return shadow;
    }

    // Delays and lengths are parts of this, computed in single precision and cut to whole milliseconds.
    [[nodiscard]] float getMilliseconds() const { return float(getDuration().toMilliseconds()); }
    [[nodiscard]] static Duration toDuration(float milliseconds) {
        return Duration::fromMilliseconds(Math::saturate<int64_t>(milliseconds));
    }
};

} // namespace Mirath::UIEngine
