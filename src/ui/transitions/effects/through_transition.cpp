#include "ui/transitions/effects/through_transition.h"

#include "ui/transitions/effects/page_values.h"

namespace Mirath::UIEngine {

namespace {

constexpr GridSize gridSize{9, 15};

// When each tile starts, in twentieths of the duration.
// clang-format off
constexpr uint8_t delays[gridSize.rows * gridSize.columns] = {
    8, 9, 7, 8, 5, 7, 5, 6, 7, 5, 8, 5, 7, 8, 9,
    9, 7, 6, 5, 6, 5, 6, 4, 6, 4, 5, 6, 8, 7, 7,
    7, 6, 5, 4, 5, 4, 3, 2, 4, 3, 4, 7, 5, 6, 8,
    9, 7, 6, 5, 3, 1, 2, 1, 3, 1, 4, 5, 6, 7, 6,
    7, 6, 5, 4, 3, 2, 1, 0, 2, 3, 1, 4, 8, 6, 7,
    6, 8, 7, 6, 4, 2, 3, 2, 1, 4, 2, 5, 6, 7, 6,
    8, 5, 6, 5, 3, 4, 1, 3, 2, 3, 4, 6, 5, 6, 7,
    7, 6, 5, 7, 6, 5, 4, 5, 4, 6, 7, 5, 7, 5, 8,
    9, 8, 7, 6, 7, 6, 5, 6, 5, 7, 8, 7, 8, 8, 9,
};
// clang-format on

struct TileState {
    Vector3f offset;
    Vector4f color;
};

constexpr TileState behind{{0, 0, -0.3F}, fade(0)};
constexpr TileState inPlace{{0, 0, 0}, fade(1)};
constexpr TileState inFront{{0, 0, 0.3F}, fade(0)};

} // namespace

void ThroughTransition::createElements() {
    incomingGrid.reset(new GridTransitionElement(requireProgramStorage(), gridSize, Program::ColoredGrid));
    incomingGrid->setSidesSwapped();
    outgoingGrid.reset(new GridTransitionElement(requireProgramStorage(), gridSize, Program::ColoredGrid));
    addElement(incomingGrid);
    addElement(outgoingGrid);
}

void ThroughTransition::setUp(VisualLayer* /*layer*/, const Duration& startTime) {
    if (!outgoingGrid)
        return;
    const auto easing = Animation::createEasing();
    const float half = getMilliseconds() / 2;
    const auto fly = [&](GridTransitionElement& grid, std::size_t index, const TileState& from,
                         const TileState& to) {
        const Duration start = startTime + toDuration(half * (float(delays[index]) * 0.1F));
        const Vector3f centre = grid.getPagePoint(index, {0.5F, 0.5F});
        QuadElement& tile = *grid.getElement(index);
        tile.setPosition(centre + from.offset);
        tile.setFirstColor(from.color);
        grid.addQuadAnimation(
            tile.createPositionAnimationTo(start, toDuration(half), easing, centre + to.offset));
        grid.addQuadAnimation(tile.createColorAnimationTo(start, toDuration(half), easing, to.color));
    };
    for (std::size_t index = 0; index < std::size(delays); ++index) {
        fly(*outgoingGrid, index, inPlace, inFront);
        fly(*incomingGrid, index, behind, inPlace);
    }
}

} // namespace Mirath::UIEngine
