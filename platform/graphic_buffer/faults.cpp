/*
 * Keeps one shared set of fault switches and loads the proxy library on request.
 */
#include "platform/graphic_buffer/faults.h"

#include <dlfcn.h>

namespace platform {

GraphicBufferFaults& graphicBufferFaults() {
    static constinit GraphicBufferFaults faults;
    return faults;
}

bool installPlatformProxy() {
    return dlopen(ZEL_PLATFORM_PROXY, RTLD_LAZY) != nullptr;
}

} // namespace platform
