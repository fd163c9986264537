#pragma once

// Where a drawable appears in its camera's viewport.

#include "core/math/vector.h"
#include "core/system/bounding_box.h"

#include <cmath>

namespace Mirath::GraphicsEngine {

// Around the projected corners of the box, from -1 to 1 over the viewport. It is the whole viewport when
// nobody can tell: the box has no finite extent or reaches behind the viewer, where the division by w turns
// it over.
[[nodiscard]] BoundingBox projectBox(const BoundingBox& box, const Math::Matrix4f& worldViewProjection);

// A viewport's position or size as OpenGL ES takes it.
[[nodiscard]] inline Math::Vector2f toWholePixels(const Math::Vector2f& pixels) {
    return {std::trunc(pixels.x), std::trunc(pixels.y)};
}

} // namespace Mirath::GraphicsEngine
