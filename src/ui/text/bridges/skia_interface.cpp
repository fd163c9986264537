/*
 * Builds the table of graphics functions by looking up the library's mangled names, wrapping those
 * whose parameters or results differ between releases. The groups are loaded in turn: an optional
 * name is tried with `find`, and the last resort goes through `require`, which notes a miss and
 * lets loading continue. Completeness is judged once, at the end, so a partly filled table never
 * reaches a caller. The adapters hold function pointers and numbers by value, since they outlive
 * the loader. `getSkiaInterface` does all this once for the process.
 */
#include "ui/text/bridges/skia_interface.h"

#include "ui/base/exception.h"
#include "ui/text/bridges/skia_abi.h"
#include "ui/text/bridges/skia_script_fonts.h"

#include <new>

namespace Mirath::UIEngine::Skia {

namespace {

using Style = SkiaInterface::Style;
using Rect = SkiaInterface::Rect;
using AlphaType = SkiaInterface::AlphaType;

// The sizes of the library's objects are not known: these hold those of every release.
constexpr std::size_t paintSize = 512;
constexpr std::size_t bitmapSize = 512;
constexpr std::size_t stringSize = 128;
constexpr std::size_t canvasSize = 16384;

constexpr int32_t replaceDestination = 1; // a blend mode

// The library reads this record by address, so the order and width of the fields must stay as they
// are.
struct ImageInfo {
    int32_t width;
    int32_t height;
    uint32_t colorType;
    AlphaType alphaType;
};

// The colour space comes before the rest, which lets `info` be passed by itself to the releases
// that do not expect it.
struct ImageInfoOfRelease8 {
    Handle colorSpace;
    ImageInfo info;
};

// Used when the library exports no conversion. It knows just the two values that
// `loadBitmapConfig` stores on the way here: 1 stays 1, 5 becomes 4, and others throw.
uint32_t toColorType(int32_t config) {
    if (config != 1 && config != 5)
        throw Exception("Couldn't convert bitmap config to color type. Invalid bitmap config.");
    return config == 1 ? 1 : 4;
}

// Fills a table. It goes on after a missing name, so that the log tells them all.
class Loader {
public:
    // `probe` only refers to the caller's lookup, which must therefore outlive the loader;
    // `lookup` is the wrapped one that reports misses.
    Loader(const SymbolLookup& lookup, uint32_t version)
        : probe(lookup), lookup(reportMissingSymbols(lookup, "SkiaInterface")), version(version) {}

    SkiaInterface load() {
        loadTypefaceCreation();
        loadTypefaces();
        loadPaints();
        loadMeasuring();
        loadCanvases();
        loadBitmaps();
        loadStrings();
        require("_ZN10SkGraphics10GetVersionEPiS0_S0_", skia.graphicsGetVersion);
        // This must come after the typeface and string groups: the search keeps a copy of the
        // table as it is now, and entries filled in later would be empty in that copy.
        skia.createTypefaceForScript = adaptScriptFontSearch(skia, lookup, version);
        // The script search is tested separately because it chooses between whole sets of symbols
        // and does not touch `isComplete`.
        if (!isComplete || !skia.createTypefaceForScript)
            throw Exception("Failed to lookup some Skia interface functions");
        return skia;
    }

private:
    // One of several names, but not the last.
    template <typename Signature>
    Signature* find(const char* name) const {
        return reinterpret_cast<Signature*>(lookup(name));
    }

    // The only name, or the last.
    template <typename Signature>
    Signature* require(const char* name) {
        Signature* const function = find<Signature>(name);
        // One miss keeps this false for good, whatever is found afterwards.
        isComplete &= function != nullptr;
        return function;
    }

    // The signature is deduced from the type of the entry, so changing a field of the table also
    // changes how its symbol is called.
    template <typename Signature>
    void require(const char* name, Signature*& entry) {
        entry = require<Signature>(name);
    }

    // A constructor's symbol expects memory that is already there, so the adapter allocates `size`
    // bytes first; the size must cover the object in every supported release. If the name is
    // missing the adapter holds null, but `load` throws before anyone can call it.
    template <typename... Arguments>
    void requireConstructor(const char* name, std::size_t size, std::function<Handle(Arguments...)>& create) {
        create = [construct = require<void(Handle, Arguments...)>(name), size](Arguments... arguments) {
            const Handle object = ::operator new(size);
            construct(object, arguments...);
            return object;
        };
    }

    // The counterpart of `requireConstructor`: the destructor's symbol ends the object but leaves
    // its memory, which came from `operator new` and is freed here.
    void requireDestructor(const char* name, std::function<void(Handle)>& destroy) {
        destroy = [destruct = require<void(Handle)>(name)](Handle object) {
            destruct(object);
            ::operator delete(object);
        };
    }

    // From a file or a stream: without the index of the face, with it, and with a smart pointer as the
    // result.
    template <typename Source>
    void loadCreationFrom(std::function<Handle(Source)>& create, const char* plainName,
                          const char* indexedName, const char* smartName) {
        // Only the third name goes through `require`, so missing the first two is no failure.
        // Index 0 asks for the first face. `release` hands the reference to the caller; without it
        // the temporary would drop that reference and leave a handle that nobody owns.
        if (auto* plain = find<Handle(Source)>(plainName))
            create = plain;
        else if (auto* indexed = find<Handle(Source, int32_t)>(indexedName))
            create = [indexed](Source source) { return indexed(source, 0); };
        else if (auto* make = require<OwnedTypeface(Source, int32_t)>(smartName))
            create = [make](Source source) { return make(source, 0).release(); };
    }

    void loadTypefaceCreation();
    void loadTypefaces();
    void loadPaints();
    void loadMeasuring();
    void loadCanvases();
    void loadBitmaps();
    void loadBitmapConfig();
    void loadBitmapInfo();
    void loadStrings();

    const SymbolLookup& probe; // reports nothing
    const SymbolLookup lookup;
    const uint32_t version;
    SkiaInterface skia;
    bool isComplete = true;
};

void Loader::loadTypefaceCreation() {
    // The first form takes the style bits as they are. The second wants a record, so a style of 3
    // is passed as weight 700, width 5 and slant 1.
    if (auto* create = find<Handle(const char*, Style)>("_ZN10SkTypeface14CreateFromNameEPKcNS_5StyleE")) {
        skia.createTypefaceFromName = create;
    } else if (auto* make = require<OwnedTypeface(const char*, FontStyle)>(
                   "_ZN10SkTypeface12MakeFromNameEPKc11SkFontStyle")) {
        skia.createTypefaceFromName = [make](const char* family, Style style) {
            return make(family, toFontStyle(style)).release();
        };
    }
    loadCreationFrom(skia.createTypefaceFromFile, "_ZN10SkTypeface14CreateFromFileEPKc",
                     "_ZN10SkTypeface14CreateFromFileEPKci", "_ZN10SkTypeface12MakeFromFileEPKci");
    loadCreationFrom(skia.createTypefaceFromStream, "_ZN10SkTypeface16CreateFromStreamEP8SkStream",
                     "_ZN10SkTypeface16CreateFromStreamEP13SkStreamAsseti",
                     "_ZN10SkTypeface14MakeFromStreamEP13SkStreamAsseti");
    // Both forms take the style bits, so only the smart pointer in the second result needs an
    // adapter.
    if (auto* create = find<Handle(Handle, Style)>("_ZN10SkTypeface18CreateFromTypefaceEPKS_NS_5StyleE")) {
        skia.createTypefaceFromTypeface = create;
    } else if (auto* make =
                   require<OwnedTypeface(Handle, Style)>("_ZN10SkTypeface16MakeFromTypefaceEPS_NS_5StyleE")) {
        skia.createTypefaceFromTypeface = [make](Handle family, Style style) {
            return make(family, style).release();
        };
    }
}

void Loader::loadTypefaces() {
    require("_ZN10SkTypeface5EqualEPKS_S1_", skia.typefaceEqual);
    require("_ZN10SkTypeface8UniqueIDEPKS_", skia.typefaceUniqueID);
    require("_ZNK10SkTypeface11countGlyphsEv", skia.typefaceCountGlyphs);
    require("_ZNK10SkTypeface11countTablesEv", skia.typefaceCountTables);
    require("_ZNK10SkTypeface12getTableSizeEj", skia.typefaceGetTableSize);
    require("_ZNK10SkTypeface12getTableTagsEPj", skia.typefaceGetTableTags);
    require("_ZNK10SkTypeface12getTableDataEjmmPv", skia.typefaceGetTableData);
    require("_ZNK10SkTypeface13getFamilyNameEP8SkString", skia.typefaceGetFamilyName);
    // The version is copied into the adapter, because the loader is gone by the time it is called.
    skia.typefaceGetStyle = [release = version](Handle typeface) {
        return readTypefaceStyle(typeface, release);
    };
    // Counting works on the object's memory and needs no symbols. Typefaces must use the second
    // function, which also lowers the weak count.
    skia.typefaceRef = addReference;
    skia.typefaceUnref = dropTypefaceReference;
}

void Loader::loadPaints() {
    requireConstructor("_ZN7SkPaintC1Ev", paintSize, skia.createPaint);
    requireDestructor("_ZN7SkPaintD1Ev", skia.destroyPaint);
    // The second form consumes a reference, while the table promises that the caller keeps its
    // own. The adapter therefore adds one and passes it in a temporary; whatever the library
    // leaves there is dropped when the call ends.
    if (auto* set = find<void(Handle, Handle)>("_ZN7SkPaint11setTypefaceEP10SkTypeface")) {
        skia.paintSetTypeface = set;
    } else if (auto* give =
                   require<void(Handle, OwnedTypeface)>("_ZN7SkPaint11setTypefaceE5sk_spI10SkTypefaceE")) {
        skia.paintSetTypeface = [give](Handle paint, Handle typeface) {
            give(paint, OwnedTypeface(shareTypeface(typeface)));
        };
    }
    require("_ZN7SkPaint12setAntiAliasEb", skia.paintSetAntiAlias);
    require("_ZN7SkPaint8setColorEj", skia.paintSetColor);
    require("_ZN7SkPaint11setTextSizeEf", skia.paintSetTextSize);
    require("_ZN7SkPaint12setTextAlignENS_5AlignE", skia.paintSetTextAlign);
    require("_ZN7SkPaint15setVerticalTextEb", skia.paintSetVerticalText);
    require("_ZN7SkPaint15setFakeBoldTextEb", skia.paintSetFakeBoldText);
    require("_ZN7SkPaint12setTextSkewXEf", skia.paintSetTextSkewX);
    require("_ZN7SkPaint15setTextEncodingENS_12TextEncodingE", skia.paintSetTextEncoding);
}

void Loader::loadMeasuring() {
    // The record gained a word of flags in the release that brought this function, which later ones lost.
    const bool hasFlags = probe("_ZN7SkPaint24setDistanceFieldTextTEMPEb") != nullptr || version >= release7;
    auto* getMetrics =
        require<float(Handle, void*, float)>("_ZNK7SkPaint14getFontMetricsEPNS_11FontMetricsEf");
    skia.paintGetFontMetrics = [getMetrics, hasFlags](Handle paint, SkiaInterface::FontMetrics* out,
                                                      float scale) {
        float record[32] = {}; // the platform writes more than is read
        const float lineSpacing = getMetrics(paint, record, scale);
        // With the flags in front, the five values are words 1 to 5 of the record, otherwise 0 to
        // 4. Choosing wrongly would shift them all by one, so that `top` received the flags or the
        // ascent.
        const float* const values = hasFlags ? record + 1 : record;
        *out = {values[0], values[1], values[2], values[3], values[4]};
        return lineSpacing;
    };

    require("_ZNK7SkPaint12textToGlyphsEPKvmPt", skia.paintTextToGlyphs);
    require("_ZNK7SkPaint16glyphsToUnicharsEPKtiPi", skia.paintGlyphsToUnichars);
    // The second form has no scale, so its adapter ignores the argument; `measureGlyph` passes 1.
    if (auto* scaled = find<float(Handle, const void*, std::size_t, Rect*, float)>(
            "_ZNK7SkPaint11measureTextEPKvmP6SkRectf")) {
        skia.paintMeasureText = scaled;
    } else if (auto* measure = require<float(Handle, const void*, std::size_t, Rect*)>(
                   "_ZNK7SkPaint11measureTextEPKvmP6SkRect")) {
        skia.paintMeasureText = [measure](Handle paint, const void* text, std::size_t bytes, Rect* bounds,
                                          float) { return measure(paint, text, bytes, bounds); };
    }
}

void Loader::loadCanvases() {
    // No destructor is looked up for a canvas: it counts its references, and the last
    // `refCntUnref` deletes it through its virtual table.
    requireConstructor("_ZN8SkCanvasC1ERK8SkBitmap", canvasSize, skia.createCanvas);
    if (auto* clear = find<void(Handle, uint32_t)>("_ZN8SkCanvas5clearEj")) {
        skia.canvasClear = clear;
    } else {
        // Both names take the mode as a 32-bit number, so one pointer type serves. Only a miss of
        // the second makes the table incomplete.
        auto* fill = find<void(Handle, uint32_t, int32_t)>("_ZN8SkCanvas9drawColorEjN10SkXfermode4ModeE");
        if (fill == nullptr)
            require("_ZN8SkCanvas9drawColorEj11SkBlendMode", fill);
        // The mode makes the colour replace what is there. With ordinary blending, a transparent
        // colour would leave the old pixels visible.
        skia.canvasClear = [fill](Handle canvas, uint32_t argb) { fill(canvas, argb, replaceDestination); };
    }
    require("_ZN8SkCanvas8drawTextEPKvmffRK7SkPaint", skia.canvasDrawText);
    skia.refCntRef = addReference;
    skia.refCntUnref = dropReference;
}

void Loader::loadBitmaps() {
    requireConstructor("_ZN8SkBitmapC1Ev", bitmapSize, skia.createBitmap);
    requireDestructor("_ZN8SkBitmapD1Ev", skia.destroyBitmap);
    loadBitmapConfig();
    require("_ZN8SkBitmap9setPixelsEPvP12SkColorTable", skia.bitmapSetPixels);
}

void Loader::loadBitmapConfig() {
    // The two names differ only in whether the row bytes are signed, so they share this type.
    void (*setConfig)(Handle, int32_t, int32_t, int32_t, uint32_t) = nullptr;
    if (findSymbol(lookup, "_ZN8SkBitmap9setConfigENS_6ConfigEiii", setConfig) ||
        findSymbol(lookup, "_ZN8SkBitmap9setConfigENS_6ConfigEiij", setConfig)) {
        // The numbers of the formats belong to the function found: 2 and 6 here, 1 and 5 below.
        // Callers must take them from the table, since a number from the other set would select a
        // different format.
        skia.configA8 = 2;
        skia.configARGB8888 = 6;
        // This form has no parameter for the alpha type and returns nothing, so the adapter drops
        // the one and answers true for the other.
        skia.bitmapSetConfig = [setConfig](Handle bitmap, int32_t config, int32_t width, int32_t height,
                                           uint32_t rowBytes, AlphaType) {
            setConfig(bitmap, config, width, height, rowBytes);
            return true;
        };
        return;
    }
    // Set before the choice below, as both remaining ways use these numbers.
    skia.configA8 = 1;
    skia.configARGB8888 = 5;
    if (auto* withAlphaType = find<bool(Handle, int32_t, int32_t, int32_t, uint32_t, AlphaType)>(
            "_ZN8SkBitmap9setConfigENS_6ConfigEiij11SkAlphaType"))
        skia.bitmapSetConfig = withAlphaType;
    else
        loadBitmapInfo();
}

void Loader::loadBitmapInfo() {
    auto* setInfo = require<bool(Handle, const void*, std::size_t)>("_ZN8SkBitmap7setInfoERK11SkImageInfom");
    // Optional: a miss does not affect `isComplete`, because `toColorType` takes its place.
    auto* convert = find<uint32_t(int32_t)>("_Z25SkBitmapConfigToColorTypeN8SkBitmap6ConfigE");
    if (convert == nullptr)
        convert = toColorType;
    skia.bitmapSetConfig = [setInfo, convert, hasColorSpace = version >= release8](
                               Handle bitmap, int32_t config, int32_t width, int32_t height,
                               uint32_t rowBytes, AlphaType alphaType) {
        // The longer record is built for every release, and those before 8 get the address of its
        // inner part, which starts with the width. With `toColorType`, a 64 by 32 bitmap of config
        // 5 gives a null colour space, then 64, 32, 4 and the alpha type.
        const ImageInfoOfRelease8 newer{nullptr, {width, height, convert(config), alphaType}};
        return hasColorSpace ? setInfo(bitmap, &newer, rowBytes) : setInfo(bitmap, &newer.info, rowBytes);
    };
}

void Loader::loadStrings() {
    requireConstructor("_ZN8SkStringC1EPKc", stringSize, skia.createString);
    requireDestructor("_ZN8SkStringD1Ev", skia.destroyString);
    require("_ZNK8SkString6equalsEPKc", skia.stringEquals);
    require("_ZN8SkString12writable_strEv", skia.stringWritableStr);
}

} // namespace

// The loader lives only for this call, and the returned table keeps no reference to it.
SkiaInterface loadSkiaInterface(const SymbolLookup& lookup, uint32_t version) {
    return Loader(lookup, version).load();
}

// Threads that arrive during the first call wait for it, as the language initialises a local
// static once. An exception leaves it unset, and the next call tries again.
const SkiaInterface* getSkiaInterface() {
    // Never destroyed: a render thread may still draw text while the process exits.
    static const auto* const table = new SkiaInterface(loadSkiaInterface(
        openTextLibrary("libskia.so", "Couldn't load Skia library"), Runtime::getAndroidVersion()));
    return table;
}

} // namespace Mirath::UIEngine::Skia
