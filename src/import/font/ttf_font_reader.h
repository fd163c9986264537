#pragma once

// Reads a TrueType font: six tables, every glyph decoded at once. Numbers in a file are not trusted: what
// they ask for beyond the file's bytes leaves the glyph or table empty. Belongs to one thread.

#include "import/font/memory_buffer.h"
#include "import/font/ttf_font.h"

namespace Mirath::Image {

class TtfFontReader {
public:
    TtfFontReader(MemoryBuffer& buffer, TtfFont& font) : buffer(buffer), font(font) {}

    // False when a table that fonts need is missing or does not lie inside the file.
    [[nodiscard]] bool readFont();

private:
    bool readDirectory();
    bool findTables();
    void readNameTable();
    [[nodiscard]] std::string readString(uint16_t length);
    void readHeadTable();
    void readMaxpTable();
    void readLocaTable();

    void readGlyfTable();
    // These answer whether the glyph is complete and sound.
    bool readGlyph(TtfGlyph& glyph);
    bool readSimpleGlyph(TtfGlyph& glyph);
    bool readEndPoints(TtfGlyph& glyph);
    void readFlags(TtfGlyph& glyph);
    void readCoordinates(const TtfGlyph& glyph, std::vector<int16_t>& coordinates,
                         TtfPointFlags::Flag isShort, TtfPointFlags::Flag isSameOrPositive);
    bool readCompositeGlyph(TtfGlyph& glyph);
    void readComponent(TtfGlyph& glyph);
    void readTransform(TtfGlyph& glyph, TtfComponentFlags flags);

    void readCmapTable();
    [[nodiscard]] TtfEncodingRecord readEncoding(uint64_t position);
    void readFormat0(uint64_t subtable);
    void readFormat4(uint64_t subtable, const TtfEncodingRecord& encoding);
    void readFormat12(uint64_t subtable);

    // Past the end of the data, and after a refused seek, every byte is 0 until the next seek.
    void seek(uint64_t position) { failed = !buffer.seek(position, SEEK_SET); }
    void skip(uint64_t count) { failed = failed || !buffer.seek(count, SEEK_CUR); }
    void read(void* destination, size_t count);
    [[nodiscard]] uint8_t readUInt8();
    [[nodiscard]] uint16_t readUInt16();
    [[nodiscard]] int16_t readInt16() { return int16_t(readUInt16()); }
    [[nodiscard]] uint32_t readUInt32();
    [[nodiscard]] uint64_t bytesLeft() const { return buffer.size() - buffer.tell(); }

    // Takes from what the glyphs may hold together; false when that is used up.
    [[nodiscard]] bool spend(uint64_t count);

    MemoryBuffer& buffer;
    TtfFont& font;
    bool failed = false;
    bool hasName = false;
    // Every entry of a sound font takes a byte or more of the file. A broken one can name the same large
    // glyph for every index.
    uint64_t entriesLeft = buffer.size();
};

} // namespace Mirath::Image
