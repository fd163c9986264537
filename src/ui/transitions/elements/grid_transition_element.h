#pragma once

// A page cut into a grid of quads that move one by one, all drawn at once. It has no back. Its effect owns
// it, on the thread that drives the frames.

#include "ui/transitions/elements/faced_transition_element.h"
#include "ui/transitions/meshes/quad_animation_model.h"

namespace Mirath::UIEngine {

struct GridSize {
    int32_t rows = 1;
    int32_t columns = 1;
};

class GridTransitionElement final : public FacedTransitionElement {
public:
    GridTransitionElement(TransitionProgramPropertyStorage* programStorage, const GridSize& size,
                          int32_t program);

    // Row by row. An index outside the grid throws std::out_of_range.
    [[nodiscard]] QuadElement* getElement(std::size_t index) const { return quadModel.getElement(index); }
    [[nodiscard]] std::size_t getElementCount() const { return quadModel.getElementCount(); }
    // Also writes all other quads.
    void setElementPosition(std::size_t index, const Vector3f& position);
    // Where a point of a quad, in fractions of its size, lies on the unbroken page.
    [[nodiscard]] Vector3f getPagePoint(std::size_t index, const Vector2f& point) const;

    void addQuadAnimation(const SmartPtr<AnimationProperty>& property) { addAnimation(property); }

private:
    QuadAnimationModel quadModel;
    const GridSize gridSize;
};

} // namespace Mirath::UIEngine
