/*
 * Checks Image from its memory layout up to its operations on whole pictures. Helpers fill a
 * picture with known bytes, copy its bytes out and turn a thrown Exception into its text, so most
 * tests compare plain values before and after a call. Pixels are read and written as 32-bit
 * numbers whose highest byte is the first in memory. Several tests also pin what a refused call
 * leaves behind: the old pixels and the old space.
 */
#include "image/image.h"

#include "core/logging/appender_android.h"
#include "core/logging/layout.h"
#include "core/logging/logging.h"
#include "core/runtime/exception.h"
#include "core/system/image_exception.h"
#include "image/image_data_raw_memory.h"
#include "platform/log/log_capture.h"

#include <gtest/gtest.h>

#include <cstring>
#include <functional>
#include <vector>

namespace Mirath::Image {
namespace {

using Bytes = std::vector<unsigned char>;

// The bytes are given row by row without gaps and must fill the picture exactly.
Image makeImage(uint32_t width, uint32_t height, uint32_t space, const Bytes& pixels) {
    Image image(width, height, space, ColorConfig::Byte);
    EXPECT_EQ(image.getDataSize(), pixels.size());
    std::memcpy(image.getData(), pixels.data(), pixels.size());
    return image;
}

// Every byte differs from its neighbours.
Image makeNumberedImage(uint32_t width, uint32_t height, uint32_t space) {
    // Since 7 and 256 share no factor, the values repeat only after 256 bytes. A 4 x 4 RGBA
    // picture has 64, so no two of its bytes are equal.
    Bytes pixels(ColorConfig::getDataSize(width, height, space, ColorConfig::Byte));
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = static_cast<unsigned char>(i * 7 + 1);
    return makeImage(width, height, space, pixels);
}

// A copy, so it can serve as the state before a call that changes the picture.
Bytes bytesOf(const Image& image) {
    return Bytes(image.getData(), image.getData() + image.getDataSize());
}

// Catches Exception only; anything else that is thrown passes through and fails the test.
std::string failureOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const Exception& exception) {
        return exception.getAdditionalInformation();
    }
    return "no failure";
}

// A pixel takes components times component size, as in RGBA with Short: 4 * 2 = 8 bytes. An
// unknown space such as 77 has no bytes but keeps the component bits, which depend on the format
// alone. An unknown format has neither.
TEST(Image, SizesFollowSpaceAndFormat) {
    const struct {
        uint32_t space, format, bytesPerPixel, bitsPerComponent;
    } CASES[] = {
        {ColorConfig::RGB, ColorConfig::RGB565, 2, 5},
        {ColorConfig::RGB, ColorConfig::Byte, 3, 8},
        {ColorConfig::RGBA, ColorConfig::Short, 8, 16},
        {ColorConfig::Grayscale, ColorConfig::Double, 8, 64},
        {ColorConfig::RG, ColorConfig::Float, 8, 32},
        {ColorConfig::RGBA, ColorConfig::RGBA4444, 2, 4},
        {ColorConfig::SpaceMax, ColorConfig::Byte, 0, 8},
        {ColorConfig::RGBA, ColorConfig::FormatMax, 0, 0},
        {77, ColorConfig::Long, 0, 32},
        {ColorConfig::RGBA, 99, 0, 0},
    };
    for (const auto& expected : CASES) {
        SCOPED_TRACE(testing::Message() << "space " << expected.space << " format " << expected.format);
        const Image image(3, 2, expected.space, expected.format);
        // Six pixels and nothing more: rows are not padded, so three RGB pixels of 3 bytes take 9
        // bytes and not 12.
        EXPECT_EQ(image.getDataSize(), 6 * expected.bytesPerPixel);
        EXPECT_EQ(image.getBitsPerPixel(), 8 * expected.bytesPerPixel);
        EXPECT_EQ(image.getBitsPerComponent(0), expected.bitsPerComponent);
        // A picture without bytes has a null pointer for its data, although its width and height
        // are set.
        EXPECT_EQ(image.getData() == nullptr, expected.bytesPerPixel == 0);
    }
    // Components of RGB565 differ in size: green, at index 1, has 6 bits. Index 3 does not exist
    // and answers 0.
    const Image packed(1, 1, ColorConfig::RGB, ColorConfig::RGB565);
    EXPECT_EQ(packed.getBitsPerComponent(1), 6u);
    EXPECT_EQ(packed.getBitsPerComponent(3), 0u);
}

// The packed formats each go with one space only, and sizes that overflow must be refused and not
// taken for empty pictures.
TEST(Image, RefusesWhatItCannotHold) {
    const auto create = [](uint32_t side, uint32_t space, uint32_t format) {
        return failureOf([=] { Image(side, side, space, format); });
    };
    EXPECT_EQ(create(2, ColorConfig::RGBA, ColorConfig::RGB565),
              "Can`t create non RGB image data with RGB565 format");
    EXPECT_EQ(create(2, ColorConfig::RGB, ColorConfig::RGBA4444),
              "Can`t create non RGBA image data with RGBA4444 format");
    // Sizes whose low 32 or 64 bits are 0.
    EXPECT_NE(create(65536, ColorConfig::RGBA, ColorConfig::Byte), "no failure");
    // The sides give 2^62 pixels of 4 bytes, which is 2^64 and wraps to 0 even in 64 bits. The
    // size before gives 2^34, which wraps only in 32 bits.
    EXPECT_NE(create(0x80000000, ColorConfig::RGBA, ColorConfig::Byte), "no failure");
    EXPECT_THROW(Image(System::SmartPtr<ImageData>()), Runtime::NullPointerException);

    // A create that fails must leave the picture as it was, so the new size has to be refused
    // before the old pixels are given up.
    Image kept = makeNumberedImage(2, 2, ColorConfig::RGBA);
    const Bytes before = bytesOf(kept);
    EXPECT_THROW(kept.create(65536, 65536, ColorConfig::RGBA, ColorConfig::Byte), Exception);
    EXPECT_EQ(bytesOf(kept), before);
}

// Making the exception is enough to log it; nothing is thrown here. The appender has to be in
// place and the capture running before that.
TEST(Image, FailuresAreLogged) {
    Logging::Logging::setDebugInfoEnabled(true);
    System::SmartPtr<Logging::Appender> appender(new Logging::AppenderAndroid);
    appender->setLayout(new Logging::LayoutAndroid);
    Logging::getModule("Image").getAppenders().push_back(appender);
    const platform::LogCapture log;
    const Exception exception("too blue");
    ASSERT_EQ(log.records().size(), 1u);
    EXPECT_EQ(log.records()[0].priority, 7);
    // Only the end of the text is compared, so whatever is put before the message does not matter.
    EXPECT_TRUE(log.records()[0].text.ends_with(
        "Exception during Imagelib usage: Exception: UndefinedException; Module: Core::Image; "
        "Additional information: too blue"))
        << log.records()[0].text;
}

// Two images made from one storage see each other's writes, while the copy constructor takes
// pixels of its own. The copy still reads 0 after the write, which also shows that new storage
// starts out zeroed.
TEST(Image, CopiesOwnTheirPixelsAndStoragesAreShared) {
    const System::SmartPtr<ImageData> storage(
        new ImageDataRawMemory(2, 1, ColorConfig::RGB, ColorConfig::Byte));
    Image first(storage);
    Image second(storage);
    Image copy(first);
    first.setPixel(1, 0, 0x01020300);
    EXPECT_EQ(second.getPixel(1, 0), 0x01020300u);
    EXPECT_EQ(copy.getPixel(1, 0), 0u);

    // Renaming the components of one image leaves the other holders of its pixels alone.
    first.setSpace(ColorConfig::BGR);
    // setSpace changes only the meaning of the components; the bytes are not reordered.
    EXPECT_EQ(bytesOf(first), bytesOf(second));
    EXPECT_EQ(second.getSpace(), ColorConfig::RGB);
    copy = first;
    EXPECT_EQ(copy.getSpace(), ColorConfig::BGR);
    EXPECT_EQ(copy.getPixel(1, 0), 0x01020300u);
}

TEST(Image, ExtractsARectangleAlsoFromItself) {
    Image image = makeNumberedImage(4, 4, ColorConfig::RGBA);
    // Read beforehand, since the extraction overwrites the picture that it reads from.
    const uint32_t inner[] = {image.getPixel(1, 1), image.getPixel(2, 1), image.getPixel(1, 2),
                              image.getPixel(2, 2)};
    // The second corner is exclusive: 1 to 3 takes columns and rows 1 and 2.
    Image::extractSubset(image, image, 1, 1, 3, 3);
    ASSERT_EQ(image.getWidth(), 2u);
    ASSERT_EQ(image.getHeight(), 2u);
    for (uint32_t i = 0; i < 4; ++i)
        EXPECT_EQ(image.getPixel(i % 2, i / 2), inner[i]);

    const auto extract = [](const Image& source, uint32_t x0, uint32_t x1) {
        return failureOf([&] {
            Image target;
            Image::extractSubset(source, target, x0, 0, x1, 1);
        });
    };
    // The picture is 2 x 2 by now, so 1 to 1 is an empty range and 3 lies beyond the right edge.
    EXPECT_EQ(extract(image, 1, 1), "Can`t extract subset, incrorect params");
    EXPECT_EQ(extract(image, 0, 3), "Can`t extract subset, incrorect params");
    EXPECT_EQ(extract(Image(), 0, 1), "Can`t extract subset, incrorect params");
    // This picture has sides but no bytes, so the rectangle is accepted and the missing data is
    // reported.
    EXPECT_EQ(extract(Image(2, 2, ColorConfig::SpaceMax, ColorConfig::Byte), 0, 1),
              "Can`t extract subset, data is empty");
}

// What counts is the number of components. SpaceMax and 13 have equally many, so that change
// passes, while Grayscale to 13 does not. The packed formats refuse any change tried here, even
// RGB565 to the space it already has.
TEST(Image, ChangesSpaceOnlyBetweenEqualComponentCounts) {
    const struct {
        uint32_t space, format, newSpace;
        const char* failure;
    } CASES[] = {
        {ColorConfig::RGB, ColorConfig::Byte, ColorConfig::BGR, "no failure"},
        {ColorConfig::SpaceMax, ColorConfig::Byte, 13, "no failure"},
        {ColorConfig::Grayscale, ColorConfig::Byte, 13,
         "Can`t change color space: number of components in source and destination format are different"},
        {ColorConfig::RGB, ColorConfig::RGB565, ColorConfig::RGB,
         "Can`t change color space of image with RGB565 format"},
        {ColorConfig::RGBA, ColorConfig::RGBA4444, ColorConfig::BGRA,
         "Can`t change color space of image with RGBA4444 format"},
    };
    for (const auto& expected : CASES) {
        Image image(2, 2, expected.space, expected.format);
        // Asked before the change, because the answer must foretell whether setSpace throws.
        const bool possible = image.canSetSpace(expected.newSpace);
        const std::string failure = failureOf([&] { image.setSpace(expected.newSpace); });
        EXPECT_EQ(failure, expected.failure);
        EXPECT_EQ(possible, failure == "no failure");
        EXPECT_EQ(image.getSpace(), possible ? expected.newSpace : expected.space);
    }
}

// One picture covers the 65536 pairs of value and alpha: the column is the value, the row the
// alpha. Green runs against red, so mixed-up channels would show.
TEST(Image, PremultipliesWithExactRounding) {
    Image image(256, 256, ColorConfig::RGBA, ColorConfig::Byte);
    for (uint32_t alpha = 0; alpha < 256; ++alpha)
        for (uint32_t value = 0; value < 256; ++value)
            image.setPixel(value, alpha, value << 24 | (255 - value) << 16 | alpha);
    image.premultiply();
    // This is value * alpha / 255 rounded to the nearest number. For 100 and 130 it is (26000 +
    // 255) / 510 = 51, where plain division would give 50. Ties cannot occur, since 2 * value *
    // alpha is even and 255 is odd.
    const auto rounded = [](uint32_t value, uint32_t alpha) { return (2 * value * alpha + 255) / 510; };
    for (uint32_t alpha = 0; alpha < 256; ++alpha)
        for (uint32_t value = 0; value < 256; ++value)
            ASSERT_EQ(image.getPixel(value, alpha),
                      rounded(value, alpha) << 24 | rounded(255 - value, alpha) << 16 | alpha);
    Image bgra(1, 1, ColorConfig::BGRA, ColorConfig::Byte);
    EXPECT_EQ(failureOf([&] { bgra.premultiply(); }),
              "Premultiply can only be cast on RGBA image with 'byte' format");
}

// With three rows the middle one stays in place. A picture without rows must pass as well.
TEST(Image, FlipsRows) {
    Image image = makeImage(2, 3, ColorConfig::Grayscale, {1, 2, 3, 4, 5, 6});
    image.flipVertical();
    EXPECT_EQ(bytesOf(image), Bytes({5, 6, 3, 4, 1, 2}));
    Image().flipVertical();
}

TEST(Image, PixelsReadAndWriteTheirFirstFourBytes) {
    Image rgb = makeImage(2, 1, ColorConfig::RGB, {1, 2, 3, 4, 5, 6});
    // RGB has only three bytes, so the lowest byte of the number is 0 and not the neighbour's
    // first byte.
    EXPECT_EQ(rgb.getPixel(0, 0), 0x01020300u);
    EXPECT_EQ(rgb.getPixel(2, 0), 0u);
    // The -1 becomes the largest 32-bit number. Reading outside the picture gives 0.
    EXPECT_EQ(rgb.getPixel(uint32_t(-1), 0), 0u);
    // The 0x0A has no place in an RGB pixel and is dropped; written, it would replace the 4 of the
    // next pixel. The write to row 1 lies outside and does nothing.
    rgb.setPixel(0, 0, 0x0708090A);
    rgb.setPixel(0, 1, 0xFFFFFFFF);
    EXPECT_EQ(bytesOf(rgb), Bytes({7, 8, 9, 4, 5, 6}));

    Image wide(2, 1, ColorConfig::RGBA, ColorConfig::Short);
    // A pixel of this format takes 8 bytes, and only the first four are written.
    wide.setPixel(0, 0, 0x01020304);
    EXPECT_EQ(bytesOf(wide), Bytes({1, 2, 3, 4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}));
}

TEST(Image, RotatesAboutItsCentre) {
    const Image source = makeNumberedImage(4, 2, ColorConfig::RGBA);
    // Zero, negative angles and NaN leave the picture untouched, down to its bytes.
    for (const float angle : {0.0f, -90.0f, std::numeric_limits<float>::quiet_NaN()}) {
        Image image(source);
        image.rotate(angle);
        EXPECT_EQ(bytesOf(image), bytesOf(source));
    }

    Image quarter(source);
    quarter.rotate(90);
    EXPECT_EQ(quarter.getWidth(), 2u);
    EXPECT_EQ(quarter.getHeight(), 4u);

    // Red on the left, green on the right: a quarter turn brings red to the top, a half turn to the right.
    Image halves(40, 20, ColorConfig::RGBA, ColorConfig::Byte);
    for (uint32_t y = 0; y < 20; ++y)
        for (uint32_t x = 0; x < 40; ++x)
            halves.setPixel(x, y, x < 20 ? 0xFF0000FF : 0x00FF00FF);
    // Allows a deviation of 1 in red, green and alpha, since turned pixels may be computed with
    // rounding.
    const auto isRed = [](const Image& image, uint32_t x, uint32_t y) {
        const uint32_t pixel = image.getPixel(x, y);
        EXPECT_GE(pixel & 0xFF, 254u);
        return pixel >> 24 >= 254 && (pixel >> 16 & 0xFF) <= 1;
    };
    Image turned(halves);
    // The picture is now 20 wide and 40 high, so rows 5 and 35 lie well inside the two halves,
    // away from the seam.
    turned.rotate(90);
    EXPECT_TRUE(isRed(turned, 10, 5));
    EXPECT_FALSE(isRed(turned, 10, 35));
    // Starts from the original again, or the angles would add up.
    turned = halves;
    turned.rotate(180);
    EXPECT_FALSE(isRed(turned, 5, 10));
    EXPECT_TRUE(isRed(turned, 35, 10));

    // An eighth turn leaves the corners of the larger picture empty.
    turned = halves;
    turned.rotate(45);
    // Each side becomes (40 + 20) * 0.7071 = 42.4, cut to 42. The centre at (21, 21) is covered by
    // the picture, the corner is not.
    EXPECT_EQ(turned.getWidth(), 42u);
    EXPECT_EQ(turned.getPixel(0, 0), 0u);
    EXPECT_NE(turned.getPixel(21, 21), 0u);

    // A picture without columns has no pixels to turn, and the call must still return normally.
    Image empty(0, 7, ColorConfig::RGBA, ColorConfig::Byte);
    empty.rotate(45);
}

} // namespace
} // namespace Mirath::Image
