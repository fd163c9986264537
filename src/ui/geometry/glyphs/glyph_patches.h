#pragma once

// The patches that fill a shape: made from cells, joined into longer ones, and split so that neighbours share
// whole edges. A patch's first row is its left side and its last row its right side, both from the bottom up.

#include "ui/geometry/glyphs/scan_slabs.h"
#include "ui/geometry/nurbs/nurbs_surface.h"

namespace Mirath::UIEngine {

// Corners meet when they are closer than this in x and in y.
inline constexpr float joinTolerance = 0.0001F;

// Appends a ruled surface for each cell.
void buildCellPatches(SegmentGroup segments, const std::vector<SlabCell>& cells,
                      Morphing::SurfaceList& patches);

// Joins patches with the later ones that stand on them (v) or at their right side (u).
[[nodiscard]] Morphing::SurfaceList joinPatchChains(const Morphing::SurfaceList& patches,
                                                    Morphing::Direction direction);

// Splits each patch once where two others meet on its top or bottom edge. True when one was split.
bool splitAtTJunctions(Morphing::SurfaceList& patches);

} // namespace Mirath::UIEngine
