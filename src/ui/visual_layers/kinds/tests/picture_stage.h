#pragma once

// What the tests of the layers that show pictures share.

#include "image/image_nine_patch.h"
#include "platform/gles/call_capture.h"
#include "testing/engine/layer_contents.h"
#include "testing/engine/layer_window.h"
#include "testing/gl_library.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <set>

namespace pictures {

using namespace Mirath::UIEngine;
using namespace zel_testing;
using Mirath::Image::Color;

constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel blue{0, 0, 255, 255};
constexpr Pixel white{255, 255, 255, 255};
constexpr Pixel nothing{0, 0, 0, 0};

inline Mirath::Image::NinePatchInfo stretching(const std::vector<int32_t>& x, const std::vector<int32_t>& y) {
    Mirath::Image::NinePatchInfo description;
    description.xDivs = x;
    description.yDivs = y;
    return description;
}

// Nine cells: a frame of four pixels around the rest.
inline Pixel frameColor(float x, float y, const Vector2f& size) {
    const auto band = [](float at, float side) { return uint8_t(at < 4 ? 0 : at < side - 4 ? 120 : 240); };
    return {band(x, size.x), band(y, size.y), 200, 255};
}

// Its middle cells reach into the fixed segments, so that stretching blurs no colour.
inline SmartPtr<Mirath::Image::ImageNinePatch> makeFrame() {
    const auto content = paintImage(12, 12, [](int x, int y) {
        return frameColor(float(x), float(y), {12, 12});
    });
    return SmartPtr<Mirath::Image::ImageNinePatch>(
        new Mirath::Image::ImageNinePatch(*content, stretching({5, 7}, {5, 7})));
}

// Those of the calls that make or fill something of the GPU's.
inline std::multiset<std::string> takeUploads(platform::GlCallCapture& capture) {
    std::multiset<std::string> uploads;
    for (const platform::GlCall& call : capture.take()) {
        for (const char* const name : {"glBufferData", "glBufferSubData", "glTexImage2D", "glTexSubImage2D",
                                       "glLinkProgram", "glGenFramebuffers", "glRenderbufferStorage"}) {
            if (call.is(name))
                uploads.insert(name);
        }
    }
    return uploads;
}

} // namespace pictures
