/*
 * Tests the AndroidBitmap functions by looking at the same pixels from two sides: through the
 * locked pointer, and through Java's Canvas and getPixel. The fixture starts the VM or joins the
 * running one, and its helpers create, fill and read bitmaps over JNI. They ask for a pending
 * exception after the Java calls, because hardly any JNI function may be called while one is
 * pending.
 */
#include <android/bitmap.h>
#include <gtest/gtest.h>

#include <cstring>

#include "testing/java_vm.h"

namespace {

class Bitmap : public testing::Test {
protected:
    jobject create(int width, int height, const char* config) {
        jclass configClass = env->FindClass("android/graphics/Bitmap$Config");
        jmethodID valueOf = env->GetStaticMethodID(configClass, "valueOf",
                                                   "(Ljava/lang/String;)Landroid/graphics/Bitmap$Config;");
        jobject value = env->CallStaticObjectMethod(configClass, valueOf, env->NewStringUTF(config));
        // EXPECT and not ASSERT, which would need a function that returns void.
        EXPECT_EQ(java.takeException(), "");
        jmethodID createBitmap = env->GetStaticMethodID(
            bitmapClass, "createBitmap", "(IILandroid/graphics/Bitmap$Config;)Landroid/graphics/Bitmap;");
        jobject bitmap = env->CallStaticObjectMethod(bitmapClass, createBitmap, width, height, value);
        EXPECT_EQ(java.takeException(), "");
        return bitmap;
    }

    void fill(jobject bitmap, uint32_t color) {
        jclass canvasClass = env->FindClass("android/graphics/Canvas");
        jmethodID construct = env->GetMethodID(canvasClass, "<init>", "(Landroid/graphics/Bitmap;)V");
        jmethodID drawColor = env->GetMethodID(canvasClass, "drawColor", "(I)V");
        jobject canvas = env->NewObject(canvasClass, construct, bitmap);
        // Leaves this helper only; the test that called it goes on.
        ASSERT_EQ(java.takeException(), "");
        env->CallVoidMethod(canvas, drawColor, jint(color));
        ASSERT_EQ(java.takeException(), "");
    }

    uint32_t getPixel(jobject bitmap, int x, int y) {
        const jint color =
            env->CallIntMethod(bitmap, env->GetMethodID(bitmapClass, "getPixel", "(II)I"), x, y);
        EXPECT_EQ(java.takeException(), "");
        return uint32_t(color);
    }

    // The order counts: env is taken from java, and the class is looked up through env.
    const zel_testing::JavaVm java;
    JNIEnv* env = java.env();
    jclass bitmapClass = env->FindClass("android/graphics/Bitmap");
};

// An orange in each layout, as the last pixel of a bitmap whose rows have a gap.
TEST_F(Bitmap, SharesItsPixelsWhileLocked) {
    // Multi-byte values are as a little-endian machine reads them. In RGB_565 red ff becomes 31,
    // green 88 becomes 34 and blue 0, so 31 << 11 | 34 << 5 is fc40. RGBA_4444 keeps the upper
    // half of each channel: f, 8, 0, f.
    const struct {
        const char* config;
        int format;
        size_t pixelSize;
        uint32_t drawn; // what native code finds after Java drew ffff8800
    } CASES[] = {
        {"ARGB_8888", ANDROID_BITMAP_FORMAT_RGBA_8888, 4, 0xff0088ff},
        {"RGB_565", ANDROID_BITMAP_FORMAT_RGB_565, 2, 0xfc40},
        {"ARGB_4444", ANDROID_BITMAP_FORMAT_RGBA_4444, 2, 0xf80f},
        {"ALPHA_8", ANDROID_BITMAP_FORMAT_A_8, 1, 0xff},
    };
    for (const auto& expected : CASES) {
        SCOPED_TRACE(expected.config);
        jobject bitmap = create(5, 3, expected.config);
        AndroidBitmapInfo info;
        ASSERT_EQ(AndroidBitmap_getInfo(env, bitmap, &info), ANDROID_BITMAP_RESULT_SUCCESS);
        EXPECT_EQ(info.width, 5u);
        EXPECT_EQ(info.height, 3u);
        EXPECT_EQ(info.format, expected.format);
        // Greater, not equal: this proves the gap, without which a wrong use of the stride would
        // go unnoticed.
        EXPECT_GT(info.stride, 5 * expected.pixelSize);

        void* pixels = nullptr;
        ASSERT_EQ(AndroidBitmap_lockPixels(env, bitmap, &pixels), ANDROID_BITMAP_RESULT_SUCCESS);
        // Row 2, column 4: the last of 5 x 3 pixels.
        unsigned char* last = static_cast<unsigned char*>(pixels) + 2 * info.stride + 4 * expected.pixelSize;
        // Zeroed, since the smaller formats fill just its lower bytes.
        uint32_t value = 0;
        std::memcpy(&value, last, expected.pixelSize);
        EXPECT_EQ(value, 0u);
        fill(bitmap, 0xffff8800);
        std::memcpy(&value, last, expected.pixelSize);
        EXPECT_EQ(value, expected.drawn);
        // The other direction: native code clears the pixel and Java must see it without an
        // unlock. RGB_565 has no alpha, so there the cleared pixel reads as opaque black.
        std::memset(last, 0, expected.pixelSize);
        EXPECT_EQ(getPixel(bitmap, 4, 2), expected.format == ANDROID_BITMAP_FORMAT_RGB_565 ? 0xff000000 : 0);
        EXPECT_EQ(AndroidBitmap_unlockPixels(env, bitmap), ANDROID_BITMAP_RESULT_SUCCESS);
    }
}

TEST_F(Bitmap, KeepsLockedPixelsWhenRecycled) {
    jobject bitmap = create(64, 64, "ARGB_8888");
    void* pixels = nullptr;
    ASSERT_EQ(AndroidBitmap_lockPixels(env, bitmap, &pixels), ANDROID_BITMAP_RESULT_SUCCESS);
    // Recycling and then collecting garbage gives the VM its chance to free the memory while the
    // lock is held.
    env->CallVoidMethod(bitmap, env->GetMethodID(bitmapClass, "recycle", "()V"));
    ASSERT_EQ(java.takeException(), "");
    jclass system = env->FindClass("java/lang/System");
    env->CallStaticVoidMethod(system, env->GetStaticMethodID(system, "gc", "()V"));
    ASSERT_EQ(java.takeException(), "");
    // Writes the whole 64 x 64 bitmap at 4 bytes a pixel; freed memory would show here as a crash
    // or a sanitizer report.
    std::memset(pixels, 1, 64 * 64 * 4);
    EXPECT_EQ(AndroidBitmap_unlockPixels(env, bitmap), ANDROID_BITMAP_RESULT_SUCCESS);

    // The one lock is already given back, so a second unlock has to fail, and a recycled bitmap
    // cannot be locked again. An object of another class is refused with an error code too.
    EXPECT_LT(AndroidBitmap_unlockPixels(env, bitmap), 0);
    EXPECT_LT(AndroidBitmap_lockPixels(env, bitmap, &pixels), 0);
    EXPECT_LT(AndroidBitmap_lockPixels(env, env->NewStringUTF("no bitmap"), &pixels), 0);
}

} // namespace
