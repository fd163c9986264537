/*
 * Keeps glyph bitmaps packed in textures that are opened as they are needed. `place` offers a
 * bitmap to the chunks in order of id and adds a chunk if none takes it. The chunk id and
 * rectangle id that it writes into the glyph are what `remove` needs later to free the place.
 * `remove` only empties a chunk, which can be filled again until `dropEmpty` erases it.
 */
#include "ui/text/atlas/glyph_chunks.h"

#include "image/picture_limits.h"
#include "scene_model/codes.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "ui/base/exception.h"

#include <algorithm>
#include <bit>

namespace Mirath::UIEngine {

using namespace EngineModel;

namespace {

// The renderer would refuse the next power of two, and with it all the glyphs that came to share that chunk.
constexpr uint32_t largestChunkSide = 8192;
static_assert(Image::isWithinPictureLimits(largestChunkSide, largestChunkSide));

bool placeInto(uint32_t chunkId, TextureAtlas& chunk, GlyphAtlasCache::Glyph& glyph,
               const SmartPtr<GraphicBuffer>& bitmap) {
    // Alpha-only and colour glyphs never share a chunk. Tested before `addRect`, so that no
    // rectangle is taken in a chunk of the wrong kind.
    if (chunk.getTexture()->getDataFormat() != (glyph.alphaOnly ? DataFormat::Luminance : DataFormat::RGBA))
        return false;
    const TextureAtlas::Key rectId =
        chunk.addRect(uint16_t(bitmap->getWidth()), uint16_t(bitmap->getHeight()));
    // 0 means no room. The glyph is still untouched, so `place` can offer it to the next chunk.
    if (rectId == 0)
        return false;
    // Noted first, so that the rectangle is freed with the glyph even if the texture refuses the pixels.
    glyph.chunkId = chunkId;
    glyph.rectId = rectId;
    chunk.addPatch(rectId, bitmap);

    // The outermost texels are never shown: filtering would mix the neighbours in.
    const Math::Rectangle coords = chunk.getTextureCoords(rectId);
    // One texel in texture coordinates: a bitmap 10 texels wide in a chunk of 512 gives up 1/512
    // at either side and shows its inner 8.
    const float texelWidth = 1.0F / float(chunk.getWidth());
    const float texelHeight = 1.0F / float(chunk.getHeight());
    glyph.texLeft = coords.left + texelWidth;
    glyph.texTop = coords.top + texelHeight;
    glyph.texRight = coords.right - texelWidth;
    glyph.texBottom = coords.bottom - texelHeight;
    return true;
}

} // namespace

GlyphChunks::GlyphChunks(uint32_t chunkWidth, uint32_t chunkHeight, uint32_t maxGlyphSize)
    : chunkWidth(std::min(chunkWidth, largestChunkSide)),
      chunkHeight(std::min(chunkHeight, largestChunkSide)),
      maxGlyphSize(std::min(maxGlyphSize, largestChunkSide)) {}

bool GlyphChunks::canHold(uint32_t width, uint32_t height) const {
    // With chunks of 1024 x 512 and a maximum of 600, a bitmap of 1000 x 500 fits a common chunk,
    // 600 x 600 gets its own, and 700 x 600 is refused.
    return (width <= chunkWidth && height <= chunkHeight) || std::max(width, height) <= maxGlyphSize;
}

void GlyphChunks::place(Glyph& glyph, const SmartPtr<GraphicBuffer>& bitmap) {
    for (auto& [id, chunk] : chunks) {
        if (placeInto(id, chunk, glyph, bitmap))
            return;
    }
    const auto added = addChunk(*bitmap);
    placeInto(added->first, added->second, glyph, bitmap);
}

GlyphChunks::Chunks::iterator GlyphChunks::addChunk(const GraphicBuffer& bitmap) {
    const bool isOversize = bitmap.getWidth() > chunkWidth || bitmap.getHeight() > chunkHeight;
    // 600 x 300 gives 1024. For a bitmap that `canHold` accepts, the result stays within 8192,
    // itself a power of two, and so fits the uint16_t below.
    const uint32_t side = std::bit_ceil(std::max(bitmap.getWidth(), bitmap.getHeight()));
    // 0 is left out, since `remove` takes it for a glyph without a place.
    lastChunkId = lastChunkId == UINT32_MAX ? 1 : lastChunkId + 1;
    return chunks
        .try_emplace(lastChunkId, uint16_t(isOversize ? side : chunkWidth),
                     uint16_t(isOversize ? side : chunkHeight), bitmap.getSpace(), Image::ColorConfig::Byte,
                     TextureFilter::Linear, TextureFilter::Linear, TextureWrap::ClampToEdge,
                     TextureWrap::ClampToEdge, TextureWrap::ClampToEdge)
        .first;
}

void GlyphChunks::remove(const Glyph& glyph) {
    if (glyph.chunkId == 0)
        return;
    const auto found = chunks.find(glyph.chunkId);
    if (found == chunks.end())
        throw Exception("GlyphAtlasCacheDefault::validate: invalid chunk id");
    TextureAtlas& chunk = found->second;
    chunk.removeRect(glyph.rectId);
    if (chunk.isEmpty())
        chunk.clear();
}

void GlyphChunks::dropEmpty() {
    std::erase_if(chunks, [](const auto& chunk) { return chunk.second.isEmpty(); });
}

SmartPtr<TextureProperty> GlyphChunks::getTexture(uint32_t chunkId) {
    const auto found = chunks.find(chunkId);
    return found != chunks.end() ? found->second.getTexture() : nullptr;
}

} // namespace Mirath::UIEngine
