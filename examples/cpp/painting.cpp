/*
 * Computes images on the CPU by asking a colour function for the value at a pixel's centre, then
 * wraps the result as a mipmapped texture. The painters hand such a function to paint, which runs
 * it on several threads. Shapes come from a signed distance, in pixels, that getCoverage turns
 * into a smooth edge and smoothstep into a soft shadow or glow. The colours returned are not yet
 * multiplied by their alpha; paint does that at the end unless told that alpha is data.
 */
#include "examples/cpp/painting.h"

#include "scene_model/textures/image_texture_2d_property.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <thread>
#include <vector>

namespace demo {

using Mirath::EngineModel::ImageTexture2DProperty;
using Mirath::EngineModel::TextureFilter;
using Mirath::EngineModel::TextureWrap;
using Mirath::Image::ColorConfig;
using Mirath::Image::Image;
using Mirath::Math::Vector3f;
using Mirath::System::SmartPtr;

// getColor runs on several threads at once, so it must not change shared state, and an exception
// leaving it would end the process.
Texture paint(Point size, const std::function<Color(Point)>& getColor, Alpha alpha) {
    const SmartPtr<Image> image(
        new Image(uint32_t(size.x), uint32_t(size.y), ColorConfig::RGBA, ColorConfig::Byte));
    // The system may report 0 threads; the row step below must not be 0.
    const uint32_t threadCount = std::max(std::thread::hardware_concurrency(), 1U);
    // Rows are interleaved: with 4 threads, the second one paints rows 1, 5, 9 and so on. No two
    // threads write the same byte, so no lock is needed.
    const auto paintRows = [&](uint32_t first) {
        for (uint32_t y = first; y < image->getHeight(); y += threadCount) {
            unsigned char* byte = image->getData() + std::size_t(y) * image->getWidth() * 4;
            for (uint32_t x = 0; x < image->getWidth(); ++x) {
                const Color color = getColor({float(x) + 0.5F, float(y) + 0.5F});
                for (std::size_t i = 0; i < 4; ++i)
                    *byte++ = static_cast<unsigned char>(std::clamp(color[i], 0.F, 1.F) * 255 + 0.5F);
            }
        }
    };
    {
        std::vector<std::jthread> threads; // wait for their rows as they go
        for (uint32_t i = 0; i < threadCount; ++i)
            threads.emplace_back(paintRows, i);
    }
    // This has to follow the block above, whose end joins the threads; earlier, some rows might
    // still be unpainted.
    if (alpha == Alpha::Opacity)
        image->premultiply();

    const SmartPtr<ImageTexture2DProperty> texture(new ImageTexture2DProperty);
    texture->setImage(image);
    texture->setGenerateMipmapsEnabled(true);
    texture->setMinFilter(TextureFilter::LinearMipmapLinear);
    return texture;
}

// For a size of 100 by 50 and radius 10, the centre gives x = -40, y = -15 and a distance of -25;
// the middle of the right edge gives x = 10, y = -15 and 0.
float getDistance(Point point, Point size, float radius) {
    const float x = std::abs(point.x - size.x / 2) - size.x / 2 + radius;
    const float y = std::abs(point.y - size.y / 2) - size.y / 2 + radius;
    return std::hypot(std::max(x, 0.F), std::max(y, 0.F)) + std::min(std::max(x, y), 0.F) - radius;
}

float getCoverage(float distance) {
    return std::clamp(0.5F - distance, 0.F, 1.F);
}

float smoothstep(float edge0, float edge1, float value) {
    const float t = std::clamp((value - edge0) / (edge1 - edge0), 0.F, 1.F);
    return t * t * (3 - 2 * t);
}

Texture paintBox(Point size, float radius) {
    return paint(size,
                 [=](Point point) { return Color(1, 1, 1, getCoverage(getDistance(point, size, radius))); });
}

Texture paintCard(Point size, float radius) {
    const Point margin(shadowMargin, shadowMargin);
    return paint(size + margin * 2, [=](Point point) {
        const Point onCard = point - margin;
        const float card = getCoverage(getDistance(onCard, size, radius));
        // This shadow fades out 42 pixels outside of an outline shifted down by 16, so it ends 58
        // pixels below the card, just within the margin of 60.
        const float wide = smoothstep(42, -34, getDistance(onCard - Point(0, 16), size, radius + 12));
        const float close = smoothstep(5, -3, getDistance(onCard - Point(0, 1), size, radius));
        const float alpha = mix(0.17F * wide * wide + 0.05F * close, 1.F, card);
        constexpr Vector3f shadowColor(0.13F, 0.17F, 0.35F);
        // After multiplication by alpha, white weighs exactly card and the shadow colour the rest.
        // The lower limit avoids 0 / 0 where neither card nor shadow reaches.
        return Color(mix(shadowColor, {1, 1, 1}, card / std::max(alpha, 0.001F)), alpha);
    });
}

Texture paintStars(Point size) {
    struct Star {
        Point place;
        float radius;
        float brightness;
    };
    std::mt19937 random(3);
    const auto getRandom = [&random] { return float(random() % 1000) / 1000; };
    std::vector<Star> stars(140);
    for (Star& star : stars) {
        const Point place(getRandom(), getRandom());
        const bool isBehindText = place.x < 0.42F && place.y < 0.45F;
        // A star behind the text draws no number for its brightness, so changing that region also
        // changes the stars that follow.
        star = {
            {place.x * size.x, place.y * size.y}, 0.4F + getRandom() * 0.8F, isBehindText ? 0 : getRandom()};
    }

    return paint(size, [=](Point point) {
        const Point place(point.x / size.x, point.y / size.y);
        Vector3f color = mix(Vector3f(0.075F, 0.09F, 0.2F), {0.02F, 0.025F, 0.07F}, place.x);
        color =
            mix(color, {0.2F, 0.17F, 0.42F}, 0.5F * smoothstep(0.9F, 0, length(place - Point(0.2F, 1.1F))));
        for (const Star& star : stars)
            color +=
                Vector3f(1, 1, 1) * (star.brightness * getCoverage(length(point - star.place) - star.radius));
        return Color(color, 1);
    });
}

} // namespace demo
