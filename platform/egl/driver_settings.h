#pragma once

// What a test may ask of the stand-ins for EGL and OpenGL ES. Read at each call they concern; any thread.

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "platform/include/platform_export.h"

namespace platform {

struct DriverSettings {
    // How many frames ago the next back buffer was on show. With 0 it is new in each frame; new buffers hold
    // magenta, depth 0 and stencil 0xAA.
    int bufferAge = 2;
    // Whether configurations keep the back buffer over a swap when asked to.
    bool preservesBackBuffer = true;
    // Whether new contexts may share their objects with others.
    bool sharesContexts = true;

    // Extensions of EGL and OpenGL ES that are not announced, and functions that eglGetProcAddress denies.
    std::set<std::string> missing;
    // OpenGL ES extensions that are announced beside the driver's own.
    std::set<std::string> additional;
    // Codes of compressed texture formats that are not announced.
    std::set<int32_t> missingTextureFormats;

    // GL_EXT_ and GL_IMG_multisampled_render_to_texture, when additional names one: drawn without samples.
    int maxSamplesExt = 0;
    int maxSamplesImg = 0;

    // Texts in place of the driver's; empty: the driver's. The vendor begins as the environment variable
    // ZEL_GL_VENDOR has it, for programs in Java.
    std::string glVendor;
    std::string glRenderer;
    std::string glVersion;

    // EGL functions that fail, by name, with the error code that eglGetError gives then.
    std::map<std::string, int32_t, std::less<>> failures;
};

ZEL_PLATFORM_EXPORT DriverSettings driverSettings();
ZEL_PLATFORM_EXPORT void setDriverSettings(const DriverSettings& settings);

// The driver's space-separated list with others added and the missing ones left out.
ZEL_PLATFORM_EXPORT std::string announcedExtensions(const char* list, const std::set<std::string>& others);

// EGL and OpenGL ES hand out texts that stay valid for ever.
ZEL_PLATFORM_EXPORT const char* keepForever(const std::string& text);

} // namespace platform
