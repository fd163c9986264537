#pragma once

// The textures of an atlas cache, each for alpha or for colour glyphs, and the glyphs' places in them. Part
// of one cache, and used on its thread.

#include "scene_model/textures/texture_atlas.h"
#include "ui/text/atlas/glyph_atlas_cache.h"

#include <map>

namespace Mirath::UIEngine {

class GlyphChunks {
public:
    using Glyph = GlyphAtlasCache::Glyph;

    // A glyph that is larger than a chunk gets a square one of its own, if no side is above `maxGlyphSize`.
    GlyphChunks(uint32_t chunkWidth, uint32_t chunkHeight, uint32_t maxGlyphSize);

    [[nodiscard]] bool canHold(uint32_t width, uint32_t height) const;
    // Copies a bitmap that it can hold into a chunk, and notes the place in the glyph. Where even a new
    // chunk does not take it, the glyph stays without pixels.
    void place(Glyph& glyph, const System::SmartPtr<EngineModel::GraphicBuffer>& bitmap);
    void remove(const Glyph& glyph);
    void dropEmpty();

    // Empty for an unknown id.
    [[nodiscard]] System::SmartPtr<EngineModel::TextureProperty> getTexture(uint32_t chunkId);

private:
    using Chunks = std::map<uint32_t, EngineModel::TextureAtlas>; // by id

    [[nodiscard]] Chunks::iterator addChunk(const EngineModel::GraphicBuffer& bitmap);

    const uint32_t chunkWidth;
    const uint32_t chunkHeight;
    const uint32_t maxGlyphSize;
    Chunks chunks;
    uint32_t lastChunkId = 0;
};

} // namespace Mirath::UIEngine
