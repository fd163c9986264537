#pragma once

// Turns texts into counted glyphs whose pixels lie in a few textures, the chunks. Adding draws what is new at
// once; `validate` puts it into the chunks, and only then can it be read. The text layers of a surface share
// one cache, which has no lock: one thread at a time uses it.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"
#include "scene_model/fwd.h"
#include "ui/text/atlas/glyph_run.h"
#include "ui/text/glyphs/glyph_metrics.h"
#include "ui/text/typefaces/typeface.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

// A shadow code other than 0 adds and releases each glyph's shadow along with it (see glyph_key.h).
class GlyphAtlasCache : private System::NonCopyable {
public:
    // Belongs to the cache, until the `validate` after its last release.
    struct Glyph {
        // One texel inside its rectangle in the chunk; zeros for a glyph without pixels.
        float texLeft = 0;
        float texTop = 0;
        float texRight = 0;
        float texBottom = 0;
        GlyphMetrics metrics;
        uint32_t chunkId = 0;   // 0: in no chunk
        uint64_t rectId = 0;    // its key in the chunk's TextureAtlas
        uint32_t charValue = 0; // a code point that gives this glyph, or 0
        uint16_t shadowCode = 0;
        bool alphaOnly = true;

        [[nodiscard]] bool isSpace() const { return charValue == ' '; }
        [[nodiscard]] bool hasPixels() const { return texLeft != texRight; }
    };

    virtual ~GlyphAtlasCache() = default;

    [[nodiscard]] virtual GlyphFontMetrics getFontMetrics(const System::SmartPtr<Typeface>& typeface,
                                                          float fontSize) = 0;

    // Returns the key of the plain glyph.
    virtual uint64_t addGlyph(uint16_t glyphId, const System::SmartPtr<Typeface>& typeface,
                              uint16_t shadowCode, float fontSize) = 0;
    virtual void releaseGlyph(uint16_t glyphId, const System::SmartPtr<Typeface>& typeface,
                              uint16_t shadowCode, float fontSize) = 0;
    virtual void releaseGlyph(uint64_t key, uint16_t shadowCode) = 0;

    // Appends the runs of a text in (Modified) UTF-8, in visual order, and takes one use of each distinct
    // glyph. When it throws, it has taken none.
    virtual void addText(const std::string& text, const System::SmartPtr<Typeface>& typeface,
                         uint16_t shadowCode, std::vector<GlyphRun>& runs, float fontSize) = 0;
    // Each of these gives back one use of each distinct glyph, and so undoes one `addText`.
    virtual void releaseText(const std::string& text, const System::SmartPtr<Typeface>& typeface,
                             uint16_t shadowCode, float fontSize) = 0;
    virtual void releaseGlyphs(const std::vector<uint64_t>& keys, uint16_t shadowCode) = 0;
    virtual void releaseRuns(const std::vector<GlyphRun>& runs, uint16_t shadowCode) = 0;

    // Evicts what was released and places what was added; the calling thread needs a RectanglePackerFactory.
    // A glyph that fits no chunk becomes a blank one: that throws once, after all the work is done.
    virtual void validate() = 0;

    // These throw for a key that the last `validate` did not know.
    [[nodiscard]] virtual const Glyph* getGlyph(uint64_t key) const = 0;
    virtual void getGlyphs(const std::vector<uint64_t>& keys, std::vector<const Glyph*>& out) const = 0;
    // Empty for an unknown id.
    [[nodiscard]] virtual System::SmartPtr<EngineModel::TextureProperty>
    getChunkTexture(uint32_t chunkId) = 0;
};

} // namespace Mirath::UIEngine
