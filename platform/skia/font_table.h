#pragma once

// The platform's fonts: a fixed table of files, not a search, so that every machine draws the same. A file is
// opened when first needed and stays one object until the process ends. Any thread may ask.

#include "platform/skia/typeface.h"

namespace platform::skia {

// A null name is the default family; an unknown one gives null.
[[nodiscard]] Typeface* findFamily(const char* name, bool bold);
// The first fallback font that has the character, or null.
[[nodiscard]] Typeface* findFallback(uint32_t character, bool bold);

} // namespace platform::skia
