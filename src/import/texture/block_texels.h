#pragma once

// Where a decoder puts the 4 x 4 texels of one block: rows of four texels, one after the other.

#include <cstddef>
#include <cstdint>

namespace Mirath {

struct BlockTexels {
    static constexpr unsigned sideLength = 4;
    static constexpr std::size_t largestSize = sideLength * sideLength * 4; // bytes

    uint8_t* first = nullptr;
    std::size_t texelSize = 0; // bytes

    [[nodiscard]] uint8_t* at(unsigned column, unsigned row) const {
        return first + (row * sideLength + column) * texelSize;
    }
};

// The blocks of ETC and EAC are numbers of 64 bits, the highest byte first.
[[nodiscard]] constexpr uint64_t readBlock(const uint8_t* bytes) {
    uint64_t block = 0;
    for (int i = 0; i < 8; ++i)
        block = block << 8 | bytes[i];
    return block;
}

[[nodiscard]] constexpr int getField(uint64_t block, int lowestBit, int bitCount) {
    return static_cast<int>(block >> lowestBit & ((1U << bitCount) - 1));
}

} // namespace Mirath
