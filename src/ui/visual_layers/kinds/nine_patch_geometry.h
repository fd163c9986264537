#pragma once

// The grid on which a nine-patch is drawn: its fixed segments keep their size in pixels, and those between
// them take the rest of the layer. Any thread.

#include "image/nine_patch_info.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// One strip inside the unit square. A layer that is smaller than the picture shrinks the fixed segments. It
// is a plain quad without divisions, without area, or with more vertices than 16-bit indices reach.
[[nodiscard]] SmartPtr<EngineModel::Geometry> createNinePatchGeometry(const Image::NinePatchInfo& ninePatch,
                                                                      const Vector2f& bufferSize,
                                                                      const Vector2f& layerSize);

} // namespace Mirath::UIEngine
