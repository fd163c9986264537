#pragma once

// The changed areas of the last frames. The platform may hand out a back buffer that has missed some frames;
// what it missed is drawn again. Part of the renderer, used on its thread. Rectangles have their origin at
// the top left of the surface, scissor rectangles at the bottom left.

#include "renderer/opengl/rectangles.h"

#include <cstddef>
#include <vector>

namespace Mirath::GraphicsEngine {

struct DamageHistoryNode {
    DamageHistoryNode* previous = nullptr;
    DamageHistoryNode* next = nullptr;
    DirtyRect rect;
    bool valid = false;
};

class DamageHistory {
public:
    void init(std::int32_t size, std::int32_t alignment);
    [[nodiscard]] bool isEnabled() const { return enabled; }

    void push(const DirtyRect& rect);
    // Records that nothing changed, as a point at the last change's corner, and returns that point.
    DirtyRect pushEmpty(const DirtyRect& rect);

    // The aligned area of all recorded frames; false, with `out` as it was, when there is none yet.
    bool scissorOfAll(std::int32_t width, std::int32_t height, ScissorRect& out) const;
    // The aligned area that a buffer `age` frames old lacks; records `rect`.
    bool scissorWithAge(const DirtyRect& rect, unsigned age, std::int32_t width, std::int32_t height,
                        ScissorRect& out);
    [[nodiscard]] ScissorRect alignRect(std::int32_t width, std::int32_t height, const DirtyRect& rect) const;

    void dump() const;

private:
    // The area around `rect` and the last `count` recorded frames.
    [[nodiscard]] DirtyRect unitedWithNewest(const DirtyRect& rect, std::size_t count) const;

    std::vector<DamageHistoryNode> nodes; // a ring, never resized after init
    DamageHistoryNode* cursor = nullptr;  // written next; the node before it is the newest
    std::int32_t alignment = 0;
    bool enabled = false;
};

} // namespace Mirath::GraphicsEngine
