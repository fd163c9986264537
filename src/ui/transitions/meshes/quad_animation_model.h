#pragma once

// A page cut into a grid of quads, each of which writes itself into the one mesh when it changes. Its element
// owns it.

#include "ui/transitions/meshes/animation_model.h"
#include "ui/transitions/meshes/quad_element.h"

#include <memory>
#include <vector>

namespace Mirath::UIEngine {

using QuadAnimationModelBuildParam = AnimationModelBuildParam;

class QuadAnimationModel final : public AnimationModel {
public:
    // At most 16384 quads, for indices of 16 bits. All lie around the origin until they are placed.
    QuadAnimationModel(std::size_t rows, std::size_t columns);

    void build() override;
    void calculate() override {}
    void update() override;

    // Row by row. Throws std::out_of_range.
    [[nodiscard]] QuadElement* getElement(std::size_t index) const { return elements.at(index).get(); }
    [[nodiscard]] std::size_t getElementCount() const { return elements.size(); }
    void updateElementGeometry(std::size_t index);
    void updateElementColor(std::size_t index);

private:
    [[nodiscard]] TransitionGeometry* findColoredMesh() const;
    void writeCorners(TransitionGeometry& mesh, std::size_t index) const;
    void writeColor(TransitionGeometry& mesh, std::size_t index) const;
    void writeFixedParts(TransitionGeometry& mesh, std::size_t index) const;

    const std::size_t rows;
    const std::size_t columns;
    std::vector<std::unique_ptr<QuadElement>> elements;
};

} // namespace Mirath::UIEngine
