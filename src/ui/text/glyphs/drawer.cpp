/*
 * Measures glyphs and draws them through the shared Skia function table. Each public call that
 * takes a typeface first loads it and the size into the one paint, and the measuring helpers then
 * read that paint. Drawing takes no typeface and uses the paint as it was last set, so measuring
 * with another typeface or size between beginDrawing and drawGlyph would change what is drawn.
 * Skia renders straight into the locked memory of the caller's bitmap, without a copy.
 */
#include "ui/text/glyphs/drawer.h"

#include "core/math/saturate.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "ui/text/typefaces/typeface_android.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

namespace Mirath::UIEngine {

namespace {

using Image::ColorConfig;
using Skia::getSkiaInterface;
using Skia::SkiaInterface;
using System::SmartPtr;

constexpr uint32_t opaqueBlack = 0xFF000000;
// The skew is multiplied by y, which is negative above the baseline: a point at y = -20 moves 5
// pixels to the right.
constexpr float italicSkew = -0.25F;
constexpr SkiaInterface::AlphaType notPremultiplied = 3;

// Rounds to the nearest pixel with halves going up, so 2.5 becomes 3 and -2.5 becomes -2; what
// lies outside 16 bits is clamped.
int16_t toPixels(float value) {
    return Math::saturate<int16_t>(std::floor(value + 0.5F));
}

// Destroys one of Skia's objects at the end of a scope.
template <typename Destroy>
auto own(SkiaInterface::Handle object, const Destroy& destroy) {
    // The deleter is a reference to an entry of the Skia table, so the table must outlive the
    // object. A null object is not destroyed.
    return std::unique_ptr<void, const Destroy&>(object, destroy);
}

using Pixel = std::array<uint8_t, 4>; // alpha last

// Where a picture is scaled or stands between pixels, the colours of clear ones mix in: they take that of the
// densest beside them.
void spreadColors(Pixel* pixels, int32_t width, int32_t height) {
    for (int32_t y = 0; y < height; ++y) {
        for (int32_t x = 0; x < width; ++x) {
            Pixel& pixel = pixels[y * width + x];
            if (pixel[3] != 0)
                continue;
            // Starting from the pixel itself leaves it unchanged when its neighbours are clear
            // too. Beside neighbours of alpha 40 and 200 it takes the colour of the second.
            Pixel densest = pixel;
            for (int32_t row = std::max(y - 1, 0); row <= std::min(y + 1, height - 1); ++row) {
                for (int32_t column = std::max(x - 1, 0); column <= std::min(x + 1, width - 1); ++column)
                    densest = std::max(densest, pixels[row * width + column],
                                       [](const Pixel& a, const Pixel& b) { return a[3] < b[3]; });
            }
            // Alpha stays 0, so a pixel filled here is never denser than a later one and colours
            // spread by one pixel only, although the work is done in place.
            pixel = {densest[0], densest[1], densest[2], 0};
        }
    }
}

} // namespace

// Colour and smoothing are set once, when the paint is made. The rest is set on each call, also
// when bold or skew are off, or the previous typeface's style would remain. A typeface of another
// class makes the cast throw std::bad_cast.
void Drawer::preparePaint(const Typeface& typeface, float fontSize) {
    const SkiaInterface& skia = *getSkiaInterface();
    if (!paint) {
        paint.emplace();
        skia.paintSetColor(paint->get(), opaqueBlack);
        skia.paintSetAntiAlias(paint->get(), true);
    }
    const auto& font = dynamic_cast<const TypefaceAndroid&>(typeface);
    skia.paintSetTextEncoding(paint->get(), SkiaInterface::GlyphIds);
    paint->setTypeface(font.getSkiaTypeface());
    skia.paintSetFakeBoldText(paint->get(), font.isFakeBold());
    skia.paintSetTextSkewX(paint->get(), font.isFakeItalic() ? italicSkew : 0);
    paint->setTextSize(fontSize);
}

// Reads the paint as it stands, so preparePaint must have run before.
GlyphFontMetrics Drawer::measureFont() const {
    SkiaInterface::FontMetrics font;
    const float lineSpacing = getSkiaInterface()->paintGetFontMetrics(paint->get(), &font, 1);
    return {toPixels(font.top),     toPixels(font.bottom),  toPixels(font.ascent),
            toPixels(font.descent), toPixels(font.leading), toPixels(lineSpacing)};
}

// A negative advance becomes 0. The height comes from the rounded ascent and descent, so that it
// agrees with them: -19 and 5 give 24.
GlyphMetrics Drawer::measureGlyph(uint16_t glyphId, const GlyphFontMetrics& font) {
    SkiaInterface::Rect bounds;
    const float advance = paint->measureGlyph(glyphId, &bounds);
    return {.fontTop = font.top,
            .fontBottom = font.bottom,
            .ascent = font.ascent,
            .descent = font.descent,
            .advance = toPixels(std::max(advance, 0.0F)),
            .height = toPixels(float(font.descent - font.ascent)),
            .left = toPixels(bounds.left),
            .top = toPixels(bounds.top),
            .right = toPixels(bounds.right),
            .bottom = toPixels(bounds.bottom)};
}

GlyphFontMetrics Drawer::getFontMetrics(const SmartPtr<Typeface>& typeface, float fontSize) {
    preparePaint(*typeface, fontSize);
    return measureFont();
}

void Drawer::getGlyphMetrics(uint16_t glyphId, const SmartPtr<Typeface>& typeface, GlyphMetrics& out,
                             float fontSize) {
    preparePaint(*typeface, fontSize);
    out = measureGlyph(glyphId, measureFont());
}

void Drawer::getGlyphMetrics(const std::vector<uint16_t>& glyphIds, const SmartPtr<Typeface>& typeface,
                             std::vector<GlyphMetrics>& out, float fontSize) {
    preparePaint(*typeface, fontSize);
    // The font's measures are the same for all the glyphs, so they are taken once.
    const GlyphFontMetrics font = measureFont();
    out.resize(glyphIds.size());
    std::ranges::transform(glyphIds, out.begin(),
                           [&](uint16_t glyphId) { return measureGlyph(glyphId, font); });
}

void Drawer::beginDrawing(const SmartPtr<Typeface>& typeface, uint16_t, uint16_t, float fontSize) {
    preparePaint(*typeface, fontSize);
}

bool Drawer::drawGlyph(uint16_t glyphId, const GlyphMetrics& metrics, GlyphPadding padding,
                       GraphicBuffer* bitmap) {
    if (!paint || metrics.isBlank() || bitmap == nullptr)
        return false;
    // Ink from -1 to 11 with a padding of 2 needs 12 + 4 = 16 pixels.
    const int32_t width = metrics.getBoundsWidth() + 2 * padding.x;
    const int32_t height = metrics.getBoundsHeight() + 2 * padding.y;
    // The lock must last until the end of the function, as both Skia and spreadColors write to its
    // memory.
    const EngineModel::GraphicBufferLock pixels(*bitmap);
    if (pixels.get() == nullptr || bitmap->getWidth() < uint32_t(width) ||
        bitmap->getHeight() < uint32_t(height))
        return false;

    const SkiaInterface& skia = *getSkiaInterface();
    const auto target = own(skia.createBitmap(), skia.destroyBitmap);
    const bool isColored = bitmap->getSpace() == ColorConfig::RGBA;
    skia.bitmapSetConfig(target.get(), int32_t(isColored ? skia.configARGB8888 : skia.configA8), width,
                         height, 0, notPremultiplied);
    skia.bitmapSetPixels(target.get(), pixels.get(), nullptr);

    // Declared after the bitmap it draws into, so it is released first.
    const auto canvas = own(skia.createCanvas(target.get()), skia.refCntUnref);
    skia.canvasClear(canvas.get(), 0);
    // The pen is placed so that the ink begins right after the padding: with left -1 and a padding
    // of 2 it stands at 3, and the ink starts at 2. The length is in bytes, here those of one
    // glyph id.
    skia.canvasDrawText(canvas.get(), &glyphId, sizeof glyphId, float(padding.x - metrics.left),
                        float(padding.y - metrics.top), paint->get());
    if (isColored)
        spreadColors(reinterpret_cast<Pixel*>(pixels.get()), width, height);
    return true;
}

} // namespace Mirath::UIEngine
