#pragma once

// The platform's shaper: cuts a text by direction, then by script, then by the font that has each character,
// and lets HarfBuzz choose the glyphs of each piece. It takes only a TypefaceAndroid. An atlas cache owns it;
// one thread at a time.

#include "ui/text/shaping/harfbuzz_font.h"
#include "ui/text/shaping/script_runs.h"
#include "ui/text/shaping/text_shaper.h"
#include "ui/text/typefaces/pua_typeface_android.h"
#include "ui/text/typefaces/typeface_android.h"

namespace Mirath::UIEngine {

class TextShaperAndroid : public TextShaper {
public:
    TextShaperAndroid();

    void shape(const std::string& text, const System::SmartPtr<Typeface>& typeface,
               std::vector<ShapedRun>& out, float fontSize) override;

private:
    // Text of one direction, script and font.
    struct FontRun {
        std::span<const CodePoint> codePoints;
        hb_script_t script;
        Skia::SkiaTypeface font; // null: private use
    };

    void shapeBidiRun(std::u16string_view text, const BidiRun& run, const TypefaceAndroid& typeface,
                      std::vector<ShapedRun>& out);

    void appendFontRuns(const ScriptRun& run, const TypefaceAndroid& typeface, std::vector<FontRun>& out);
    // Whether it needs the font of the character that stands before it in its run.
    [[nodiscard]] bool staysWith(const Skia::SkiaTypeface& font, const CodePoint& codePoint);
    [[nodiscard]] Skia::SkiaTypeface typefaceForCharacter(uint32_t codePoint, hb_script_t script,
                                                          const TypefaceAndroid& typeface);
    [[nodiscard]] bool hasGlyph(const Skia::SkiaTypeface& font, uint32_t codePoint);

    [[nodiscard]] ShapedRun shapeFontRun(std::u16string_view text, const FontRun& run, uint32_t style,
                                         bool rightToLeft);
    void readGlyphs(std::u16string_view text, ShapedRun& shaped);
    [[nodiscard]] ShapedRun shapePrivateUseRun(const FontRun& run, bool rightToLeft) const;

    const HarfbuzzInterface& hb = *getHarfbuzzInterface();
    Skia::SkiaPaint paint;
    const HarfbuzzPtr<hb_buffer_t> hbBuffer{hb.hb_buffer_create(), hb.hb_buffer_destroy};
    FaceCache faceCache;
    System::SmartPtr<PUATypefaceAndroid> puaTypeface; // empty until the first text
};

} // namespace Mirath::UIEngine
