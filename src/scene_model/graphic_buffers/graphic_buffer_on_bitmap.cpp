/*
 * Keeps pixels in a Java Bitmap, either one created here or one handed in, and gives native code
 * access to them. Both constructors read the bitmap's real stride, settle the size and, as the
 * last step, register the bitmap under this object's address. Locking, unlocking and recycling
 * look it up again through that registration, so it must outlast them. Mapped pixels are shared
 * through a count and an address guarded by a mutex. Java exceptions are cleared right after the
 * calls that may raise them, and failures come back as null, a log entry or a C++ exception.
 */
#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"

#include "core/logging/logging.h"
#include "core/runtime/exception.h"
#include "core/runtime/java_failure.h"
#include "core/runtime/java_reference.h"
#include "image/picture_limits.h"
#include "scene_model/codes.h"
#include "scene_model/exception.h"

#include <android/bitmap.h>

#include <algorithm>
#include <string>

namespace Mirath::EngineModel {

namespace {

using Image::ColorConfig;
using Runtime::clearJavaFailure;
using Runtime::JavaLocalRef;
using Runtime::JavaMachine;

// The operation's name goes into the message, as the same failure can come from a constructor, a
// lock, an unlock or a recycle.
JNIEnv* requireEnv(const char* operation) {
    if (JNIEnv* const env = JavaMachine::getEnv())
        return env;
    throw Runtime::NullPointerException(std::string("GraphicBufferOnBitmap::") + operation +
                                        ", JNIEnv is NULL");
}

void logError(const std::string& message) {
    Logging::getModule("GraphicBufferOnBitmap").error(message);
}

// One of the platform's Java classes. What fails in Java gives null and leaves no exception pending.
class PlatformClass {
public:
    // A class that is not found leaves the reference null. The methods below test it, so callers
    // need to check only their final result.
    PlatformClass(JNIEnv* env, const char* name) : env(env), type(env->FindClass(name)) {
        clearJavaFailure(*env);
    }

    // Null covers both a missing class and a missing method. A failed lookup leaves a
    // NoSuchMethodError pending, and it must be cleared before further JNI calls are made.
    [[nodiscard]] jmethodID findMethod(const char* name, const char* signature) const {
        const jmethodID method = type ? env->GetMethodID(type.get(), name, signature) : nullptr;
        clearJavaFailure(*env);
        return method;
    }

    template <typename... Arguments>
    [[nodiscard]] JavaLocalRef<> callStatic(const char* name, const char* signature,
                                            Arguments... arguments) const {
        // The exception is cleared even if the method is null, because clearJavaFailure() stands
        // first in the condition. The result of the call is likewise handed on only when Java
        // raised nothing.
        const jmethodID method = type ? env->GetStaticMethodID(type.get(), name, signature) : nullptr;
        if (clearJavaFailure(*env) || method == nullptr)
            return {};
        JavaLocalRef<> result(env->CallStaticObjectMethod(type.get(), method, arguments...));
        return clearJavaFailure(*env) ? JavaLocalRef<>() : std::move(result);
    }

private:
    JNIEnv* env;
    JavaLocalRef<jclass> type;
};

constexpr auto bitmapClassName = "android/graphics/Bitmap";

// The name of the Bitmap.Config that holds such pixels.
const char* getConfigName(uint32_t space, uint32_t format) {
    // RGBA and BGRA share one config, as both take four bytes per pixel. Three-byte RGB has no
    // matching config and is refused.
    switch (format) {
    case ColorConfig::Byte:
        if (space == ColorConfig::RGBA || space == ColorConfig::BGRA)
            return "ARGB_8888";
        if (space == ColorConfig::Grayscale)
            return "ALPHA_8";
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() "
                        "Byte format supported only with BGRA , RGBA , Grayscale");
    case ColorConfig::RGB565:
        if (space == ColorConfig::RGB)
            return "RGB_565";
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() 565 format supported only with RGB");
    case ColorConfig::RGBA4444:
        if (space == ColorConfig::RGBA)
            return "ARGB_4444";
        throw Exception(
            "GraphicBufferOnBitmap::GraphicBufferOnBitmap() 4444 format supported only with RGBA");
    default:
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() Uncompatible buffer format");
    }
}

// Null when it is too large, or Java refuses.
JavaLocalRef<> createBitmap(JNIEnv* env, uint32_t width, uint32_t height, const char* configName) {
    // Checked before Java is asked for memory. The constructor turns each null returned from here
    // into one exception.
    if (!Image::isWithinPictureLimits(width, height))
        return {};
    const PlatformClass configClass(env, "android/graphics/Bitmap$Config");
    const JavaLocalRef<jstring> name(env->NewStringUTF(configName));
    if (clearJavaFailure(*env))
        return {};
    // The enum constant is obtained by its name through valueOf(), so an unknown name raises a
    // Java exception that callStatic() turns into null.
    const JavaLocalRef<> config =
        configClass.callStatic("valueOf", "(Ljava/lang/String;)Landroid/graphics/Bitmap$Config;", name.get());
    if (!config)
        return {};
    return PlatformClass(env, bitmapClassName)
        .callStatic("createBitmap", "(IILandroid/graphics/Bitmap$Config;)Landroid/graphics/Bitmap;",
                    static_cast<jint>(width), static_cast<jint>(height), config.get());
}

// Stops a recycled bitmap before its dimensions and format are read. If isRecycled() itself fails,
// its answer means nothing, so the bitmap is refused as well.
void refuseRecycled(JNIEnv* env, jobject bitmap) {
    const PlatformClass bitmapClass(env, bitmapClassName);
    const jmethodID isRecycled = bitmapClass.findMethod("isRecycled", "()Z");
    if (isRecycled == nullptr)
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() "
                        "Can not find Bitmap.isRecycled() method");
    const bool recycled = env->CallBooleanMethod(bitmap, isRecycled);
    if (clearJavaFailure(*env) || recycled)
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() "
                        "Can not create graphic buffer. Bitmap was freed.");
}

struct PixelLayout {
    uint32_t space;
    uint32_t format;
};

// The reverse of getConfigName(), except that four-byte pixels come back as RGBA: a wrapped bitmap
// carries no sign of having been filled as BGRA.
PixelLayout toPixelLayout(int32_t bitmapFormat) {
    switch (bitmapFormat) {
    case ANDROID_BITMAP_FORMAT_RGBA_8888:
        return {ColorConfig::RGBA, ColorConfig::Byte};
    case ANDROID_BITMAP_FORMAT_RGB_565:
        return {ColorConfig::RGB, ColorConfig::RGB565};
    case ANDROID_BITMAP_FORMAT_RGBA_4444:
        return {ColorConfig::RGBA, ColorConfig::RGBA4444};
    case ANDROID_BITMAP_FORMAT_A_8:
        return {ColorConfig::Grayscale, ColorConfig::Byte};
    default:
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() Uncompatible buffer format");
    }
}

} // namespace

// Dimensions below 1 are raised to 1, so 0 by -5 becomes a 1 by 1 bitmap. The body reads
// this->width and this->height, because the parameters of the same names still hold the unclamped
// values.
GraphicBufferOnBitmap::GraphicBufferOnBitmap(int width, int height, uint32_t space, uint32_t format)
    : GraphicBuffer(std::max(width, 1), std::max(height, 1), space, format, CompressedType::None) {
    JNIEnv* const env = requireEnv("GraphicBufferOnBitmap()");
    const JavaLocalRef<> bitmap = createBitmap(env, this->width, this->height, getConfigName(space, format));
    if (!bitmap)
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap(), Can not create bitmap");

    AndroidBitmapInfo info;
    if (AndroidBitmap_getInfo(env, bitmap.get(), &info) == ANDROID_BITMAP_RESULT_SUCCESS)
        strideBytes = info.stride;
    // The size includes the padding at the end of rows: a stride of 512 and 100 rows make 51200
    // bytes. A stride of 0 falls back to packed rows.
    setSize(strideBytes ? uint64_t(strideBytes) * this->height : getPackedSize());
    JavaMachine::registerObject(this, bitmap.get(), true);
}

// The base starts as a 1 by 1 RGBA picture, and the real dimensions replace that once the bitmap
// has been read. If anything throws on the way, the destructor does not run, so the bitmap is
// neither recycled nor unregistered.
GraphicBufferOnBitmap::GraphicBufferOnBitmap(jobject bitmap, uint32_t wrappedCompressedType,
                                             uint64_t byteSize, bool recycleOnRelease)
    : GraphicBuffer(1, 1, ColorConfig::RGBA, ColorConfig::Byte, wrappedCompressedType),
      recycleOnRelease(recycleOnRelease) {
    if (bitmap == nullptr)
        throw Runtime::NullPointerException(
            "GraphicBufferOnBitmap::GraphicBufferOnBitmap(), Can not create bitmap");
    JNIEnv* const env = requireEnv("GraphicBufferOnBitmap()");
    refuseRecycled(env, bitmap);
    AndroidBitmapInfo info;
    if (AndroidBitmap_getInfo(env, bitmap, &info) != ANDROID_BITMAP_RESULT_SUCCESS)
        throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() "
                        "Can not get information of android bitmap");

    width = info.width;
    height = info.height;
    strideBytes = info.stride;
    const uint64_t bitmapSize = uint64_t(strideBytes) * height;
    // For compressed data the bitmap is merely a container: space and format stay RGBA bytes
    // whatever its config, and the size is the caller's byte count. That count must fit in stride
    // times height, so a stride of 1024 and 256 rows hold at most 262144 bytes.
    if (compressedType == CompressedType::None) {
        const PixelLayout layout = toPixelLayout(info.format);
        space = layout.space;
        format = layout.format;
        setSize(strideBytes ? bitmapSize : getPackedSize());
    } else {
        if (byteSize > bitmapSize)
            throw Exception("GraphicBufferOnBitmap::GraphicBufferOnBitmap() "
                            "Compressed data is larger than the bitmap");
        setSize(byteSize);
    }
    JavaMachine::registerObject(this, bitmap, true);
}

GraphicBufferOnBitmap::~GraphicBufferOnBitmap() {
    // Each step is taken whatever became of the one before: a bitmap that stayed registered would keep the
    // next buffer at this address from being made.
    const auto attempt = [](auto step) {
        // An exception leaving a destructor would end the process, so each step's failure is
        // logged and goes no further.
        try {
            step();
        } catch (const std::exception& exception) {
            logError(std::string("GraphicBufferOnBitmap::~GraphicBufferOnBitmap, - "
                                 "exception in destructor, - ") +
                     exception.what());
        } catch (...) {
            logError("GraphicBufferOnBitmap::~GraphicBufferOnBitmap, - "
                     "urecognized exception in destructor");
        }
    };
    attempt([this] {
        // Cutting the count to 1 makes a single unlock() release the pixels however many locks are
        // left. A count of 0 stays 0, and unlock() then does nothing.
        lockCount = std::min(lockCount, 1);
        unlock();
    });
    attempt([this] {
        if (recycleOnRelease)
            recycle();
    });
    // Comes last because unlock() and recycle() both find the bitmap through the registration.
    attempt([this] { JavaMachine::unregisterObject(this, true); });
}

JavaMachine::SharedLocalRef GraphicBufferOnBitmap::getBitmap() const {
    return JavaMachine::getObject(this);
}

void* GraphicBufferOnBitmap::lock() {
    const Runtime::LockGuard guard(mutex);
    // Only the first lock maps the pixels; nested ones get the same address. A failed attempt
    // leaves the address null and the count unchanged, so no unlock is owed.
    if (lockedAddress == nullptr)
        lockPixels();
    if (lockedAddress != nullptr)
        ++lockCount;
    return lockedAddress;
}

// Expects the caller to hold the mutex. It reports success through lockedAddress alone, which
// stays null when no bitmap is registered.
void GraphicBufferOnBitmap::lockPixels() {
    JNIEnv* const env = requireEnv("lock()");
    const JavaMachine::SharedLocalRef bitmap = getBitmap();
    if (bitmap.get() == nullptr)
        return;
    if (AndroidBitmap_lockPixels(env, bitmap.get(), &lockedAddress) == ANDROID_BITMAP_RESULT_SUCCESS)
        return;
    logError("GraphicBufferOnBitmap::lock, - error in lock");
    // Whatever the failed call may have written is dropped, since lock() takes a non-null address
    // for a mapping.
    lockedAddress = nullptr;
}

void GraphicBufferOnBitmap::unlock() {
    const Runtime::LockGuard guard(mutex);
    if (lockCount == 0 || --lockCount > 0)
        return;
    // Cleared before the steps that can fail, so the next lock() maps the pixels anew instead of
    // returning an old address.
    lockedAddress = nullptr;
    JNIEnv* const env = requireEnv("unlock()");
    const JavaMachine::SharedLocalRef bitmap = getBitmap();
    if (bitmap.get() == nullptr)
        return;
    if (AndroidBitmap_unlockPixels(env, bitmap.get()) != ANDROID_BITMAP_RESULT_SUCCESS)
        logError("GraphicBufferOnBitmap::unlock, - error in unlock");
}

// Runs in the destructor after the pixels are unlocked. A missing method throws and is logged
// there, while an exception raised by Java's recycle() is just cleared.
void GraphicBufferOnBitmap::recycle() {
    JNIEnv* const env = requireEnv("recycle()");
    const JavaMachine::SharedLocalRef bitmap = getBitmap();
    if (bitmap.get() == nullptr)
        return;
    const PlatformClass bitmapClass(env, bitmapClassName);
    const jmethodID method = bitmapClass.findMethod("recycle", "()V");
    if (method == nullptr)
        throw Exception("GraphicBufferOnBitmap::recycle() Can not find Bitmap.recycle() method");
    env->CallVoidMethod(bitmap.get(), method);
    clearJavaFailure(*env);
}

} // namespace Mirath::EngineModel
