#pragma once

// What an EGLSurface of the stand-in is: a pixel buffer, or the back buffers of a native window, which are
// pixel buffers too and are copied into the window when swapped. Bound to one thread at a time, which draws,
// swaps and asks; destroyed when nobody refers to it.

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "platform/egl/private_context.h"
#include "platform/window/native_window.h"

namespace platform {

class Surface {
public:
    // Null with Mesa's error when it refuses the attributes.
    static std::shared_ptr<Surface> createPbuffer(EGLConfig config, const EGLint* attributes);
    // For a window that the caller connected.
    static std::shared_ptr<Surface> createForWindow(EGLConfig config, ANativeWindow* window);

    ~Surface();
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    // The surface by which Mesa knows the back buffer.
    EGLSurface drawable() const { return back.pbuffer; }
    bool isWindow() const { return window != nullptr; }

    // Frames since the back buffer was on show; 0 when its contents are undefined.
    EGLint getBufferAge();
    // The part of the back buffer that the next frame changes, counted from the bottom left corner. Asked for
    // once a frame, after the buffer age and before drawing; else false.
    [[nodiscard]] bool setDamageRegion(const WindowArea& region);

    // Presents the back buffer and takes another one; drawable() may differ afterwards. The damage counts
    // from the bottom left corner; without one everything changed. Only for the thread that has the surface
    // bound.
    void swap(const std::optional<WindowArea>& damage);

    bool preserved = false; // EGL_SWAP_BEHAVIOR

private:
    struct Buffer {
        EGLSurface pbuffer = EGL_NO_SURFACE;
        int width = 0;
        int height = 0;
        uint64_t presented = 0; // the number of the frame it showed; 0 for a new one
    };

    Surface(EGLConfig config, ANativeWindow* window) : config(config), window(window) {}

    Buffer createBuffer() const;
    void poison(PrivateContext::Use& use) const;
    void present(const std::optional<WindowArea>& damage);
    void takeNextBuffer(PrivateContext::Use& use);

    EGLConfig config;
    ANativeWindow* window; // with a reference, and connected
    std::unique_ptr<PrivateContext> service;
    Buffer back;
    std::vector<Buffer> shown; // the latest first
    uint64_t frame = 1;
    bool ageAsked = false;
    std::optional<WindowArea> damageRegion;
    std::vector<uint8_t> pixels;
};

} // namespace platform
