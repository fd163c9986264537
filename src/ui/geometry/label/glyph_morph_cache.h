#pragma once

// Keeps every glyph and every morph between two glyphs that was ever asked for, so that a label tessellates a
// step only the first time that it is shown. All labels of the process share one, under one lock.

#include "core/runtime/fast_mutex.h"
#include "ui/geometry/glyphs/glyph_key.h"
#include "ui/geometry/label/glyph_cached_geometry.h"

#include <map>

namespace Mirath::UIEngine {

// The key under which a step of a morph is kept, and the step as it is counted there: the lower glyph comes
// first, and at either end it is the key of the glyph that shows.
[[nodiscard]] GlyphPairKey canonicalPairKey(const GlyphKey& from, const GlyphKey& to, int32_t variant,
                                            MorphStep& step);

class GlyphMorphCache : private System::NonCopyable {
public:
    // The process's. Never destroyed: a render thread may still be generating while the process exits.
    [[nodiscard]] static GlyphMorphCache& getInstance();

    // Whoever uses the cache or one of its entries holds this. Labels guard themselves with it too.
    [[nodiscard]] Runtime::LockGuard<Runtime::FastMutex> lock() {
        return Runtime::LockGuard<Runtime::FastMutex>(mutex);
    }

    // Never empty.
    [[nodiscard]] System::SmartPtr<GlyphCachedGeometry> get(const GlyphPairKey& key);

    [[nodiscard]] GlyphMesh glyphMorphAt(const GlyphPairKey& pair, float progress);
    [[nodiscard]] Morphing::ControlBounds<2> staticGlyphBounds(const GlyphKey& glyph);
    [[nodiscard]] Morphing::SurfaceList glyphShapes(const GlyphKey& glyph);
    [[nodiscard]] Morphing::CurveList glyphOutlines(const GlyphKey& glyph);

private:
    std::map<GlyphPairKey, System::SmartPtr<GlyphCachedGeometry>> entries;
    Runtime::FastMutex mutex;
};

} // namespace Mirath::UIEngine
