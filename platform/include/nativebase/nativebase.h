#pragma once

// The descriptor by which the platform's window buffers are known outside libui.so. EGL takes a pointer to it
// as an EGL_NATIVE_BUFFER_ANDROID; it belongs to the graphic buffer that returned it and dies with it.

#include <cstdint>

struct android_native_base_t {
    int magic;
    int version; // size of the whole descriptor
    void* reserved[4];
    void (*incRef)(android_native_base_t* base);
    void (*decRef)(android_native_base_t* base);
};

struct ANativeWindowBuffer {
    android_native_base_t common;
    int width;
    int height;
    int stride; // in pixels
    int format; // 1 RGBA_8888, 3 RGB_888, 4 RGB_565, 5 BGRA_8888
};
