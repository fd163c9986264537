/*
 * Builds a platform graphic buffer inside storage owned by this class, through functions found by
 * symbol name at run time. The function table is filled on first use, and construction, locking
 * and destruction all go through it. The constructor translates the pixel format, constructs the
 * platform object, takes its native buffer, checks the dimensions and only then derives stride and
 * size. Afterwards lock and unlock share a count and an address under one mutex, so that nested
 * users see a single mapping.
 */
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"

#include "core/logging/log_always.h"
#include "core/logging/logging.h"
#include "core/runtime/dynamic_library.h"
#include "core/runtime/exception.h"
#include "scene_model/codes.h"
#include "scene_model/exception.h"

#include <dlfcn.h>
#include <nativebase/nativebase.h>

#include <string>

namespace Mirath::EngineModel {

namespace {

constexpr char logTag[] = "ZEL";

// The platform's bits for: the processor reads and writes often, the GPU samples.
constexpr uint32_t lockUsage = 0x3 | 0x30 | 0x100;

// How many pixels a row may take beyond the picture.
constexpr int64_t largestPadding = 4096;

// The function type comes from the variable passed in, and nothing checks it against the library,
// so a wrong declaration shows up only when called. A missing symbol leaves null, which
// requireAll() looks for later.
template <typename Function>
void lookUp(void* library, const char* symbol, Function& function) {
    function = reinterpret_cast<Function>(dlsym(library, symbol));
}

// The platform's class of graphic buffers, known by the mangled names of its functions only. Each takes the
// storage of the object first.
struct PlatformFunctions {
    using Construct = void (*)(void*, uint32_t width, uint32_t height, int format, uint32_t usage);
    using ProxyConstruct = void (*)(void*, uint32_t width, uint32_t height, int format, uint32_t usage,
                                    const char* requestor);

    Construct construct = nullptr;
    ProxyConstruct proxyConstruct = nullptr; // in place of a missing constructor
    void (*destroy)(void*) = nullptr;
    int (*lock)(void*, uint32_t usage, void** address) = nullptr;
    int (*unlock)(void*) = nullptr;
    ANativeWindowBuffer* (*getNativeBuffer)(const void*) = nullptr;

    // Looked up once; after a failure the next call tries again.
    static const PlatformFunctions& get() {
        // A constructor that throws leaves the static uninitialised, which is what makes the retry
        // work. Threads that arrive during the first lookup wait for it.
        static const PlatformFunctions functions;
        return functions;
    }

private:
    PlatformFunctions() {
        // Stays open: the functions are used until the process ends.
        void* const library = Runtime::openSystemLibrary("libui.so", RTLD_LAZY);
        if (library == nullptr)
            throw Exception("Couldn't load android library");
        lookUp(library, "_ZN7android13GraphicBufferC1Ejjij", construct);
        lookUp(library, "_ZN7android13GraphicBufferD1Ev", destroy);
        lookUp(library, "_ZN7android13GraphicBuffer4lockEjPPv", lock);
        lookUp(library, "_ZN7android13GraphicBuffer6unlockEv", unlock);
        lookUp(library, "_ZNK7android13GraphicBuffer15getNativeBufferEv", getNativeBuffer);
        if (construct == nullptr)
            findProxyConstructor();
        requireAll();
    }

    // Every early return leaves proxyConstruct null, so a failure here is only logged and
    // requireAll() then raises the exception. The library's own check must return 0 before its
    // constructor is taken.
    void findProxyConstructor() {
        void* const library = dlopen("libZelPlatformProxy.so", RTLD_LAZY);
        if (library == nullptr)
            return Logging::logAlways(Logging::Priority::Debug, logTag, "platform proxy library not found");
        int (*check)() = nullptr;
        lookUp(library, "zelAndroidCheckGraphicBufferConstructor", check);
        if (check == nullptr)
            return Logging::logAlways(Logging::Priority::Debug, logTag,
                                      "platform proxy library: check symbol not found");
        if (const int error = check())
            return Logging::logAlways(Logging::Priority::Debug, logTag,
                                      "platform proxy library: can't constructor graphic buffer, error=%d",
                                      error);
        lookUp(library, "zelAndroidConstructGraphicBuffer", proxyConstruct);
    }

    // One of the two constructors is enough, but the other four functions are all required. Past
    // this point callers use the pointers without testing them.
    void requireAll() const {
        if ((construct || proxyConstruct) && destroy && lock && unlock && getNativeBuffer)
            return;
        const auto log = [](const char* name, auto function) {
            Logging::logAlways(Logging::Priority::Debug, logTag, "%s: %p", name,
                               reinterpret_cast<void*>(function));
        };
        log("fGraphicBufferCtor", construct);
        log("fGraphicBufferDtor", destroy);
        log("fGraphicBufferLock", lock);
        log("fGraphicBufferUnlock", unlock);
        log("fGraphicBufferGetNativeBuffer", getNativeBuffer);
        throw Exception("Failed to lookup some GraphicBuffer functions");
    }
};

struct PlatformFormat {
    int code;
    uint32_t bytesPerPixel;
};

// The byte count goes with the code because the platform reports its stride in pixels.
// Combinations without a code throw before any platform object exists.
PlatformFormat toPlatformFormat(uint32_t space, uint32_t format) {
    using Image::ColorConfig;
    switch (format) {
    case ColorConfig::RGB565:
        if (space == ColorConfig::RGB)
            return {4, 2};
        throw Exception("GraphicBufferAndroidNative::init() 565 format supported only with RGB");
    case ColorConfig::Byte:
        if (space == ColorConfig::RGBA)
            return {1, 4};
        if (space == ColorConfig::RGB)
            return {3, 3};
        if (space == ColorConfig::BGRA)
            return {5, 4};
        throw Exception("GraphicBufferAndroidNative::init() Byte format supported only with BGRA and RGBA");
    default:
        throw Exception("GraphicBufferAndroidNative::init() Uncompatible buffer format");
    }
}

} // namespace

// The destructor has to run while the storage is still allocated, since the platform object lives
// inside it. Deleting the storage alone would not release what that object holds.
void GraphicBufferAndroidNative::DestroyPlatformObject::operator()(Storage* object) const {
    PlatformFunctions::get().destroy(object);
    delete object;
}

GraphicBufferAndroidNative::GraphicBufferAndroidNative(uint32_t width, uint32_t height, uint32_t space,
                                                       uint32_t format)
    : GraphicBuffer(width, height, space, format, CompressedType::None) {
    Logging::Logging::getInstance().getRootModule().debug("GraphicBufferAndroidNative(%d, %d, %d, %d)", width,
                                                          height, space, format);
    const PlatformFunctions& functions = PlatformFunctions::get();
    const PlatformFormat platformFormat = toPlatformFormat(space, format);
    // Failures in this block end up as a null native buffer and are reported by the one exception
    // below. A failed symbol lookup or an unsupported format was raised before it and keeps its
    // own message.
    try {
        auto storage = std::make_unique<Storage>();
        if (functions.construct)
            functions.construct(storage.get(), width, height, platformFormat.code, lockUsage);
        else
            functions.proxyConstruct(storage.get(), width, height, platformFormat.code, lockUsage, "[ZEL]");
        // Ownership moves only after construction. Had the constructor thrown, the plain
        // unique_ptr would free the bytes without running the platform destructor on an object
        // that was never built.
        platformObject.reset(storage.release());
        nativeBuffer = functions.getNativeBuffer(platformObject.get());
    } catch (...) {
        nativeBuffer = nullptr;
    }
    if (nativeBuffer == nullptr)
        throw Runtime::NullPointerException("RenderTexture2DNativeCache::init() mNativeBuffer == NULL");
    checkNativeBuffer();
    // The stride is converted from pixels to bytes: 1024 pixels of RGBA bytes give 4096. The size
    // is multiplied in 64 bits, because 65536 bytes by 65536 rows would wrap to 0 in 32.
    strideBytes = static_cast<uint32_t>(nativeBuffer->stride) * platformFormat.bytesPerPixel;
    setSize(strideBytes ? uint64_t(strideBytes) * height : getPackedSize());
}

// Runs before the members are destroyed, so the platform object still exists. One platform unlock
// is enough for any count, since nested locks share one mapping.
GraphicBufferAndroidNative::~GraphicBufferAndroidNative() {
    if (lockCount != 0)
        PlatformFunctions::get().unlock(platformObject.get());
}

// Whoever fills the buffer or samples it relies on these numbers.
void GraphicBufferAndroidNative::checkNativeBuffer() const {
    // Compared as signed 64-bit numbers, so a negative value from the platform is refused instead
    // of turning into a huge one. For a width of 1000, strides from 1000 to 5096 pixels pass.
    const int64_t stride = nativeBuffer->stride;
    if (nativeBuffer->width == int64_t(width) && nativeBuffer->height == int64_t(height) && stride >= width &&
        stride <= width + largestPadding)
        return;
    throw Exception("RenderTexture2DNativeCache::init() validate stride failed, width - " +
                    std::to_string(width) + ", height - " + std::to_string(height) + ", nativeWidth - " +
                    std::to_string(nativeBuffer->width) + ", nativeHeight - " +
                    std::to_string(nativeBuffer->height) + ", nativeStride - " +
                    std::to_string(nativeBuffer->stride));
}

void* GraphicBufferAndroidNative::lock() {
    const Runtime::LockGuard guard(lockMutex);
    // Only the first holder calls the platform; later ones get the stored address. A null address
    // is not counted, so the caller owes no unlock and the next call tries again.
    if (lockCount == 0)
        PlatformFunctions::get().lock(platformObject.get(), lockUsage, &lockedAddress);
    if (lockedAddress != nullptr)
        ++lockCount;
    return lockedAddress;
}

void GraphicBufferAndroidNative::unlock() {
    const Runtime::LockGuard guard(lockMutex);
    // A call without a matching lock does nothing. With two holders the first unlock takes the
    // count from 2 to 1 and returns, and the second goes on to unmap.
    if (lockCount == 0 || --lockCount > 0)
        return;
    lockedAddress = nullptr;
    PlatformFunctions::get().unlock(platformObject.get());
}

} // namespace Mirath::EngineModel
