// libZelPlatformProxy.so: builds graphic buffers on devices whose libui.so has another constructor.
#include <new>

#include "platform/graphic_buffer/faults.h"
#include "platform/graphic_buffer/graphic_buffer.h"

extern "C" {

ZEL_PLATFORM_EXPORT int zelAndroidCheckGraphicBufferConstructor() {
    return platform::graphicBufferFaults().proxyCheckResult;
}

// The caller's storage must be large enough and aligned for a GraphicBuffer. This calls the
// constructor that takes a requestor, so constructorMissing has no effect here, while
// constructorThrows still does.
ZEL_PLATFORM_EXPORT void zelAndroidConstructGraphicBuffer(void* storage, uint32_t width, uint32_t height,
                                                          int format, uint32_t usage, const char* requestor) {
    new (storage) android::GraphicBuffer(width, height, format, usage, requestor);
}
}
