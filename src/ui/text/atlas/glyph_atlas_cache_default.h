#pragma once

// The engine's atlas cache. A new glyph is drawn into a bitmap of its own, which `validate` copies into a
// chunk. A released glyph keeps its place until `validate`, so that a text which changes keeps what it
// needs again. Owners and thread as for GlyphAtlasCache.

#include "core/system/first_failure.h"
#include "ui/text/atlas/glyph_atlas_cache.h"
#include "ui/text/atlas/glyph_chunks.h"
#include "ui/text/glyphs/glyph_renderer.h"
#include "ui/text/shaping/text_shaper.h"

#include <span>
#include <unordered_map>

namespace Mirath::UIEngine {

class GlyphAtlasCacheDefault : public GlyphAtlasCache {
public:
    // Throws unless the calling thread has a TextShaperFactory and a GlyphRendererFactory.
    GlyphAtlasCacheDefault(uint32_t chunkWidth, uint32_t chunkHeight, uint32_t maxGlyphSize);

    [[nodiscard]] GlyphFontMetrics getFontMetrics(const System::SmartPtr<Typeface>& typeface,
                                                  float fontSize) override;
    uint64_t addGlyph(uint16_t glyphId, const System::SmartPtr<Typeface>& typeface, uint16_t shadowCode,
                      float fontSize) override;
    void releaseGlyph(uint16_t glyphId, const System::SmartPtr<Typeface>& typeface, uint16_t shadowCode,
                      float fontSize) override;
    void releaseGlyph(uint64_t key, uint16_t shadowCode) override;
    void addText(const std::string& text, const System::SmartPtr<Typeface>& typeface, uint16_t shadowCode,
                 std::vector<GlyphRun>& runs, float fontSize) override;
    void releaseText(const std::string& text, const System::SmartPtr<Typeface>& typeface, uint16_t shadowCode,
                     float fontSize) override;
    void releaseGlyphs(const std::vector<uint64_t>& keys, uint16_t shadowCode) override;
    void releaseRuns(const std::vector<GlyphRun>& runs, uint16_t shadowCode) override;
    void validate() override;
    [[nodiscard]] const Glyph* getGlyph(uint64_t key) const override;
    void getGlyphs(const std::vector<uint64_t>& keys, std::vector<const Glyph*>& out) const override;
    [[nodiscard]] System::SmartPtr<EngineModel::TextureProperty> getChunkTexture(uint32_t chunkId) override;

private:
    struct Entry : Glyph {
        uint32_t useCount = 0;
        // With its padding, until it is placed. Empty for a glyph that is blank or too large.
        System::SmartPtr<EngineModel::GraphicBuffer> bitmap;
    };
    using Entries = std::unordered_map<uint64_t, System::SmartPtr<Entry>>; // by key

    // A glyph that a caller wants.
    struct Request {
        uint64_t key; // of the plain glyph
        uint32_t charValue;
        const System::SmartPtr<Typeface>* typeface;
    };

    void add(std::vector<Request> requests, uint16_t shadowCode, float fontSize);
    void renderUnknown(std::span<const Request> requests, uint16_t shadowCode, float fontSize);
    void render(std::span<const Request> requests, uint16_t shadowCode, float fontSize);
    [[nodiscard]] System::SmartPtr<Entry> makeEntry(const Request& request, const GlyphMetrics& metrics,
                                                    uint16_t shadowCode) const;

    void acquire(uint64_t key);
    void release(uint64_t key);

    void evictReleased();
    void placePending(System::FirstFailure& failure);
    void place(Entry& entry);

    // Each entry is in one of these two,
    Entries inUse;
    Entries released;
    // and in one of these.
    Entries pending;
    Entries placed;

    const System::SmartPtr<TextShaper> shaper;
    const System::SmartPtr<GlyphRenderer> renderer;
    GlyphChunks chunks;
};

} // namespace Mirath::UIEngine
