#include "ui/text/atlas/shadow_filter.h"

#include "core/math/saturate.h"
#include "ui/text/atlas/glyph_key.h"

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine {

namespace {

std::vector<float> makeGaussianKernel(int32_t radius) {
    constexpr double e = 2.7182817F;
    constexpr double rootOfTwoPi = 2.5066283095076436;
    const double sigma = std::fma(float(radius), 0.3F, 0.6F);
    std::vector<float> kernel;
    float sum = 0;
    for (int32_t i = -radius; i <= radius; ++i) {
        kernel.push_back(float(std::pow(e, -(i * i) / (2 * sigma * sigma)) / (sigma * rootOfTwoPi)));
        sum += kernel.back();
    }
    for (float& weight : kernel)
        weight *= 1 / sum;
    return kernel;
}

// The two ends of the window that slides along a line while it is dilated. Together they come close to its
// maximum without looking inside it.

// Holds the highest sample that has entered, for as long as the window is wide.
struct LeadingEdge {
    uint8_t value = 0;
    int32_t age = 0;

    uint8_t enter(uint8_t sample, int32_t spread) {
        if (value <= sample)
            *this = {sample, 0};
        else if (++age > 2 * spread)
            *this = {};
        return value;
    }
};

// Passes on the samples that leave, but no rise that lasts longer than the spread.
struct TrailingEdge {
    uint8_t minimum = 0;
    int32_t count = 0;

    uint8_t leave(uint8_t sample, int32_t spread) {
        if (sample <= minimum) {
            *this = {sample, 0};
            return sample;
        }
        minimum = 255;
        if (++count <= spread)
            return sample;
        count = 0;
        return 0;
    }
};

} // namespace

ShadowFilter::ShadowFilter(uint16_t shadowCode)
    : spread(getShadowSpread(shadowCode)),
      blurRadius(getShadowRadius(shadowCode) - spread),
      kernel(makeGaussianKernel(blurRadius)) {}

void ShadowFilter::apply(uint8_t* pixels, int32_t width, int32_t height) {
    if (spread > 0)
        applyToRowsAndColumns(&ShadowFilter::dilate, pixels, width, height);
    if (blurRadius > 0)
        applyToRowsAndColumns(&ShadowFilter::blur, pixels, width, height);
}

void ShadowFilter::applyToRowsAndColumns(Pass pass, uint8_t* pixels, int32_t width, int32_t height) {
    scratch.resize(std::size_t(width) * std::size_t(height));
    for (std::ptrdiff_t y = 0; y < height; ++y)
        (this->*pass)({pixels + y * width, 1, width}, {scratch.data() + y * width, 1, width});
    for (std::ptrdiff_t x = 0; x < width; ++x)
        (this->*pass)({scratch.data() + x, width, height}, {pixels + x, width, height});
}

void ShadowFilter::dilate(const Line& source, const Line& target) const {
    LeadingEdge leading;
    TrailingEdge trailing;
    const auto sample = [&](int32_t i) { return i >= 0 && i < source.length ? source[i] : uint8_t(0); };
    for (int32_t i = 0; i < source.length; ++i)
        target[i] =
            std::max(trailing.leave(sample(i - spread), spread), leading.enter(sample(i + spread), spread));
}

void ShadowFilter::blur(const Line& source, const Line& target) const {
    for (int32_t i = 0; i < source.length; ++i) {
        float sum = 0;
        int32_t position = i - blurRadius;
        for (const float weight : kernel) {
            // Most of a padded glyph is empty, and not every processor fuses by itself.
            if (const uint8_t sample = source[std::clamp(position++, 0, source.length - 1)])
                sum = std::fma(weight, float(sample), sum);
        }
        target[i] = Math::saturate<uint8_t>(sum);
    }
}

} // namespace Mirath::UIEngine
