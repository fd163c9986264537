// What the graphics library of release 8.0.0 shows, as far as text needs it: plain functions under the
// symbols of its classes' members, the object being the first parameter.

#include "platform/skia/font_table.h"
#include "platform/skia/glyph.h"
#include "platform_export.h"

#include <algorithm>
#include <cstring>
#include <new>

// Declares a function under a symbol, and begins its definition.
#define EXPORT_AS(symbol, ...)                                                                               \
    ZEL_PLATFORM_EXPORT __VA_ARGS__ asm(symbol);                                                             \
    __VA_ARGS__

namespace platform::skia {

// A counted object that carries its own `Bitmap`, copied from the caller's; `drawColor` and
// `drawText` draw through that copy. The count starts at 1, and that first reference belongs to
// whoever constructs the canvas.
struct Canvas final : RefCounted {
    explicit Canvas(const Bitmap& bitmap) : bitmap(bitmap) {}
    // It lies in a larger block of the caller's, so it must not tell its own size.
    static void operator delete(void* block) { ::operator delete(block); }

    Bitmap bitmap;
};

// Has no state, because the font lookups go to the fixed table. It exists so that callers have an
// object to count and to pass back.
struct FontManager final : RefCounted {};

// What callers rely on: the places of counts and style, and that objects fit the blocks which they allocate.
#pragma GCC diagnostic ignored "-Winvalid-offsetof"
static_assert(offsetof(Typeface, count) == 8 && offsetof(Typeface, weakCount) == 12);
// The virtual table's pointer fills the first 8 bytes, then come `count` at 8, `weakCount` at 12,
// `id` at 16 and `style` at 20. A field added before `style` would move what callers read
// directly.
static_assert(offsetof(Typeface, style) == 20 && sizeof(FontStyle) == 4);
static_assert(offsetof(Canvas, count) == 8 && offsetof(FontManager, count) == 8);
// These are upper limits, not exact sizes: a type may grow until it reaches its limit. Past it,
// the placement `new` in the constructors below would write beyond the caller's block.
static_assert(sizeof(Paint) <= 512 && sizeof(Bitmap) <= 512);
static_assert(sizeof(std::string) <= 128 && sizeof(Canvas) <= 16384 && sizeof(FontMetrics) <= 128);

namespace {

// Calls `use` with each glyph of a text in the paint's encoding.
void forEachGlyph(const Paint& paint, const void* text, std::size_t size, auto use) {
    const Typeface* const typeface = paint.getTypeface();
    const bool isGlyphs = paint.encoding == Paint::GlyphIds;
    // An encoding other than these two yields no glyphs, so such a text measures 0 and draws
    // nothing.
    if (typeface == nullptr || (!isGlyphs && paint.encoding != Paint::CodePoints))
        return;
    // `size` counts bytes, not characters: a glyph takes 2 of them and a code point 4.
    const std::size_t step = isGlyphs ? sizeof(uint16_t) : sizeof(uint32_t);
    // An incomplete unit at the end is dropped. With code points and a size of 7, offset 0 passes
    // (4 <= 7) and offset 4 does not (8 <= 7), so one character is read.
    for (std::size_t offset = 0; offset + step <= size; offset += step) {
        uint32_t value = 0;
        // Copied rather than read through a cast pointer, since the text may lie at any address. A
        // glyph fills just the first two bytes, so `value` has to start at 0, and the narrowing
        // below relies on a little-endian machine.
        std::memcpy(&value, static_cast<const char*>(text) + offset, step);
        // A character that the font lacks arrives as glyph 0 and still takes its place in the
        // text. No lock is held while `use` runs; it has to be so, because measuring and drawing
        // lock the same mutex, which is not recursive.
        use(isGlyphs ? uint16_t(value) : typeface->getGlyph(value));
    }
}

// The smallest rectangle around both, where an empty one counts for nothing.
Rect unite(const Rect& a, const Rect& b) {
    // Without this, the zeros of a blank glyph would pull the result towards the origin: {10, -8,
    // 20, 0} with {0, 0, 0, 0} would start at 0 instead of 10.
    if (a.isEmpty() || b.isEmpty())
        return b.isEmpty() ? a : b;
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
            std::max(a.bottom, b.bottom)};
}

} // namespace

// clang-format off

// Typefaces

EXPORT_AS("_ZN10SkTypeface12MakeFromNameEPKc11SkFontStyle",
          Ref<Typeface> makeFromName(const char* name, FontStyle style)) {
    // The table keeps its own reference, so `share` adds one for the caller. An unknown name
    // passes through as a null `Ref`.
    return Ref<Typeface>::share(findFamily(name, style.isBold()));
}

EXPORT_AS("_ZN10SkTypeface12MakeFromFileEPKci", Ref<Typeface> makeFromFile(const char* path, int index)) {
    // `readFile` opens the first face of a file, hence no other index is accepted. Its result
    // already carries the caller's reference.
    return path != nullptr && index == 0 ? Typeface::readFile(path) : Ref<Typeface>();
}

// Nothing here makes a stream.
EXPORT_AS("_ZN10SkTypeface14MakeFromStreamEP13SkStreamAsseti", Ref<Typeface> makeFromStream(void*, int)) {
    return {};
}

// The other weight of an installed family; a font from a file has only itself.
EXPORT_AS("_ZN10SkTypeface16MakeFromTypefaceEPS_NS_5StyleE",
          Ref<Typeface> makeFromTypeface(Typeface* family, uint32_t style)) {
    // Bit 0 of `style` asks for bold. A null family becomes a null name, which stands for the
    // default family. The temporary string lives until the call returns.
    Typeface* const installed =
        findFamily(family != nullptr ? family->getFamilyName().c_str() : nullptr, (style & 1) != 0);
    // Where the table has nothing, the caller gets the object it passed in, with one more
    // reference, so it must release both.
    return Ref<Typeface>::share(installed != nullptr ? installed : family);
}

EXPORT_AS("_ZN10SkTypeface5EqualEPKS_S1_", bool isSameTypeface(const Typeface* a, const Typeface* b)) {
    // Comparing addresses is enough for the table's fonts, which exist once; a file read twice
    // gives two different typefaces.
    return a == b;
}

EXPORT_AS("_ZN10SkTypeface8UniqueIDEPKS_", uint32_t getUniqueId(const Typeface* typeface)) {
    // 0 is free to mean null, as the ids of opened typefaces begin at 1.
    return typeface != nullptr ? typeface->id : 0;
}

EXPORT_AS("_ZNK10SkTypeface11countGlyphsEv", int countGlyphs(const Typeface& typeface)) {
    // The temporary from `lockFace` holds the lock until the whole expression is done.
    return int(typeface.lockFace()->num_glyphs);
}

EXPORT_AS("_ZNK10SkTypeface11countTablesEv", int countTables(const Typeface& typeface)) {
    return int(typeface.getTableTags().size());
}

EXPORT_AS("_ZNK10SkTypeface12getTableTagsEPj", int getTableTags(const Typeface& typeface, uint32_t* tags)) {
    // `tags` needs room for as many entries as `countTables` returns, for no size is passed. `out`
    // is the end of what was written, so the difference is the count.
    return int(std::ranges::copy(typeface.getTableTags(), tags).out - tags);
}

EXPORT_AS("_ZNK10SkTypeface12getTableSizeEj", std::size_t getTableSize(const Typeface& typeface, uint32_t tag)) {
    return typeface.getTableSize(tag);
}

EXPORT_AS("_ZNK10SkTypeface12getTableDataEjmmPv",
          std::size_t getTableData(const Typeface& typeface, uint32_t tag, std::size_t offset,
                                   std::size_t length, void* data)) {
    return typeface.getTableData(tag, offset, length, data);
}

EXPORT_AS("_ZNK10SkTypeface13getFamilyNameEP8SkString",
          void getFamilyName(const Typeface& typeface, std::string& name)) {
    // `name` must be a live string, such as `constructString` makes, because this assigns to it.
    name = typeface.getFamilyName();
}

EXPORT_AS("_ZN9SkFontMgr10RefDefaultEv", Ref<FontManager> getDefaultFontManager()) {
    // The pointer keeps the first reference for good, so callers that release theirs cannot bring
    // the count to 0.
    static FontManager* const manager = new FontManager;
    return Ref<FontManager>::share(manager);
}

// The caller owns a reference to the result. All families and languages have the same fallback fonts.
EXPORT_AS("_ZNK9SkFontMgr25matchFamilyStyleCharacterEPKcRK11SkFontStylePS1_ii",
          Typeface* matchCharacter(const FontManager&, const char* family, const FontStyle& style,
                                   const char** languages, int languageCount, int32_t character)) {
    // `share` adds the caller's reference and `release` hands it over as a plain pointer; without
    // `release` the temporary would drop it again. Null stays null.
    return Ref<Typeface>::share(findFallback(uint32_t(character), style.isBold())).release();
}

// Paints

EXPORT_AS("_ZN7SkPaintC1Ev", void constructPaint(void* block)) { new (block) Paint; }
// Drops the paint's reference to its typeface and leaves the block itself to the caller.
EXPORT_AS("_ZN7SkPaintD1Ev", void destructPaint(Paint& paint)) { paint.~Paint(); }
EXPORT_AS("_ZN7SkPaint8setColorEj", void setColor(Paint& paint, uint32_t argb)) { paint.color = argb; }
// Stored unchecked: a size of zero or less, or one that is no number, is turned away later, when
// the face is scaled.
EXPORT_AS("_ZN7SkPaint11setTextSizeEf", void setTextSize(Paint& paint, float size)) { paint.textSize = size; }
EXPORT_AS("_ZN7SkPaint12setTextSkewXEf", void setTextSkewX(Paint& paint, float skew)) { paint.skewX = skew; }
EXPORT_AS("_ZN7SkPaint15setFakeBoldTextEb", void setFakeBold(Paint& paint, bool on)) { paint.fakeBold = on; }
// Text is always smooth and horizontal, and begins at its position.
EXPORT_AS("_ZN7SkPaint12setAntiAliasEb", void setAntiAlias(Paint&, bool)) {}
EXPORT_AS("_ZN7SkPaint15setVerticalTextEb", void setVerticalText(Paint&, bool)) {}
EXPORT_AS("_ZN7SkPaint12setTextAlignENS_5AlignE", void setTextAlign(Paint&, uint32_t)) {}

// Any code is accepted here; `forEachGlyph` decides what it can read. A new paint starts with
// `GlyphIds`.
EXPORT_AS("_ZN7SkPaint15setTextEncodingENS_12TextEncodingE", void setEncoding(Paint& paint, uint32_t code)) {
    paint.encoding = code;
}

EXPORT_AS("_ZN7SkPaint11setTypefaceE5sk_spI10SkTypefaceE",
          void setTypeface(Paint& paint, Ref<Typeface> typeface)) {
    // The assignment swaps, so the paint's old typeface loses its reference on return, and the
    // moved parameter is left null for its own destructor.
    paint.typeface = std::move(typeface);
}

// Returns the line spacing. Without hinting, the scale of the device changes nothing.
EXPORT_AS("_ZNK7SkPaint14getFontMetricsEPNS_11FontMetricsEf",
          float getFontMetrics(const Paint& paint, FontMetrics* out, float scale)) {
    const FontMetrics metrics = measureFont(paint);
    if (out != nullptr)
        *out = metrics;
    // `ascent` is negative above the baseline, so subtracting it adds: -11, 3 and 0 give 14. For
    // outlines the sum comes to the font's scaled `height`.
    return metrics.descent - metrics.ascent + metrics.leading;
}

EXPORT_AS("_ZNK7SkPaint12textToGlyphsEPKvmPt",
          int textToGlyphs(const Paint& paint, const void* text, std::size_t size, uint16_t* glyphs)) {
    int count = 0;
    // `glyphs` needs room for each whole unit of the text: 12 bytes of code points write up to 3
    // entries.
    forEachGlyph(paint, text, size, [&](uint16_t glyph) { glyphs[count++] = glyph; });
    return count;
}

EXPORT_AS("_ZNK7SkPaint16glyphsToUnicharsEPKtiPi",
          void glyphsToCharacters(const Paint& paint, const uint16_t* glyphs, int count, int32_t* characters)) {
    const Typeface* const typeface = paint.getTypeface();
    // Without a typeface the results are zeros, so the caller's array is filled in either case.
    for (int i = 0; i < count; ++i)
        characters[i] = typeface != nullptr ? int32_t(typeface->getCharacter(glyphs[i])) : 0;
}

EXPORT_AS("_ZNK7SkPaint11measureTextEPKvmP6SkRect",
          float measureText(const Paint& paint, const void* text, std::size_t size, Rect* bounds)) {
    // The distance from the start of the text; the bounds are relative to the same point.
    float pen = 0;
    if (bounds != nullptr)
        *bounds = {};
    forEachGlyph(paint, text, size, [&](uint16_t glyph) {
        if (bounds != nullptr) {
            // The glyph's box is in whole pixels but the pen may not be: a box from 1 to 8 at pen
            // 7.5 covers 8.5 to 15.5.
            const Rect own = measureBounds(paint, glyph);
            *bounds = unite(*bounds, {pen + own.left, own.top, pen + own.right, own.bottom});
        }
        // Moves after the box is placed, since a glyph stands at the pen before its own advance.
        // `drawText` steps in the same way, so that measured and drawn text agree.
        pen += measureAdvance(paint, glyph);
    });
    // The sum of the advances, not the width of the bounds: a space at the end counts here but
    // adds nothing there.
    return pen;
}

// Bitmaps and canvases

EXPORT_AS("_ZN8SkBitmapC1Ev", void constructBitmap(void* block)) { new (block) Bitmap; }
EXPORT_AS("_ZN8SkBitmapD1Ev", void destructBitmap(Bitmap& bitmap)) { bitmap.~Bitmap(); }

EXPORT_AS("_ZN8SkBitmap7setInfoERK11SkImageInfom",
          bool setInfo(Bitmap& bitmap, const ImageInfo& info, std::size_t rowBytes)) {
    return bitmap.setInfo(info, rowBytes);
}

EXPORT_AS("_ZN8SkBitmap9setPixelsEPvP12SkColorTable", void setPixels(Bitmap& bitmap, void* pixels, void*)) {
    bitmap.setPixels(pixels);
}

// The canvas later deletes itself when its count reaches 0, so the block must come from `operator
// new`.
EXPORT_AS("_ZN8SkCanvasC1ERK8SkBitmap", void constructCanvas(void* block, const Bitmap& bitmap)) {
    new (block) Canvas(bitmap);
}

// In every mode, the colour replaces what is there.
EXPORT_AS("_ZN8SkCanvas9drawColorEj11SkBlendMode", void drawColor(Canvas& canvas, uint32_t argb, int mode)) {
    canvas.bitmap.fill(Color::fromArgb(argb));
}

EXPORT_AS("_ZN8SkCanvas8drawTextEPKvmffRK7SkPaint",
          void drawText(Canvas& canvas, const void* text, std::size_t size, float x, float y,
                        const Paint& paint)) {
    // `x` is the function's own copy and serves as the pen; `y` is the baseline.
    forEachGlyph(paint, text, size, [&](uint16_t glyph) {
        drawGlyph(canvas.bitmap, paint, glyph, x, y);
        x += measureAdvance(paint, glyph);
    });
}

// Strings, and the library's version

EXPORT_AS("_ZN8SkStringC1EPKc", void constructString(void* block, const char* text)) {
    // `std::string` may not be built from a null pointer, so null becomes an empty text.
    new (block) std::string(text != nullptr ? text : "");
}

EXPORT_AS("_ZN8SkStringD1Ev", void destructString(std::string& string)) { std::destroy_at(&string); }
// Callers may change characters in place but not the length, and the pointer holds until the
// string is next modified.
EXPORT_AS("_ZN8SkString12writable_strEv", char* getText(std::string& string)) { return string.data(); }

EXPORT_AS("_ZNK8SkString6equalsEPKc", bool isSameText(const std::string& string, const char* text)) {
    return string == (text != nullptr ? text : "");
}

EXPORT_AS("_ZN10SkGraphics10GetVersionEPiS0_S0_", void getVersion(int* major, int* minor, int* patch)) {
    *major = 1;
    *minor = *patch = 0;
}

// clang-format on

} // namespace platform::skia
