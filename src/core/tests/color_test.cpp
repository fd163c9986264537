/*
 * Pins down the forms of a Color: the packed word with alpha in the top byte and then red, green
 * and blue, the float vector, the hexadecimal text with alpha last, and the word with alpha in its
 * lowest byte.
 */
#include "core/system/color.h"
#include "core/system/image_exception.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <sstream>

namespace Mirath::Image {

TEST(Color, PacksEachChannelOnItsOwn) {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    // The expected bytes fit scaling by 256 and cutting off: 0.996 gives 254.98 and so 0xFE.
    // Exactly 1 stays 0xFF, while 1.5 gives 384, of which the low byte 0x80 remains.
    const struct {
        float channel;
        uint32_t byte;
    } cases[] = {{0, 0},       {0.5F, 0x80}, {0.996F, 0xFE}, {0.998F, 0xFF}, {1, 0xFF}, {1.0001F, 0},
                 {1.5F, 0x80}, {2, 0},       {-0.3F, 0},     {-infinity, 0}, {NAN, 0},  {infinity, 0xFF}};
    // Alpha varies while blue stays full, so a carry out of a channel or a mix-up of channels
    // would show in the word.
    for (const auto& [channel, byte] : cases)
        EXPECT_EQ(Color(Math::Vector4f(0, 0, 1, channel)).getValue(), byte << 24 | 0xFF) << channel;
    EXPECT_EQ(Color(Math::Vector4f(1, 0.5F, 0, 0.25F)), Color(0x40FF8000));
}

TEST(Color, EveryChannelValueSurvivesTheFloatForm) {
    for (uint32_t byte = 0; byte < 256; ++byte) {
        // Neighbouring channels get different values, so an exchange of two of them cannot go
        // unnoticed.
        const Color color(byte << 24 | (255 - byte) << 16 | byte << 8 | 7);
        EXPECT_EQ(Color(color.toVector4f()), color);
    }
}

TEST(Color, ReadsHexadecimalText) {
    // Six digits mean opaque. With eight, the last two are the alpha and move to the top; a lone
    // seventh digit is ignored.
    EXPECT_EQ(Color("FF8000"), Color(0xFFFF8000));
    EXPECT_EQ(Color("ff800080"), Color(0x80FF8000));
    EXPECT_EQ(Color("FF80001"), Color(0xFFFF8000));

    // Text that is accepted by mistake returns its colour, which then differs from the expected
    // message.
    const auto error = [](const char* text) {
        try {
            return Color(text).toHexString();
        } catch (const Exception& exception) {
            return exception.getAdditionalInformation();
        }
    };
    EXPECT_EQ(error("FF80"), "Hexadecimal color value convertion error: FF80");
    EXPECT_EQ(error("0G8000"), "Hexadecimal color value convertion error with symbol: 'G'");
}

TEST(Color, StreamsItsTextForm) {
    std::stringstream stream;
    // The 10 after the colour shows that writing leaves neither hexadecimal base nor filling
    // behind in the stream.
    stream << Color(0xFF0A0B0C) << ' ' << 10;
    EXPECT_EQ(stream.str(), "#0a0b0cff 10");

    Color color;
    int number = 0;
    stream >> color >> number;
    EXPECT_EQ(color, Color(0xFF0A0B0C));
    EXPECT_EQ(number, 10) << "the stream reads decimal numbers again";

    for (const char* bad : {"", "0a0b0cff", "#xyz"}) {
        std::istringstream input(bad);
        // Starts from white, so that the reset to transparent on failure is visible.
        color = Color::white;
        EXPECT_FALSE(input >> color) << bad;
        EXPECT_EQ(color, Color::transparent) << bad;
    }
}

TEST(Color, ConvertsPixelWords) {
    EXPECT_EQ(Color::fromRgba(0x11223344), Color(0x44112233));
    EXPECT_EQ(Color(0x44112233).toRgba(), 0x11223344U);
}

} // namespace Mirath::Image
