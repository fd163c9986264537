// The constructor that the engine looks up by its mangled name. It is an indirect function, so that each
// dlsym asks whether it is there: devices differ in that.
#include <new>

#include "platform/graphic_buffer/faults.h"
#include "platform/graphic_buffer/graphic_buffer.h"

extern "C" {

using Constructor = void (*)(void* storage, uint32_t width, uint32_t height, int format, uint32_t usage);

static void construct(void* storage, uint32_t width, uint32_t height, int format, uint32_t usage) {
    new (storage) android::GraphicBuffer(width, height, format, usage, "<Unknown>");
}

__attribute__((no_sanitize("address", "undefined", "thread"))) Constructor chooseConstructor() {
    return platform::graphicBufferFaults().constructorMissing ? nullptr : construct;
}

ZEL_PLATFORM_EXPORT void graphicBufferConstructor(void* storage, uint32_t width, uint32_t height, int format,
                                                  uint32_t usage) __asm__("_ZN7android13GraphicBufferC1Ejjij")
    __attribute__((ifunc("chooseConstructor")));
}
