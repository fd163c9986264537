/*
 * Pairs the shapes of two glyphs and links each pair by spans that cover the progress from 0 to 1.
 * Without a reference shape one span leads straight across, outer shapes paired with outer and
 * inner with inner. With one, two spans meet at the split, where the largest outer shapes of both
 * glyphs pass through the reference. A shape without a partner is paired with a speck, so all
 * stages have equally many shapes, and makeGroups can join them by position.
 */
#include "ui/geometry/label/nurbs_morph_match_strategy.h"

#include "ui/geometry/nurbs/shape_building.h"

#include <algorithm>
#include <numbers>
#include <numeric>
#include <type_traits>
#include <utility>

namespace Mirath::UIEngine {
namespace {

using Math::Vector2f;
using Morphing::NurbsCurve;
using Morphing::PlanarSurface;
using System::SmartPtr;
using Box = GlyphBoxes::Box;
using Indices = GlyphBoxes::Indices;

float area(const Box& box) {
    return box.size().x * box.size().y;
}

bool encloses(const Box& outer, const Box& inner) {
    // Shared edges are allowed, but the outer area must be greater. Otherwise each box would
    // enclose itself, and partitionByContainment would find no outer shape at all.
    return inner.min.x >= outer.min.x && inner.min.y >= outer.min.y && inner.max.x <= outer.max.x &&
           inner.max.y <= outer.max.y && area(outer) > area(inner);
}

// A circle or a disc that is too small to be seen, around the origin.
template <typename Shape>
Shape makeSpeck() {
    constexpr float radius = 1e-5F;
    constexpr float pi = std::numbers::pi_v<float>;
    // The disc is ruled between two half arcs that sweep in opposite ways, by -pi and by pi.
    if constexpr (std::is_same_v<Shape, NurbsCurve>)
        return *Morphing::makeArc(radius, 2 * pi, 0);
    else
        return *Morphing::ruledSurface(*Morphing::makeArc(radius, -pi, 0), *Morphing::makeArc(radius, pi, 0),
                                       0);
}

template <typename Shape>
SmartPtr<Shape> pointShape(const Vector2f& center) {
    // Never destroyed: a render thread may still be matching while the process exits.
    static const Shape* const speck = new Shape(makeSpeck<Shape>());
    // The shared speck must stay at the origin, so a copy is moved.
    const SmartPtr<Shape> shape(new Shape(*speck));
    shape->translate(center);
    return shape;
}

// The matched shapes at one progress; shapes at the same position of two stages belong together.
template <typename Shape>
struct Stage {
    float progress = 0;
    std::vector<SmartPtr<Shape>> shapes{};
};

// Outlines are filled together, since one may be the hole of another. So they share one group.
MorphGroups makeGroups(const std::vector<Stage<NurbsCurve>>& stages) {
    MorphGroup group;
    // Two stages give one span, three give two: with a split of 0.4 they run from 0 to 0.4 and
    // from 0.4 to 1.
    for (auto from = stages.begin(), to = from + 1; to != stages.end(); ++from, ++to)
        group.emplace_back(new NurbsMorphSpanCurve(from->shapes, to->shapes, from->progress, to->progress));
    return {group};
}

MorphGroups makeGroups(const std::vector<Stage<PlanarSurface>>& stages) {
    // The first stage sets the number of groups, so the others must have as many shapes.
    MorphGroups groups(stages.front().shapes.size());
    for (auto from = stages.begin(), to = from + 1; to != stages.end(); ++from, ++to)
        for (std::size_t i = 0; i < groups.size(); ++i)
            groups[i].emplace_back(
                new NurbsMorphSpanSurface({from->shapes[i]}, {to->shapes[i]}, from->progress, to->progress));
    return groups;
}

Indices allIndices(std::size_t count) {
    Indices indices(count);
    std::iota(indices.begin(), indices.end(), 0);
    return indices;
}

} // namespace

GlyphBoxes::Partition GlyphBoxes::partitionByContainment() const {
    Partition partition;
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        const bool isInner = std::any_of(boxes.begin(), boxes.end(),
                                         [&](const Box& other) { return encloses(other, boxes[i]); });
        (isInner ? partition.inner : partition.outer).push_back(i);
    }
    return partition;
}

// Needs at least one candidate, since the result of max_element is dereferenced. Of equal areas
// the first wins.
std::size_t GlyphBoxes::largestShape(const Indices& candidates) const {
    return *std::max_element(candidates.begin(), candidates.end(), [this](std::size_t a, std::size_t b) {
        return area(boxes[a]) < area(boxes[b]);
    });
}

// It always holds the origin.
Box GlyphBoxes::overallBox() const {
    Box overall;
    for (const Box& box : boxes)
        overall.include(box);
    return overall;
}

Vector2f GlyphBoxes::placeIn(const GlyphBoxes& other, std::size_t index) const {
    const Box own = overallBox();
    Vector2f relative = centerOf(index) - own.min;
    for (std::size_t axis = 0; axis < 2; ++axis)
        relative[axis] = own.size()[axis] != 0 ? relative[axis] / own.size()[axis] : 0.5F;
    // Draws x towards the middle, to a tenth of its distance: 0 becomes (-0.1 + 1) * 0.5 = 0.45,
    // and 1 becomes 0.55. The height is kept as it is.
    relative.x = static_cast<float>(((2.0 * relative.x - 1) * 0.1 + 1) * 0.5);

    const Box target = other.overallBox();
    return target.min + target.size() * relative;
}

template <typename Shape>
MorphGroups NurbsMorphMatchStrategy<Shape>::matchInOrder() const {
    Stage<Shape> first{0};
    Stage<Shape> last{1};
    const auto addPairs = [&](const Indices& a, const Indices& b) {
        for (std::size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
            first.shapes.push_back(i < a.size() ? listA[a[i]]
                                                : pointShape<Shape>(boxesB.placeIn(boxesA, b[i])));
            last.shapes.push_back(i < b.size() ? listB[b[i]]
                                               : pointShape<Shape>(boxesA.placeIn(boxesB, a[i])));
        }
    };
    const GlyphBoxes::Partition a = boxesA.partitionByContainment();
    const GlyphBoxes::Partition b = boxesB.partitionByContainment();
    // A glyph with one outer and one inner shape against one with two outer shapes gives three
    // pairs: outer with outer, a speck with the second outer, and the inner with a speck.
    addPairs(a.outer, b.outer);
    addPairs(a.inner, b.inner);
    return makeGroups({std::move(first), std::move(last)});
}

template <typename Shape>
MorphGroups NurbsMorphMatchStrategy<Shape>::match(const ShapePtr& reference, float split) const {
    if (!reference)
        return matchInOrder();

    Stage<Shape> first{0};
    Stage<Shape> middle{split};
    Stage<Shape> last{1};
    Indices a = allIndices(listA.size());
    Indices b = allIndices(listB.size());
    // If either glyph has no shapes, the middle stage is all specks, and the other glyph's shapes
    // shrink to nothing at the split.
    const bool usesReference = !a.empty() && !b.empty();
    if (usesReference) {
        // Brings the largest outer shape to position 0, where the reference is. Its index serves
        // as a position because the list still counts 0, 1, 2 and so on.
        std::swap(a[0], a[boxesA.largestShape(boxesA.partitionByContainment().outer)]);
        std::swap(b[0], b[boxesB.largestShape(boxesB.partitionByContainment().outer)]);
    }
    for (std::size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
        // A shape without a partner vanishes into its own centre.
        const Vector2f centerA = i < a.size() ? boxesA.centerOf(a[i]) : boxesB.centerOf(b[i]);
        const Vector2f centerB = i < b.size() ? boxesB.centerOf(b[i]) : centerA;
        first.shapes.push_back(i < a.size() ? listA[a[i]] : pointShape<Shape>(centerA));
        // The other shapes shrink to a speck halfway between the two centres, such as x = 4 for 2
        // and 6, so that the reference alone is seen at the split.
        middle.shapes.push_back(
            i == 0 && usesReference ? reference : pointShape<Shape>(centerA + (centerB - centerA) / 2));
        last.shapes.push_back(i < b.size() ? listB[b[i]] : pointShape<Shape>(centerB));
    }
    return makeGroups({std::move(first), std::move(middle), std::move(last)});
}

// The member templates are defined in this source file, so the shape types used elsewhere must be
// instantiated here.
template class NurbsMorphMatchStrategy<NurbsCurve>;
template class NurbsMorphMatchStrategy<PlanarSurface>;

} // namespace Mirath::UIEngine
