/*
 * Builds the PNG in memory and then writes it in one go. filterRows turns pixels into differences,
 * so that flat areas become runs of zeros, and RunCompressor shortens the runs. The Adler sum
 * covers the filtered rows before compression, while the CRC of a chunk covers its type and its
 * data as stored. A RunCompressor is good for one call of compress, which moves the output away
 * and may leave bits pending.
 */
#include "testing/png_writer.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <stdexcept>
#include <string>
#include <string_view>

namespace zel_testing {

namespace {

void appendBigEndian(std::string& bytes, uint32_t value) {
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += char(value >> shift);
}

uint32_t crc32(std::string_view bytes) {
    // Starts from all ones and is inverted at the end, as PNG demands; bits are taken lowest
    // first.
    uint32_t crc = ~0u;
    for (const char byte : bytes) {
        crc ^= uint8_t(byte);
        for (int bit = 0; bit < 8; ++bit)
            crc = crc & 1 ? crc >> 1 ^ 0xEDB88320u : crc >> 1;
    }
    return ~crc;
}

uint32_t adler32(std::string_view bytes) {
    uint32_t low = 1, high = 0;
    for (const char byte : bytes) {
        // The remainder at each step keeps both sums below 65536, so they fit the two halves of
        // the result.
        low = (low + uint8_t(byte)) % 65521;
        high = (high + low) % 65521;
    }
    return high << 16 | low;
}

void appendChunk(std::string& file, std::string_view type, std::string_view data) {
    // The length counts the data alone, without type and checksum.
    appendBigEndian(file, uint32_t(data.size()));
    std::string checked(type);
    checked += data;
    file += checked;
    appendBigEndian(file, crc32(checked));
}

// One block of the deflate format with its fixed codes, in which only runs of one byte are shortened.
class RunCompressor {
public:
    std::string compress(std::string_view bytes) {
        putBits(0b011, 3); // last block, fixed codes
        for (size_t i = 0; i < bytes.size();) {
            // The first byte of a run goes out as a literal, so that the repeats have something to
            // copy.
            putSymbol(uint8_t(bytes[i]));
            const size_t end = std::min(bytes.find_first_not_of(bytes[i], i), bytes.size());
            i = putRepeats(i + 1, end);
        }
        putSymbol(256); // end
        // Seven zero bits push out a partly filled last byte, and add none when nothing is
        // pending.
        putBits(0, 7);
        return std::move(output);
    }

private:
    static constexpr int length3 = 257;
    static constexpr int length258 = 285;

    // Lengths 3 to 10 and 258 are symbols without further bits. Answers where literals go on.
    size_t putRepeats(size_t begin, size_t end) {
        // A run of 270 bytes is one literal, a repeat of 258, one of 10, and a last literal,
        // because fewer than 3 bytes cannot be a repeat.
        while (end - begin >= 3) {
            const size_t length = end - begin >= 258 ? 258 : std::min<size_t>(end - begin, 10);
            putSymbol(length == 258 ? length258 : length3 + int(length) - 3);
            putBits(0, 5); // one byte back
            begin += length;
        }
        return begin;
    }

    void putSymbol(int symbol) {
        // The fixed code table of deflate: the end symbol 256 becomes seven zero bits, length 258
        // (symbol 285) becomes 0xC5 in 8 bits.
        if (symbol < 144)
            putCode(0x30 + symbol, 8);
        else if (symbol < 256)
            putCode(0x190 + symbol - 144, 9);
        else if (symbol < 280)
            putCode(symbol - 256, 7);
        else
            putCode(0xC0 + symbol - 280, 8);
    }

    // Codes begin with their highest bit, unlike everything else.
    void putCode(int code, int length) {
        while (length-- > 0)
            putBits(code >> length & 1, 1);
    }

    void putBits(uint32_t bits, int count) {
        // Fills bytes from the lowest bit; fewer than 8 bits stay pending between calls.
        pending |= bits << pendingCount;
        for (pendingCount += count; pendingCount >= 8; pendingCount -= 8, pending >>= 8)
            output += char(pending);
    }

    std::string output;
    uint32_t pending = 0;
    int pendingCount = 0;
};

// Each row as its difference to the row above, or to the pixel on the left where that gives more zeros.
std::string filterRows(const Picture& picture) {
    const size_t rowBytes = size_t(picture.width) * 4;
    const std::vector<uint8_t> nothing(rowBytes);
    std::string filtered;
    for (int y = 0; y < picture.height; ++y) {
        const uint8_t* row = picture.rgba.data() + y * rowBytes;
        const uint8_t* above = y ? row - rowBytes : nothing.data();
        std::string left, up;
        for (size_t i = 0; i < rowBytes; ++i) {
            // Differences wrap at 256, which the reader undoes: 10 after 250 is stored as 16.
            left += char(row[i] - (i < 4 ? 0 : row[i - 4]));
            up += char(row[i] - above[i]);
        }
        const bool useLeft = std::ranges::count(left, '\0') > std::ranges::count(up, '\0');
        // The filter type that PNG puts before each row: 1 is left, 2 is up. A tie goes to up.
        filtered += char(useLeft ? 1 : 2);
        filtered += useLeft ? left : up;
    }
    return filtered;
}

} // namespace

void writePng(const std::filesystem::path& file, const Picture& picture) {
    std::string header;
    appendBigEndian(header, uint32_t(picture.width));
    appendBigEndian(header, uint32_t(picture.height));
    header.append({8, 6, 0, 0, 0}); // 8 bits a channel, with alpha

    const std::string rows = filterRows(picture);
    std::string data = "\x78\x01" + RunCompressor().compress(rows);
    appendBigEndian(data, adler32(rows));

    std::string bytes = "\x89PNG\r\n\x1a\n";
    appendChunk(bytes, "IHDR", header);
    appendChunk(bytes, "IDAT", data);
    appendChunk(bytes, "IEND", {});

    if (file.has_parent_path())
        std::filesystem::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    stream << bytes;
    // Closing writes what is still buffered, so that the check below sees a failure there too.
    stream.close();
    if (!stream)
        throw std::runtime_error("Cannot write " + file.string());
}

} // namespace zel_testing
