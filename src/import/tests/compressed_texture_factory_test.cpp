/*
 * Checks how block-compressed textures are read from PKM, ASTC, DDS and KTX files or Java bitmaps,
 * and how they are decoded in software when the driver lacks their format. Most inputs are built
 * in memory by small writers whose arguments can describe a sound file or a broken one; a few
 * fixtures come from other tools. The bytes go through load() to the factory, and the resulting
 * levels are compared as sizes and codes, or as float pixels against the driver's own decoding.
 * Device and RootLog change settings of the whole process and put them back when their scope ends,
 * so their lifetimes decide what the factory sees.
 */
#include "import/texture/compressed_texture_factory.h"

#include "core/logging/appender_android.h"
#include "core/logging/logging.h"
#include "core/system/image_exception.h"
#include "import/tests/driver_texture.h"
#include "import/texture/astc_decoder.h"
#include "platform/egl/driver_settings.h"
#include "platform/log/log_capture.h"
#include "renderer/context/graphics_engine_manager.h"
#include "renderer/gl_loader/gl.h"
#include "scene_model/codes.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "testing/engine/memory_stream.h"
#include "testing/engine/refusal.h"
#include "testing/java_vm.h"

#include <cmath>
#include <cstring>
#include <ctime>
#include <fstream>
#include <iterator>
#include <random>

namespace Mirath {
namespace {

using EngineModel::GraphicBufferRawMemory;
using Image::ColorConfig;
using System::refusalOf;
using Bytes = std::vector<uint8_t>;
using Factory = CompressedTextureFactory;

// Both ends are included, so the first and the last constant of a run of consecutive format codes
// give the whole run. The set is empty if last lies below first.
std::set<int32_t> makeCodes(int32_t first, int32_t last) {
    std::set<int32_t> codes;
    for (int32_t code = first; code <= last; ++code)
        codes.insert(code);
    return codes;
}

// Given to Device as the missing formats, this makes the factory decode in software or fall back
// to a placeholder. The four ranges cover ETC2 with EAC, S3TC, and ASTC in its linear and sRGB
// forms; ETC1 has a code of its own far from them.
std::set<int32_t> everyFormat() {
    std::set<int32_t> codes = makeCodes(GL_COMPRESSED_R11_EAC, GL_COMPRESSED_SRGB8_ALPHA8_ETC2_EAC);
    codes.merge(makeCodes(GL_COMPRESSED_RGB_S3TC_DXT1_EXT, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT));
    codes.merge(makeCodes(GL_COMPRESSED_RGBA_ASTC_4x4_KHR, GL_COMPRESSED_RGBA_ASTC_12x12_KHR));
    codes.merge(
        makeCodes(GL_COMPRESSED_SRGB8_ALPHA8_ASTC_4x4_KHR, GL_COMPRESSED_SRGB8_ALPHA8_ASTC_12x12_KHR));
    codes.insert(GL_ETC1_RGB8_OES);
    return codes;
}

// What the engine finds out about the device while this lives.
class Device {
public:
    explicit Device(const std::set<int32_t>& missingFormats = {}, bool hasRg = true) {
        platform::DriverSettings settings;
        settings.missingTextureFormats = missingFormats;
        // Hiding this extension takes away textures of one or two channels, so R and RG pictures
        // have to be decoded to RGB instead.
        if (!hasRg)
            settings.missing = {"GL_EXT_texture_rg"};
        apply(settings);
    }
    // Returns to the default settings, not to those in force before, so two of these must not
    // overlap.
    ~Device() { apply({}); }
    // A copy would reset the settings at its own end while the first object still counts on them.
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

private:
    // The settings come first and the manager goes after them: what it had learned about the
    // device goes with it, and the next question finds the new settings.
    static void apply(const platform::DriverSettings& settings) {
        platform::setDriverSettings(settings);
        GraphicsEngine::GraphicsEngineManager::destroy();
    }
};

// Sends the root module's messages to the Android log and captures that log, so that a test can
// ask whether a text was written. Debug output is switched on for the same time, and the
// destructor undoes both.
class RootLog {
public:
    RootLog() {
        Logging::Logging::setDebugInfoEnabled(true);
        getRoot().setAppenders({System::SmartPtr<Logging::Appender>(new Logging::AppenderAndroid)});
    }
    ~RootLog() {
        getRoot().setAppenders({});
        Logging::Logging::setDebugInfoEnabled(false);
    }
    RootLog(const RootLog&) = delete;
    RootLog& operator=(const RootLog&) = delete;

    [[nodiscard]] bool holds(const std::string& text) const { return capture.countWith(text) != 0; }

private:
    static Logging::Module& getRoot() { return Logging::Logging::getInstance().getRootModule(); }
    // As a member it starts before the constructor's body adds the appender and ends after the
    // destructor's body has removed it, so it spans the whole time in which messages arrive.
    const platform::LogCapture capture;
};

// Copies getSize() bytes from the locked start, so the result can be compared without regard to
// the buffer's lifetime.
Bytes bytesOf(EngineModel::GraphicBuffer& buffer) {
    const auto* const first = static_cast<const uint8_t*>(buffer.lock());
    return {first, first + buffer.getSize()};
}

std::vector<FloatPixel> decodeWithDriver(EngineModel::GraphicBuffer& level) {
    // The prefix is needed: the function declared here hides the one from the header, which takes
    // the plain values.
    return Mirath::decodeWithDriver(level.getCompressedType(), int(level.getWidth()), int(level.getHeight()),
                                    level.lock(), level.getSize());
}

// Decoded pixels as shaders see them: missing colours are 0, a missing alpha is 1.
std::vector<FloatPixel> toFloats(EngineModel::GraphicBuffer& pixels) {
    const Bytes bytes = bytesOf(pixels);
    const std::size_t channels = ColorConfig::getComponentsCount(pixels.getSpace());
    // Starting from {0, 0, 0, 1} leaves the right value wherever the buffer has no channel. An RG
    // pixel, for instance, overwrites the first two numbers and keeps blue 0 and alpha 1. Rows
    // must follow each other without padding, since pixels are counted from the byte index alone.
    std::vector<FloatPixel> result(bytes.size() / channels, {0, 0, 0, 1});
    // Signed bytes are scaled by 127, so 0x81, which is -127, becomes -1; unsigned ones are scaled
    // by 255.
    for (std::size_t i = 0; i < bytes.size(); ++i)
        result[i / channels][i % channels] = pixels.getFormat() == ColorConfig::SignedByte
                                                 ? float(int8_t(bytes[i])) / 127
                                                 : float(bytes[i]) / 255;
    return result;
}

// The largest gap in a single channel of a single pixel. Lists of different length fail the test,
// but the loop stops at the shorter one and reads nothing beyond it.
float findLargestDifference(const std::vector<FloatPixel>& a, const std::vector<FloatPixel>& b) {
    EXPECT_EQ(a.size(), b.size());
    float largest = 0;
    for (std::size_t i = 0; i < std::min(a.size(), b.size()); ++i)
        for (std::size_t channel = 0; channel < 4; ++channel)
            largest = std::max(largest, std::abs(a[i][channel] - b[i][channel]));
    return largest;
}

// Files

void append(Bytes& file, uint64_t number, std::size_t size) {
    // Lowest byte first: 124 with size 4 becomes 7C 00 00 00. The shift is 8 * i bits, so size may
    // be at most 8.
    for (std::size_t i = 0; i < size; ++i)
        file.push_back(uint8_t(number >> 8 * i));
}

// The closing zero of the text is left out, because the file formats store these marks without it.
void append(Bytes& file, const char* text) {
    file.insert(file.end(), text, text + std::strlen(text));
}

// Builds a header of 16 bytes and dataSize bytes of filler. The size is independent of the sides,
// so a test can ask for too little data.
Bytes makePkm(unsigned type, unsigned width, unsigned height, std::size_t dataSize) {
    Bytes file{'P', 'K', 'M', ' ', '2', '0', 0, uint8_t(type), 0, 0, 0, 0};
    // PKM stores its sides with the high byte first, unlike the other formats here: 13 becomes 00
    // 0D.
    for (const unsigned side : {width, height})
        file.insert(file.end(), {uint8_t(side >> 8), uint8_t(side)});
    file.resize(file.size() + dataSize, 0x5A);
    return file;
}

// The header has 16 bytes: the mark, three bytes for the block's sides, and three bytes for each
// side of the picture, low byte first. A depth other than 1 describes a 3D texture.
Bytes makeAstc(unsigned blockWidth, unsigned blockHeight, unsigned width, unsigned height,
               std::size_t dataSize, unsigned depth = 1) {
    Bytes file{0x13, 0xAB, 0xA1, 0x5C, uint8_t(blockWidth), uint8_t(blockHeight), 1};
    for (const unsigned side : {width, height, depth})
        append(file, side, 3);
    file.resize(file.size() + dataSize, 0x5A);
    return file;
}

Bytes makeDds(const char* fourCC, uint32_t width, uint32_t height, uint32_t levelCount,
              std::size_t dataSize) {
    Bytes file;
    append(file, "DDS ");
    for (const uint32_t number : {124U, 0U, height, width, 0U, 0U, levelCount})
        append(file, number, 4);
    // The pixel format begins at byte 76 with its own size, 32, then the flag 4 that announces a
    // four-character code, then that code at byte 84.
    file.resize(76);
    append(file, 32, 4);
    append(file, 4, 4);
    append(file, fourCC);
    // The header ends at byte 128. The filler also covers what is left of it behind the code, from
    // byte 88 on.
    file.resize(128 + dataSize, 0x5A);
    return file;
}

// A KTX file whose fields a test overrides by name, one wrong value at a time. The defaults alone
// describe a sound picture with three levels.
struct Ktx {
    uint32_t code = GL_COMPRESSED_RGB8_ETC2;
    uint32_t width = 16;
    uint32_t height = 8;
    // Bytes of one face per level. For ETC2 with 8 bytes per block of 4x4 pixels, 16x8 has 4 * 2
    // blocks and 64 bytes, 8x4 has 16, and 4x2 still fills one block of 8.
    std::vector<uint32_t> levelSizes{64, 16, 8};
    uint32_t faceCount = 1;
    // Length of the metadata between the header and the first level. It need not be a multiple of
    // four.
    uint32_t keyValueSize = 0;
    uint32_t endianness = 0x04030201;
    uint32_t type = 0;
    uint32_t arraySize = 0;

    // Each face is filled with its number.
    [[nodiscard]] Bytes write() const {
        Bytes file;
        append(file, "\xABKTX 11\xBB\r\n\x1A\n");
        // With the 12 bytes of the mark these 13 numbers make up the 64 bytes of the header, so
        // their order must stay as it is.
        for (const uint32_t number : {endianness, type, 1U, 0U, code, 0U, width, height, 0U, arraySize,
                                      faceCount, uint32_t(levelSizes.size()), keyValueSize})
            append(file, number, 4);
        file.resize(file.size() + keyValueSize, 0xEE);
        for (const uint32_t size : levelSizes) {
            append(file, size, 4);
            for (uint32_t face = 1; face <= faceCount; ++face) {
                file.resize(file.size() + size, uint8_t(face));
                // Pads with zeros to a multiple of four, counted from the end of the metadata.
                // With 5 bytes of metadata a first level of 64 bytes ends at 137; 137 - 5 is 132,
                // so nothing is added, whereas counting from the start of the file would add three
                // bytes and shift the next level.
                file.resize((file.size() - keyValueSize + 3) / 4 * 4 + keyValueSize);
            }
        }
        return file;
    }
};

// The stream ends with this call while the levels live on, so the loader has to have read all it
// needs by then.
Factory::Levels load(const Bytes& file) {
    MemoryStream stream(file);
    return Factory::loadLevels(stream);
}

// A file that cannot be opened fails the test and gives no bytes, but the caller goes on.
Bytes readFixture(const std::string& name) {
    std::ifstream file(ZEL_TEXTURE_FOLDER "/" + name, std::ios::binary);
    EXPECT_TRUE(file) << name;
    return {std::istreambuf_iterator<char>(file), {}};
}

// Decoding

Bytes makeRandomBlocks(uint32_t code, std::size_t size) {
    // The format's code is the seed, so a format gets the same blocks in each run and a failure
    // can be repeated.
    std::mt19937 random(code);
    Bytes blocks(size);
    // std::ref matters: std::generate takes its function by value, and a copied generator would
    // leave this one at its start, so the redraws below would repeat the same numbers.
    std::generate(blocks.begin(), blocks.end(), std::ref(random));
    // ETC1 has no colour differences that leave the range of five bits.
    const auto leavesRange = [](uint8_t channel) {
        // The upper five bits are a colour and the lower three a signed difference, which the
        // exclusive or turns into -4 to 3. 0xFB gives 31 + 3 = 34 and 0x07 gives 0 - 1 = -1, and
        // both leave the range.
        const int sum = (channel >> 3) + ((channel & 7) ^ 4) - 4;
        return sum < 0 || sum > 31;
    };
    // The first three bytes of a block of eight hold the colours. They are redrawn until they fit,
    // whether or not the block turns out to use differences.
    if (code == GL_ETC1_RGB8_OES)
        for (std::size_t block = 0; block < size; block += 8)
            for (std::size_t channel = block; channel < block + 3; ++channel)
                while (leavesRange(blocks[channel]))
                    blocks[channel] = uint8_t(random());
    // Chance hardly makes this one: a block in H mode whose two colours are equal.
    constexpr uint8_t equalColors[] = {0x44, 0x0C, 0x44, 0x42};
    // Replaces the first four bytes of the first block; the four bytes behind them, which choose
    // the colours of the pixels, stay random.
    if (code == GL_COMPRESSED_RGB8_ETC2)
        std::ranges::copy(equalColors, blocks.begin());
    return blocks;
}

// Gives the same random blocks to the software decoder and to the driver and compares the pixels,
// once with and once without textures of one or two channels.
TEST(CompressedTextureFactory, DecodesRandomBlocksAsTheDriverDoes) {
    const struct {
        uint32_t code;
        const char* label;
        uint32_t space, spaceWithoutRg;
        // The ETC colours must match exactly. EAC has 11 bits per channel, which the decoder
        // rounds to a byte, so it may be off by one step: 1/255, or 1/127 for signed values.
        float tolerance;
    } CASES[] = {
        {GL_ETC1_RGB8_OES, "RGB", ColorConfig::RGB, ColorConfig::RGB, 0},
        {GL_COMPRESSED_RGB8_ETC2, "RGB", ColorConfig::RGB, ColorConfig::RGB, 0},
        {GL_COMPRESSED_RGB8_PUNCHTHROUGH_ALPHA1_ETC2, "RGBA", ColorConfig::RGBA, ColorConfig::RGBA, 0},
        {GL_COMPRESSED_RGBA8_ETC2_EAC, "RGBA", ColorConfig::RGBA, ColorConfig::RGBA, 0},
        {GL_COMPRESSED_R11_EAC, "R", ColorConfig::R, ColorConfig::RGB, 1 / 255.F},
        {GL_COMPRESSED_RG11_EAC, "RG", ColorConfig::RG, ColorConfig::RGB, 1 / 255.F},
        {GL_COMPRESSED_SIGNED_R11_EAC, "R Signed", ColorConfig::R, ColorConfig::RGB, 1 / 127.F},
        {GL_COMPRESSED_SIGNED_RG11_EAC, "RG Signed", ColorConfig::RG, ColorConfig::RGB, 1 / 127.F},
    };
    // 127 by 126 pixels take 32 by 32 blocks, which cover 128 by 128; one column and two rows of
    // the last blocks must be cut off.
    constexpr uint32_t pictureWidth = 127; // the last blocks reach over the edges
    constexpr uint32_t pictureHeight = 126;
    const RootLog log;
    for (const auto& expected : CASES) {
        const Bytes blocks =
            makeRandomBlocks(expected.code, Factory::getDataSize(expected.code, pictureWidth, pictureHeight));
        const Factory::Buffer level(new GraphicBufferRawMemory(
            blocks.size(), pictureWidth, pictureHeight, expected.space, ColorConfig::Byte, expected.code));
        std::copy(blocks.begin(), blocks.end(), static_cast<uint8_t*>(level->lock()));
        // The reference is drawn once per format and serves both rounds below.
        const std::vector<FloatPixel> byDriver = decodeWithDriver(*level);
        for (const bool hasRg : {true, false}) {
            // No format is missing here, but softwareDecompress is called directly and decodes all
            // the same.
            const Device device({}, hasRg);
            const Factory::Buffer decoded = Factory::softwareDecompress(level);
            EXPECT_EQ(decoded->getCompressedType(), 0U);
            EXPECT_EQ(decoded->getSpace(), hasRg ? expected.space : expected.spaceWithoutRg);
            // The small addition absorbs rounding in the float arithmetic, so that a tolerance of
            // 0 still means equal bytes.
            EXPECT_LE(findLargestDifference(toFloats(*decoded), byDriver), expected.tolerance + 1e-6F)
                << std::hex << expected.code << " with RG: " << hasRg;
            // The label names the layout with RG, so the message is looked for in that round
            // alone.
            if (hasRg) {
                EXPECT_TRUE(log.holds("CompressedTextureFactory: Software decompress from ETC to " +
                                      std::string(expected.label) + " buffer"));
            }
        }
    }
}

// The picture from which ImageMagick and astcenc made the fixtures.
std::vector<FloatPixel> drawGradient() {
    // 32 by 16 pixels: red rises by 8 per column while blue falls by as much, green stays at 128,
    // and alpha falls by 10 per row. The last pixel is 248, 128, 7, 105 in steps of 1/255.
    std::vector<FloatPixel> pixels;
    for (int row = 0; row < 16; ++row)
        for (int column = 0; column < 32; ++column)
            pixels.push_back({float(8 * column) / 255, 128 / 255.F, 1 - float(8 * column) / 255,
                              1 - float(10 * row) / 255});
    return pixels;
}

// The average comes as a list of one pixel, so that findLargestDifference can compare it. That
// allows levels of different sizes to be checked against the full picture.
std::vector<FloatPixel> findAverage(const std::vector<FloatPixel>& pixels) {
    FloatPixel sum{};
    for (const FloatPixel& pixel : pixels)
        for (std::size_t channel = 0; channel < 4; ++channel)
            sum[channel] += pixel[channel] / float(pixels.size());
    return {sum};
}

// Reads each fixture twice: first with the driver's formats, where the blocks must arrive
// unchanged, then with the formats missing, where the picture must be decoded or replaced.
TEST(CompressedTextureFactory, ReadsFilesOfOtherTools) {
    const struct {
        const char* name;
        uint32_t code;
        std::size_t levelCount;
    } CASES[] = {
        {"gradient.astc", GL_COMPRESSED_RGBA_ASTC_6x5_KHR, 1},
        {"gradient.ktx", GL_COMPRESSED_RGBA_ASTC_8x5_KHR, 1},
        {"gradient.dds", GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, 3},
    };
    for (const auto& [name, code, levelCount] : CASES) {
        SCOPED_TRACE(name);
        const Bytes file = readFixture(name);
        const Factory::Texture texture =
            Factory::createTexture(System::SmartPtr<System::Stream>(new MemoryStream(file)));
        ASSERT_EQ(texture->getNumMipmaps(), levelCount);
        // A filter that reads mipmaps is chosen when the file brings more than one level.
        EXPECT_EQ(texture->getMinFilter(), levelCount > 1 ? EngineModel::TextureFilter::LinearMipmapLinear
                                                          : EngineModel::TextureFilter::Linear);
        for (std::size_t level = 0; level < levelCount; ++level) {
            EngineModel::GraphicBuffer& buffer = *texture->getGraphicBuffer(level);
            EXPECT_EQ(buffer.getCompressedType(), code);
            const std::vector<FloatPixel> pixels = decodeWithDriver(buffer);
            // Only the largest level has the size of the drawn gradient, so the others are
            // compared by their average alone.
            if (level == 0) {
                EXPECT_LE(findLargestDifference(pixels, drawGradient()), 8 / 255.F);
            }
            // The tools spend few colours on small levels.
            EXPECT_LE(findLargestDifference(findAverage(pixels), findAverage(drawGradient())), 12 / 255.F)
                << level;
        }

        const RootLog log;
        // From here on the formats are missing. The texture made above keeps its compressed blocks
        // and serves as the reference at the end.
        const Device device(everyFormat());
        const Factory::Levels levels = load(file);
        // One level is expected even from the DDS file, which gave three before: its placeholder
        // stands for the whole chain.
        ASSERT_EQ(levels.size(), 1U);
        EXPECT_EQ(levels[0]->getWidth(), 32U);
        EXPECT_EQ(levels[0]->getHeight(), 16U);
        // S3TC is not decoded in software. The placeholder keeps the picture's sides, checked just
        // above, but holds no more than 3 bytes.
        if (code == GL_COMPRESSED_RGBA_S3TC_DXT5_EXT) {
            EXPECT_EQ(levels[0]->getCompressedType(), EngineModel::CompressedType::Placeholder);
            EXPECT_EQ(levels[0]->getSize(), 3U);
            EXPECT_TRUE(log.holds("Device does not support 83f3 texture compression format"));
            continue;
        }
        EXPECT_TRUE(log.holds("CompressedTextureFactory: Sofware decompress from ASTC to RGBA buffer"));
        EXPECT_EQ(levels[0]->getCompressedType(), 0U);
        // Both sides start from the same blocks, so the limit is one step of a byte with a little
        // room for rounding, far tighter than the comparison with the gradient.
        EXPECT_LE(
            findLargestDifference(toFloats(*levels[0]), decodeWithDriver(*texture->getGraphicBuffer(0))),
            1.001F / 255);
    }
}

TEST(AstcDecoder, PutsTheLastRowFirstWhenAsked) {
    const Bytes file = readFixture("gradient.astc");
    constexpr std::size_t rowBytes = 32 * 4;
    Bytes upright(16 * rowBytes);
    Bytes flipped(16 * rowBytes);
    // The blocks begin behind the 16 bytes of the header. Neither 32 is a multiple of 6 nor 16 of
    // 5, so the flip has to work on rows of the picture and not on whole rows of blocks.
    AstcDecoder::decode(file.data() + 16, file.size() - 16, upright.data(), 32, 16, 6, 5);
    AstcDecoder::decode(file.data() + 16, file.size() - 16, flipped.data(), 32, 16, 6, 5, true);
    for (std::size_t row = 0; row < 16; ++row)
        EXPECT_TRUE(std::equal(upright.begin() + row * rowBytes, upright.begin() + (row + 1) * rowBytes,
                               flipped.begin() + (15 - row) * rowBytes));
}

// Readers

struct LevelFacts {
    uint32_t code, width, height;
    uint64_t size;

    // Lets EXPECT_EQ compare whole lists of levels at once.
    bool operator==(const LevelFacts&) const = default;
};

// GoogleTest prints with this when a comparison fails. The code appears in hexadecimal, as in the
// GL headers, and the stream is set back to decimal for the sizes.
std::ostream& operator<<(std::ostream& out, const LevelFacts& facts) {
    return out << std::hex << facts.code << std::dec << ' ' << facts.width << 'x' << facts.height << ' '
               << facts.size;
}

TEST(CompressedTextureFactory, FindsTheLevelsOfEachKindOfFile) {
    const auto factsOf = [](const Bytes& file) {
        std::vector<LevelFacts> facts;
        for (const Factory::Buffer& level : load(file))
            facts.push_back(
                {level->getCompressedType(), level->getWidth(), level->getHeight(), level->getSize()});
        return facts;
    };
    using Facts = std::vector<LevelFacts>;
    const Facts threeLevels{{GL_COMPRESSED_RGB8_ETC2, 16, 8, 64},
                            {GL_COMPRESSED_RGB8_ETC2, 8, 4, 16},
                            {GL_COMPRESSED_RGB8_ETC2, 4, 2, 8}};

    // 13x7 pixels need 4 * 2 blocks of 8 bytes, since sides are rounded up to whole blocks.
    EXPECT_EQ(factsOf(makePkm(0, 13, 7, 64)), (Facts{{GL_ETC1_RGB8_OES, 13, 7, 64}}));
    // A single pixel still takes a whole block. The files carry 16 bytes in each case, so a size
    // of 8 shows that it comes from the format and not from the length of the file.
    const std::pair<unsigned, LevelFacts> pkmTypes[] = {
        {1, {GL_COMPRESSED_RGB8_ETC2, 1, 1, 8}},
        {3, {GL_COMPRESSED_RGBA8_ETC2_EAC, 1, 1, 16}},
        {4, {GL_COMPRESSED_RGB8_PUNCHTHROUGH_ALPHA1_ETC2, 1, 1, 8}},
        {5, {GL_COMPRESSED_R11_EAC, 1, 1, 8}},
        {6, {GL_COMPRESSED_RG11_EAC, 1, 1, 16}},
        {7, {GL_COMPRESSED_SIGNED_R11_EAC, 1, 1, 8}},
        {8, {GL_COMPRESSED_SIGNED_RG11_EAC, 1, 1, 16}},
    };
    for (const auto& [type, level] : pkmTypes)
        EXPECT_EQ(factsOf(makePkm(type, 1, 1, 16)), Facts{level}) << type;
    // Blocks of 5x4 pixels cover 10x10 with 2 * 3 blocks of 16 bytes, which makes 96.
    EXPECT_EQ(factsOf(makeAstc(5, 4, 10, 10, 96)), (Facts{{0x93B1, 10, 10, 96}}));
    EXPECT_EQ(factsOf(Ktx{}.write()), threeLevels);
    EXPECT_EQ(factsOf(Ktx{.keyValueSize = 5}.write()), threeLevels);
    // Formats that only the driver knows keep the file's sizes, and levels begin at multiples of four bytes.
    EXPECT_EQ(factsOf(Ktx{.code = GL_COMPRESSED_SRGB8_ETC2, .levelSizes = {64, 16, 8}}.write())[2],
              (LevelFacts{GL_COMPRESSED_SRGB8_ETC2, 4, 2, 8}));
    // The first level ends at 64 + 4 + 61 = 129, so the next one begins at 132. Finding 17 there
    // shows that the three bytes of padding were skipped.
    EXPECT_EQ(factsOf(Ktx{.code = GL_COMPRESSED_SRGB8_ETC2, .levelSizes = {61, 17}}.write())[1].size, 17U);
    // No level follows the one of a single pixel, whatever the header says.
    EXPECT_EQ(
        factsOf(makeDds("DXT1", 2, 1, 0xFFFFFFFF, 64)),
        (Facts{{GL_COMPRESSED_RGB_S3TC_DXT1_EXT, 2, 1, 8}, {GL_COMPRESSED_RGB_S3TC_DXT1_EXT, 1, 1, 8}}));

    // Of the six faces only the first is kept, recognised by its filler of ones. The reader still
    // has to step over the other five to find the next level.
    const Factory::Levels firstFaces = load(Ktx{.faceCount = 6}.write());
    ASSERT_EQ(firstFaces.size(), 3U);
    for (const Factory::Buffer& level : firstFaces)
        EXPECT_EQ(bytesOf(*level), Bytes(level->getSize(), 1));

    // A single level leaves the filters alone, a cut chain gets as many levels as it has.
    const Factory::Texture texture =
        Factory::createTexture(System::SmartPtr<System::Stream>(new MemoryStream(Ktx{}.write())));
    // A full chain from 16x8 down to 1x1 would have five levels; the file stops after three.
    EXPECT_EQ(texture->getNumMipmaps(), 3U);
    EXPECT_EQ(texture->getInternalFormat(), EngineModel::InternalFormat::RGB);

    // Without the format all three levels are decoded to three bytes per pixel: 16 * 8 * 3 = 384,
    // then 96 and 24.
    const Device device(everyFormat());
    EXPECT_EQ(factsOf(Ktx{}.write()), (Facts{{0, 16, 8, 384}, {0, 8, 4, 96}, {0, 4, 2, 24}}))
        << "all decoded";
}

// Holds the exact text of each refusal. Whole messages are compared, which matters because the one
// for bad data is the beginning of the one for a bad header.
TEST(CompressedTextureFactory, RefusesWhatItCannotRead) {
    constexpr auto headerRefusal = "Corrupted texture file header";
    constexpr auto dataRefusal = "Corrupted texture file";
    constexpr auto unknownRefusal = "Unknown texture compression file format";
    Bytes badPixelFormat = makeDds("DXT1", 4, 4, 1, 8);
    badPixelFormat[76] = 31;
    // Sizes are chosen so that one thing is wrong at a time. 32769x1 needs 8193 blocks, and the
    // 65544 bytes are there, so the side itself is refused; 13x7 gets 63 of its 64 bytes; the
    // second KTX level has 15 bytes where 16 are needed.
    const struct {
        Bytes file;
        const char* problem;
    } CASES[] = {
        {{}, unknownRefusal},
        {{'P', 'K'}, unknownRefusal},
        {{'G', 'I', 'F', '8', '9', 'a'}, unknownRefusal},
        {{'P', 'K', 'M'}, headerRefusal},
        {makePkm(2, 4, 4, 8), "Unsupported PKM texture compression"},
        {makePkm(1, 32769, 1, 65544), headerRefusal},
        {makePkm(0, 13, 7, 63), dataRefusal},
        {makeAstc(3, 3, 4, 4, 64), "Unsupported ASTC texture compression"},
        {makeAstc(4, 4, 4, 4, 64, 2), "Corrupted texture file (3d texture)"},
        {makeDds("DX10", 4, 4, 1, 8), "Unsupported DDS texture format"},
        {makeDds("DXT2", 4, 4, 1, 8), "Unsupported DDS texture compression"},
        {makeDds("DXT1", 4, 4, 0, 8), unknownRefusal},
        {badPixelFormat, headerRefusal},
        {makeDds("ETC ", 262144, 262144, 1, 0), headerRefusal}, // 2^32 bytes
        {makeDds("ETC ", 32768, 32768, 1, 8), dataRefusal},
        {Ktx{.endianness = 0x01020304}.write(), "Corrupted texture file (little endian)"},
        {Ktx{.type = 0x1401}.write(), "Corrupted texture file (uncompressed)"},
        {Ktx{.arraySize = 1}.write(), "Corrupted texture file (array texture)"},
        {Ktx{.levelSizes = {}}.write(), unknownRefusal},
        {Ktx{.levelSizes = {64, 15}}.write(), dataRefusal},
        {Ktx{.levelSizes = {4}}.write(), dataRefusal},
    };
    const Device device;
    // The name is captured with an initialiser because it is a structured binding, which not all
    // compilers let a lambda capture directly.
    for (const auto& [file, problem] : CASES)
        EXPECT_EQ(refusalOf([&file = file] { (void)load(file); }),
                  std::string("CompressedTextureFactory:: ") + problem);
    // No size is known for this format, which is why KTX levels in it keep the sizes written in
    // the file.
    EXPECT_EQ(refusalOf([] { (void)Factory::getDataSize(GL_COMPRESSED_SRGB8_ETC2, 4, 4); }),
              "CompressedTextureFactory:: Unknown texture format size");
    // The message gives the code in decimal: 0x83F0 is 33776.
    EXPECT_EQ(refusalOf([] {
                  (void)Factory::softwareDecompress(Factory::Buffer(
                      new GraphicBufferRawMemory(8, 4, 4, ColorConfig::RGBA, ColorConfig::Byte, 0x83F0)));
              }),
              "softwareDecompress, can't decompress, internalFormat - 33776");
}

// Whatever is wrong with a file: refused, or levels that its bytes justify, and soon.
TEST(CompressedTextureFactory, SurvivesBrokenFiles) {
    const auto expectBearable = [](const Bytes& file) {
        const std::clock_t begin = std::clock(); // of this process: a busy machine proves nothing
        uint64_t size = 0;
        // Only Image::Exception counts as a refusal; another exception escapes and fails the test.
        // If load throws, size stays 0.
        try {
            for (const Factory::Buffer& level : load(file))
                size += level->getSize();
        } catch (const Image::Exception&) {
        }
        // 144 pixels of 4 bytes are 576 bytes from a block of 16, hence the factor 36. A header
        // that claims a huge picture without the data for it would exceed this.
        EXPECT_LE(size, file.size() * 36); // blocks of 16 bytes with 144 pixels
        EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC);
    };
    // headerSize marks the part that is damaged most thoroughly. For KTX it is 64 bytes of header,
    // 4 of metadata and the 4 that hold the first level's size.
    const struct {
        Bytes bytes;
        std::size_t headerSize;
    } FILES[] = {
        {makePkm(3, 13, 7, 128), 16},         {readFixture("gradient.astc"), 16},
        {makeDds("ETC ", 8, 8, 4, 56), 128},  {readFixture("gradient.dds"), 128},
        {Ktx{.keyValueSize = 4}.write(), 72},
    };
    // With the formats present the blocks are passed on as they are; with the formats missing the
    // damaged files reach the software decoders as well.
    for (const std::set<int32_t>& missingFormats : {std::set<int32_t>(), everyFormat()}) {
        const Device device(missingFormats);
        (void)Factory::isTextureRgSupported(); // the first question starts the driver, which takes its time
        for (const auto& [file, headerSize] : FILES) {
            // Cuts the file at each length within the header, and at every fifth one behind it to
            // save time.
            for (std::size_t length = 0; length < file.size(); length += length < headerSize ? 1 : 5)
                expectBearable(Bytes(file.begin(), file.begin() + length));
            // Flips the lowest bit, the highest bit or all bits of one byte, through the header
            // and the first 8 bytes behind it.
            for (std::size_t place = 0; place < headerSize + 8; ++place)
                for (const uint8_t change : {0x01, 0x80, 0xFF}) {
                    Bytes changed = file;
                    changed[place] ^= change;
                    expectBearable(changed);
                }
        }
    }
}

// Bitmaps

TEST(CompressedTextureFactory, WrapsBitmapsOfCompressedBlocks) {
    const zel_testing::JavaVm java;
    JNIEnv* const env = java.env();
    const jclass type = env->FindClass("android/graphics/Bitmap");
    // Makes a bitmap of 8x8 pixels whose byte array is all zeros; format and byte count are up to
    // the caller and need not agree.
    const auto createBitmap = [&](uint32_t format, int byteCount) {
        const jmethodID create =
            env->GetStaticMethodID(type, "createCompressed", "(III[B)Landroid/graphics/Bitmap;");
        const jobject bitmap =
            env->CallStaticObjectMethod(type, create, 8, 8, jint(format), env->NewByteArray(byteCount));
        EXPECT_EQ(java.takeException(), "");
        return bitmap;
    };

    // 8x8 pixels are four blocks of 16 bytes, which gives the 64 bytes expected from the lock
    // below.
    const jobject compressed = createBitmap(GL_COMPRESSED_RGBA8_ETC2_EAC, 64);
    {
        const Factory::Texture texture = Factory::createTexture(compressed);
        EXPECT_EQ(texture->getCompressedType(), uint32_t(GL_COMPRESSED_RGBA8_ETC2_EAC));
        EXPECT_EQ(texture->lock(0).size, 64U);
        texture->unlock(0);
    }
    // Bitmaps in these formats are no error: the result is empty and nothing is thrown, so a
    // caller can treat them as plain pixels.
    for (const uint32_t ordinary : {0, 1, 4, 7, 8}) {
        EXPECT_EQ(Factory::createCompressedBuffer(createBitmap(ordinary, 256)), nullptr);
        EXPECT_FALSE(Factory::createTexture(createBitmap(ordinary, 256)));
    }
    {
        // Bitmaps are never decoded in software.
        const Device device(everyFormat());
        // The same bitmap as above, which now gives a placeholder with the bitmap's width instead
        // of its blocks.
        const auto placeholder = Factory::createCompressedBuffer(compressed);
        EXPECT_EQ(placeholder->getCompressedType(), EngineModel::CompressedType::Placeholder);
        EXPECT_EQ(placeholder->getWidth(), 8U);
    }
    const auto refusal = [](jobject bitmap) {
        return refusalOf([&] { (void)Factory::createCompressedBuffer(bitmap); });
    };
    EXPECT_EQ(refusal(nullptr), "CompressedTextureFactory::createCompressedBuffer(), Can not create bitmap");
    // A class object is a valid reference but no bitmap, so asking for its properties fails.
    EXPECT_EQ(refusal(type), "CompressedTextureFactory::createCompressedBuffer() "
                             "Can not get information of android bitmap");
    // 32 bytes would be enough for four blocks. A bitmap is refused here where a KTX file is
    // accepted, because the size has to follow from the format.
    EXPECT_EQ(refusal(createBitmap(GL_COMPRESSED_SRGB8_ETC2, 32)),
              "CompressedTextureFactory:: Unknown texture format size");
    EXPECT_FALSE(Factory::createTexture(Factory::Buffer()));
}

} // namespace
} // namespace Mirath
