/*
 * Finds typefaces in a constant table, by family name or by character, and opens their files on
 * first use. Both lookups end in `FontFile::get`, whose once-flag lets one thread open the file
 * while others wait. The pointers they return carry no reference for the caller, who takes one if
 * needed.
 */
#include "platform/skia/font_table.h"

#include <initializer_list>
#include <string_view>

namespace platform::skia {

namespace {

class FontFile {
public:
    constexpr explicit FontFile(const char* name) : name(name) {}

    // Null when the file is not installed.
    Typeface* get() {
        // A failed opening counts too: null is kept and the file is not tried again.
        std::call_once(opened, [this] {
            typeface = Typeface::openInstalled(std::string("/usr/share/fonts/truetype/") + name).release();
        });
        return typeface;
    }

private:
    const char* const name;
    std::once_flag opened;
    Typeface* typeface = nullptr; // never released: other threads may draw while the process exits
};

struct Family {
    std::string_view genericName;
    std::string_view name;
    FontFile regular;
    FontFile bold;

    FontFile& getFile(bool isBold) { return isBold ? bold : regular; }
};

constinit Family families[] = {
    {"sans-serif", "DejaVu Sans", FontFile("dejavu/DejaVuSans.ttf"), FontFile("dejavu/DejaVuSans-Bold.ttf")},
    {"serif", "DejaVu Serif", FontFile("dejavu/DejaVuSerif.ttf"), FontFile("dejavu/DejaVuSerif-Bold.ttf")},
    {"monospace", "DejaVu Sans Mono", FontFile("dejavu/DejaVuSansMono.ttf"),
     FontFile("dejavu/DejaVuSansMono-Bold.ttf")},
};
constinit Family& defaultFamily = families[0];

constinit FontFile emoji("noto/NotoColorEmoji.ttf");
constinit FontFile devanagari("lohit-devanagari/Lohit-Devanagari.ttf");
constinit FontFile chinese("droid/DroidSansFallbackFull.ttf");

} // namespace

Typeface* findFamily(const char* name, bool bold) {
    if (name == nullptr)
        return defaultFamily.getFile(bold).get();
    for (Family& family : families) {
        // Names must match exactly, including case.
        if (name == family.genericName || name == family.name)
            return family.getFile(bold).get();
    }
    return nullptr;
}

Typeface* findFallback(uint32_t character, bool bold) {
    // The order is the preference: the wanted weight, then the other one, then the special fonts.
    // Text fonts may refuse emoji, which then reach `emoji`.
    for (FontFile* file :
         {&defaultFamily.getFile(bold), &defaultFamily.getFile(!bold), &emoji, &devanagari, &chinese}) {
        Typeface* const typeface = file->get();
        if (typeface != nullptr && typeface->getGlyph(character) != 0)
            return typeface;
    }
    return nullptr;
}

} // namespace platform::skia
