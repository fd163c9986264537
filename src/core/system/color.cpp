/*
 * Converts colours between the packed word, floating-point vectors and hexadecimal text. The text
 * constructor parses digit by digit through parseDigit, which throws on a foreign symbol, while
 * the stream reader uses the stream's own hexadecimal input and reports failure through its state.
 * Text puts alpha last and the packed word puts it on top, so the conversions reorder the
 * channels.
 */
#include "core/system/color.h"

#include "core/math/saturate.h"
#include "core/system/image_exception.h"

#include <istream>
#include <ostream>

namespace Mirath::Image {

namespace {

// A full 1.0 needs its own case: 1.0 * 256 is 256, whose low byte is 0. Below it 0.5 gives 128,
// and 1.5 gives 384, which the cast cuts to 128.
unsigned char packChannel(float channel) {
    return channel == 1.0F ? 0xFF
                           : static_cast<unsigned char>(Math::saturate<std::uint32_t>(channel * 256.0F));
}

unsigned parseDigit(char digit) {
    if (digit >= '0' && digit <= '9')
        return digit - '0';
    if (digit >= 'A' && digit <= 'F')
        return digit - 'A' + 10;
    if (digit >= 'a' && digit <= 'f')
        return digit - 'a' + 10;
    throw Exception(0, std::string("Hexadecimal color value convertion error with symbol: '") + digit + "'");
}

unsigned char parseByte(const std::string& text, std::size_t position) {
    const unsigned high = parseDigit(text[position]);
    return static_cast<unsigned char>(high << 4 | parseDigit(text[position + 1]));
}

// Leaves a stream's number format as it was found, also when reading throws.
class FormatKeeper {
public:
    explicit FormatKeeper(std::ios_base& stream) : stream(stream), flags(stream.flags()) {}
    ~FormatKeeper() { stream.flags(flags); }
    FormatKeeper(const FormatKeeper&) = delete;
    FormatKeeper& operator=(const FormatKeeper&) = delete;

private:
    std::ios_base& stream;
    std::ios_base::fmtflags flags;
};

} // namespace

Color::Color(const Math::Vector4f& rgba)
    : Color(packChannel(rgba.w), packChannel(rgba.x), packChannel(rgba.y), packChannel(rgba.z)) {}

Color::Color(const std::string& text) {
    if (text.size() < 6 || text.size() > 8)
        throw Exception(0, "Hexadecimal color value convertion error: " + text);
    const unsigned char r = parseByte(text, 0);
    const unsigned char g = parseByte(text, 2);
    const unsigned char b = parseByte(text, 4);
    // Six digits carry no alpha and give an opaque colour: "102030" becomes 0xFF102030.
    const unsigned char a = text.size() == 8 ? parseByte(text, 6) : 0xFF;
    *this = Color(a, r, g, b);
}

Math::Vector4f Color::toVector4f() const {
    const auto channel = [this](unsigned shift) {
        return static_cast<float>(value >> shift & 0xFF) / 255.0F;
    };
    return {channel(16), channel(8), channel(0), channel(24)};
}

std::string Color::toHexString() const {
    std::string text = "#";
    // Starts at the top four bits, so leading zeros are kept and eight digits come out: opaque
    // red, 0xFFFF0000, gives "#ff0000ff".
    for (int shift = 28; shift >= 0; shift -= 4)
        text += "0123456789abcdef"[toRgba() >> shift & 0xF];
    return text;
}

std::ostream& operator<<(std::ostream& stream, const Color& color) {
    return stream << color.toHexString();
}

std::istream& operator>>(std::istream& stream, Color& color) {
    // Set first, so that each early return below leaves the transparent colour.
    color = Color::transparent;
    char mark = 0;
    if (!(stream >> mark))
        return stream;
    if (mark != '#') {
        stream.setstate(std::ios_base::failbit);
        return stream;
    }
    // std::hex stays set on a stream until changed; the keeper puts the flags back on leaving.
    const FormatKeeper keeper(stream);
    std::uint32_t rgba = 0;
    if (stream >> std::hex >> rgba)
        color = Color::fromRgba(rgba);
    return stream;
}

} // namespace Mirath::Image
