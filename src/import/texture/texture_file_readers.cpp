// The part of CompressedTextureFactory that reads the four kinds of files.

#include "import/texture/compressed_texture_factory.h"

#include "core/system/image_exception.h"
#include "import/texture/compressed_format.h"
#include "renderer/gl_loader/gl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <algorithm>
#include <array>
#include <bit>
#include <limits>

namespace Mirath {

namespace {

// With both sides at most 2^15, a picture has at most 2^30 pixels, and sums over its sides stay
// far from the limits of 32 bits.
constexpr uint32_t largestSide = 32768;
constexpr auto badHeader = "CompressedTextureFactory:: Corrupted texture file header";
constexpr auto badData = "CompressedTextureFactory:: Corrupted texture file";

// Streams of applications may call a read complete that ran past their end. They give a length below 0 when
// they know none.
bool holds(const System::Stream& stream, uint64_t position, uint64_t count) {
    // A length below 0 turns into a number above the largest int64_t, so a stream of unknown
    // length holds nothing. Comparing with the rest, not with position + count, avoids an
    // overflow: at length 100 and position 90, a count of 10 passes and 11 doesn't.
    const uint64_t length = stream.getLength();
    return length <= uint64_t(std::numeric_limits<int64_t>::max()) && position <= length &&
           count <= length - position;
}

bool readBytes(System::Stream& stream, uint64_t position, uint64_t count, void* destination) {
    // The length is checked first, because the read alone may report success past the end.
    return holds(stream, position, count) && System::readExactly(stream, position, count, destination);
}

// The numbers at the begin of a file, by their place in it.
class Header {
public:
    // Reads what follows the signature.
    Header(System::Stream& stream, uint64_t position, uint64_t end) {
        // Bytes land at the index they have in the file, so the getters take the offsets of the
        // file format. The signature's own bytes stay 0. `end` may be 128 at most, the size of the
        // array.
        if (!readBytes(stream, position, end - position, bytes.data() + position))
            throw Image::Exception(badHeader);
    }

    [[nodiscard]] uint32_t getByte(std::size_t place) const { return bytes[place]; }
    [[nodiscard]] uint32_t getBigEndian16(std::size_t place) const {
        return uint32_t(bytes[place]) << 8 | bytes[place + 1];
    }
    [[nodiscard]] uint32_t get24(std::size_t place) const { return getLittleEndian(place, 3); }
    [[nodiscard]] uint32_t get32(std::size_t place) const { return getLittleEndian(place, 4); }

private:
    [[nodiscard]] uint32_t getLittleEndian(std::size_t place, std::size_t size) const {
        // Goes from the last byte to the first, so the first ends up lowest: the bytes 0, 1, 0
        // give 256. The loop tests `size` before lowering it, which makes it the index of the byte
        // to add.
        uint32_t number = 0;
        while (size-- > 0)
            number = number << 8 | bytes[place + size];
        return number;
    }

    std::array<uint8_t, 128> bytes{};
};

// The first letter goes into the lowest byte, as Header::get32 reads it, so "DXT1" is 0x31545844.
// The fifth char is the terminating zero.
constexpr uint32_t makeFourCC(const char (&text)[5]) {
    return uint32_t(text[0]) | uint32_t(text[1]) << 8 | uint32_t(text[2]) << 16 | uint32_t(text[3]) << 24;
}

struct CodeOfFile {
    uint32_t inFile;
    uint32_t code;
};

// By the type number in the header. Numbers that have no entry, such as 2, are refused by
// findCode.
constexpr CodeOfFile pkmTypes[] = {
    {0, GL_ETC1_RGB8_OES},
    {1, GL_COMPRESSED_RGB8_ETC2},
    {3, GL_COMPRESSED_RGBA8_ETC2_EAC},
    {4, GL_COMPRESSED_RGB8_PUNCHTHROUGH_ALPHA1_ETC2},
    {5, GL_COMPRESSED_R11_EAC},
    {6, GL_COMPRESSED_RG11_EAC},
    {7, GL_COMPRESSED_SIGNED_R11_EAC},
    {8, GL_COMPRESSED_SIGNED_RG11_EAC},
};

constexpr CodeOfFile ddsCodes[] = {
    {makeFourCC("ATCA"), GL_ATC_RGBA_EXPLICIT_ALPHA_AMD},
    {makeFourCC("ATCI"), GL_ATC_RGBA_INTERPOLATED_ALPHA_AMD},
    {makeFourCC("ATC "), GL_ATC_RGB_AMD},
    {makeFourCC("DXT1"), GL_COMPRESSED_RGB_S3TC_DXT1_EXT},
    {makeFourCC("DXT3"), GL_COMPRESSED_RGBA_S3TC_DXT3_EXT},
    {makeFourCC("DXT5"), GL_COMPRESSED_RGBA_S3TC_DXT5_EXT},
    {makeFourCC("ETC "), GL_ETC1_RGB8_OES},
};

template <std::size_t count>
uint32_t findCode(const CodeOfFile (&codes)[count], uint32_t inFile, const char* refusal) {
    // Both tables are short, so a plain search will do. The refusal is the caller's, which lets
    // the message name the kind of file.
    for (const CodeOfFile& entry : codes)
        if (entry.inFile == inFile)
            return entry.code;
    throw Image::Exception(refusal);
}

uint32_t findAstcCode(BlockFootprint footprint) {
    const auto found = std::find(astcFootprints.begin(), astcFootprints.end(), footprint);
    if (found == astcFootprints.end())
        throw Image::Exception("CompressedTextureFactory:: Unsupported ASTC texture compression");
    // The index in the table is added to the code of 4x4, so the table has to keep the order of
    // the OpenGL constants; a changed order would give pictures a wrong footprint.
    return GL_COMPRESSED_RGBA_ASTC_4x4_KHR + uint32_t(found - astcFootprints.begin());
}

// Rounds down but stops at 1, as mipmaps do: 5, 2, 1, 1. A level of 8 by 2 is followed by 4 by 1
// and 2 by 1.
constexpr uint32_t halve(uint32_t side) {
    return std::max(side / 2, 1U);
}

// As many levels as the file claims, but none below a single pixel.
uint32_t limitLevelCount(uint32_t claimed, uint32_t width, uint32_t height) {
    // The bit width of the larger side counts the halvings down to 1: 256 by 64 allows 9 levels.
    // The inner limit of 1 covers a picture whose sides are 0, where the bit width is 0.
    return std::min<uint32_t>(claimed, std::max<uint32_t>(std::bit_width(std::max(width, height)), 1));
}

// A size of 5 becomes 8, and 8 stays 8.
constexpr uint64_t padToFour(uint64_t size) {
    return divideRoundUp(size, 4) * 4;
}

uint32_t readKtxLevelSize(System::Stream& stream, uint64_t position) {
    uint32_t size = 0; // little-endian, as this machine
    static_assert(std::endian::native == std::endian::little);
    if (!readBytes(stream, position, sizeof size, &size))
        throw Image::Exception(badData);
    return size;
}

} // namespace

// Handles what the file kinds share: it checks the sides, then asks the device, and only then runs
// `read`. `levels` should come in empty, since the decoding at the end replaces every entry, not
// just the new ones.
void CompressedTextureFactory::appendLevels(const Picture& picture, Levels& levels,
                                            const std::function<void()>& read) {
    if (picture.width > largestSide || picture.height > largestSide)
        throw Image::Exception(badHeader);
    const bool isSupported = isFormatSupported(picture.code);
    if (!isSupported && !canSoftwareDecompress(picture.code)) {
        // The placeholder stands for the whole file: `read` isn't run, so damaged data behind the
        // header goes unnoticed here. release() hands the buffer over to the smart pointer.
        levels.emplace_back(createUnsupportedBuffer(picture.code, picture.width, picture.height).release());
        return;
    }
    read();
    // Each level is replaced in its place, so the order from the largest down stays. The
    // compressed bytes are let go by the assignment.
    if (!isSupported)
        for (Buffer& level : levels)
            level = softwareDecompress(level);
}

CompressedTextureFactory::Buffer CompressedTextureFactory::readLevelData(System::Stream& stream,
                                                                         uint64_t position, uint64_t byteSize,
                                                                         uint32_t width, uint32_t height,
                                                                         uint32_t code) {
    if (!holds(stream, position, byteSize))
        throw Image::Exception(badData);
    // The buffer carries the compressed code along with the sides, which softwareDecompress later
    // relies on. `true` keeps formats of one and two channels as they are, because the data is
    // still compressed.
    const Buffer level(new EngineModel::GraphicBufferRawMemory(
        byteSize, width, height, getPixelSpace(code, true), getPixelFormat(code), code));
    // A stream can still deliver less than its length promised; then the half-filled level is
    // dropped by the exception.
    if (!System::readExactly(stream, position, byteSize, level->lock()))
        throw Image::Exception(badData);
    return level;
}

CompressedTextureFactory::Buffer
CompressedTextureFactory::readSingleLevel(System::Stream& stream, uint64_t position, const Picture& picture) {
    Levels levels;
    appendLevels(picture, levels, [&] {
        const auto [code, width, height] = picture;
        levels.push_back(
            readLevelData(stream, position, getDataSize(code, width, height), width, height, code));
    });
    // There is always a first level: either the placeholder or the one that the lambda adds, and
    // failures throw before this line.
    return levels.front();
}

CompressedTextureFactory::Buffer CompressedTextureFactory::readPkm(System::Stream& stream,
                                                                   uint64_t position) {
    constexpr uint64_t headerEnd = 16;
    const Header header(stream, position, headerEnd);
    // PKM stores its numbers with the high byte first, unlike the other three kinds. The type is
    // at 6.
    const uint32_t code = findCode(pkmTypes, header.getBigEndian16(6),
                                   "CompressedTextureFactory:: Unsupported PKM texture compression");
    // The sides at 12 and 14 are those of the picture itself, not rounded up to whole blocks;
    // getDataSize does the rounding.
    return readSingleLevel(stream, headerEnd, {code, header.getBigEndian16(12), header.getBigEndian16(14)});
}

CompressedTextureFactory::Buffer CompressedTextureFactory::readAstc(System::Stream& stream,
                                                                    uint64_t position) {
    constexpr uint64_t headerEnd = 16;
    const Header header(stream, position, headerEnd);
    // Byte 6 is the depth of a block and the number at 13 the depth of the picture. A picture
    // depth of 0 passes as flat, too.
    if (header.getByte(6) != 1 || header.get24(13) > 1)
        throw Image::Exception("CompressedTextureFactory:: Corrupted texture file (3d texture)");
    const uint32_t code = findAstcCode({uint8_t(header.getByte(4)), uint8_t(header.getByte(5))});
    // Sides of 24 bits can reach 16777215, so the limit in appendLevels matters here.
    return readSingleLevel(stream, headerEnd, {code, header.get24(7), header.get24(10)});
}

void CompressedTextureFactory::readDds(System::Stream& stream, uint64_t position, Levels& levels) {
    constexpr uint64_t headerEnd = 128;
    constexpr uint32_t pixelFormatSize = 32;
    const Header header(stream, position, headerEnd);
    // The header states the size of its pixel format part. Any other value means that the fields
    // behind it, such as the code at 84, can't be relied on.
    if (header.get32(76) != pixelFormatSize)
        throw Image::Exception(badHeader);
    const uint32_t fourCC = header.get32(84);
    // DX10 says that a further header follows, with the format in it. Refused by itself, before
    // the table is searched, to give a clearer message.
    if (fourCC == makeFourCC("DX10"))
        throw Image::Exception("CompressedTextureFactory:: Unsupported DDS texture format");
    const uint32_t code =
        findCode(ddsCodes, fourCC, "CompressedTextureFactory:: Unsupported DDS texture compression");

    // DDS stores the height before the width.
    uint32_t width = header.get32(16);
    uint32_t height = header.get32(12);
    // The sides are copied for appendLevels, while the lambda holds them by reference and shrinks
    // them from level to level. Nothing after this call may take them for the sides of level 0.
    appendLevels({code, width, height}, levels, [&] {
        uint64_t levelPosition = headerEnd;
        // The limit is computed once, from the sides of level 0, before the loop halves them.
        for (uint32_t left = limitLevelCount(header.get32(28), width, height); left > 0; --left) {
            const uint64_t size = getDataSize(code, width, height);
            levels.push_back(readLevelData(stream, levelPosition, size, width, height, code));
            // Levels follow each other without gaps or sizes of their own. A DXT1 picture of 8 by
            // 8 has 32 bytes at 128, then 8 bytes at 160 for 4 by 4 and 8 at 168 for 2 by 2.
            levelPosition += size;
            width = halve(width);
            height = halve(height);
        }
    });
}

void CompressedTextureFactory::readKtx(System::Stream& stream, uint64_t position, Levels& levels) {
    constexpr uint64_t headerEnd = 64;
    constexpr uint32_t endianness = 0x04030201;
    constexpr uint32_t cubeFaces = 6;
    const Header header(stream, position, headerEnd);
    // The number reads like this only if the file was written little-endian; files of the other
    // order are refused, not swapped.
    if (header.get32(12) != endianness)
        throw Image::Exception("CompressedTextureFactory:: Corrupted texture file (little endian)");
    // The type at 16 is 0 for compressed data, any other value means plain pixels.
    if (header.get32(16) != 0)
        throw Image::Exception("CompressedTextureFactory:: Corrupted texture file (uncompressed)");
    if (header.get32(48) != 0)
        throw Image::Exception("CompressedTextureFactory:: Corrupted texture file (array texture)");

    const uint32_t code = header.get32(28);
    // Stays empty for a code that the table lacks. Such a file still loads if the device lists the
    // code, because KTX states the size of each level itself.
    const std::optional<CompressedFormat> format = findCompressedFormat(code);
    // Of a cube map only the first face is read.
    const uint64_t faceCount = header.get32(52) == cubeFaces ? cubeFaces : 1;
    uint32_t width = header.get32(36);
    uint32_t height = header.get32(40);
    appendLevels({code, width, height}, levels, [&] {
        // The number at 60 is the length of the key and value data between the header and the
        // first level, which is skipped. The sum is made in 64 bits and can't wrap.
        uint64_t levelPosition = headerEnd + header.get32(60);
        for (uint32_t left = limitLevelCount(header.get32(56), width, height); left > 0; --left) {
            const uint32_t size = readKtxLevelSize(stream, levelPosition);
            // For a known format the stated size has to match the sides exactly. For others there
            // is nothing to compare with, and just the length of the stream limits it.
            if (format && size != format->getDataSize(width, height))
                throw Image::Exception(badData);
            levels.push_back(readLevelData(stream, levelPosition + sizeof size, size, width, height, code));
            // The size stated is that of one face. A cube map whose faces take 8 bytes moves on by
            // 4 + 6 * 8 = 52, which skips the five faces not read; padding to four bytes counts
            // for each face.
            levelPosition += sizeof size + faceCount * padToFour(size);
            width = halve(width);
            height = halve(height);
        }
    });
}

} // namespace Mirath
