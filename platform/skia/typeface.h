#pragma once

// One font file, read by FreeType. Counted, and shared by threads: a lock guards each use of the face.

#include "platform/skia/ref_counted.h"

#include <cstddef>
#include <freetype/freetype.h>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace platform::skia {

struct FontStyle {
    uint16_t weight = 400;
    uint8_t width = 5;
    uint8_t slant = 0;

    [[nodiscard]] bool isBold() const { return weight >= 600; }
};

// What callers read at fixed places. The weak count is 1 for all strong owners together.
struct TypefaceHead : RefCounted {
    std::atomic<int32_t> weakCount = 1;
    uint32_t id = 0;
    FontStyle style;
};

class Typeface final : public TypefaceHead {
public:
    // The face, for the length of a scope.
    struct LockedFace {
        std::unique_lock<std::mutex> lock;
        FT_Face face;

        FT_Face operator->() const { return face; }
    };

    // Both give null for what is no font. An installed file is mapped; any other may change, and is copied.
    [[nodiscard]] static Ref<Typeface> openInstalled(const std::string& path);
    [[nodiscard]] static Ref<Typeface> readFile(const std::string& path);
    ~Typeface() override;

    [[nodiscard]] LockedFace lockFace() const { return {std::unique_lock(mutex), face}; }

    [[nodiscard]] std::string getFamilyName() const;
    // 0 for a character that the font lacks.
    [[nodiscard]] uint16_t getGlyph(uint32_t character) const;
    // 32 for the glyph of the space; otherwise the glyph's lowest code point, or 0.
    [[nodiscard]] uint32_t getCharacter(uint16_t glyph) const;

    [[nodiscard]] std::vector<uint32_t> getTableTags() const;
    [[nodiscard]] std::size_t getTableSize(uint32_t tag) const;
    // Returns how many bytes there are; `data` may be null.
    std::size_t getTableData(uint32_t tag, std::size_t offset, std::size_t length, void* data) const;

private:
    Typeface() = default;
    [[nodiscard]] bool open(const FT_Open_Args& source);

    std::vector<FT_Byte> file;
    FT_Library library = nullptr; // its own, so that faces share nothing that would need another lock
    FT_Face face = nullptr;
    // A device's text fonts leave emoji to the colour font. Ours have outlines for some, which would win.
    bool withoutEmoji = false;
    mutable std::mutex mutex;
    mutable std::vector<uint32_t> characters; // by glyph; filled when first asked
};

} // namespace platform::skia
