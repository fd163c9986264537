/*
 * Supplies HarfBuzz with font data through callbacks that ask Skia. A face, kept by FaceCache for
 * each typeface, loads tables through readTable(); a font from createFont() gets glyphs, advances
 * and extents from a paint, by way of its own FontData. The callbacks are noexcept, since they are
 * called from HarfBuzz's C interface.
 */
#include "ui/text/shaping/harfbuzz_font.h"

#include "core/math/saturate.h"

#include <cstdlib>

namespace Mirath::UIEngine {

namespace {

using Skia::SkiaInterface;

// The blob takes over the allocated bytes and releases them with std::free. A missing table, a
// failed allocation or a short read gives null, and nothing leaks.
hb_blob_t* readTable(hb_face_t*, hb_tag_t tag, void* typeface) noexcept {
    const SkiaInterface& skia = *Skia::getSkiaInterface();
    const std::size_t size = skia.typefaceGetTableSize(typeface, tag);
    if (size == 0)
        return nullptr;
    auto* const bytes = static_cast<char*>(std::malloc(size));
    if (bytes == nullptr || skia.typefaceGetTableData(typeface, tag, 0, size, bytes) != size) {
        std::free(bytes);
        return nullptr;
    }
    return getHarfbuzzInterface()->hb_blob_create(bytes, unsigned(size), HB_MEMORY_MODE_WRITABLE, bytes,
                                                  std::free);
}

// What the functions of one font work with.
struct FontData {
    Skia::SkiaPaint& paint;
    std::unordered_map<uint32_t, uint16_t> glyphs{}; // by code point

    static FontData& from(void* data) { return *static_cast<FontData*>(data); }
};

// Each code point is looked up in the paint once per font; a missing one is remembered as 0 too.
// Returning false for 0 tells HarfBuzz that the font lacks the character.
hb_bool_t getGlyph(hb_font_t*, void* data, hb_codepoint_t codePoint, hb_codepoint_t /*variationSelector*/,
                   hb_codepoint_t* glyph, void*) noexcept {
    FontData& font = FontData::from(data);
    const auto [known, isNew] = font.glyphs.try_emplace(codePoint);
    if (isNew)
        known->second = font.paint.findGlyph(codePoint);
    *glyph = known->second;
    return *glyph != 0;
}

hb_position_t getAdvance(hb_font_t*, void* data, hb_codepoint_t glyph, void*) noexcept {
    return Math::saturate<hb_position_t>(FontData::from(data).paint.measureGlyph(uint16_t(glyph), nullptr));
}

// It is where HarfBuzz has put it before asking: at 0, 0.
hb_bool_t getOrigin(hb_font_t*, void*, hb_codepoint_t, hb_position_t*, hb_position_t*, void*) noexcept {
    return true;
}

// For HarfBuzz, y grows upwards.
hb_bool_t getExtents(hb_font_t*, void* data, hb_codepoint_t glyph, hb_glyph_extents_t* extents,
                     void*) noexcept {
    // Skia's y grows downwards, so the vertical values change sign. Bounds with left 1, top -12,
    // right 9 and bottom 3 become bearings 1 and 12, width 8 and height -15.
    SkiaInterface::Rect bounds;
    FontData::from(data).paint.measureGlyph(uint16_t(glyph), &bounds);
    extents->x_bearing = Math::saturate<hb_position_t>(bounds.left);
    extents->y_bearing = Math::saturate<hb_position_t>(-bounds.top);
    extents->width = Math::saturate<hb_position_t>(bounds.right - bounds.left);
    extents->height = Math::saturate<hb_position_t>(bounds.top - bounds.bottom);
    return true;
}

hb_font_funcs_t* createFontFunctions(const HarfbuzzInterface& hb) {
    hb_font_funcs_t* const functions = hb.hb_font_funcs_create();
    hb.hb_font_funcs_set_glyph_func(functions, getGlyph, nullptr, nullptr);
    hb.hb_font_funcs_set_glyph_h_advance_func(functions, getAdvance, nullptr, nullptr);
    hb.hb_font_funcs_set_glyph_h_origin_func(functions, getOrigin, nullptr, nullptr);
    hb.hb_font_funcs_set_glyph_extents_func(functions, getExtents, nullptr, nullptr);
    hb.hb_font_funcs_make_immutable(functions);
    return functions;
}

} // namespace

// The id is the key, so several handles to one typeface share a face.
hb_face_t* FaceCache::getFace(const Skia::SkiaTypeface& typeface) {
    const uint32_t id = typeface.getUniqueID();
    if (const auto known = faces.find(id); known != faces.end())
        return known->second.get();
    const SkiaInterface& skia = *Skia::getSkiaInterface();
    const HarfbuzzInterface& hb = *getHarfbuzzInterface();
    // The face gives this reference back through typefaceUnref when it is destroyed, so it must be
    // taken first.
    skia.typefaceRef(typeface.get());
    HarfbuzzPtr<hb_face_t> face(hb.hb_face_create_for_tables(readTable, typeface.get(), skia.typefaceUnref),
                                hb.hb_face_destroy);
    return faces.emplace(id, std::move(face)).first->second.get();
}

HarfbuzzPtr<hb_font_t> createFont(hb_face_t* face, Skia::SkiaPaint& paint) {
    const HarfbuzzInterface& hb = *getHarfbuzzInterface();
    // Made once and shared by all fonts, which works because it is immutable and holds no data of
    // a single font.
    static hb_font_funcs_t* const functions = createFontFunctions(hb);
    HarfbuzzPtr<hb_font_t> font(hb.hb_font_create(face), hb.hb_font_destroy);
    // The font owns its FontData and deletes it when destroyed. The paint is only referenced, so a
    // change to its typeface or size shows in later callbacks.
    hb.hb_font_set_funcs(font.get(), functions, new FontData{paint},
                         [](void* data) { delete &FontData::from(data); });
    hb.hb_font_make_immutable(font.get());
    return font;
}

} // namespace Mirath::UIEngine
