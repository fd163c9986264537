/*
 * Checks the graphic buffers that keep their pixels in raw memory, in an Image, in an Android
 * native buffer and in a Java bitmap: which pairs of colour space and format they accept, how
 * large their rows are, and how nested locks share one mapping. The native tests steer the
 * platform through a process-wide set of faults that make construction or mapping fail on demand,
 * and compare the refusal messages. The bitmap tests run on a Java machine made for the test and
 * wrap one bitmap in several buffers, which shows what outlives a single buffer.
 */
#include "platform/graphic_buffer/faults.h"
#include "platform/log/log_capture.h"
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"
#include "scene_model/graphic_buffers/graphic_buffer_image_wrap.h"
#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"
#include "testing/engine/refusal.h"
#include "testing/java_vm.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <thread>

namespace Mirath::EngineModel {
namespace {

using Image::ColorConfig;
using Runtime::JavaMachine;
using System::refusalOf;

TEST(GraphicBuffer, RawMemoryHoldsWhatItsFormatTakes) {
    // All buffers are 10 by 10. RGBA with shorts takes 4 * 2 bytes for a pixel, so 80 for a row
    // and 800 in all; RGB565 takes 2 bytes, so 20 and 200. A row length of 16 replaces the width,
    // 16 * 10 = 160, while 3 is less than the width and gives way to 10. The unknown format 9
    // gives an empty buffer and no exception.
    const struct {
        uint32_t space, format, rowLength;
        uint64_t size, rowSize;
    } CASES[] = {
        {ColorConfig::RGBA, ColorConfig::Short, 0, 800, 80},
        {ColorConfig::RGB, ColorConfig::RGB565, 0, 200, 20},
        {ColorConfig::Grayscale, ColorConfig::Byte, 16, 160, 16},
        {ColorConfig::Grayscale, ColorConfig::Byte, 3, 100, 10}, // rows never overlap
        {ColorConfig::RGBA, 9, 0, 0, 0},
    };
    for (const auto& expected : CASES) {
        GraphicBufferRawMemory buffer(10, 10, expected.space, expected.format, expected.rowLength);
        EXPECT_EQ(buffer.getSize(), expected.size);
        EXPECT_EQ(buffer.getRowSize(), expected.rowSize);
        // Writing the whole reported size lets a memory checker notice an allocation that is
        // smaller than that. For the empty buffer nothing is written.
        std::fill_n(static_cast<uint8_t*>(buffer.lock()), buffer.getSize(), 1);
    }
    const GraphicBufferRawMemory plain(8, 8, ColorConfig::RGB, ColorConfig::Byte);
    // The size of compressed data is the one given, 32, and not 8 * 8 * 3 = 192. Equal dimensions,
    // space and format do not make it compatible with a plain buffer.
    GraphicBufferRawMemory compressed(32, 8, 8, ColorConfig::RGB, ColorConfig::Byte, 0x8D64);
    EXPECT_EQ(compressed.getSize(), 32U);
    EXPECT_FALSE(compressed.isCompatible(plain));
}

TEST(GraphicBuffer, WrapsAnImageWithoutACopy) {
    const SmartPtr<Image::Image> image(new Image::Image(4, 2, ColorConfig::RGBA, ColorConfig::Byte));
    GraphicBufferImageWrap buffer(image);
    // Equal pointers prove that the pixels are the image's own. A row takes 4 * 4 = 16 bytes, and
    // two rows make 32.
    EXPECT_EQ(buffer.lock(), image->getData());
    EXPECT_EQ(buffer.getSize(), 32U);
    EXPECT_EQ(buffer.getRowSize(), 16U);
}

// On a device without the constructor, the maker's proxy library builds the buffers if it can. This test must
// be the first of its process to ask for a native buffer.
TEST(GraphicBufferAndroidNative, LooksForAConstructorUntilThereIsOne) {
    platform::GraphicBufferFaults& faults = platform::graphicBufferFaults();
    faults.constructorMissing = true;
    const auto create = [] {
        GraphicBufferAndroidNative buffer(5, 3, ColorConfig::RGBA, ColorConfig::Byte);
        EXPECT_NE(buffer.lock(), nullptr);
    };
    // at() throws on an empty log, so a missing line fails the test instead of reading past the
    // end.
    const auto firstLineOf = [](const platform::LogCapture& log) { return log.records().at(0); };

    {
        // Each attempt has a capture of its own, so that the first line belongs to that attempt.
        const platform::LogCapture log;
        EXPECT_EQ(refusalOf(create), "Failed to lookup some GraphicBuffer functions");
        EXPECT_EQ(firstLineOf(log), (platform::LogRecord{3, "ZEL", "platform proxy library not found"}));
    }
    ASSERT_TRUE(platform::installPlatformProxy());
    // A proxy that is found but reports an error is refused like a missing one, and only the log
    // tells them apart.
    faults.proxyCheckResult = 5;
    {
        const platform::LogCapture log;
        EXPECT_EQ(refusalOf(create), "Failed to lookup some GraphicBuffer functions");
        EXPECT_EQ(firstLineOf(log).text, "platform proxy library: can't constructor graphic buffer, error=5");
    }
    // The constructor is still missing here, so it is the proxy that builds the buffer. That this
    // attempt succeeds shows that the two failed lookups were not remembered as final.
    faults.proxyCheckResult = 0;
    EXPECT_EQ(refusalOf(create), "nothing was thrown");
}

class NativeBuffer : public testing::Test {
protected:
    // Builds a buffer only to drop it again and returns the message of the refusal, or "nothing
    // was thrown" if the buffer could be made.
    static std::string refusal(uint32_t width, uint32_t height, uint32_t space, uint32_t format) {
        return refusalOf([&] { GraphicBufferAndroidNative(width, height, space, format); });
    }
    static std::string refusal() { return refusal(10, 4, ColorConfig::RGB, ColorConfig::RGB565); }

    // The faults belong to the whole process, so they are reset here, even after a failed
    // assertion, to keep them out of the next test.
    ~NativeBuffer() override { faults = {}; }

    platform::GraphicBufferFaults& faults = platform::graphicBufferFaults();
};

TEST_F(NativeBuffer, RefusesWhatThePlatformCannotHold) {
    constexpr auto other565 = "GraphicBufferAndroidNative::init() 565 format supported only with RGB";
    constexpr auto otherByte =
        "GraphicBufferAndroidNative::init() Byte format supported only with BGRA and RGBA";
    EXPECT_EQ(refusal(4, 4, ColorConfig::RGBA, ColorConfig::RGB565), other565);
    EXPECT_EQ(refusal(4, 4, ColorConfig::BGR, ColorConfig::Byte), otherByte);
    EXPECT_EQ(refusal(4, 4, ColorConfig::RGBA, ColorConfig::Float),
              "GraphicBufferAndroidNative::init() Uncompatible buffer format");
    // Space and format are fine here, so the request gets as far as the platform. The zeros show
    // that no usable buffer came back.
    EXPECT_EQ(refusal(1 << 20, 1 << 20, ColorConfig::RGBA, ColorConfig::Byte),
              "RenderTexture2DNativeCache::init() validate stride failed, width - 1048576, height - 1048576, "
              "nativeWidth - 0, nativeHeight - 0, nativeStride - 0");
}

TEST_F(NativeBuffer, ChecksTheRowsThatThePlatformGives) {
    const std::string problem = "RenderTexture2DNativeCache::init() validate stride failed, width - 10, "
                                "height - 4, nativeWidth - 10, nativeHeight - 4, nativeStride - ";
    // A row may be up to 4096 pixels longer than the width: 4106 passes and 4107 is refused. Fewer
    // pixels than the width, 9 for 10, are refused as well.
    faults.stride = 10 + 4096;
    EXPECT_EQ(refusal(), "nothing was thrown");
    faults.stride = 10 + 4097;
    EXPECT_EQ(refusal(), problem + "4107");
    faults.stride = 9;
    EXPECT_EQ(refusal(), problem + "9");
    // The stride is still the bad 9, but the message is another one: a buffer that was not made is
    // noticed before its rows are checked.
    faults.constructorThrows = true;
    EXPECT_EQ(refusal(), "RenderTexture2DNativeCache::init() mNativeBuffer == NULL");
}

TEST_F(NativeBuffer, StaysMappedUntilTheLastUnlock) {
    GraphicBufferAndroidNative buffer(10, 4, ColorConfig::RGB, ColorConfig::Byte);
    // More than 10 * 3 bytes, so a row of RGB bytes takes more room than its pixels need. Code
    // that walks the rows has to step by the stride and not by width times three.
    EXPECT_GT(buffer.getStride(), 30U);
    EXPECT_EQ(buffer.getSize(), uint64_t(buffer.getStride()) * 4);

    faults.lockFails = true;
    // A failed lock must not be counted. If it were, the unlocks below would leave one lock over,
    // and the last lock() would still return the pixels.
    EXPECT_EQ(buffer.lock(), nullptr);
    faults.lockFails = false;
    void* const pixels = buffer.lock();
    ASSERT_NE(pixels, nullptr);

    // From here on the platform would refuse to map the pixels.
    faults.lockFails = true;
    // The number of open locks goes 2, 1, 2, 1, 0 from here on. Until it reaches 0, lock() returns
    // the existing pointer without asking the platform, which would now refuse.
    EXPECT_EQ(buffer.lock(), pixels);
    buffer.unlock();
    EXPECT_EQ(buffer.lock(), pixels);
    buffer.unlock();
    buffer.unlock();
    EXPECT_EQ(buffer.lock(), nullptr);
    // An unlock after a failed lock has to be harmless, as callers may pair the two without
    // looking at the result.
    buffer.unlock();
}

// The application writes into a direct texture while the render thread copies patches into it.
TEST(NativeBufferThreads, ShareTheMapping) {
    GraphicBufferAndroidNative buffer(2, 1, ColorConfig::RGBA, ColorConfig::Byte);
    // Each thread writes only to its own pixel, at byte 0 or byte 4, so what the threads compete
    // for is the mapping and its lock count, not the pixels.
    const auto write = [&](int pixel) {
        for (int i = 0; i < 200; ++i) {
            const GraphicBufferLock lock(buffer);
            // A failed assertion returns from the lambda, so it ends the writing of this thread
            // only and the join below is still reached.
            ASSERT_NE(lock.get(), nullptr);
            lock.get()[4 * pixel] = uint8_t(i);
        }
    };
    std::thread renderThread(write, 0);
    write(1);
    renderThread.join();
}

class BitmapBuffer : public testing::Test {
protected:
    // The bitmap keeps the buffer's pixels after the buffer is gone.
    static JavaMachine::SharedLocalRef createBitmap(uint32_t space, uint32_t format) {
        return GraphicBufferOnBitmap(7, 3, space, format).getBitmap();
    }

    // Makes a bitmap with compressed content through a static method of the Bitmap class that
    // takes the format and a byte array. The array's contents do not matter, only its length.
    jobject createCompressed(int width, int height, int format, int byteCount) {
        const jclass type = env->FindClass("android/graphics/Bitmap");
        const jmethodID create =
            env->GetStaticMethodID(type, "createCompressed", "(III[B)Landroid/graphics/Bitmap;");
        const jobject bitmap =
            env->CallStaticObjectMethod(type, create, width, height, format, env->NewByteArray(byteCount));
        EXPECT_EQ(java.takeException(), "");
        return bitmap;
    }

    // The last argument is false, so that trying to wrap a bitmap does not recycle it.
    static std::string refusal(jobject bitmap, uint32_t compressedType = 0, uint64_t byteSize = 0) {
        return refusalOf([&] { GraphicBufferOnBitmap(bitmap, compressedType, byteSize, false); });
    }

    // Declared before env, which is taken from it: members are initialised in this order.
    const zel_testing::JavaVm java;
    JNIEnv* const env = java.env();
};

TEST_F(BitmapBuffer, MakesABitmapOfEachConfiguration) {
    // A null problem marks a pair that is accepted. The others name the end of the expected
    // message.
    const struct {
        uint32_t space, format;
        const char* problem;
    } CASES[] = {
        {ColorConfig::RGBA, ColorConfig::Byte, nullptr},
        {ColorConfig::BGRA, ColorConfig::Byte, nullptr},
        {ColorConfig::Grayscale, ColorConfig::Byte, nullptr},
        {ColorConfig::RGB, ColorConfig::RGB565, nullptr},
        {ColorConfig::RGBA, ColorConfig::RGBA4444, nullptr},
        {ColorConfig::RGB, ColorConfig::Byte, "Byte format supported only with BGRA , RGBA , Grayscale"},
        {ColorConfig::RGBA, ColorConfig::RGB565, "565 format supported only with RGB"},
        {ColorConfig::RGB, ColorConfig::RGBA4444, "4444 format supported only with RGBA"},
        {ColorConfig::RGBA, ColorConfig::Float, "Uncompatible buffer format"},
    };
    for (const auto& [space, format, problem] : CASES) {
        if (problem) {
            EXPECT_EQ(refusalOf([&] { GraphicBufferOnBitmap(7, 3, space, format); }),
                      std::string("GraphicBufferOnBitmap::GraphicBufferOnBitmap() ") + problem);
            continue;
        }
        const GraphicBufferOnBitmap created(7, 3, space, format);
        // Wraps the bitmap just made, so that space, format and size are read back from Java and
        // not from the arguments.
        const GraphicBufferOnBitmap wrapped(created.getBitmap().get(), 0, 0, false);
        // The bitmap does not keep the order of the channels, so BGRA comes back as RGBA.
        EXPECT_EQ(wrapped.getSpace(), space == ColorConfig::BGRA ? uint32_t(ColorConfig::RGBA) : space);
        EXPECT_EQ(wrapped.getFormat(), format);
        EXPECT_EQ(wrapped.getWidth(), 7U);
        EXPECT_EQ(wrapped.getHeight(), 3U);
        EXPECT_EQ(wrapped.getSize(), uint64_t(wrapped.getStride()) * 3);
        EXPECT_EQ(created.getSize(), wrapped.getSize());
    }
    // Zero and negative dimensions are raised to 1 and not refused.
    const GraphicBufferOnBitmap smallest(0, -3, ColorConfig::RGBA, ColorConfig::Byte);
    EXPECT_EQ(smallest.getWidth(), 1U);
    EXPECT_EQ(smallest.getHeight(), 1U);

    // More than Java allocates.
    EXPECT_EQ(
        refusalOf([] { GraphicBufferOnBitmap(1 << 20, 1 << 20, ColorConfig::RGBA, ColorConfig::Byte); }),
        "GraphicBufferOnBitmap::GraphicBufferOnBitmap(), Can not create bitmap");
}

TEST_F(BitmapBuffer, RefusesBitmapsThatItCannotRead) {
    constexpr auto ETC1 = 0x8D64;
    const jobject compressed = createCompressed(8, 8, ETC1, 32);
    // Without a compressed type the buffer goes by the bitmap's own configuration, which it does
    // not know.
    EXPECT_EQ(refusal(compressed),
              "GraphicBufferOnBitmap::GraphicBufferOnBitmap() Uncompatible buffer format");
    // The caller gives the type and the byte size. 32 bytes are exactly what the bitmap holds, and
    // 33 are one too many.
    EXPECT_EQ(refusal(compressed, ETC1, 32), "nothing was thrown");
    EXPECT_EQ(refusal(compressed, ETC1, 33),
              "GraphicBufferOnBitmap::GraphicBufferOnBitmap() Compressed data is larger than the bitmap");
    EXPECT_EQ(refusal(nullptr), "GraphicBufferOnBitmap::GraphicBufferOnBitmap(), Can not create bitmap");
}

TEST_F(BitmapBuffer, RecyclesItsBitmapOnlyWhenAsked) {
    const auto bitmap = createBitmap(ColorConfig::RGBA, ColorConfig::Byte);
    {
        GraphicBufferOnBitmap first(bitmap.get(), 0, 0, false);
        EXPECT_NE(first.lock(), nullptr); // left locked
    }
    // The bitmap can still be wrapped, although the first buffer went away without an unlock.
    EXPECT_EQ(refusal(bitmap.get()), "nothing was thrown");

    // Made before the bitmap is recycled by the next buffer, whose last argument is true. It
    // thereby shows the difference between the two cases: an existing buffer gets null from
    // lock(), a new one is refused.
    GraphicBufferOnBitmap other(bitmap.get(), 0, 0, false);
    { const GraphicBufferOnBitmap last(bitmap.get(), 0, 0, true); }
    EXPECT_EQ(other.lock(), nullptr);
    EXPECT_EQ(refusal(bitmap.get()), "GraphicBufferOnBitmap::GraphicBufferOnBitmap() "
                                     "Can not create graphic buffer. Bitmap was freed.");
}

TEST_F(BitmapBuffer, StaysMappedUntilTheLastUnlock) {
    GraphicBufferOnBitmap buffer(7, 3, ColorConfig::RGBA, ColorConfig::Byte);
    void* const pixels = buffer.lock();
    ASSERT_NE(pixels, nullptr);
    EXPECT_EQ(buffer.lock(), pixels);
    buffer.unlock();
    // One lock is still open, so the pixels stay mapped. The next lock() shares that mapping, and
    // only when both are closed does a lock have to ask Java again and get null.
    buffer.recycle(); // from here on Java refuses to map the pixels
    EXPECT_EQ(buffer.lock(), pixels);
    buffer.unlock();
    buffer.unlock();
    EXPECT_EQ(buffer.lock(), nullptr);
}

} // namespace
} // namespace Mirath::EngineModel
