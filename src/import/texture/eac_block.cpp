/*
 * Turns the 64 bits of an EAC block into 16 values of one channel, each stored as a byte in a
 * texel of the caller's tile. One template takes the block apart, and the three public functions
 * hand it a lambda that sets the range, rounding and sign. The tile's other channels keep what
 * they held, so calls for different channels can follow each other.
 */
#include "import/texture/eac_block.h"

#include <algorithm>

namespace Mirath {

namespace {

constexpr int MODIFIERS[16][8] = {
    {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
    {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
    {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
    {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
    {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
    {-3, -5, -7, -9, 2, 4, 6, 8},
};

// Gives `toByte` the base, the multiplier and the modifier of each texel.
template <typename ToByte>
void decode(const uint8_t* bytes, unsigned channel, const BlockTexels& texels, ToByte toByte) {
    const uint64_t block = readBlock(bytes);
    const int base = getField(block, 56, 8);
    const int multiplier = getField(block, 52, 4);
    const auto& modifiers = MODIFIERS[getField(block, 48, 4)];
    // Sixteen indexes of three bits fill bits 47 to 0, column by column: the first texel's starts
    // at bit 45, the last one's at bit 0.
    int lowestBit = 45;
    for (unsigned column = 0; column < BlockTexels::sideLength; ++column)
        for (unsigned row = 0; row < BlockTexels::sideLength; ++row, lowestBit -= 3) {
            const int modifier = modifiers[getField(block, lowestBit, 3)];
            texels.at(column, row)[channel] = static_cast<uint8_t>(toByte(base, multiplier, modifier));
        }
}

// Eleven bits leave room for a finer step than 1.
constexpr int getFineStep(int multiplier) {
    // The factor 8 matches the base, which is scaled by 8 as well. With multiplier 0, base 10 and
    // modifier 14 give 84 + 14 = 98, and 98 >> 3 is 12.
    return multiplier == 0 ? 1 : multiplier * 8;
}

} // namespace

void decodeEacAlpha(const uint8_t* block, unsigned channel, const BlockTexels& texels) {
    decode(block, channel, texels, [](int base, int multiplier, int modifier) {
        return std::clamp(base + modifier * multiplier, 0, 255);
    });
}

void decodeEac11(const uint8_t* block, unsigned channel, const BlockTexels& texels) {
    decode(block, channel, texels, [](int base, int multiplier, int modifier) {
        return std::clamp(base * 8 + 4 + modifier * getFineStep(multiplier), 0, 2047) >> 3;
    });
}

void decodeSignedEac11(const uint8_t* block, unsigned channel, const BlockTexels& texels) {
    decode(block, channel, texels, [](int base, int multiplier, int modifier) {
        // A base of -128 counts as -127, which keeps the range symmetric.
        const int signedBase = std::max<int>(static_cast<int8_t>(base), -127);
        // Division rounds towards zero, so -1023 becomes -127; a shift would give -128.
        return std::clamp(signedBase * 8 + modifier * getFineStep(multiplier), -1023, 1023) / 8;
    });
}

} // namespace Mirath
