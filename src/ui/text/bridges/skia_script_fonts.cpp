/*
 * Looks for a font that can show a character of a given script, by one of two searches picked when
 * the table is loaded. The older asks for a typeface by script, then for a family by character;
 * the newer asks the font manager, passing the language from the script's sample. Either one is a
 * function object that carries its own copy of the table and the symbols it found. Where a search
 * gives up, it returns the fallback with a reference added, so the caller can drop the result
 * without knowing where it came from.
 */
#include "ui/text/bridges/skia_script_fonts.h"

#include "core/logging/logging.h"
#include "ui/text/bridges/script_sample.h"
#include "ui/text/bridges/skia_abi.h"
#include "ui/text/bridges/skia_handles.h"

namespace Mirath::UIEngine::Skia {

namespace {

using Style = SkiaInterface::Style;
using FontVariant = SkiaInterface::FontVariant;
using Script = Harfbuzz::hb_script_t;

Handle warnAndFallBack(Script script, Handle fallback) {
    // The letters are taken from the top byte down, so the tag made from "Arab" is printed as
    // 'Arab'.
    Logging::getModule("TypefaceCreator")
        .debug("WARNING: Couldn't get typeface for script - %d('%c%c%c%c')", int(script), char(script >> 24),
               char(script >> 16), char(script >> 8), char(script));
    return shareTypeface(fallback);
}

// Older releases know a font for a script, or else the name of a family for a character.
struct SearchByScript {
    // A copy, because the loader's table does not last. It is taken before
    // `createTypefaceForScript` is assigned, so that entry is empty here and must not be called.
    SkiaInterface skia;
    bool (*getFamilyName)(int32_t character, Handle string) = nullptr;
    Handle (*createForScript)(Script, Style, FontVariant) = nullptr;

    // Complete only with the function for family names and one of the two names for the script
    // function, which share a signature.
    bool find(const SymbolLookup& lookup) {
        return findSymbol(lookup, "_Z30SkGetFallbackFamilyNameForChariP8SkString", getFamilyName) &&
               (findSymbol(lookup,
                           "_Z27SkCreateTypefaceForScriptNG11hb_script_t"
                           "N10SkTypeface5StyleEN21SkPaintOptionsAndroid11FontVariantE",
                           createForScript) ||
                findSymbol(lookup,
                           "_Z25SkCreateTypefaceForScript11hb_script_t"
                           "N10SkTypeface5StyleEN21SkPaintOptionsAndroid11FontVariantE",
                           createForScript));
    }

    Handle operator()(uint32_t character, Script script, Handle fallback, Style style,
                      FontVariant variant) const {
        if (const Handle typeface = createForScript(script, style, variant))
            return typeface;
        // Tested after the direct request, so a script without a sample can still get a typeface
        // from the library.
        if (!findScriptSample(script)->isValid())
            return warnAndFallBack(script, fallback);
        // An empty string for the library to fill. Passing `skia` makes the same table create,
        // read and destroy it.
        const SkiaString family(skia.createString(nullptr), skia);
        getFamilyName(int32_t(character), family.get());
        return skia.createTypefaceFromName(family.c_str(), style);
    }
};

// Newer releases have a font manager.
struct SearchByFontManager {
    SkiaInterface skia;
    Handle (*refManager)() = nullptr;
    OwnedObject (*makeManager)() = nullptr;
    Handle (*matchLanguage)(Handle, const char* family, const FontStyle&, const char* language,
                            uint32_t character) = nullptr;
    Handle (*matchLanguages)(Handle, const char* family, const FontStyle&, const char** languages,
                             int32_t count, int32_t character) = nullptr;

    // The symbol does not tell that its result changed.
    bool findManager(const SymbolLookup& lookup, uint32_t version) {
        constexpr auto name = "_ZN9SkFontMgr10RefDefaultEv";
        // From release 8 the manager comes back through a hidden pointer, so the call needs the
        // other type. At most one of the two pointers is set, and `match` relies on that.
        return version < release8 ? findSymbol(lookup, name, refManager)
                                  : findSymbol(lookup, name, makeManager);
    }

    bool findMatching(const SymbolLookup& lookup) {
        return findSymbol(lookup, "_ZNK9SkFontMgr25matchFamilyStyleCharacterEPKcRK11SkFontStyleS1_j",
                          matchLanguage) ||
               findSymbol(lookup, "_ZNK9SkFontMgr25matchFamilyStyleCharacterEPKcRK11SkFontStylePS1_ii",
                          matchLanguages);
    }

    Handle match(uint32_t character, const ScriptSample& sample, Handle fallback,
                 const FontStyle& style) const {
        // Either way the manager ends up in an owner, which drops its reference on each return
        // below.
        const OwnedObject manager = makeManager != nullptr ? makeManager() : OwnedObject(refManager());
        if (manager.get() == nullptr || !sample.isValid())
            return nullptr;
        const SkiaString family(skia.createString(nullptr), skia);
        if (fallback != nullptr)
            skia.typefaceGetFamilyName(fallback, family.get());
        // A local variable, because the second form wants the address of an array of languages;
        // this serves as an array of one.
        const char* language = sample.language;
        if (matchLanguage != nullptr)
            return matchLanguage(manager.get(), family.c_str(), style, language, character);
        return matchLanguages(manager.get(), family.c_str(), style, &language, 1, int32_t(character));
    }

    Handle operator()(uint32_t character, Script script, Handle fallback, Style style, FontVariant) const {
        // An unknown script gives an invalid sample rather than null, so it can be dereferenced;
        // `match` then returns null and the fallback is used.
        const Handle typeface = match(character, *findScriptSample(script), fallback, toFontStyle(style));
        return typeface != nullptr ? typeface : warnAndFallBack(script, fallback);
    }
};

} // namespace

decltype(SkiaInterface::createTypefaceForScript)
adaptScriptFontSearch(const SkiaInterface& skia, const SymbolLookup& lookup, uint32_t version) {
    SearchByFontManager newer{skia};
    const bool hasManager = newer.findManager(lookup, version);
    // The older search wins when its symbols are complete, even if a font manager was found.
    if (SearchByScript older{skia}; older.find(lookup))
        return older;
    if (newer.findMatching(lookup) && hasManager)
        return newer;
    // An empty function makes `load` throw.
    return nullptr;
}

} // namespace Mirath::UIEngine::Skia
