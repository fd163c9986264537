#pragma once

// Which modification the renderer applies to a layer's matrices. Java passes the numbers; others mean none.

#include <cstdint>

namespace Mirath::UIEngine {

struct TransformationHint {
    enum Code : uint32_t { None = 0, Custom = 1, WidgetCenter = 2, PixelAlign = 3 };
};

} // namespace Mirath::UIEngine
