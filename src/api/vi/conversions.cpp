/*
 * Translates hints, canvas formats, buffer options and colours between two numberings without
 * keeping any state. Values that have no counterpart fall back to a default instead of failing.
 */
#include "api/vi/conversions.h"

#include "core/math/saturate.h"
#include "ui/base/transformation_hint.h"
#include "ui/visual_layers/filter.h"
#include "ui/widget_layers/kinds/widget_layer_bitmap.h"

namespace Qenx {

using Mirath::UIEngine::CanvasFormat;
using Mirath::UIEngine::FilterOptions;
using Mirath::UIEngine::TransformationHint;

namespace {

// By Java's number.
constexpr std::uint32_t hints[] = {TransformationHint::None, TransformationHint::WidgetCenter,
                                   TransformationHint::PixelAlign};
constexpr int javaRgb565 = 1;

} // namespace

std::uint32_t toJavaTransformationHint(std::uint32_t hint) {
    for (std::uint32_t number = 0; number < std::size(hints); ++number) {
        if (hints[number] == hint)
            return number;
    }
    // This is the index of `None`, so a hint missing from the table reads as no hint.
    return 0;
}

std::uint32_t toNativeTransformationHint(std::uint32_t hint) {
    // The number is unsigned, so a negative one from Java arrives as a huge value and also ends at
    // entry 0.
    return hints[hint < std::size(hints) ? hint : 0];
}

int toJavaCanvasFormat(std::uint32_t format) {
    return format == CanvasFormat::RGB565 ? javaRgb565 : 0;
}

std::uint32_t toNativeCanvasFormat(int format) {
    return format == javaRgb565 ? CanvasFormat::RGB565 : CanvasFormat::RGBA8888;
}

std::uint32_t toFilterOptions(bool depth, bool stencil) {
    if (depth)
        return stencil ? FilterOptions::DepthAndStencil : FilterOptions::Depth;
    return stencil ? FilterOptions::Stencil : FilterOptions::None;
}

// Compares whole values, not bits, so the combined option has to be named beside the single one.
bool hasDepthBuffer(std::uint32_t filterOptions) {
    return filterOptions == FilterOptions::Depth || filterOptions == FilterOptions::DepthAndStencil;
}

bool hasStencilBuffer(std::uint32_t filterOptions) {
    return filterOptions == FilterOptions::Stencil || filterOptions == FilterOptions::DepthAndStencil;
}

std::uint32_t JavaWrapper::colorToARGB(const Vector4f& color) {
    const auto byte = [](float channel) {
        return Mirath::Math::saturate<std::uint32_t>(channel * 255) & 0xFF;
    };
    // Red 1, green 0.5, blue 0 and alpha 1 become 255, 127, 0 and 255, which gives 0xFFFF7F00.
    return byte(color.w) << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z);
}

} // namespace Qenx
