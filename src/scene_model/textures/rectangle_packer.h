#pragma once

// Places rectangles in a bin of fixed size: what a texture atlas asks where its images go. A packer belongs
// to one atlas and is used on that atlas's thread.

#include "core/system/non_copyable.h"

#include <cstdint>

namespace Mirath::EngineModel {

class RectanglePacker : private System::NonCopyable {
public:
    struct Size {
        int16_t width = 0;
        int16_t height = 0;
    };

    // y grows away from the edge at which the bin starts to fill.
    struct Rect {
        int16_t x = 0;
        int16_t y = 0;
        int16_t width = 0;
        int16_t height = 0;

        bool operator==(const Rect&) const = default;
    };

    virtual ~RectanglePacker() = default;

    // The area of the rectangles placed and not removed, and its part of the bin.
    [[nodiscard]] virtual uint32_t getUsedArea() const = 0;
    [[nodiscard]] virtual float getOccupancy() const = 0;
    // Four zeros when there is no room.
    [[nodiscard]] virtual Rect insert(const Size& size) = 0;
    // Only for rectangles that `insert` returned and that are still placed.
    virtual void remove(const Rect& rect) = 0;
    virtual void clear() = 0;
};

// Registered for each thread in the EngineModelManager.
class RectanglePackerFactory {
public:
    virtual ~RectanglePackerFactory() = default;
    // A new packer that the caller owns.
    [[nodiscard]] virtual RectanglePacker* createRectanglePacker(uint16_t binWidth, uint16_t binHeight) = 0;
};

} // namespace Mirath::EngineModel
