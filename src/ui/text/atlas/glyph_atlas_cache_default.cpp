/*
 * Keeps glyphs by key in four maps, through which an entry moves. Adding shapes the text, draws
 * unknown glyphs into bitmaps of their own and stores them in both `released` and `pending`;
 * taking a use then moves them from `released` to `inUse`. The release of the last use moves an
 * entry back to `released`, where it waits with its pixels intact. `validate` evicts what is still
 * there, puts the pending bitmaps into the chunks and moves their entries to `placed`, the map
 * that lookups read. A shadow is an entry of its own, with a key derived from that of the plain
 * glyph.
 */
#include "ui/text/atlas/glyph_atlas_cache_default.h"

#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "ui/base/exception.h"
#include "ui/base/vi_engine_manager.h"
#include "ui/text/atlas/glyph_key.h"
#include "ui/text/atlas/shadow_filter.h"
#include "ui/text/text_factories.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <utility>

namespace Mirath::UIEngine {

namespace {

using EngineModel::GraphicBuffer;
using EngineModel::GraphicBufferLock;
using Image::ColorConfig;
using System::SmartPtr;

template <typename Factory>
auto* createWithFactory(const std::string& factoryName) {
    // The factories are those of the calling thread, so a cache has to be constructed on a thread
    // that has both of them.
    const SmartPtr<Factory> factory = VIEngineManager::getFactory<Factory>();
    if (!factory)
        throw Exception("GlyphAtlasCacheDefault: the thread has no " + factoryName);
    return factory->create();
}

// Room for the shadow, and one texel that keeps the neighbours in the chunk away.
int16_t getPadding(uint16_t shadowCode) {
    return int16_t(getShadowRadius(shadowCode) + 1);
}

// A renderer need not draw every glyph, so that the pixels must be defined without it.
SmartPtr<GraphicBuffer> makeClearBitmap(uint32_t width, uint32_t height, uint32_t space) {
    const SmartPtr<GraphicBuffer> bitmap(
        new EngineModel::GraphicBufferRawMemory(width, height, space, ColorConfig::Byte));
    // The temporary lock lasts until the end of this statement and so covers the whole `memset`.
    std::memset(GraphicBufferLock(*bitmap).get(), 0, bitmap->getSize());
    return bitmap;
}

// The side is passed as a pointer to a member function, so one loop serves width and height.
// Glyphs without a bitmap count as 0, as does an empty list.
uint16_t getLargest(std::span<GraphicBuffer* const> bitmaps, uint32_t (GraphicBuffer::*getSide)() const) {
    uint32_t largest = 0;
    for (const GraphicBuffer* const bitmap : bitmaps)
        largest = std::max(largest, bitmap != nullptr ? (bitmap->*getSide)() : 0);
    return uint16_t(largest);
}

void turnIntoShadows(std::span<GraphicBuffer* const> bitmaps, uint16_t shadowCode) {
    // One filter serves the whole batch, as its bitmaps share the shadow code. They are grayscale,
    // because `makeEntry` marks each shadow as alpha only.
    ShadowFilter filter(shadowCode);
    for (GraphicBuffer* const bitmap : bitmaps) {
        if (bitmap != nullptr)
            filter.apply(GraphicBufferLock(*bitmap).get(), int32_t(bitmap->getWidth()),
                         int32_t(bitmap->getHeight()));
    }
}

void appendRuns(const std::vector<ShapedRun>& shapedRuns, float fontSize, std::vector<GlyphRun>& runs) {
    bool rightToLeft = false;
    for (const ShapedRun& shaped : shapedRuns) {
        if (runs.empty() || shaped.rightToLeft != rightToLeft)
            runs.emplace_back().rightToLeft = shaped.rightToLeft;
        rightToLeft = shaped.rightToLeft;

        GlyphRun& run = runs.back();
        // The font is part of each key, so glyphs of several typefaces can stand in one run as
        // long as their direction is the same.
        const uint32_t fontHash = getFontHash(shaped.typeface->getId(), fontSize);
        for (const uint16_t glyphId : shaped.glyphs)
            run.keys.push_back(makeGlyphKey(fontHash, glyphId));
        run.clusterValues.insert(run.clusterValues.end(), shaped.clusters.begin(), shaped.clusters.end());
    }
}

// Sorts by a key and keeps one element of each.
template <typename T, typename GetKey = std::identity>
void keepDistinct(std::vector<T>& list, GetKey getKey = {}) {
    // `std::unique` drops equal neighbours only, hence the sort: 7, 3, 7 becomes 3, 7. Which of
    // several equal elements stays is not fixed.
    std::ranges::sort(list, {}, getKey);
    const auto isSame = [&](const T& a, const T& b) {
        return std::invoke(getKey, a) == std::invoke(getKey, b);
    };
    list.erase(std::unique(list.begin(), list.end(), isSame), list.end());
}

} // namespace

GlyphAtlasCacheDefault::GlyphAtlasCacheDefault(uint32_t chunkWidth, uint32_t chunkHeight,
                                               uint32_t maxGlyphSize)
    : shaper(createWithFactory<TextShaperFactory>("TextShaperFactory")),
      renderer(createWithFactory<GlyphRendererFactory>("GlyphRendererFactory")),
      chunks(chunkWidth, chunkHeight, maxGlyphSize) {}

GlyphFontMetrics GlyphAtlasCacheDefault::getFontMetrics(const SmartPtr<Typeface>& typeface, float fontSize) {
    return renderer->getFontMetrics(typeface, fontSize);
}

// Adding

uint64_t GlyphAtlasCacheDefault::addGlyph(uint16_t glyphId, const SmartPtr<Typeface>& typeface,
                                          uint16_t shadowCode, float fontSize) {
    const uint64_t key = makeGlyphKey(getFontHash(typeface->getId(), fontSize), glyphId);
    // The code point is unknown here, hence 0. The request merely points to the caller's typeface,
    // which is enough because `add` does not keep requests.
    add({{key, 0, &typeface}}, shadowCode, fontSize);
    return key;
}

void GlyphAtlasCacheDefault::addText(const std::string& text, const SmartPtr<Typeface>& typeface,
                                     uint16_t shadowCode, std::vector<GlyphRun>& runs, float fontSize) {
    if (text.empty())
        return;
    std::vector<ShapedRun> shapedRuns;
    shaper->shape(text, typeface, shapedRuns, fontSize);

    // The requests point to the typefaces inside `shapedRuns`, which must therefore stay unchanged
    // until `add` returns.
    std::vector<Request> requests;
    requests.reserve(text.size());
    for (const ShapedRun& shaped : shapedRuns) {
        // Takes the typeface the shaper set for this run, not the one passed in. `appendRuns` does
        // the same, so the keys in the runs match those that are counted.
        const uint32_t fontHash = getFontHash(shaped.typeface->getId(), fontSize);
        for (std::size_t i = 0; i < shaped.glyphs.size(); ++i)
            requests.push_back(
                {makeGlyphKey(fontHash, shaped.glyphs[i]), shaped.characters[i], &shaped.typeface});
    }
    add(std::move(requests), shadowCode, fontSize);
    // Comes after `add`, so that the caller's runs are not touched when drawing fails.
    appendRuns(shapedRuns, fontSize, runs);
}

// New glyphs begin as released ones, and uses are taken last: what a failure leaves, `validate` evicts.
void GlyphAtlasCacheDefault::add(std::vector<Request> requests, uint16_t shadowCode, float fontSize) {
    // A glyph gets one use for a text, however often it occurs there. "aab" with a shadow takes
    // four uses: one each for both glyphs and for both shadows. The releasing methods reduce their
    // keys in the same way, and the counts would drift apart if either side stopped doing so.
    keepDistinct(requests, &Request::key);
    renderUnknown(requests, 0, fontSize);
    if (shadowCode != 0)
        renderUnknown(requests, shadowCode, fontSize);
    for (const Request& request : requests) {
        acquire(request.key);
        if (shadowCode != 0)
            acquire(makeShadowKey(request.key, shadowCode));
    }
}

// One pass for each font, whose glyphs stand together since the requests are sorted by key.
void GlyphAtlasCacheDefault::renderUnknown(std::span<const Request> requests, uint16_t shadowCode,
                                           float fontSize) {
    std::vector<Request> ofOneFont;
    for (const Request& request : requests) {
        // Shadow code 0 has to leave the key unchanged, since `add` acquires the plain key under
        // which `render` stores the glyph.
        const uint64_t key = makeShadowKey(request.key, shadowCode);
        // An entry in `released` still has its pixels until the next `validate`, so it is taken up
        // again without drawing.
        if (inUse.contains(key) || released.contains(key))
            continue;
        // The typeface changes here, so the glyphs gathered so far are drawn. The exchange leaves
        // an empty list for the next font, and the old one lives until `render` returns.
        if (!ofOneFont.empty() && (*ofOneFont.front().typeface)->getId() != (*request.typeface)->getId())
            render(std::exchange(ofOneFont, {}), shadowCode, fontSize);
        ofOneFont.push_back(request);
    }
    // The last font has no successor that would trigger its drawing.
    if (!ofOneFont.empty())
        render(ofOneFont, shadowCode, fontSize);
}

void GlyphAtlasCacheDefault::render(std::span<const Request> requests, uint16_t shadowCode, float fontSize) {
    // Needs at least one request, and the same typeface in all of them.
    const SmartPtr<Typeface>& typeface = *requests.front().typeface;
    std::vector<uint16_t> glyphIds;
    // The glyph id is the low 16 bits of the key, which the cast cuts out.
    for (const Request& request : requests)
        glyphIds.push_back(uint16_t(request.key));
    std::vector<GlyphMetrics> metrics(requests.size());
    renderer->getGlyphMetrics(glyphIds, typeface, metrics, fontSize);

    std::vector<SmartPtr<Entry>> entries;
    std::vector<GraphicBuffer*> bitmaps;
    for (std::size_t i = 0; i < requests.size(); ++i) {
        entries.push_back(makeEntry(requests[i], metrics[i], shadowCode));
        // The entries own the bitmaps and this list only borrows them. It has a null for a glyph
        // without a bitmap, so that its indices still match those of `glyphIds` and `metrics`.
        bitmaps.push_back(entries.back()->bitmap.get());
    }

    const int16_t padding = getPadding(shadowCode);
    // The renderer is told the largest sides of the batch, padding included, before it draws the
    // first glyph.
    renderer->beginDrawing(typeface, getLargest(bitmaps, &GraphicBuffer::getWidth),
                           getLargest(bitmaps, &GraphicBuffer::getHeight), fontSize);
    renderer->drawGlyphs(glyphIds, metrics, {padding, padding}, bitmaps);
    renderer->endDrawing();
    if (shadowCode != 0)
        turnIntoShadows(bitmaps, shadowCode);

    // Stored after drawing and filtering have succeeded, so an exception up to here leaves no
    // half-drawn glyph in the maps. The entry goes into `released` because it has no uses yet, and
    // into `pending` because it has no place in a chunk.
    for (std::size_t i = 0; i < requests.size(); ++i) {
        const uint64_t key = makeShadowKey(requests[i].key, shadowCode);
        released.emplace(key, entries[i]);
        pending.emplace(key, entries[i]);
    }
}

SmartPtr<GlyphAtlasCacheDefault::Entry> GlyphAtlasCacheDefault::makeEntry(const Request& request,
                                                                          const GlyphMetrics& metrics,
                                                                          uint16_t shadowCode) const {
    const SmartPtr<Entry> entry(new Entry);
    entry->metrics = metrics;
    entry->charValue = request.charValue;
    entry->shadowCode = shadowCode;
    // A shadow needs coverage only, even if its typeface is a coloured one.
    entry->alphaOnly = shadowCode != 0 || !(*request.typeface)->isColor();

    // The padding is added on both sides: bounds of 10 with a padding of 3 give 16.
    const auto width = uint32_t(metrics.getBoundsWidth() + 2 * getPadding(shadowCode));
    const auto height = uint32_t(metrics.getBoundsHeight() + 2 * getPadding(shadowCode));
    // A blank glyph needs no bitmap, and one too large for a chunk gets none either. `place` tells
    // the two apart later and throws for the second.
    if (!metrics.isBlank() && chunks.canHold(width, height))
        entry->bitmap =
            makeClearBitmap(width, height, entry->alphaOnly ? ColorConfig::Grayscale : ColorConfig::RGBA);
    return entry;
}

// The key must be in `inUse` or `released`, which `add` ensures by rendering first. The map node
// itself is moved, so the entry is not copied and pointers to it stay valid.
void GlyphAtlasCacheDefault::acquire(uint64_t key) {
    auto found = inUse.find(key);
    if (found == inUse.end())
        found = inUse.insert(released.extract(key)).position;
    ++found->second->useCount;
}

// Releasing

void GlyphAtlasCacheDefault::release(uint64_t key) {
    const auto found = inUse.find(key);
    // A key that is not in use is ignored. At a count of 0 the entry is only set aside, and adding
    // it again before `validate` brings it back with its pixels and its place.
    if (found != inUse.end() && --found->second->useCount == 0)
        released.insert(inUse.extract(found));
}

void GlyphAtlasCacheDefault::releaseGlyph(uint16_t glyphId, const SmartPtr<Typeface>& typeface,
                                          uint16_t shadowCode, float fontSize) {
    releaseGlyph(makeGlyphKey(getFontHash(typeface->getId(), fontSize), glyphId), shadowCode);
}

void GlyphAtlasCacheDefault::releaseGlyph(uint64_t key, uint16_t shadowCode) {
    if (key != 0)
        release(key);
    if (shadowCode != 0)
        release(makeShadowKey(key, shadowCode));
}

void GlyphAtlasCacheDefault::releaseText(const std::string& text, const SmartPtr<Typeface>& typeface,
                                         uint16_t shadowCode, float fontSize) {
    if (text.empty())
        return;
    std::vector<ShapedRun> shapedRuns;
    // Shapes the text again to find its keys, so typeface, size and shadow code have to be those
    // given to `addText`.
    shaper->shape(text, typeface, shapedRuns, fontSize);
    std::vector<GlyphRun> runs;
    appendRuns(shapedRuns, fontSize, runs);
    releaseRuns(runs, shadowCode);
}

void GlyphAtlasCacheDefault::releaseGlyphs(const std::vector<uint64_t>& keys, uint16_t shadowCode) {
    std::vector<uint64_t> distinct = keys;
    // Matches the single use that adding took for each distinct glyph: the keys 5, 5, 9 give back
    // one use of 5 and one of 9.
    keepDistinct(distinct);
    for (const uint64_t key : distinct)
        releaseGlyph(key, shadowCode);
}

void GlyphAtlasCacheDefault::releaseRuns(const std::vector<GlyphRun>& runs, uint16_t shadowCode) {
    std::vector<uint64_t> keys;
    // The keys of all runs are gathered before duplicates are dropped. Released run by run, a
    // glyph that occurs in two runs would lose two uses for the one it was given.
    for (const GlyphRun& run : runs)
        keys.insert(keys.end(), run.keys.begin(), run.keys.end());
    releaseGlyphs(keys, shadowCode);
}

// Validating

void GlyphAtlasCacheDefault::validate() {
    if (released.empty() && pending.empty())
        return;
    // Comes before placing, so that the new glyphs can use the room that the old ones give up.
    evictReleased();
    System::FirstFailure failure;
    placePending(failure);
    chunks.dropEmpty(); // last, so that new glyphs reuse a texture that the old ones have just left
    // Reports a failure at the very end, when the other glyphs are already placed and can be read.
    failure.rethrow();
}

void GlyphAtlasCacheDefault::evictReleased() {
    for (const auto& [key, entry] : released) {
        chunks.remove(*entry);
        placed.erase(key);
        // A glyph that was added and released again since the last call is still pending, and
        // without this it would be placed with no one using it.
        pending.erase(key);
    }
    // Pointers handed out by `getGlyph` for these entries must no longer be used from here on. The
    // map is cleared after the loop because the loop reads its keys and entries.
    released.clear();
}

// Publishes every glyph, whatever fails: one that stayed unknown would fail each layout of its text.
void GlyphAtlasCacheDefault::placePending(System::FirstFailure& failure) {
    for (const auto& keyAndEntry : pending) {
        Entry& entry = *keyAndEntry.second;
        // An exception from one glyph is held back here, so that the loop goes on to the next.
        failure.run([&] { place(entry); });
        // Dropped after success and failure alike, as no later step reads it.
        entry.bitmap.reset();
        // A glyph with bounds but no place in a chunk has failed. Its bounds are set to zero so
        // that a layout treats it as blank, while its other metrics stay.
        if (GlyphMetrics& metrics = entry.metrics; !metrics.isBlank() && !entry.hasPixels())
            metrics.left = metrics.top = metrics.right = metrics.bottom = 0;
    }
    // `merge` would leave behind a key that `placed` already has, but there is none: `render` runs
    // for keys that are in neither `inUse` nor `released`, and eviction erases a key from `placed`
    // and `pending` together.
    placed.merge(pending);
}

void GlyphAtlasCacheDefault::place(Entry& entry) {
    if (entry.metrics.isBlank())
        return;
    // The glyph has bounds but no bitmap, so `makeEntry` found it too large for a chunk.
    if (!entry.bitmap)
        throw Exception("GlyphAtlasCacheDefault: Can not create chunk. The size of glyph too large");
    chunks.place(entry, entry.bitmap);
}

// Reading

const GlyphAtlasCache::Glyph* GlyphAtlasCacheDefault::getGlyph(uint64_t key) const {
    // Looks in `placed` alone, so a glyph added since the last `validate` is not found, while a
    // released one can be read until it is evicted.
    const auto found = placed.find(key);
    if (found == placed.end())
        throw Exception("GlyphAtlasCacheDefault::getGlyph: unknown glyph hash");
    return found->second.get();
}

void GlyphAtlasCacheDefault::getGlyphs(const std::vector<uint64_t>& keys,
                                       std::vector<const Glyph*>& out) const {
    out.reserve(out.size() + keys.size());
    // Appends in the order of the keys, duplicates included. If one is unknown, the exception
    // leaves the glyphs before it in `out`.
    for (const uint64_t key : keys)
        out.push_back(getGlyph(key));
}

SmartPtr<EngineModel::TextureProperty> GlyphAtlasCacheDefault::getChunkTexture(uint32_t chunkId) {
    return chunks.getTexture(chunkId);
}

} // namespace Mirath::UIEngine
