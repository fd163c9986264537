/*
 * Loads TrueType fonts from streams, keeps them by name and turns characters into glyphs. A stream
 * is read whole and parsed without the lock, which is held only to store or find a font. Lookups
 * return pointers into the stored fonts and use them unlocked, so a stored font must stay
 * unchanged and in place. A character first becomes a glyph index through the font's character
 * tables, and the index then leads to the outline, with its components listed or flattened.
 */
#include "import/font/font_manager_ttf.h"

#include "core/logging/logging.h"
#include "import/font/ttf_font_reader.h"
#include "import/font/ttf_glyph_flattener.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Mirath::Image {

namespace {

using Glyphs = System::SmartPtr<std::vector<TtfGlyph>>;

// More points than this have no numbers in a TrueType file. Broken files name large glyphs over and over.
constexpr size_t largestPointCount = 65536;

// Symbol fonts have their characters in the private use area.
constexpr uint32_t symbolOffset = 0xF000;

// The block grows with what arrives, since the length is only what the stream claims.
bool readAll(System::Stream& stream, uint64_t length, std::vector<uint8_t>& bytes) {
    constexpr uint64_t firstBlock = 1 << 20;
    while (bytes.size() < length) {
        const uint64_t begin = bytes.size();
        // A length of 3 MiB is read as 1, 1 and 1 MiB, with the buffer growing to 1, 2 and 3. A
        // stream that claims gigabytes but ends early fails before they are allocated.
        bytes.resize(std::min(length, std::max(2 * begin, firstBlock)));
        if (!System::readExactly(stream, begin, bytes.size() - begin, bytes.data() + begin))
            return false;
    }
    return true;
}

// The first segment that holds the code decides. Its answer of 0 means a missing glyph and ends
// the search, while notCovered lets the caller try another table.
uint32_t findInSegments(const TtfFont::Format4& table, uint32_t code) {
    for (size_t i = 0; i < table.segments.size(); ++i) {
        const TtfSegment& segment = table.segments[i];
        if (code < segment.startCode || code > segment.endCode)
            continue;
        // The sum is taken modulo 65536, so a delta can also lower the code: 65 + 65507 gives
        // glyph 36.
        if (segment.idRangeOffset == 0)
            return uint16_t(code + segment.idDelta);
        // The offset counts the bytes from its own place, behind which the array follows the other offsets.
        const int64_t offsetsLeft = int64_t(table.segments.size()) - int64_t(i);
        // In the second of three segments two offsets are left. An idRangeOffset of 8 then gives
        // (8 - 4) / 2 = 2, and the segment's second character has index 3.
        const int64_t index = code - segment.startCode + (segment.idRangeOffset - 2 * offsetsLeft) / 2;
        if (index < 0 || index >= int64_t(table.glyphIdArray.size()))
            return 0;
        const uint16_t glyph = table.glyphIdArray[size_t(index)];
        // A 0 in the array stays 0; with the delta added it would become some other glyph.
        return glyph == 0 ? 0 : uint16_t(glyph + segment.idDelta);
    }
    return FontManagerTtf::notCovered;
}

} // namespace

// Two threads may read the same name at once. Then emplace keeps the font that arrives first, and
// both calls answer true.
bool FontManagerTtf::loadFont(const System::SmartPtr<System::Stream>& stream, const std::string& name) {
    if (isFontLoaded(name))
        return true;
    if (!stream)
        return false;
    const uint64_t length = stream->getLength();
    if (length == 0 || length > std::numeric_limits<uint32_t>::max())
        return false;
    std::vector<uint8_t> bytes;
    if (!readAll(*stream, length, bytes))
        return false;
    TtfFont font;
    if (!readFontData(bytes.data(), bytes.size(), font)) {
        Logging::Logging::getInstance().getRootModule().error("FontManagerTtf: \"%s\" is not a TrueType font",
                                                              name.c_str());
        return false;
    }
    {
        Runtime::LockGuard guard(mutex);
        fonts.emplace(name, std::move(font));
    }
    // Called after the lock is released, so the listener can ask the manager about the new font. A
    // name that was loaded before does not reach this line.
    if (FontLoadedListener* const told = listener)
        told->onFontLoaded();
    return true;
}

bool FontManagerTtf::isFontLoaded(const std::string& name) {
    Runtime::LockGuard guard(mutex);
    return fonts.contains(name);
}

const std::set<std::string>& FontManagerTtf::getFontNames() {
    static const std::set<std::string> names{"unknown"};
    return names;
}

const TtfFont* FontManagerTtf::findFont(const std::string& name) {
    Runtime::LockGuard guard(mutex);
    const auto font = fonts.find(name);
    return font == fonts.end() ? nullptr : &font->second;
}

Glyphs FontManagerTtf::getGlyphOutline(const std::string& name, uint32_t code) {
    Glyphs outline(new std::vector<TtfGlyph>);
    const TtfFont* font = findFont(name);
    if (font == nullptr)
        return outline;
    outline->push_back(findGlyph(*font, code));
    // Copied, because emplace_back below may move the glyphs and leave a reference into the first
    // one dangling.
    const std::vector<uint16_t> components = outline->front().componentGlyphs;
    size_t pointCount = 0;
    for (const uint16_t component : components) {
        // Empty where there is nothing to copy: each record belongs to the component at its place.
        TtfGlyph& record = outline->emplace_back();
        if (component >= font->glyphs.size())
            continue;
        const TtfGlyph& glyph = font->glyphs[component];
        // The total also grows for glyphs that are left out. After 40000 and 30000 the second
        // record stays empty, and so do the records behind it, however small.
        pointCount += glyph.xCoordinates.size() + glyph.instructions.size();
        if (pointCount <= largestPointCount)
            record = glyph;
    }
    return outline;
}

Glyphs FontManagerTtf::getFlattenedGlyphOutline(const std::string& name, uint32_t code) {
    const TtfFont* font = findFont(name);
    return Glyphs(new std::vector<TtfGlyph>(
        font == nullptr ? std::vector<TtfGlyph>() : flattenTtfGlyph(*font, findGlyphIndex(*font, code))));
}

bool FontManagerTtf::readFont(MemoryBuffer& buffer, TtfFont& font) {
    return TtfFontReader(buffer, font).readFont();
}

bool FontManagerTtf::readFontFile(const std::string& path, TtfFont& font) {
    MemoryBuffer buffer(path);
    return readFont(buffer, font);
}

bool FontManagerTtf::readFontData(const void* bytes, size_t size, TtfFont& font) {
    MemoryBuffer buffer(bytes, size, false);
    return readFont(buffer, font);
}

// A 0 in the table counts as covered; only a code beyond its end goes on to the next table.
uint32_t FontManagerTtf::glyphIndexFormat0(const TtfFont& font, uint32_t code) {
    return code < font.glyphIdArray0.size() ? font.glyphIdArray0[code] : notCovered;
}

uint32_t FontManagerTtf::glyphIndexFormat4(const TtfFont& font, uint32_t code) {
    if (code > std::numeric_limits<uint16_t>::max())
        return notCovered;
    if (font.unicodeEncoding == 0) {
        // The character 0x41 is looked for at 0xF041 first and, if no segment holds that, as 0x41
        // below.
        const uint32_t glyph = findInSegments(font.format4, code + symbolOffset);
        if (glyph != notCovered)
            return glyph;
        // Unicode tables may carry the same number as symbol tables.
    }
    return findInSegments(font.format4, code);
}

uint32_t FontManagerTtf::glyphIndexFormat12(const TtfFont& font, uint32_t code) {
    for (const TtfGroup& group : font.format12.groups) {
        if (code < group.startCharCode || code > group.endCharCode)
            continue;
        // A group that starts with glyph 500 gives 502 for its third character. Sums from 2^31 on
        // turn negative and become glyph 0.
        const auto glyph = int32_t(code - group.startCharCode + group.startGlyphID);
        return glyph < 0 ? 0 : uint32_t(glyph);
    }
    return notCovered;
}

// The tables are asked in the order 4, 0, 12, and the first that covers the code decides, even
// with glyph 0. An index beyond the font's glyphs becomes 0 too.
uint32_t FontManagerTtf::findGlyphIndex(const TtfFont& font, uint32_t code) {
    for (const auto find : {glyphIndexFormat4, glyphIndexFormat0, glyphIndexFormat12}) {
        const uint32_t glyph = find(font, code);
        if (glyph != notCovered)
            return glyph < font.glyphs.size() ? glyph : 0;
    }
    return 0;
}

TtfGlyph FontManagerTtf::findGlyph(const TtfFont& font, uint32_t code) {
    // Index 0 is the answer for unknown characters, but it exists only if the font has a glyph at
    // all.
    return font.glyphs.empty() ? TtfGlyph() : font.glyphs[findGlyphIndex(font, code)];
}

} // namespace Mirath::Image
