#pragma once

// Skia's typefaces as HarfBuzz sees them: a face reads a typeface's tables, and a font asks a paint for
// glyphs and their measures. They belong to one shaper and its thread.

#include "ui/text/bridges/harfbuzz_interface.h"
#include "ui/text/bridges/skia_handles.h"

#include <memory>
#include <unordered_map>

namespace Mirath::UIEngine {

// With the `…_destroy` function of the table.
template <typename T>
using HarfbuzzPtr = std::unique_ptr<T, void (*)(T*)>;

// One face for each typeface, which keeps the tables and shaping plans that HarfBuzz has read and made.
class FaceCache {
public:
    // The cache's, like a reference to the typeface, for as long as it lives.
    [[nodiscard]] hb_face_t* getFace(const Skia::SkiaTypeface& typeface);

private:
    std::unordered_map<uint32_t, HarfbuzzPtr<hb_face_t>> faces; // by unique id
};

// The paint must have the face's typeface for as long as the font is used.
[[nodiscard]] HarfbuzzPtr<hb_font_t> createFont(hb_face_t* face, Skia::SkiaPaint& paint);

} // namespace Mirath::UIEngine
