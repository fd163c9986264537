#pragma once

// Writes text into textures, from the outlines of a TrueType font.

#include "examples/cpp/painting.h"
#include "import/font/memory_buffer.h"
#include "import/font/ttf_font.h"

#include <string>

namespace demo {

// White letters, which stand `ascent` below the top of their picture.
struct Text {
    Texture texture;
    float width = 0;
    float height = 0;
    float ascent = 0;
};

class Lettering {
public:
    // Throws std::runtime_error when there is no such font.
    explicit Lettering(const std::string& file);

    // `size` is that of the font's em square, in pixels.
    [[nodiscard]] Text write(const std::string& text, float size);

private:
    [[nodiscard]] float getAdvance(uint32_t glyph);

    Mirath::Image::MemoryBuffer file;
    Mirath::Image::TtfFont font;
};

} // namespace demo
