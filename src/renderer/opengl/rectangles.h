#pragma once

// The rectangles of the renderer. Each kind has its own type, since each has its own origin and order.

#include <algorithm>
#include <cstdint>
#include <limits>

namespace Mirath::GraphicsEngine {

// A changed area in pixels. Whether y grows up or down is said where one is kept.
struct DirtyRect {
    float x0 = 0;
    float y0 = 0;
    float x1 = 0;
    float y1 = 0;

    [[nodiscard]] bool isEmpty() const { return x0 >= x1 || y0 >= y1; }

    // The smallest rectangle around both, empty ones included.
    [[nodiscard]] DirtyRect united(const DirtyRect& other) const {
        return {std::min(x0, other.x0), std::min(y0, other.y0), std::max(x1, other.x1),
                std::max(y1, other.y1)};
    }
};

// An area as glScissor takes it: origin at the bottom left.
struct ScissorRect {
    std::int32_t y = 0;
    std::int32_t x = 0;
    std::int32_t width = 0;
    std::int32_t height = 0;
};

// The edges of an area in whole window pixels; y grows up, so top is the larger one.
struct WindowBounds {
    std::int32_t left = 0;
    std::int32_t top = 0;
    std::int32_t right = 0;
    std::int32_t bottom = 0;

    [[nodiscard]] static constexpr WindowBounds everything() {
        using Limits = std::numeric_limits<std::int32_t>;
        return {Limits::min(), Limits::max(), Limits::max(), Limits::min()};
    }

    [[nodiscard]] bool isEmpty() const { return left >= right || bottom >= top; }

    // Sharing an edge counts.
    [[nodiscard]] bool touches(const WindowBounds& other) const {
        return left <= other.right && right >= other.left && top >= other.bottom && bottom <= other.top;
    }

    [[nodiscard]] bool overlaps(const WindowBounds& other) const {
        return left < other.right && right > other.left && bottom < other.top && top > other.bottom;
    }

    bool operator==(const WindowBounds&) const = default;

    [[nodiscard]] WindowBounds intersection(const WindowBounds& other) const {
        return {std::max(left, other.left), std::min(top, other.top), std::min(right, other.right),
                std::max(bottom, other.bottom)};
    }

    // The smallest area around both, empty ones included.
    [[nodiscard]] WindowBounds united(const WindowBounds& other) const {
        return {std::min(left, other.left), std::max(top, other.top), std::max(right, other.right),
                std::min(bottom, other.bottom)};
    }
};

[[nodiscard]] inline WindowBounds toWindowBounds(const ScissorRect& rect) {
    return {.left = rect.x, .top = rect.y + rect.height, .right = rect.x + rect.width, .bottom = rect.y};
}

} // namespace Mirath::GraphicsEngine
