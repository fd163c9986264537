/*
 * Ties the library's counts and allocations to the lifetime of C++ objects, and puts questions
 * about typefaces and glyphs through the process's table. A handle given to a constructor is
 * adopted without a new reference, while a copy of a typeface takes one. Finding and measuring
 * glyphs share one paint, so each sets the text encoding before its call.
 */
#include "ui/text/bridges/skia_handles.h"

#include "ui/text/bridges/script_sample.h"

#include <utility>

namespace Mirath::UIEngine::Skia {

SkiaTypeface::SkiaTypeface(const SkiaTypeface& other) : typeface(other.typeface) {
    if (typeface != nullptr)
        getSkiaInterface()->typefaceRef(typeface);
}

// The new reference comes first: the old one may be the last to the same font.
SkiaTypeface& SkiaTypeface::operator=(const SkiaTypeface& other) {
    // After the swap the copy holds the old handle and drops its reference on leaving, so
    // assigning a typeface to itself leaves the count as it was.
    SkiaTypeface copy(other);
    std::swap(typeface, copy.typeface);
    return *this;
}

SkiaTypeface::~SkiaTypeface() {
    if (typeface != nullptr)
        getSkiaInterface()->typefaceUnref(typeface);
}

SkiaInterface::Style SkiaTypeface::getStyle() const {
    return typeface != nullptr ? getSkiaInterface()->typefaceGetStyle(typeface) : 0;
}

uint32_t SkiaTypeface::getUniqueID() const {
    return typeface != nullptr ? getSkiaInterface()->typefaceUniqueID(typeface) : 0;
}

bool SkiaTypeface::hasColorBitmaps() const {
    return typeface != nullptr && getSkiaInterface()->typefaceGetTableSize(typeface, makeTag("CBDT")) > 0;
}

std::string SkiaTypeface::getFamilyName() const {
    if (typeface == nullptr)
        return {};
    const SkiaInterface& skia = *getSkiaInterface();
    const SkiaString name(skia.createString(nullptr));
    skia.typefaceGetFamilyName(typeface, name.get());
    // The result is built from the characters before `name` is destroyed, so no pointer into the
    // library's string gets out.
    return name.c_str();
}

SkiaString::~SkiaString() {
    if (string != nullptr)
        skia.destroyString(string);
}

uint16_t SkiaPaint::findGlyph(uint32_t codePoint) {
    uint16_t glyph = 0;
    skia.paintSetTextEncoding(paint, SkiaInterface::CodePoints);
    // The text is one code point of four bytes, so a single slot is enough for the glyph.
    skia.paintTextToGlyphs(paint, &codePoint, sizeof codePoint, &glyph);
    return glyph;
}

std::vector<uint32_t> SkiaPaint::findCharacters(std::span<const uint16_t> glyphs) const {
    std::vector<uint32_t> characters(glyphs.size());
    skia.paintGlyphsToUnichars(paint, glyphs.data(), int32_t(glyphs.size()),
                               reinterpret_cast<int32_t*>(characters.data()));
    return characters;
}

float SkiaPaint::measureGlyph(uint16_t glyph, SkiaInterface::Rect* bounds) {
    // After `findGlyph` the paint still expects code points, and would misread the two bytes of a
    // glyph.
    skia.paintSetTextEncoding(paint, SkiaInterface::GlyphIds);
    return skia.paintMeasureText(paint, &glyph, sizeof glyph, bounds, 1);
}

} // namespace Mirath::UIEngine::Skia
