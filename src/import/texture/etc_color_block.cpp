/*
 * Decodes a 64-bit block of ETC colours into a tile of 4 by 4 texels. Both entry points look at
 * one bit: in the plain format it chooses between two ways to store the base colours, in the
 * format with holes it tells whether texels may be transparent. Except in the planar mode, a block
 * becomes palettes of four finished texels, from which paint picks by a two-bit index. The planar
 * mode computes its texels from three colours instead. Colours are widened to eight bits before
 * any step is added to them.
 */
#include "import/texture/etc_color_block.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace Mirath {

namespace {

constexpr int channels = 3;
using Color = std::array<int, channels>;
using Texel = std::array<uint8_t, 4>;
using Palette = std::array<Texel, 4>; // by the two bits of a texel

constexpr unsigned hole = 2; // what these bits mean in a block with transparent texels
constexpr Texel transparent{};

// By the code word of a half block: the small and the large step away from its base colour.
constexpr int STEPS[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
// How far the paint colours of the T and H modes lie apart.
constexpr int distances[8] = {3, 6, 11, 16, 23, 32, 41, 64};

constexpr int differentialBit = 33; // "opaque" in the format with holes, which is always differential
constexpr int flipBit = 32;

// To eight bits, the upper bits repeated below.
constexpr int widen(int value, int bitCount) {
    // With 5 bits, 19 becomes 152 | 4 = 156. The repeated bits make the largest value 255 rather
    // than 248. One repeat fills the gap only from 4 bits upwards.
    const int high = value << (8 - bitCount);
    return high | high >> bitCount;
}

// The step is the same for the three channels, but each is clamped by itself. The alpha set here
// is cut off when paint copies texels of 3 bytes.
Texel makeTexel(const Color& color, int step = 0) {
    Texel texel{0, 0, 0, 255};
    for (int channel = 0; channel < channels; ++channel)
        texel[channel] = static_cast<uint8_t>(std::clamp(color[channel] + step, 0, 255));
    return texel;
}

Palette makePalette(const Color& base, int codeWord, bool hasHoles) {
    // The order follows the index bits, not the brightness. With holes, index 2 is taken by the
    // transparent texel, so the small step is given up and index 0 is the base itself: code word 0
    // yields base, base + 8, transparent, base - 8.
    const auto [small, large] = STEPS[codeWord];
    if (hasHoles)
        return {makeTexel(base), makeTexel(base, large), transparent, makeTexel(base, -large)};
    return {makeTexel(base, small), makeTexel(base, large), makeTexel(base, -small), makeTexel(base, -large)};
}

// The halves lie side by side, or one above the other in a flipped block.
void paint(uint64_t block, const Palette& firstHalf, const Palette& secondHalf, const BlockTexels& texels) {
    const bool isFlipped = getField(block, flipBit, 1);
    for (unsigned column = 0; column < BlockTexels::sideLength; ++column)
        for (unsigned row = 0; row < BlockTexels::sideLength; ++row) {
            // Indexes are stored by columns, their high bits 16 places above the low ones. The
            // texel in column 1, row 2 has place 6, so its index comes from bits 22 and 6.
            const int place = static_cast<int>(column * BlockTexels::sideLength + row);
            const int index = getField(block, 16 + place, 1) << 1 | getField(block, place, 1);
            const bool isSecond = (isFlipped ? row : column) >= BlockTexels::sideLength / 2;
            const Texel& texel = (isSecond ? secondHalf : firstHalf)[index];
            std::memcpy(texels.at(column, row), texel.data(), texels.texelSize);
        }
}

void paintHalves(uint64_t block, const Color& first, const Color& second, bool hasHoles,
                 const BlockTexels& texels) {
    // Individual and differential blocks keep their two code words in the same bits, so both modes
    // end here.
    paint(block, makePalette(first, getField(block, 37, 3), hasHoles),
          makePalette(second, getField(block, 34, 3), hasHoles), texels);
}

void decodeIndividual(uint64_t block, const BlockTexels& texels) {
    Color first;
    Color second;
    for (int channel = 0; channel < channels; ++channel) {
        // Each of the upper three bytes holds one channel: the first half's four bits above, the
        // second half's below.
        first[channel] = widen(getField(block, 60 - 8 * channel, 4), 4);
        second[channel] = widen(getField(block, 56 - 8 * channel, 4), 4);
    }
    paintHalves(block, first, second, false, texels);
}

void paintWhole(uint64_t block, Palette palette, bool hasHoles, const BlockTexels& texels) {
    // The palette is this function's own copy, so the entry can be overwritten. As both halves get
    // the same palette, it doesn't matter that paint takes bit 32 for the flip bit, though the T
    // and H modes keep a part of their distance there.
    if (hasHoles)
        palette[hole] = transparent;
    paint(block, palette, palette, texels);
}

Color widenFour(int red, int green, int blue) {
    return {widen(red, 4), widen(green, 4), widen(blue, 4)};
}

void decodeTMode(uint64_t block, bool hasHoles, const BlockTexels& texels) {
    // Red is split because bit 58 and bits 61 to 63 carry no colour: they only push the red sum
    // out of range, which selects this mode.
    const int red = getField(block, 59, 2) << 2 | getField(block, 56, 2);
    const Color lone = widenFour(red, getField(block, 52, 4), getField(block, 48, 4));
    const Color middle = widenFour(getField(block, 44, 4), getField(block, 40, 4), getField(block, 36, 4));
    // Bit 33 is left out, as the entry points read it. If bits 34 and 35 hold 2 and bit 32 holds
    // 1, the index is 5 and the distance 32.
    const int distance = distances[getField(block, 34, 2) << 1 | getField(block, 32, 1)];
    paintWhole(
        block,
        {makeTexel(lone), makeTexel(middle, distance), makeTexel(middle), makeTexel(middle, -distance)},
        hasHoles, texels);
}

void decodeHMode(uint64_t block, bool hasHoles, const BlockTexels& texels) {
    // Green and blue leave out bit 50 and bits 53 to 55, which push the green sum out of range to
    // select this mode.
    const int green = getField(block, 56, 3) << 1 | getField(block, 52, 1);
    const int blue = getField(block, 51, 1) << 3 | getField(block, 47, 3);
    const Color first = widenFour(getField(block, 59, 4), green, blue);
    const Color second = widenFour(getField(block, 43, 4), getField(block, 39, 4), getField(block, 35, 4));
    // The order of the colours carries the distance's last bit.
    const int lastBit = first >= second;
    // Arrays compare by red, then green, then blue, and equal colours count as 1. With bit 34 set,
    // bit 32 clear and the first colour larger, the index is 4 | 0 | 1 = 5 and the distance 32.
    const int distance = distances[getField(block, 34, 1) << 2 | getField(block, 32, 1) << 1 | lastBit];
    paintWhole(block,
               {makeTexel(first, distance), makeTexel(first, -distance), makeTexel(second, distance),
                makeTexel(second, -distance)},
               hasHoles, texels);
}

// The colours at the first texel and four texels to the right and below span a plane.
void decodePlanar(uint64_t block, const BlockTexels& texels) {
    // Green has seven bits, red and blue have six. The gaps between the pieces are bits that steer
    // the sums in decodeDifferential, and bit 33.
    const int green = getField(block, 56, 1) << 6 | getField(block, 49, 6);
    const int blue = getField(block, 48, 1) << 5 | getField(block, 43, 2) << 3 | getField(block, 39, 3);
    const int rightRed = getField(block, 34, 5) << 1 | getField(block, 32, 1);
    const Color origin{widen(getField(block, 57, 6), 6), widen(green, 7), widen(blue, 6)};
    const Color right{widen(rightRed, 6), widen(getField(block, 25, 7), 7), widen(getField(block, 19, 6), 6)};
    const Color below{widen(getField(block, 13, 6), 6), widen(getField(block, 6, 7), 7),
                      widen(getField(block, 0, 6), 6)};
    for (int row = 0; row < int(BlockTexels::sideLength); ++row)
        for (int column = 0; column < int(BlockTexels::sideLength); ++column) {
            // Adding 2 before the shift rounds the quarter. From 0 at the origin to 255 at the
            // right, column 1 gets (255 + 2) >> 2 = 64. Towards the lower right the plane can
            // leave 0 to 255, which makeTexel clamps.
            Color color;
            for (int i = 0; i < channels; ++i)
                color[i] =
                    (column * (right[i] - origin[i]) + row * (below[i] - origin[i]) + 4 * origin[i] + 2) >> 2;
            std::memcpy(texels.at(column, row), makeTexel(color).data(), texels.texelSize);
        }
}

// ETC2 hides its further modes in the colour differences that leave the range of five bits.
void decodeDifferential(uint64_t block, bool hasHoles, const BlockTexels& texels) {
    Color first;
    Color second;
    // The order of the channels matters: the first sum out of range decides the mode. A red base
    // of 30 with a difference of 3 gives 33 and thus the T mode, whatever green and blue hold.
    for (int channel = 0; channel < channels; ++channel) {
        const int base = getField(block, 59 - 8 * channel, 5);
        // Reads three bits as two's complement: 7 gives 3 - 4 = -1, and 4 gives 0 - 4 = -4.
        const int difference = (getField(block, 56 - 8 * channel, 3) ^ 4) - 4; // signed
        const int sum = base + difference;
        if (sum < 0 || sum > 31) {
            if (channel == 0)
                return decodeTMode(block, hasHoles, texels);
            if (channel == 1)
                return decodeHMode(block, hasHoles, texels);
            // Planar blocks have no indexes that could mark a hole, so they are opaque in both
            // formats.
            return decodePlanar(block, texels);
        }
        first[channel] = widen(base, 5);
        second[channel] = widen(sum, 5);
    }
    paintHalves(block, first, second, hasHoles, texels);
}

} // namespace

void decodeEtcColors(const uint8_t* bytes, const BlockTexels& texels) {
    const uint64_t block = readBlock(bytes);
    if (getField(block, differentialBit, 1))
        decodeDifferential(block, false, texels);
    else
        decodeIndividual(block, texels);
}

void decodeEtcColorsWithHoles(const uint8_t* bytes, const BlockTexels& texels) {
    const uint64_t block = readBlock(bytes);
    // This format has no individual mode; a clear bit means that index 2 is a hole.
    decodeDifferential(block, !getField(block, differentialBit, 1), texels);
}

} // namespace Mirath
