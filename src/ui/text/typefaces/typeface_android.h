#pragma once

// A typeface over a font of the platform. The default family is the platform's sans-serif, or the font that
// the user chose in its place; a lock guards it. Any thread may create typefaces and share them.

#include "ui/text/bridges/skia_handles.h"
#include "ui/text/typefaces/typeface.h"

namespace Mirath::UIEngine {

class TypefaceAndroid : public Typeface {
public:
    // What the font lacks of the style is made up when it is drawn.
    TypefaceAndroid(const Skia::SkiaTypeface& skia, uint32_t requestedStyle);

    // The caller owns what these return. An empty or unknown name gives the default family, whose first use
    // needs a Java VM.
    [[nodiscard]] static TypefaceAndroid* create(const std::string& familyName, uint32_t style);
    [[nodiscard]] static TypefaceAndroid* createDefault(uint32_t style);
    // Null when the platform gives no font.
    [[nodiscard]] static TypefaceAndroid* createFromTypeface(Skia::SkiaInterface::Handle typeface,
                                                             uint32_t style);
    [[nodiscard]] static TypefaceAndroid* createFromFile(const std::string& path);

    // Looks again which font the user chose. Typefaces that exist keep theirs.
    static void reinitDefaultFonts();

    [[nodiscard]] uint32_t getId() const override { return id; }
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::TypefaceAndroid"; }

    [[nodiscard]] const Skia::SkiaTypeface& getSkiaTypeface() const { return skiaTypeface; }
    [[nodiscard]] bool isFakeBold() const { return fakeBold; }
    [[nodiscard]] bool isFakeItalic() const { return fakeItalic; }

private:
    const Skia::SkiaTypeface skiaTypeface;
    const uint32_t id;
    bool fakeBold = false;
    bool fakeItalic = false;
};

} // namespace Mirath::UIEngine
