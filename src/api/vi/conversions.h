#pragma once

// Between the values that Java knows and those of the engine, for layers, surfaces and widgets alike.

#include "api/base/value_types.h"
#include "core/math/rectangle.h"
#include "ui/frame/picking.h"

#include <cstdint>

namespace Qenx {

// Java has no number for a custom transformation; what it does not know means none.
[[nodiscard]] std::uint32_t toJavaTransformationHint(std::uint32_t hint);
[[nodiscard]] std::uint32_t toNativeTransformationHint(std::uint32_t hint);
// Java's are those of `getBitmapFormat`: 1 is RGB_565, any other ARGB_8888.
[[nodiscard]] int toJavaCanvasFormat(std::uint32_t format);
[[nodiscard]] std::uint32_t toNativeCanvasFormat(int format);

[[nodiscard]] constexpr std::uint32_t toNativeProfilingMask(std::uint32_t kind) {
    return kind <= 3 ? 1u << kind : 255;
}
[[nodiscard]] constexpr std::uint32_t toNativeOGLRenderMode(std::uint32_t mode) {
    return mode <= 2 ? mode : 0;
}

[[nodiscard]] std::uint32_t toFilterOptions(bool depth, bool stencil);
[[nodiscard]] bool hasDepthBuffer(std::uint32_t filterOptions);
[[nodiscard]] bool hasStencilBuffer(std::uint32_t filterOptions);

[[nodiscard]] inline Mirath::UIEngine::Ray toNativeRay(const Ray& ray) {
    return {{ray.origin, ray.direction}, ray.visibilityMask, ray.isGeometryIntersect};
}
[[nodiscard]] constexpr Mirath::Math::Rectangle toNativeRect(const Rect& rect) {
    return {rect.x1, rect.y1, rect.x2, rect.y2};
}
[[nodiscard]] constexpr Rect toJavaRect(const Mirath::Math::Rectangle& rect) {
    return {rect.left, rect.top, rect.right, rect.bottom};
}

namespace JavaWrapper {

// Red, green, blue and alpha from 0 to 1 as 0xAARRGGBB. Channels are cut off, not rounded; above 1 they wrap.
[[nodiscard]] std::uint32_t colorToARGB(const Vector4f& color);

} // namespace JavaWrapper

} // namespace Qenx
