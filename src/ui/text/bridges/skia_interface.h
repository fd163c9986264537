#pragma once

// The operations of the platform's graphics library, which the engine finds at run time and does not link.
// Releases export them under different names and with different parameters: adapters give each one signature.
// One table for the process; any thread may read it.

#include "ui/text/bridges/symbol_lookup.h"

#include <cstddef>
#include <cstdint>
#include <functional>

namespace Mirath::UIEngine::Harfbuzz {
using hb_script_t = uint32_t; // as `makeTag` gives it
}

namespace Mirath::UIEngine::Skia {

struct SkiaInterface {
    using Handle = void*;   // a typeface, paint, bitmap, canvas, string or stream
    using Style = uint32_t; // bit 0 bold, bit 1 italic
    using AlphaType = uint32_t;
    using FontVariant = uint32_t;

    enum TextEncoding : uint32_t { CodePoints = 2, GlyphIds = 3 };

    struct FontMetrics {
        float top = 0;
        float ascent = 0;
        float descent = 0;
        float bottom = 0;
        float leading = 0;
    };

    struct Rect {
        float left = 0;
        float top = 0;
        float right = 0;
        float bottom = 0;
    };

    // The caller owns one reference to a created typeface, which may be null.
    std::function<Handle(const char* family, Style)> createTypefaceFromName;
    std::function<Handle(const char* path)> createTypefaceFromFile;
    std::function<Handle(Handle stream)> createTypefaceFromStream;
    std::function<Handle(Handle typeface, Style)> createTypefaceFromTypeface;
    bool (*typefaceEqual)(Handle, Handle) = nullptr;
    uint32_t (*typefaceUniqueID)(Handle) = nullptr;
    int32_t (*typefaceCountGlyphs)(Handle) = nullptr;
    int32_t (*typefaceCountTables)(Handle) = nullptr;
    std::size_t (*typefaceGetTableSize)(Handle, uint32_t tag) = nullptr;
    int32_t (*typefaceGetTableTags)(Handle, uint32_t* tags) = nullptr;
    std::size_t (*typefaceGetTableData)(Handle, uint32_t tag, std::size_t offset, std::size_t length,
                                        void* data) = nullptr;
    void (*typefaceGetFamilyName)(Handle, Handle string) = nullptr;
    std::function<Style(Handle)> typefaceGetStyle;
    void (*typefaceRef)(Handle) = nullptr;
    void (*typefaceUnref)(Handle) = nullptr;

    std::function<Handle()> createPaint;
    std::function<void(Handle)> destroyPaint;
    std::function<void(Handle, Handle typeface)> paintSetTypeface; // the paint takes its own reference
    void (*paintSetAntiAlias)(Handle, bool) = nullptr;
    void (*paintSetColor)(Handle, uint32_t argb) = nullptr;
    void (*paintSetTextSize)(Handle, float) = nullptr;
    void (*paintSetTextAlign)(Handle, uint32_t) = nullptr;
    void (*paintSetVerticalText)(Handle, bool) = nullptr;
    void (*paintSetFakeBoldText)(Handle, bool) = nullptr;
    void (*paintSetTextSkewX)(Handle, float) = nullptr;
    void (*paintSetTextEncoding)(Handle, uint32_t) = nullptr;
    std::function<float(Handle, FontMetrics* out, float scale)> paintGetFontMetrics; // the line spacing
    int32_t (*paintTextToGlyphs)(Handle, const void* text, std::size_t bytes, uint16_t* glyphs) = nullptr;
    void (*paintGlyphsToUnichars)(Handle, const uint16_t* glyphs, int32_t count, int32_t* chars) = nullptr;
    // The advance; `bounds` may be null.
    std::function<float(Handle, const void* text, std::size_t bytes, Rect* bounds, float scale)>
        paintMeasureText;

    std::function<Handle(Handle bitmap)> createCanvas; // `refCntUnref` destroys it
    std::function<void(Handle, uint32_t argb)> canvasClear;
    void (*canvasDrawText)(Handle, const void* text, std::size_t bytes, float x, float y,
                           Handle paint) = nullptr;
    void (*refCntRef)(Handle) = nullptr;
    void (*refCntUnref)(Handle) = nullptr;

    uint32_t configA8 = 0;
    uint32_t configARGB8888 = 0;
    std::function<Handle()> createBitmap;
    std::function<void(Handle)> destroyBitmap;
    std::function<bool(Handle, int32_t config, int32_t width, int32_t height, uint32_t rowBytes, AlphaType)>
        bitmapSetConfig;
    void (*bitmapSetPixels)(Handle, void* pixels, Handle colorTable) = nullptr;

    std::function<Handle(const char* text)> createString;
    std::function<void(Handle)> destroyString;
    bool (*stringEquals)(Handle, const char*) = nullptr;
    char* (*stringWritableStr)(Handle) = nullptr;

    void (*graphicsGetVersion)(int32_t* major, int32_t* minor, int32_t* patch) = nullptr;
    // A font for the character, else `fallback`: the caller owns a reference to either. Older releases may
    // give null.
    std::function<Handle(uint32_t character, Harfbuzz::hb_script_t, Handle fallback, Style, FontVariant)>
        createTypefaceForScript;
};

// Throws unless every operation is found in some form. `version` is the platform's.
[[nodiscard]] SkiaInterface loadSkiaInterface(const SymbolLookup& lookup, uint32_t version);
// Loaded by the first call that does not throw.
[[nodiscard]] const SkiaInterface* getSkiaInterface();

} // namespace Mirath::UIEngine::Skia
