#pragma once

// Turns a text into the glyphs that show it, in the fonts that have them. An atlas cache owns one, and one
// thread at a time uses it.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"
#include "ui/text/typefaces/typeface.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

// Glyphs of one font, from left to right. The three lists are equally long.
struct ShapedRun {
    System::SmartPtr<Typeface> typeface;
    std::vector<uint16_t> glyphs;
    std::vector<uint32_t> characters; // a code point that gives the glyph, or 0
    // In UTF-16 units of the whole text: where the glyph's characters begin; for private use, where they end.
    std::vector<uint32_t> clusters;
    bool rightToLeft = false; // never for private use
};

class TextShaper : private System::NonCopyable {
public:
    virtual ~TextShaper() = default;

    // Replaces `out` by the runs from left to right. Throws for a text that `decodeModifiedUtf8` refuses.
    virtual void shape(const std::string& text, const System::SmartPtr<Typeface>& typeface,
                       std::vector<ShapedRun>& out, float fontSize) = 0;
};

} // namespace Mirath::UIEngine
