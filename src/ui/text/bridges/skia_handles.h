#pragma once

// Owners of Skia's objects. A typeface may be shared between threads; a string or a paint stays on one.

#include "core/system/non_copyable.h"
#include "ui/text/bridges/skia_interface.h"

#include <span>
#include <string>
#include <vector>

namespace Mirath::UIEngine::Skia {

// One reference to a typeface, or null.
class SkiaTypeface {
public:
    SkiaTypeface() = default;
    explicit SkiaTypeface(SkiaInterface::Handle adopted) : typeface(adopted) {}
    SkiaTypeface(const SkiaTypeface& other);
    SkiaTypeface& operator=(const SkiaTypeface& other);
    virtual ~SkiaTypeface();

    [[nodiscard]] SkiaInterface::Handle get() const { return typeface; }
    explicit operator bool() const { return typeface != nullptr; }

    // 0, false and empty for null.
    [[nodiscard]] SkiaInterface::Style getStyle() const;
    [[nodiscard]] uint32_t getUniqueID() const;
    [[nodiscard]] bool hasColorBitmaps() const;
    [[nodiscard]] std::string getFamilyName() const;

    bool operator==(const SkiaTypeface& other) const { return getUniqueID() == other.getUniqueID(); }

private:
    SkiaInterface::Handle typeface = nullptr;
};

class SkiaString : private System::NonCopyable {
public:
    // `skia` is the table that created the string.
    explicit SkiaString(SkiaInterface::Handle adopted, const SkiaInterface& skia = *getSkiaInterface())
        : skia(skia), string(adopted) {}
    virtual ~SkiaString();

    [[nodiscard]] SkiaInterface::Handle get() const { return string; }
    [[nodiscard]] const char* c_str() const { return skia.stringWritableStr(string); }

private:
    const SkiaInterface& skia;
    const SkiaInterface::Handle string;
};

// A new paint, with what shaping and drawing ask of the typeface and size that it was last given.
class SkiaPaint : private System::NonCopyable {
public:
    SkiaPaint() : skia(*getSkiaInterface()), paint(skia.createPaint()) {}
    ~SkiaPaint() { skia.destroyPaint(paint); }

    [[nodiscard]] SkiaInterface::Handle get() const { return paint; }
    void setTypeface(const SkiaTypeface& typeface) { skia.paintSetTypeface(paint, typeface.get()); }
    void setTextSize(float size) { skia.paintSetTextSize(paint, size); }

    // 0 when the typeface has none.
    [[nodiscard]] uint16_t findGlyph(uint32_t codePoint);
    [[nodiscard]] std::vector<uint32_t> findCharacters(std::span<const uint16_t> glyphs) const;
    // Returns the advance; `bounds` may be null.
    float measureGlyph(uint16_t glyph, SkiaInterface::Rect* bounds);

private:
    const SkiaInterface& skia;
    const SkiaInterface::Handle paint;
};

} // namespace Mirath::UIEngine::Skia
