#pragma once

// The platform's graphic buffer, which its callers know only by the mangled names of its functions and build
// in 1024 bytes of their own. One thread uses it at a time.

#include <cstdint>

#include "platform/graphic_buffer/native_buffer.h"
#include "platform/include/platform_export.h"

namespace android {

class ZEL_PLATFORM_EXPORT GraphicBuffer {
public:
    // A size or format that cannot be had gives a buffer of size 0 whose lock fails. The shorter constructor,
    // without the requestor's name, is defined apart: a test can hide it.
    GraphicBuffer(uint32_t width, uint32_t height, int format, uint32_t usage, const char* requestor);
    ~GraphicBuffer();
    GraphicBuffer(const GraphicBuffer&) = delete;
    GraphicBuffer& operator=(const GraphicBuffer&) = delete;

    // Both answer 0 or a negative error. A failed lock leaves a null address.
    int lock(uint32_t usage, void** address);
    int unlock();

    ANativeWindowBuffer* getNativeBuffer() const;

private:
    mutable platform::NativeBuffer descriptor;
};

static_assert(sizeof(GraphicBuffer) <= 1024);

} // namespace android
