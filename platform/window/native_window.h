#pragma once

// A window without a display: it has a size, takes the frames that EGL presents and keeps the last one for a
// test or a demo to read. Counted; any thread may use it.

#include <android/native_window.h>

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <vector>

#include "platform/include/platform_export.h"

namespace platform {

// Counted from the top left corner, in pixels.
struct WindowArea {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    bool operator==(const WindowArea&) const = default;
};

struct WindowFrame {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> rgba; // four bytes a pixel, the top row first
    uint64_t number = 0;       // frames presented so far; 0 before the first
    WindowArea damage;         // what the last swap declared as changed
    WindowArea damageRegion;   // what the frame declared before drawing that it would draw
};

} // namespace platform

struct ZEL_PLATFORM_EXPORT ANativeWindow {
public:
    // With one reference, which the caller releases.
    static ANativeWindow* create(int width, int height);

    void acquire();
    void release();

    int getWidth() const;
    int getHeight() const;
    // The application's surface changed; who draws learns of it by asking for the size.
    void setSize(int width, int height);

    // One EGL surface at a time may draw into a window: false when there is one.
    [[nodiscard]] bool connect();
    void disconnect();

    // Shows pixels of a frame (the bottom row first, packed to the area's width). As on a device only the
    // damaged area is taken, so that a frame which declares too little leaves old pixels on show. An area
    // that covers the frame may change the frame's size.
    void present(int frameWidth, int frameHeight, const platform::WindowArea& damage,
                 const platform::WindowArea& damageRegion, const uint8_t* rgba);

    platform::WindowFrame lastFrame() const;
    // Waits until so many frames were presented; false after the time-out.
    [[nodiscard]] bool waitForFrame(uint64_t number,
                                    std::chrono::milliseconds timeout = std::chrono::seconds(10)) const;

private:
    ANativeWindow(int width, int height) : width(width), height(height) {}
    ~ANativeWindow() = default;

    mutable std::mutex mutex;
    mutable std::condition_variable presented;
    int references = 1;
    int width;
    int height;
    bool connected = false;
    platform::WindowFrame frame;
};
