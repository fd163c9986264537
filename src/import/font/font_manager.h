#pragma once

// The fonts that the application has loaded, each under a name of its choice, and the outlines of their
// glyphs. Any thread may load and ask.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"
#include "core/system/stream.h"
#include "import/font/ttf_font.h"

#include <cstdint>
#include <set>
#include <string>
#include <vector>

namespace Mirath::Image {

class FontManager : private System::NonCopyable {
public:
    virtual ~FontManager() = default;
};

class FontLoadedListener {
public:
    virtual ~FontLoadedListener() = default;
    // On the thread that has loaded the font.
    virtual void onFontLoaded() = 0;
};

class IFontManagerTtf : public FontManager {
public:
    // True when a font of that name is loaded now; the first one stays. Names are compared byte for byte.
    virtual bool loadFont(const System::SmartPtr<System::Stream>& stream, const std::string& name) = 0;
    // Not owned; it must live as long as fonts are loaded.
    virtual void setFontLoadedListener(FontLoadedListener* listener) = 0;
    [[nodiscard]] virtual bool isFontLoaded(const std::string& name) = 0;
    [[nodiscard]] virtual bool containsFont(const std::string& name) = 0;
    // Always {"unknown"}.
    [[nodiscard]] virtual const std::set<std::string>& getFontNames() = 0;
    // Null when there is none. Valid while the manager lives.
    [[nodiscard]] virtual const TtfFont* findFont(const std::string& name) = 0;
    // The character's glyph as the font describes it, followed by the glyphs that it is composed of, if any.
    // A component may be composite again. Empty when there is no such font.
    [[nodiscard]] virtual System::SmartPtr<std::vector<TtfGlyph>> getGlyphOutline(const std::string& name,
                                                                                  uint32_t code) = 0;
    // The simple glyphs that together draw the character, each in its place: what to draw a character from.
    [[nodiscard]] virtual System::SmartPtr<std::vector<TtfGlyph>>
    getFlattenedGlyphOutline(const std::string& name, uint32_t code) = 0;
};

} // namespace Mirath::Image
