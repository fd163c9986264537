#pragma once

// How a test makes libui.so behave like another device's. Link the target platform_ui to use it; set it
// before the engine first asks for a buffer, since it looks the functions up once.

#include <optional>

#include "platform/include/platform_export.h"

namespace platform {

struct GraphicBufferFaults {
    bool constructorMissing = false; // dlsym finds no constructor, as on devices that need the proxy library
    bool constructorThrows = false;
    bool lockFails = false;
    int proxyCheckResult = 0;  // what zelAndroidCheckGraphicBufferConstructor answers
    std::optional<int> stride; // pixels, in place of the padded width
};

ZEL_PLATFORM_EXPORT GraphicBufferFaults& graphicBufferFaults();

// Devices have no proxy library unless their maker added it: from here on dlopen("libZelPlatformProxy.so")
// finds it.
ZEL_PLATFORM_EXPORT bool installPlatformProxy();

} // namespace platform
