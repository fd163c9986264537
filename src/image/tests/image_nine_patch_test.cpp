/*
 * Builds small bordered pictures from text and checks the description and the content that
 * ImageNinePatch makes of them, then feeds it chunks of raw bytes. The pictures go through the
 * constructor, which reads the border, cuts it off and throws when there is none. The chunks go
 * through recognizeFromChunk, first one written by hand and cut at different lengths, then one
 * that Android itself makes while decoding a picture. That last test needs a Java machine; the
 * others work on memory alone.
 */
#include "image/image_nine_patch.h"

#include "core/system/image_exception.h"
#include "testing/java_vm.h"

#include <gtest/gtest.h>

#include <cstring>
#include <string_view>

namespace Mirath::Image {
namespace {

using Divisions = std::vector<int32_t>;

// Opaque black as getPixel and setPixel pack it: the first byte, red, is the highest and alpha the
// lowest.
constexpr uint32_t black = 0x000000FF;
constexpr const char* NOT_RECOGNIZED = "Image not recognized as Nine Patch image";

// '#' marks a black pixel. Both texts begin with the shared corner; every other pixel differs from its
// neighbours.
Image makeBordered(std::string_view top, std::string_view left, uint32_t space = ColorConfig::RGBA,
                   uint32_t format = ColorConfig::Byte) {
    // The border counts in these lengths, so a text of five characters leaves three columns or
    // rows of content.
    Image image(uint32_t(top.size()), uint32_t(left.size()), space, format);
    // RGB565 has no alpha, so its black is plain 0.
    const uint32_t marker = format == ColorConfig::RGB565 ? 0 : black;
    // The coordinates go into the two highest bytes, so that they also tell pixels apart where a
    // pixel has only two bytes. The constant parts keep the content from being black.
    for (uint32_t y = 0; y < image.getHeight(); ++y)
        for (uint32_t x = 0; x < image.getWidth(); ++x)
            image.setPixel(x, y, 0x10200030 + (x << 24) + (y << 16));
    for (uint32_t x = 0; x < image.getWidth(); ++x)
        image.setPixel(x, 0, top[x] == '#' ? marker : 0x00010000);
    // This loop writes the corner a second time, so the first character of the left text decides
    // its colour.
    for (uint32_t y = 0; y < image.getHeight(); ++y)
        image.setPixel(0, y, left[y] == '#' ? marker : 0x00010000);
    return image;
}

// Gives the text of the exception that the constructor throws, so that a test can tell one refusal
// from another.
std::string failureOf(const Image& bordered) {
    try {
        // The braces matter: with parentheses this would declare a new, empty variable called
        // bordered, and nothing would be recognised.
        ImageNinePatch{bordered};
    } catch (const Exception& exception) {
        return exception.getAdditionalInformation();
    }
    return "no failure";
}

// Divisions count from the first content pixel, one less than the position in the text. In
// "..##.#.#" black begins at 2, ends before 4, begins at 5, ends before 6 and begins at 7, which
// gives 1, 3, 4, 5, 6. A run that reaches the end of the border has no closing entry, hence the
// odd count. The black corner of "#.#.." adds nothing.
TEST(ImageNinePatch, ReadsTheBorder) {
    const struct {
        std::string_view top, left;
        Divisions xDivs, yDivs;
    } CASES[] = {
        {".###.", ".###.", {0, 3}, {0, 3}},
        {".###", "..#.", {0}, {1, 2}},
        {"..##.#.#", "#.#..", {1, 3, 4, 5, 6}, {1, 2}},
    };
    for (const auto& expected : CASES) {
        for (const bool packed : {false, true}) {
            const Image source =
                packed ? makeBordered(expected.top, expected.left, ColorConfig::RGB, ColorConfig::RGB565)
                       : makeBordered(expected.top, expected.left);
            const ImageNinePatch ninePatch(source);
            const NinePatchInfo& info = ninePatch.getInfo();
            EXPECT_EQ(info.valid, 1);
            EXPECT_EQ(info.xDivs, expected.xDivs);
            EXPECT_EQ(info.yDivs, expected.yDivs);
            EXPECT_EQ(info.xDivCount, expected.xDivs.size());
            EXPECT_EQ(info.yDivCount, expected.yDivs.size());
            ASSERT_EQ(ninePatch.getWidth(), expected.top.size() - 2);
            ASSERT_EQ(ninePatch.getHeight(), expected.left.size() - 2);
            EXPECT_EQ(ninePatch.getFormat(), source.getFormat());
            // Content pixel (1, 1) was (2, 2) in the source, which shows that the cut took the
            // left column and the top row.
            EXPECT_EQ(ninePatch.getPixel(1, 1), source.getPixel(2, 2));
        }
    }
}

// Black on one side alone is not enough: both the top and the left border need a marker.
TEST(ImageNinePatch, RefusesOtherPictures) {
    EXPECT_EQ(failureOf(makeBordered(".....", ".###.")), NOT_RECOGNIZED);
    EXPECT_EQ(failureOf(makeBordered(".###.", ".....")), NOT_RECOGNIZED);
    // Both borders have black here, but a width of 2 is all border and leaves no column of
    // content.
    EXPECT_EQ(failureOf(makeBordered(".#", ".########.")), NOT_RECOGNIZED);
    EXPECT_EQ(failureOf(Image(5, 5, ColorConfig::RGBA, ColorConfig::RGBA4444)),
              "Image has unsupproted combination of Space and Format");

    // An object that was valid must not keep looking valid after a failed recognize, or a caller
    // that catches the exception would use the old description.
    ImageNinePatch reused(makeBordered(".###.", ".###."));
    EXPECT_THROW(reused.recognize(makeBordered(".....", ".###.")), Exception);
    EXPECT_EQ(reused.getInfo().valid, 0);
}

// The head takes 4 + 7 * 4 = 32 bytes, and the 2 + 4 divisions another 24, so the chunk has 56.
// The offsets are -1, so the divisions have to be found by their place behind the head.
TEST(ImageNinePatch, ReadsAChunkWithinItsLength) {
    // Valid, 2 x divisions, 4 y divisions, 9 colours; offsets, paddings, offset, divisions.
    const int32_t numbers[] = {-1, -1, 1, 2, 3, 4, -1, 10, 20, 5, 6, 7, 8};
    std::vector<unsigned char> chunk = {1, 2, 4, 9};
    chunk.resize(4 + sizeof numbers);
    std::memcpy(chunk.data() + 4, numbers, sizeof numbers);

    const NinePatchInfo info = ImageNinePatch::recognizeFromChunk(chunk.data(), chunk.size());
    EXPECT_EQ(info.valid, 1);
    EXPECT_EQ(info.xDivs, Divisions({10, 20}));
    EXPECT_EQ(info.yDivs, Divisions({5, 6, 7, 8}));
    EXPECT_EQ(info.colorCount, 9);
    // The head announces 9 colours but none follow. The count is still reported and the list stays
    // empty, without an exception.
    EXPECT_TRUE(info.colors.empty());
    EXPECT_EQ(info.paddingLeft, 1);
    EXPECT_EQ(info.paddingRight, 2);
    EXPECT_EQ(info.paddingTop, 3);
    EXPECT_EQ(info.paddingBottom, 4);

    EXPECT_THROW((void)ImageNinePatch::recognizeFromChunk(nullptr, chunk.size()), Exception);
    // The lengths run from 0 to 55, so the last cut lacks just one byte of the last division.
    for (size_t length = 0; length < chunk.size(); ++length) {
        const std::vector<unsigned char> cut(chunk.begin(), chunk.begin() + ptrdiff_t(length));
        EXPECT_THROW((void)ImageNinePatch::recognizeFromChunk(cut.data(), cut.size()), Exception) << length;
    }

    // Only the descriptions are compared.
    EXPECT_EQ(ImageNinePatch(Image(), info), ImageNinePatch(makeBordered("...", "..."), info));
    // Both pictures are empty here, so the difference can only come from the descriptions.
    EXPECT_NE(ImageNinePatch(Image(), info), ImageNinePatch());
}

// A compiled nine-patch of one pixel, whose file holds the numbers in another form than the bitmap's chunk.
constexpr unsigned char compiledPng[] = {
    0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0x00, 0x00, 0x00, 0x0d, 0x49, 0x48, 0x44, 0x52, 0x00,
    0x00, 0x00, 0x01, 0x00, 0x00, 0x00, 0x01, 0x08, 0x06, 0x00, 0x00, 0x00, 0x1f, 0x15, 0xc4, 0x89, 0x00,
    0x00, 0x00, 0x34, 0x6e, 0x70, 0x54, 0x63, 0x00, 0x02, 0x02, 0x01, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00,
    0x00, 0x00, 0x00, 0x00, 0x00, 0x01, 0x00, 0x00, 0x00, 0x02, 0x00, 0x00, 0x00, 0x03, 0x00, 0x00, 0x00,
    0x04, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x0a, 0x00, 0x00, 0x00, 0x14, 0x00, 0x00, 0x00, 0x05,
    0x00, 0x00, 0x01, 0x2c, 0x00, 0x00, 0x00, 0x01, 0x10, 0xf0, 0x35, 0x79, 0x00, 0x00, 0x00, 0x0d, 0x49,
    0x44, 0x41, 0x54, 0x78, 0x9c, 0x63, 0x10, 0x50, 0x30, 0xf8, 0x0f, 0x00, 0x02, 0x04, 0x01, 0x60, 0x8d,
    0xbc, 0xbb, 0x71, 0x00, 0x00, 0x00, 0x00, 0x49, 0x45, 0x4e, 0x44, 0xae, 0x42, 0x60, 0x82};

// Android decodes the file and hands out its chunk, whose bytes go to recognizeFromChunk
// unchanged. The division 300 does not fit into one byte, so a reader that took too few bytes
// would miss it.
TEST(ImageNinePatch, ReadsTheChunkOfADecodedBitmap) {
    const zel_testing::JavaVm java;
    JNIEnv* env = java.env();
    jbyteArray file = env->NewByteArray(sizeof compiledPng);
    env->SetByteArrayRegion(file, 0, sizeof compiledPng, reinterpret_cast<const jbyte*>(compiledPng));
    jclass factory = env->FindClass("android/graphics/BitmapFactory");
    jmethodID decode = env->GetStaticMethodID(factory, "decodeByteArray", "([BII)Landroid/graphics/Bitmap;");
    jobject bitmap = env->CallStaticObjectMethod(factory, decode, file, 0, jint(sizeof compiledPng));
    // A pending Java exception must be taken before the next JNI call, since most calls are not
    // allowed while one is pending.
    ASSERT_EQ(java.takeException(), "");
    ASSERT_NE(bitmap, nullptr);
    jmethodID getChunk = env->GetMethodID(env->GetObjectClass(bitmap), "getNinePatchChunk", "()[B");
    auto chunk = static_cast<jbyteArray>(env->CallObjectMethod(bitmap, getChunk));
    ASSERT_EQ(java.takeException(), "");
    ASSERT_NE(chunk, nullptr);

    std::vector<jbyte> bytes(size_t(env->GetArrayLength(chunk)));
    env->GetByteArrayRegion(chunk, 0, jsize(bytes.size()), bytes.data());
    const NinePatchInfo info = ImageNinePatch::recognizeFromChunk(bytes.data(), bytes.size());
    // Android fills in this flag, so the test asks only for a value other than zero.
    EXPECT_NE(info.valid, 0);
    EXPECT_EQ(info.xDivs, Divisions({10, 20}));
    EXPECT_EQ(info.yDivs, Divisions({5, 300}));
    EXPECT_EQ(info.paddingBottom, 4);
}

} // namespace
} // namespace Mirath::Image
