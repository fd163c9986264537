#pragma once

// Access to the pixels of an android.graphics.Bitmap, from any thread that is attached to the Java VM.

#include <jni.h>
#include <stdint.h>

#include "platform_export.h"

#ifdef __cplusplus
extern "C" {
#endif

enum {
    ANDROID_BITMAP_RESULT_SUCCESS = 0,
    ANDROID_BITMAP_RESULT_BAD_PARAMETER = -1,
    ANDROID_BITMAP_RESULT_JNI_EXCEPTION = -2,
    ANDROID_BITMAP_RESULT_ALLOCATION_FAILED = -3,
};

enum AndroidBitmapFormat {
    ANDROID_BITMAP_FORMAT_NONE = 0,
    ANDROID_BITMAP_FORMAT_RGBA_8888 = 1,
    ANDROID_BITMAP_FORMAT_RGB_565 = 4,
    ANDROID_BITMAP_FORMAT_RGBA_4444 = 7,
    ANDROID_BITMAP_FORMAT_A_8 = 8,
};

typedef struct {
    uint32_t width;
    uint32_t height;
    uint32_t stride; // bytes from one row to the next
    int32_t format;  // an AndroidBitmapFormat, or the OpenGL ES code of compressed blocks
    uint32_t flags;  // 0
} AndroidBitmapInfo;

ZEL_PLATFORM_EXPORT int AndroidBitmap_getInfo(JNIEnv* env, jobject bitmap, AndroidBitmapInfo* info);

// The address stays valid until the matching unlock, even when Java recycles the bitmap meanwhile.
ZEL_PLATFORM_EXPORT int AndroidBitmap_lockPixels(JNIEnv* env, jobject bitmap, void** address);
ZEL_PLATFORM_EXPORT int AndroidBitmap_unlockPixels(JNIEnv* env, jobject bitmap);

#ifdef __cplusplus
}
#endif
