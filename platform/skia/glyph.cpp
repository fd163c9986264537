/*
 * Turns a glyph and a paint into measurements or pixels. The public functions first lock and scale
 * the paint's face, then take one of two paths: outlines are loaded in font units, scaled here and
 * rasterised into spans, while pictures are resampled from the size that the font holds. The
 * loaded glyph lives in the face's single slot, so the lock has to last until its data has been
 * used. Measuring and drawing share the loading steps, which keeps their results consistent.
 */
#include "platform/skia/glyph.h"

#include "platform/skia/font_table.h"

#include <algorithm>
#include <cmath>
#include <freetype/ftadvanc.h>
#include <freetype/ftoutln.h>
#include <optional>
#include <span>

namespace platform::skia {

namespace {

constexpr float largestTextSize = 65536;
constexpr double subpixels = 64; // FreeType's positions in a pixel

// A paint's face, locked, and the pixels that one of its units takes: font units, or the pixels of its
// pictures.
struct ScaledFace {
    // Holds the face's mutex as long as this object lives; calling anything that locks the same
    // typeface meanwhile would deadlock.
    Typeface::LockedFace locked;
    double size;
    double scale;

    [[nodiscard]] bool hasOutlines() const { return FT_IS_SCALABLE(locked.face); }
    [[nodiscard]] float toPixels(double units) const { return float(units * scale); }
};

// None where there is nothing to measure or draw.
std::optional<ScaledFace> lockScaledFace(const Paint& paint) {
    const Typeface* const typeface = paint.getTypeface();
    // Written as a negation so that NaN is refused as well.
    if (typeface == nullptr || !(paint.textSize > 0))
        return std::nullopt;
    Typeface::LockedFace locked = typeface->lockFace();
    const double size = std::min(paint.textSize, largestTextSize);
    // The em in the face's own units: font units for outlines, pixels of the selected size for
    // pictures.
    const double em = FT_IS_SCALABLE(locked.face) ? locked->units_per_EM : locked->size->metrics.y_ppem;
    if (em == 0)
        return std::nullopt;
    // With 2048 units per em and a size of 16 the scale is 1/128, so an advance of 1024 units
    // becomes 8 pixels.
    return ScaledFace{std::move(locked), size, size / em};
}

Rect roundOutwards(const Rect& rect) {
    if (rect.isEmpty())
        return {};
    return {std::floor(rect.left), std::floor(rect.top), std::ceil(rect.right), std::ceil(rect.bottom)};
}

// Outlines

// In FreeType's positions, y growing upwards; the face's until its next glyph is loaded. Null for a blank
// one.
FT_Outline* loadOutline(const ScaledFace& face, const Paint& paint, uint16_t glyph) {
    // Font units come without hinting and without a size set on the face; the loop below scales
    // them, rounding once to 1/64 pixel.
    if (FT_Load_Glyph(face.locked.face, glyph, FT_LOAD_NO_SCALE) != 0)
        return nullptr;
    FT_Outline& outline = face.locked->glyph->outline;
    const std::span points(outline.points, std::size_t(outline.n_points));
    for (FT_Vector& point : points) {
        point = {std::lround(double(point.x) * face.scale * subpixels),
                 std::lround(double(point.y) * face.scale * subpixels)};
    }
    // Thickens by 1/24 of the text size: one pixel, or 64 positions, at size 24. It comes before
    // the skew, which then slants the thickened shape.
    if (paint.fakeBold)
        FT_Outline_Embolden(&outline, std::lround(face.size / 24 * subpixels));
    if (paint.skewX != 0) {
        // `y` grows upwards here, so a negative skew moves points above the baseline to the right:
        // at -0.25, a point 640 positions up moves by 160, or 2.5 pixels.
        for (FT_Vector& point : points)
            point.x -= std::lround(double(point.y) * paint.skewX);
    }
    return points.empty() ? nullptr : &outline;
}

Rect getControlBox(const FT_Outline& outline) {
    FT_BBox box{};
    FT_Outline_Get_CBox(&outline, &box);
    const auto toPixels = [](FT_Pos position) { return float(double(position) / subpixels); };
    // Negating turns the axis over, so the highest point becomes the top. The box also spans the
    // curves' control points, so it may be larger than the shape but not smaller.
    return {toPixels(box.xMin), toPixels(-box.yMax), toPixels(box.xMax), toPixels(-box.yMin)};
}

// Receives the rasteriser's spans and blends them into the bitmap.
struct SpanPainter {
    const Bitmap& bitmap;
    Color color;

    static void paint(int y, int count, const FT_Span* spans, void* painter) {
        const auto& self = *static_cast<const SpanPainter*>(painter);
        for (const FT_Span& span : std::span(spans, std::size_t(count))) {
            Color covered = self.color;
            // Coverage runs from 0 to 255 and thins the paint's own alpha: 51 leaves a fifth of
            // it.
            covered.alpha *= float(span.coverage) / 255;
            // The rasteriser counts rows from the bottom: in a bitmap 100 high, its row 0 is row
            // 99.
            for (int x = span.x; x < span.x + span.len; ++x)
                self.bitmap.blend(x, self.bitmap.getHeight() - 1 - y, covered);
        }
    }
};

void drawOutline(const Bitmap& bitmap, const ScaledFace& face, const Paint& paint, uint16_t glyph, float x,
                 float y) {
    FT_Outline* const outline = loadOutline(face, paint, glyph);
    if (outline == nullptr)
        return;
    // Moves the origin to the pen, with the baseline measured from the bottom edge: height 100 and
    // `y` 80 give 20 pixels, or 1280 positions.
    FT_Outline_Translate(outline, std::lround(x * subpixels),
                         std::lround((bitmap.getHeight() - double(y)) * subpixels));
    SpanPainter painter{bitmap, Color::fromArgb(paint.color)};
    FT_Raster_Params raster{};
    // Direct mode sends spans to the callback instead of a target bitmap, and the clip box keeps
    // them within the pixels that exist.
    raster.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT | FT_RASTER_FLAG_CLIP;
    raster.gray_spans = &SpanPainter::paint;
    raster.user = &painter;
    // Spans count their columns in 16 bits.
    raster.clip_box = {0, 0, std::min(bitmap.getWidth(), INT16_MAX), bitmap.getHeight()};
    FT_Outline_Render(face.locked->glyph->library, outline, &raster);
}

// Pictures

// Null for a glyph that the font lacks.
FT_GlyphSlot measurePicture(const ScaledFace& face, uint16_t glyph) {
    // Asks for the metrics alone, so that measuring need not decode the picture.
    const FT_Error error =
        FT_Load_Glyph(face.locked.face, glyph, FT_LOAD_COLOR | FT_LOAD_BITMAP_METRICS_ONLY);
    return error == 0 ? face.locked->glyph : nullptr;
}

Rect getPictureBox(const ScaledFace& face, const FT_GlyphSlotRec& slot) {
    const double left = slot.bitmap_left;
    // `bitmap_top` counts upwards from the baseline. With 90, 110 rows and a scale of 0.2, the box
    // runs from -18 to 4.
    const double top = -slot.bitmap_top;
    return {face.toPixels(left), face.toPixels(top), face.toPixels(left + slot.bitmap.width),
            face.toPixels(top + slot.bitmap.rows)};
}

// A stretch of a picture's columns or rows.
struct Footprint {
    // `end` is computed from `begin`, so this order of the fields matters. At a scale of 0.25 a
    // stretch is 4 wide: centre 10 gives 8 to 12.
    double begin;
    double end;

    // At least one pixel of the picture wide, so that an enlarged one is interpolated.
    Footprint(double center, double scale)
        : begin(center - std::max(1 / scale, 1.0) / 2), end(2 * center - begin) {}

    [[nodiscard]] unsigned getFirst(unsigned count) const {
        return unsigned(std::clamp<double>(begin, 0, count));
    }
    [[nodiscard]] unsigned getEnd(unsigned count) const {
        return unsigned(std::clamp<double>(std::ceil(end), 0, count));
    }
    [[nodiscard]] float getWeight(unsigned index) const {
        // The share of the stretch that lies on this pixel: from 8.5 to 12.5, pixel 8 weighs 0.125
        // and pixel 9 weighs 0.25. Parts beyond the picture's edge add nothing, so edges fade out.
        return float((std::min<double>(end, index + 1) - std::max<double>(begin, index)) / (end - begin));
    }
};

// FreeType's pixels are premultiplied B, G, R, A: averaged so, what is transparent lends no colour.
Color average(const FT_Bitmap& picture, const Footprint& columns, const Footprint& rows) {
    float sum[4] = {};
    for (unsigned row = rows.getFirst(picture.rows); row < rows.getEnd(picture.rows); ++row) {
        // `pitch` may be negative, so the product is taken in a signed type.
        const uint8_t* const pixels = picture.buffer + std::ptrdiff_t(row) * picture.pitch;
        for (unsigned x = columns.getFirst(picture.width); x < columns.getEnd(picture.width); ++x) {
            const float weight = rows.getWeight(row) * columns.getWeight(x);
            for (unsigned channel = 0; channel < 4; ++channel)
                sum[channel] += weight * float(pixels[4 * x + channel]);
        }
    }
    // Dividing by the summed alpha undoes the premultiplication: 64 over 128 is 0.5. With no alpha
    // there is nothing to divide by.
    return sum[3] > 0 ? Color{sum[2] / sum[3], sum[1] / sum[3], sum[0] / sum[3], sum[3] / 255} : Color{};
}

void drawPicture(const Bitmap& bitmap, const ScaledFace& face, uint16_t glyph, float x, float y) {
    // Loading refills this same slot, so the reference taken beforehand sees the new glyph.
    const FT_GlyphSlotRec& slot = *face.locked->glyph;
    if (FT_Load_Glyph(face.locked.face, glyph, FT_LOAD_COLOR) != 0 ||
        slot.bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return;
    const Rect box = getPictureBox(face, slot);
    const Rect covered = roundOutwards(box);
    // Limits a position before it becomes an integer, as converting one out of range is undefined;
    // NaN becomes 0.
    const auto clip = [](float position, int32_t size) {
        return int32_t(std::fmin(std::fmax(position, 0), size));
    };
    // The far edges come first because they limit the starting row and column, leaving the loops
    // empty for a glyph outside the bitmap.
    const int32_t right = clip(std::ceil(x + covered.right), bitmap.getWidth());
    const int32_t bottom = clip(std::ceil(y + covered.bottom), bitmap.getHeight());
    for (int32_t row = clip(y + covered.top, bottom); row < bottom; ++row) {
        // Maps the pixel's centre back into the picture. At a scale of 0.25, the first row of the
        // box has its centre at 0.5 / 0.25 = 2 and averages picture rows 0 to 4.
        const Footprint rows((row + 0.5 - y - box.top) / face.scale, face.scale);
        for (int32_t column = clip(x + covered.left, right); column < right; ++column) {
            const Footprint columns((column + 0.5 - x - box.left) / face.scale, face.scale);
            bitmap.blend(column, row, average(slot.bitmap, columns, rows));
        }
    }
}

} // namespace

const Typeface* Paint::getTypeface() const {
    // The pointer carries no reference: it holds while the paint keeps its typeface.
    return typeface.get() != nullptr ? typeface.get() : findFamily(nullptr, false);
}

FontMetrics measureFont(const Paint& paint) {
    const std::optional<ScaledFace> face = lockScaledFace(paint);
    if (!face)
        return {};
    const FT_FaceRec& font = *face->locked.face;
    FontMetrics metrics;
    if (face->hasOutlines()) {
        // FreeType's heights grow upwards and these downwards, hence the changed signs.
        metrics.top = face->toPixels(-double(font.bbox.yMax));
        metrics.ascent = face->toPixels(-font.ascender);
        metrics.descent = face->toPixels(-font.descender);
        metrics.bottom = face->toPixels(-double(font.bbox.yMin));
        // `descender` is normally negative, so this is what remains of the line: 2500 - 1900 - 500
        // leaves 100 units.
        metrics.leading = face->toPixels(font.height - font.ascender + font.descender);
        return metrics;
    }
    const FT_Size_Metrics& size = font.size->metrics;
    // These metrics are in 1/64 of a picture's pixel, so they are divided before being scaled.
    metrics.top = metrics.ascent = face->toPixels(-double(size.ascender) / subpixels);
    metrics.bottom = metrics.descent = face->toPixels(-double(size.descender) / subpixels);
    metrics.leading = face->toPixels(double(size.height - size.ascender + size.descender) / subpixels);
    return metrics;
}

float measureAdvance(const Paint& paint, uint16_t glyph) {
    const std::optional<ScaledFace> face = lockScaledFace(paint);
    if (!face)
        return 0;
    if (!face->hasOutlines()) {
        const FT_GlyphSlot slot = measurePicture(*face, glyph);
        return slot != nullptr ? face->toPixels(double(slot->metrics.horiAdvance) / subpixels) : 0;
    }
    FT_Fixed advance = 0;
    // If this fails, `advance` stays 0. Fake bold and skew do not change the advance.
    FT_Get_Advance(face->locked.face, glyph, FT_LOAD_NO_SCALE, &advance);
    return face->toPixels(double(advance));
}

Rect measureBounds(const Paint& paint, uint16_t glyph) {
    const std::optional<ScaledFace> face = lockScaledFace(paint);
    if (!face)
        return {};
    if (!face->hasOutlines()) {
        const FT_GlyphSlot slot = measurePicture(*face, glyph);
        return slot != nullptr ? roundOutwards(getPictureBox(*face, *slot)) : Rect{};
    }
    const FT_Outline* const outline = loadOutline(*face, paint, glyph);
    // The outline already includes fake bold and skew, so the bounds do too.
    return outline != nullptr ? roundOutwards(getControlBox(*outline)) : Rect{};
}

void drawGlyph(const Bitmap& bitmap, const Paint& paint, uint16_t glyph, float x, float y) {
    const std::optional<ScaledFace> face = lockScaledFace(paint);
    if (!face)
        return;
    // Pictures keep their own colours and shape: the paint's colour, skew and fake bold apply to
    // outlines.
    if (face->hasOutlines())
        drawOutline(bitmap, *face, paint, glyph, x, y);
    else
        drawPicture(bitmap, *face, glyph, x, y);
}

} // namespace platform::skia
