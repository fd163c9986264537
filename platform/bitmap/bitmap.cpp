/*
 * Answers the native bitmap functions by calling methods of the Java Bitmap object. They build a
 * BitmapCall, which looks up the class and the method, and go on only if it tests true. An
 * unsuitable object gives BAD_PARAMETER, a failed call JNI_EXCEPTION. BitmapCall clears Java
 * exceptions from its look-up and its call, so they surface as result codes.
 */
#include <android/bitmap.h>

namespace {

// The class of a Java bitmap with one of its methods; tells a foreign object from a bitmap.
class BitmapCall {
public:
    BitmapCall(JNIEnv* javaEnv, jobject javaBitmap, const char* method, const char* signature)
        : env(javaEnv), bitmap(javaBitmap), bitmapClass(env->FindClass("android/graphics/Bitmap")) {
        // JNI counts null as an instance of any class, hence the separate test of the bitmap.
        if (bitmapClass && bitmap && env->IsInstanceOf(bitmap, bitmapClass))
            id = env->GetMethodID(bitmapClass, method, signature);
        // A failed look-up leaves an exception pending, with which most JNI calls are not allowed.
        clearException();
    }
    ~BitmapCall() { env->DeleteLocalRef(bitmapClass); }
    // A copy would delete the same local reference a second time.
    BitmapCall(const BitmapCall&) = delete;
    BitmapCall& operator=(const BitmapCall&) = delete;

    explicit operator bool() const { return id != nullptr; }

    // Call only if the object tests true. The result is a local reference that the caller deletes.
    jobject callObject() {
        jobject result = env->CallObjectMethod(bitmap, id);
        return clearException() ? nullptr : result;
    }

    bool callBoolean() {
        const jboolean result = env->CallBooleanMethod(bitmap, id);
        // The exception is checked first, so that it is cleared whatever the result was.
        return !clearException() && result;
    }

private:
    bool clearException() {
        if (!env->ExceptionCheck())
            return false;
        env->ExceptionClear();
        return true;
    }

    JNIEnv* env;
    jobject bitmap;
    jclass bitmapClass;
    jmethodID id = nullptr;
};

} // namespace

int AndroidBitmap_getInfo(JNIEnv* env, jobject bitmap, AndroidBitmapInfo* info) {
    if (!env || !info)
        return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
    BitmapCall describe(env, bitmap, "describe", "()[I");
    if (!describe)
        return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
    auto values = static_cast<jintArray>(describe.callObject());
    if (!values)
        return ANDROID_BITMAP_RESULT_JNI_EXCEPTION;
    // In order: width, height, stride and format; the flags are set to 0.
    jint numbers[4];
    env->GetIntArrayRegion(values, 0, 4, numbers);
    env->DeleteLocalRef(values);
    *info = {uint32_t(numbers[0]), uint32_t(numbers[1]), uint32_t(numbers[2]), numbers[3], 0};
    return ANDROID_BITMAP_RESULT_SUCCESS;
}

int AndroidBitmap_lockPixels(JNIEnv* env, jobject bitmap, void** address) {
    if (!env)
        return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
    BitmapCall lock(env, bitmap, "lockPixels", "()Ljava/nio/ByteBuffer;");
    if (!lock)
        return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
    jobject pixels = lock.callObject();
    if (!pixels)
        return ANDROID_BITMAP_RESULT_JNI_EXCEPTION;
    // A caller may pass null to lock without asking for the address.
    if (address)
        *address = env->GetDirectBufferAddress(pixels);
    env->DeleteLocalRef(pixels);
    return ANDROID_BITMAP_RESULT_SUCCESS;
}

int AndroidBitmap_unlockPixels(JNIEnv* env, jobject bitmap) {
    if (!env)
        return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
    BitmapCall unlock(env, bitmap, "unlockPixels", "()Z");
    if (!unlock)
        return ANDROID_BITMAP_RESULT_BAD_PARAMETER;
    // A Java result of false is reported just like an exception.
    return unlock.callBoolean() ? ANDROID_BITMAP_RESULT_SUCCESS : ANDROID_BITMAP_RESULT_JNI_EXCEPTION;
}
