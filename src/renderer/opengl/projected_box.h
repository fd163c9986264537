#pragma once

// Where a drawable appears in its camera's viewport.

#include "core/system/bounding_box.h"

namespace Mirath::GraphicsEngine {

// Around the projected corners of the box, from -1 to 1 over the viewport. It is the whole viewport when
// nobody can tell: the box has no finite extent or reaches behind the viewer, where the division by w turns
// it over.
[[nodiscard]] BoundingBox projectBox(const BoundingBox& box, const Math::Matrix4f& worldViewProjection);

} // namespace Mirath::GraphicsEngine
