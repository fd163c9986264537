/*
 * Shapes a text by splitting it ever finer: into directional runs, then script runs, then runs of
 * one font, each of which becomes a ShapedRun. appendFontRuns() chooses the fonts; a run with an
 * empty font goes to shapePrivateUseRun(), the others through HarfBuzz in shapeFontRun() and
 * readGlyphs(). One paint and one HarfBuzz buffer serve all runs, so each step must set the
 * typeface it needs.
 */
#include "ui/text/shaping/text_shaper_android.h"

#include "ui/text/shaping/modified_utf8.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

namespace {

using Skia::SkiaTypeface;
using System::SmartPtr;

constexpr Skia::SkiaInterface::FontVariant compactVariant = 1;
constexpr uint32_t plainEmoji = 0x1F600; // whose font has the others too
constexpr uint32_t joiner = 0x200D;

// These have no look of their own, and work only in the font of what they change.
bool isJoinerOrVariationSelector(uint32_t c) {
    return c == 0x200C || c == joiner || (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0xE0100 && c <= 0xE01EF) ||
           (c >= 0x180B && c <= 0x180D) || c == 0x180F;
}

// Text fonts have some of the characters that become emoji by what follows: the frame of a key, behind ASCII;
// else a selector, a joiner or a tone of skin. The last two change none before the pointing hand.
bool beginsEmoji(std::span<const CodePoint> text) {
    constexpr uint32_t selector = 0xFE0F;
    constexpr uint32_t keyFrame = 0x20E3;
    constexpr uint32_t pointingHand = 0x261D;
    // Past the end this gives 0, which matches none of the values compared below.
    const auto get = [&](std::size_t i) { return i < text.size() ? text[i].value : 0; };
    const uint32_t c = get(0);
    const uint32_t next = get(1);
    // The digit 1 followed by U+20E3, with or without U+FE0F between them, is a key; the digit
    // alone stays ordinary text.
    if (c < 0x80)
        return (next == selector ? get(2) : next) == keyFrame;
    return next == selector ||
           (c >= pointingHand && (next == joiner || (next >= 0x1F3FB && next <= 0x1F3FF)));
}

} // namespace

TextShaperAndroid::TextShaperAndroid() {
    hb.hb_buffer_set_unicode_funcs(hbBuffer.get(), hb.hb_icu_get_unicode_funcs());
}

void TextShaperAndroid::shape(const std::string& text, const SmartPtr<Typeface>& typeface,
                              std::vector<ShapedRun>& out, float fontSize) {
    out.clear();
    if (text.empty())
        return;
    paint.setTextSize(fontSize);
    const std::u16string units = decodeModifiedUtf8(text);
    // Must exist before the runs are shaped, since typefaceForCharacter() asks it about each code
    // point first.
    if (!puaTypeface)
        puaTypeface.reset(PUATypefaceAndroid::create());
    for (const BidiRun& run : findBidiRuns(units))
        shapeBidiRun(units, run, dynamic_cast<const TypefaceAndroid&>(*typeface), out);
}

void TextShaperAndroid::shapeBidiRun(std::u16string_view text, const BidiRun& run,
                                     const TypefaceAndroid& typeface, std::vector<ShapedRun>& out) {
    // The script and font runs below are views into this list, so it has to live until the last
    // one is shaped.
    const std::vector<CodePoint> codePoints = readCodePoints(text, run);
    std::vector<FontRun> fontRuns;
    for (const ScriptRun& scriptRun : findScriptRuns(codePoints))
        appendFontRuns(scriptRun, typeface, fontRuns);
    // Font runs are collected in reading order, but the output goes from left to right. Only the
    // order of the runs is turned here; the glyphs inside each are put in order when it is shaped.
    if (run.rightToLeft)
        std::ranges::reverse(fontRuns);

    for (const FontRun& fontRun : fontRuns) {
        ShapedRun shaped = fontRun.font ? shapeFontRun(text, fontRun, typeface.getStyle(), run.rightToLeft)
                                        : shapePrivateUseRun(fontRun, run.rightToLeft);
        if (!shaped.glyphs.empty())
            out.push_back(std::move(shaped));
    }
}

// Choosing fonts

void TextShaperAndroid::appendFontRuns(const ScriptRun& run, const TypefaceAndroid& typeface,
                                       std::vector<FontRun>& out) {
    const auto choose = [&](const CodePoint& codePoint) {
        // The index comes from the address, so the code point must be an element of this run and
        // not a copy.
        if (beginsEmoji(run.codePoints.subspan(&codePoint - run.codePoints.data()))) {
            const SkiaTypeface font = typefaceForCharacter(plainEmoji, HB_SCRIPT_COMMON, typeface);
            // The emoji font is taken only if it has this character; otherwise the usual choice
            // follows.
            if (font && hasGlyph(font, codePoint.value))
                return font;
        }
        return typefaceForCharacter(codePoint.value, run.script, typeface);
    };
    out.push_back({run.codePoints.first(1), run.script, choose(run.codePoints.front())});
    for (const CodePoint& codePoint : run.codePoints.subspan(1)) {
        FontRun& last = out.back();
        const SkiaTypeface font = staysWith(last.font, codePoint) ? last.font : choose(codePoint);
        // The last run ends right before this code point in the same array, so one more in length
        // takes it in. Empty fonts compare equal too, which keeps neighbouring private-use
        // characters together.
        if (font == last.font)
            last.codePoints = {last.codePoints.data(), last.codePoints.size() + 1};
        else
            out.push_back({{&codePoint, 1}, run.script, font});
    }
}

// Looks at the code point before, so it must not be called for the first of a run. In U+1F468
// U+200D U+1F469 the joiner stays in any case, and the last one stays because it follows a joiner,
// provided that the font has it. A mark that the font lacks gets a font of its own choosing.
bool TextShaperAndroid::staysWith(const SkiaTypeface& font, const CodePoint& codePoint) {
    const bool isJoined = codePoint.script == HB_SCRIPT_INHERITED || (&codePoint)[-1].value == joiner;
    return isJoinerOrVariationSelector(codePoint.value) ||
           (isJoined && font && hasGlyph(font, codePoint.value));
}

// The private-use typeface comes first, even if the base font has the character too, and is
// reported as an empty font. Skia is asked for another font only when the base font has no glyph.
SkiaTypeface TextShaperAndroid::typefaceForCharacter(uint32_t codePoint, hb_script_t script,
                                                     const TypefaceAndroid& typeface) {
    if (puaTypeface->glyphFor(codePoint) != 0)
        return {};
    const SkiaTypeface& base = typeface.getSkiaTypeface();
    if (hasGlyph(base, codePoint))
        return base;
    return SkiaTypeface(Skia::getSkiaInterface()->createTypefaceForScript(
        codePoint, script, base.get(), typeface.getStyle(), compactVariant));
}

// Leaves the shared paint set to this font, so the caller cannot rely on the typeface it had
// before.
bool TextShaperAndroid::hasGlyph(const SkiaTypeface& font, uint32_t codePoint) {
    paint.setTypeface(font);
    return paint.findGlyph(codePoint) != 0;
}

// Choosing glyphs

ShapedRun TextShaperAndroid::shapeFontRun(std::u16string_view text, const FontRun& run, uint32_t style,
                                          bool rightToLeft) {
    // Choosing fonts has left some other typeface in the paint. The HarfBuzz font measures through
    // this paint, and readGlyphs() looks up characters with it, so it must stay set until both are
    // done.
    paint.setTypeface(run.font);
    const HarfbuzzPtr<hb_font_t> font = createFont(faceCache.getFace(run.font), paint);

    hb_buffer_t* const buffer = hbBuffer.get();
    hb.hb_buffer_reset(buffer);
    hb.hb_buffer_set_script(buffer, run.script);
    hb.hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // With the whole text, since letters join their neighbours in other runs too.
    const uint32_t begin = run.codePoints.front().begin;
    // Offset and length are in UTF-16 units: a run from 4 to 7 is passed as 4 and 3. Clusters then
    // count from the start of the whole text, which readGlyphs() relies on.
    hb.hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), int(text.size()), begin,
                           int(run.codePoints.back().end - begin));
    hb.hb_shape(font.get(), buffer, nullptr, 0);

    ShapedRun shaped{SmartPtr<Typeface>(new TypefaceAndroid(run.font, style)), {}, {}, {}, rightToLeft};
    readGlyphs(text, shaped);
    return shaped;
}

void TextShaperAndroid::readGlyphs(std::u16string_view text, ShapedRun& shaped) {
    unsigned count = 0;
    const hb_glyph_info_t* const infos = hb.hb_buffer_get_glyph_infos(hbBuffer.get(), &count);
    const hb_glyph_position_t* const positions = hb.hb_buffer_get_glyph_positions(hbBuffer.get(), nullptr);
    shaped.glyphs.resize(count);
    for (unsigned i = 0; i < count; ++i)
        shaped.glyphs[i] = uint16_t(infos[i].codepoint);
    shaped.characters = paint.findCharacters(shaped.glyphs);

    shaped.clusters.reserve(count);
    // Glyphs to keep are moved forward within the same lists. The number of clusters is the place
    // to write and never passes i: if the second of three glyphs is dropped, the third moves from
    // 2 to 1 and the lists shrink to two. A real space in the text is kept, even without width.
    for (unsigned i = 0; i < count; ++i) {
        // HarfBuzz hides what is invisible as a space without width, which the arranger would widen again.
        if (shaped.characters[i] == ' ' && positions[i].x_advance == 0 && text[infos[i].cluster] != ' ')
            continue;
        shaped.glyphs[shaped.clusters.size()] = shaped.glyphs[i];
        shaped.characters[shaped.clusters.size()] = shaped.characters[i];
        shaped.clusters.push_back(infos[i].cluster);
    }
    shaped.glyphs.resize(shaped.clusters.size());
    shaped.characters.resize(shaped.clusters.size());
}

// HarfBuzz is not involved, so the order from left to right is made here: three code points of a
// right-to-left run are read as 2, 1, 0. Those without a glyph are left out, and the result can be
// empty, which shapeBidiRun() then drops.
ShapedRun TextShaperAndroid::shapePrivateUseRun(const FontRun& run, bool rightToLeft) const {
    ShapedRun shaped{puaTypeface, {}, {}, {}, false};
    const std::size_t count = run.codePoints.size();
    for (std::size_t i = 0; i < count; ++i) {
        const CodePoint& codePoint = run.codePoints[rightToLeft ? count - 1 - i : i];
        const uint16_t glyph = puaTypeface->glyphFor(codePoint.value);
        if (glyph == 0)
            continue;
        shaped.glyphs.push_back(glyph);
        shaped.characters.push_back(codePoint.value);
        shaped.clusters.push_back(codePoint.end);
    }
    return shaped;
}

} // namespace Mirath::UIEngine
