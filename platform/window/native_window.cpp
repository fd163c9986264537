/*
 * Keeps a window's size, its connected flag and a copy of its last frame behind one mutex, so
 * threads may share it. A producer calls connect, presents frames and then disconnects; each
 * present copies the damaged rows and wakes those blocked in waitForFrame. Readers take whole
 * copies through lastFrame. The C functions at the end forward to the same methods.
 */
#include "platform/window/native_window.h"

#include <cerrno>
#include <cstring>

using platform::WindowArea;
using platform::WindowFrame;

ANativeWindow* ANativeWindow::create(int width, int height) {
    return new ANativeWindow(width, height);
}

void ANativeWindow::acquire() {
    std::lock_guard lock(mutex);
    ++references;
}

// The lock's scope ends before the delete, since destroying a mutex that is still held is
// undefined. With two references the first call returns early and the second deletes.
void ANativeWindow::release() {
    {
        std::lock_guard lock(mutex);
        if (--references > 0)
            return;
    }
    delete this;
}

int ANativeWindow::getWidth() const {
    std::lock_guard lock(mutex);
    return width;
}

int ANativeWindow::getHeight() const {
    std::lock_guard lock(mutex);
    return height;
}

void ANativeWindow::setSize(int newWidth, int newHeight) {
    std::lock_guard lock(mutex);
    width = newWidth;
    height = newHeight;
}

bool ANativeWindow::connect() {
    std::lock_guard lock(mutex);
    if (connected)
        return false;
    connected = true;
    return true;
}

void ANativeWindow::disconnect() {
    std::lock_guard lock(mutex);
    connected = false;
}

void ANativeWindow::present(int frameWidth, int frameHeight, const WindowArea& damage,
                            const WindowArea& damageRegion, const uint8_t* rgba) {
    std::lock_guard lock(mutex);
    // A new size discards the old pixels and zeroes the buffer, so whatever the damage leaves out
    // reads as transparent black.
    if (frame.width != frameWidth || frame.height != frameHeight) {
        frame.width = frameWidth;
        frame.height = frameHeight;
        frame.rgba.assign(size_t(frameWidth) * frameHeight * 4, 0);
    }
    const size_t rowBytes = size_t(damage.width) * 4;
    for (int row = 0; row < damage.height; ++row) {
        // The source has its bottom row first and the frame its top row first, so rows are flipped
        // within the area. With y = 2 and height = 3, row 0 lands in frame row 2 and is read from
        // source row 2.
        uint8_t* target = &frame.rgba[(size_t(damage.y + row) * frameWidth + damage.x) * 4];
        std::memcpy(target, rgba + (damage.height - 1 - row) * rowBytes, rowBytes);
    }
    frame.damage = damage;
    frame.damageRegion = damageRegion;
    ++frame.number;
    presented.notify_all();
}

WindowFrame ANativeWindow::lastFrame() const {
    std::lock_guard lock(mutex);
    return frame;
}

bool ANativeWindow::waitForFrame(uint64_t number, std::chrono::milliseconds timeout) const {
    std::unique_lock lock(mutex);
    // The predicate is tested before sleeping, so a frame that was already presented returns true
    // at once.
    return presented.wait_for(lock, timeout, [&] { return frame.number >= number; });
}

extern "C" {

ZEL_PLATFORM_EXPORT void ANativeWindow_acquire(ANativeWindow* window) {
    window->acquire();
}

ZEL_PLATFORM_EXPORT void ANativeWindow_release(ANativeWindow* window) {
    window->release();
}

ZEL_PLATFORM_EXPORT int32_t ANativeWindow_getWidth(ANativeWindow* window) {
    return window ? window->getWidth() : -EINVAL;
}

ZEL_PLATFORM_EXPORT int32_t ANativeWindow_getHeight(ANativeWindow* window) {
    return window ? window->getHeight() : -EINVAL;
}
}
