#pragma once

// Holds TrueType fonts in memory. A font is read without the lock and never changes afterwards; the lock
// guards the map alone.

#include "core/runtime/fast_mutex.h"
#include "import/font/font_manager.h"
#include "import/font/memory_buffer.h"

#include <atomic>
#include <map>

namespace Mirath::Image {

class FontManagerTtf : public IFontManagerTtf {
public:
    static constexpr uint32_t notCovered = 0xFFFFFFFF;

    bool loadFont(const System::SmartPtr<System::Stream>& stream, const std::string& name) override;
    void setFontLoadedListener(FontLoadedListener* newListener) override { listener = newListener; }
    [[nodiscard]] bool isFontLoaded(const std::string& name) override;
    [[nodiscard]] bool containsFont(const std::string& name) override { return isFontLoaded(name); }
    [[nodiscard]] const std::set<std::string>& getFontNames() override;
    [[nodiscard]] const TtfFont* findFont(const std::string& name) override;
    [[nodiscard]] System::SmartPtr<std::vector<TtfGlyph>> getGlyphOutline(const std::string& name,
                                                                          uint32_t code) override;
    [[nodiscard]] System::SmartPtr<std::vector<TtfGlyph>> getFlattenedGlyphOutline(const std::string& name,
                                                                                   uint32_t code) override;

    // False for bytes that are no TrueType font.
    [[nodiscard]] static bool readFont(MemoryBuffer& buffer, TtfFont& font);
    [[nodiscard]] static bool readFontFile(const std::string& path, TtfFont& font);
    [[nodiscard]] static bool readFontData(const void* bytes, size_t size, TtfFont& font);

    // The glyph that one table of the font gives, or `notCovered`.
    [[nodiscard]] static uint32_t glyphIndexFormat0(const TtfFont& font, uint32_t code);
    [[nodiscard]] static uint32_t glyphIndexFormat4(const TtfFont& font, uint32_t code);
    [[nodiscard]] static uint32_t glyphIndexFormat12(const TtfFont& font, uint32_t code);
    // Asks the tables in turn. 0, the glyph for missing characters, when none covers the code.
    [[nodiscard]] static uint32_t findGlyphIndex(const TtfFont& font, uint32_t code);
    // Empty when the font has no glyphs.
    [[nodiscard]] static TtfGlyph findGlyph(const TtfFont& font, uint32_t code);

private:
    Runtime::FastMutex mutex;
    std::map<std::string, TtfFont> fonts; // none is ever removed
    std::atomic<FontLoadedListener*> listener = nullptr;
};

} // namespace Mirath::Image
