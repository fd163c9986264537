#pragma once

// A native window with an OpenGL ES 3 context of its own, current on the thread that made it until it ends.
// For tests that draw with OpenGL ES itself; tests of the engine's own contexts take a NativeWindow.

#include <EGL/egl.h>
#include <android/native_window.h>

#include "platform/window/native_window.h"
#include "testing/picture.h"

#include <string>

namespace zel_testing {

// Owns one reference to a window without a display.
class NativeWindow {
public:
    NativeWindow(int width, int height) : window(ANativeWindow::create(width, height)) {}
    ~NativeWindow() { window->release(); }
    NativeWindow(const NativeWindow&) = delete;
    NativeWindow& operator=(const NativeWindow&) = delete;

    ANativeWindow* get() const { return window; }
    ANativeWindow* operator->() const { return window; }

    // A reference for somebody who takes one over.
    [[nodiscard]] ANativeWindow* share() const {
        window->acquire();
        return window;
    }

    // What the window shows: the last frame that was swapped.
    [[nodiscard]] Picture picture() const;

private:
    ANativeWindow* window;
};

class GlWindow {
public:
    // Throws std::runtime_error when the machine has no OpenGL ES driver.
    explicit GlWindow(int width = 256, int height = 256);
    ~GlWindow();
    GlWindow(const GlWindow&) = delete;
    GlWindow& operator=(const GlWindow&) = delete;

    const NativeWindow& window() const { return nativeWindow; }

    // What was drawn since the last swap, which need not happen.
    [[nodiscard]] Picture drawn() const;
    void swap();

private:
    NativeWindow nativeWindow;
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface surface = EGL_NO_SURFACE;
};

// The current framebuffer's pixels, without touching the state of the current context.
[[nodiscard]] Picture readPixels(int width, int height);

// Compiles a shader for a program of the current context; the two end together.
void attachShader(unsigned program, unsigned stage, const std::string& source);

} // namespace zel_testing
