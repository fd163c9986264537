/*
 * Makes typefaces from Skia fonts, by family name, from another typeface or from a file. A name
 * that means the default family, or one for which Skia has no font, leads to DefaultFonts, which
 * keeps one font for each of the four styles for the whole process. Those come from the platform
 * first, and a font chosen by the user then replaces them where its files can be read. Each
 * typeface holds its own font handle, so remaking the defaults affects only typefaces made later.
 */
#include "ui/text/typefaces/typeface_android.h"

#include "core/runtime/mutex.h"
#include "core/system/system_properties.h"
#include "ui/base/exception.h"
#include "ui/text/typefaces/user_font.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace Mirath::UIEngine {

namespace {

using Skia::getSkiaInterface;
using Skia::SkiaTypeface;

// These mean the default family, whatever the platform has under their names.
constexpr std::string_view defaultFamilyNames[] = {"sans-serif",
                                                   "sans-serif-thin",
                                                   "sans-serif-light",
                                                   "sans-serif-medium",
                                                   "sans-serif-black",
                                                   "vel-roboto-light",
                                                   "roboto-num3L",
                                                   "roboto-num3R",
                                                   "corvane-sans-thin",
                                                   "corvane-sans-light",
                                                   "arial",
                                                   "helvetica",
                                                   "tahoma",
                                                   "verdana"};

bool meansDefaultFamily(const std::string& name) {
    return name.empty() || std::ranges::count(defaultFamilyNames, name) > 0;
}

SkiaTypeface readFontFile(const std::string& path) {
    return SkiaTypeface(getSkiaInterface()->createTypefaceFromFile(path.c_str()));
}

TypefaceAndroid* createUnlessNull(const SkiaTypeface& font, uint32_t style) {
    return font ? new TypefaceAndroid(font, style) : nullptr;
}

// The fonts of the default family, by style.
class DefaultFonts {
public:
    // Never destroyed: other threads may still ask while the process exits.
    static DefaultFonts& getInstance() {
        static auto* const instance = new DefaultFonts;
        return *instance;
    }

    // The lock is taken here and again in initDefaults, so the mutex must let one thread lock it
    // twice. Holding it throughout keeps another thread from replacing the fonts between the check
    // and the read.
    SkiaTypeface get(uint32_t style) {
        const Runtime::LockGuard guard(defaultsMutex);
        initDefaults(false);
        // The mask keeps the two style bits, so the index stays within 0 to 3.
        return defaultTypefaces[style & Typeface::BoldItalic];
    }

    void initDefaults(bool force) {
        const Runtime::LockGuard guard(defaultsMutex);
        // The four fonts are stored together, so the first one stands for all.
        if (!force && defaultTypefaces[Typeface::Normal])
            return;
        // If this throws, the old fonts stay in place. If the search for a user font throws after
        // it, the platform fonts are already stored and later calls use them.
        defaultTypefaces = makePlatformFonts();
        loadUserFont();
    }

private:
    using Fonts = std::array<SkiaTypeface, 4>;

    static Fonts makePlatformFonts() {
        Fonts fonts;
        for (uint32_t style = 0; style < fonts.size(); ++style) {
            // A null name asks for the platform's default family.
            fonts[style] = SkiaTypeface(getSkiaInterface()->createTypefaceFromName(nullptr, style));
            if (!fonts[style])
                throw Exception("Couldn't create default typeface.");
        }
        return fonts;
    }

    void loadUserFont() {
        const std::string folder = findUserFontFolder(Runtime::getAndroidVersion(), getCurrentUserId());
        if (folder.empty())
            return;
        replaceWeight(Typeface::Normal, folder + "/DroidSans.ttf");
        replaceWeight(Typeface::Bold, folder + "/DroidSans-Bold.ttf");
    }

    // One file serves both the upright and the italic slot: bold fills 1 and 3. Where the font has
    // no italic of its own, the typeface makes up the slant. A file that can't be read leaves the
    // platform's fonts in both.
    void replaceWeight(uint32_t weight, const std::string& path) {
        if (const SkiaTypeface font = readFontFile(path))
            defaultTypefaces[weight] = defaultTypefaces[weight | Typeface::Italic] = font;
    }

    Runtime::Mutex defaultsMutex;
    Fonts defaultTypefaces;
};

} // namespace

// The id has the font's number above the lower 16 bits and the style in them: font 5 in style 3
// gives 0x50003. The same font in two styles therefore has two ids.
TypefaceAndroid::TypefaceAndroid(const SkiaTypeface& skia, uint32_t requestedStyle)
    : skiaTypeface(skia), id(requestedStyle + (skia.getUniqueID() << 16)) {
    // Keeps the style bits that were asked for but that the font lacks. Bold italic (3) from a
    // bold font (1) leaves 2, so only the slant is made up.
    const uint32_t lacking = requestedStyle & ~skia.getStyle();
    fakeBold = (lacking & Bold) != 0;
    fakeItalic = (lacking & Italic) != 0;
    set(skia.getFamilyName(), requestedStyle, skia.hasColorBitmaps());
}

// Never gives null: a name without a font falls back to the default family, and if that can't be
// made either, an exception comes out.
TypefaceAndroid* TypefaceAndroid::create(const std::string& familyName, uint32_t style) {
    if (meansDefaultFamily(familyName))
        return createDefault(style);
    const SkiaTypeface font(getSkiaInterface()->createTypefaceFromName(familyName.c_str(), style));
    return font ? new TypefaceAndroid(font, style) : createDefault(style);
}

TypefaceAndroid* TypefaceAndroid::createDefault(uint32_t style) {
    return new TypefaceAndroid(DefaultFonts::getInstance().get(style), style);
}

TypefaceAndroid* TypefaceAndroid::createFromTypeface(Skia::SkiaInterface::Handle typeface, uint32_t style) {
    return createUnlessNull(SkiaTypeface(getSkiaInterface()->createTypefaceFromTypeface(typeface, style)),
                            style);
}

// Gives null if the file holds no readable font. The style is Normal, so nothing is made up,
// whatever the font looks like.
TypefaceAndroid* TypefaceAndroid::createFromFile(const std::string& path) {
    return createUnlessNull(readFontFile(path), Normal);
}

void TypefaceAndroid::reinitDefaultFonts() {
    DefaultFonts::getInstance().initDefaults(true);
}

} // namespace Mirath::UIEngine
