#pragma once

// Decides which shape of one glyph turns into which of another, and makes the morpher's groups of them. A
// shape without a partner grows out of a point, or shrinks into one. The shapes are curves or planar
// surfaces, shared with the caller; a strategy lives for one match, on one thread.

#include "ui/geometry/label/nurbs_morph_span.h"

#include <cstddef>
#include <vector>

namespace Mirath::UIEngine {

// The shapes of one glyph, known by their boxes. A plain value.
class GlyphBoxes {
public:
    using Box = Morphing::ControlBounds<2>;
    using Indices = std::vector<std::size_t>;

    // An inner shape, such as a hole, has its box inside a larger one.
    struct Partition {
        Indices outer;
        Indices inner;
    };

    template <typename Shape>
    explicit GlyphBoxes(const std::vector<System::SmartPtr<Shape>>& shapes) {
        for (const auto& shape : shapes)
            boxes.push_back(shape->controlBounds());
    }

    [[nodiscard]] Math::Vector2f centerOf(std::size_t index) const { return boxes[index].center(); }
    [[nodiscard]] Partition partitionByContainment() const;
    // The first of the largest; there is at least one candidate.
    [[nodiscard]] std::size_t largestShape(const Indices& candidates) const;
    // Where a shape of this glyph vanishes in the other: at its own relative height, in the middle tenth of
    // the width.
    [[nodiscard]] Math::Vector2f placeIn(const GlyphBoxes& other, std::size_t index) const;

private:
    [[nodiscard]] Box overallBox() const;

    std::vector<Box> boxes;
};

template <typename Shape>
class NurbsMorphMatchStrategy {
public:
    using ShapePtr = System::SmartPtr<Shape>;
    using Shapes = std::vector<ShapePtr>;

    NurbsMorphMatchStrategy(const Shapes& from, const Shapes& to)
        : listA(from), listB(to), boxesA(from), boxesB(to) {}

    // Outer shapes with outer ones and inner with inner, in the order of the lists.
    [[nodiscard]] MorphGroups matchInOrder() const;
    // The largest outer shapes pass through `reference` at the progress `split`, and every other pair through
    // the point halfway between its two shapes. In order when there is no reference.
    [[nodiscard]] MorphGroups match(const ShapePtr& reference, float split) const;

private:
    Shapes listA;
    Shapes listB;
    GlyphBoxes boxesA;
    GlyphBoxes boxesB;
};

extern template class NurbsMorphMatchStrategy<Morphing::NurbsCurve>;
extern template class NurbsMorphMatchStrategy<Morphing::PlanarSurface>;

} // namespace Mirath::UIEngine
