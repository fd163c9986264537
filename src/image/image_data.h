#pragma once

// The pixels of an image, top row first and without gaps. Images that were built from the same storage share
// it; one thread at a time uses it.

#include "core/system/smart_ptr.h"

#include <cstdint>

namespace Mirath::Image {

class ImageData {
public:
    virtual ~ImageData() = default;
    [[nodiscard]] virtual System::SmartPtr<ImageData> clone() const = 0;
    // Null when there are no pixels.
    [[nodiscard]] virtual unsigned char* getData() = 0;
    [[nodiscard]] virtual uint32_t getWidth() const = 0;
    [[nodiscard]] virtual uint32_t getHeight() const = 0;
    [[nodiscard]] virtual uint32_t getSpace() const = 0;
    [[nodiscard]] virtual uint32_t getFormat() const = 0;
    [[nodiscard]] virtual uint32_t getExtra() const = 0;
};

} // namespace Mirath::Image
