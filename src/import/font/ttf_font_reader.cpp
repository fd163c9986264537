/*
 * Turns the big-endian bytes of a font file into a TtfFont. The directory comes first and gives
 * the offsets that the other steps seek to. Then head gives the width of the loca entries, maxp
 * bounds their count, and loca places each glyph in glyf, so these must run in that order. A short
 * read sets `failed` and the next seek sets it anew, so damage in one table or glyph does not
 * spread to the next. The allowance in `entriesLeft` is shared by the glyphs and not renewed.
 */
#include "import/font/ttf_font_reader.h"

#include <algorithm>
#include <cstdio>
#include <string_view>

namespace Mirath::Image {

// Only the directory, head and maxp can make the font fail. A damaged name is passed over, because
// the seek to head sets `failed` anew; loca, glyf and cmap keep what could be read of them.
bool TtfFontReader::readFont() {
    if (!buffer.good() || !readDirectory())
        return false;
    readNameTable();
    readHeadTable();
    if (failed)
        return false;
    readMaxpTable();
    if (failed)
        return false;
    readLocaTable();
    readGlyfTable();
    readCmapTable();
    return true;
}

bool TtfFontReader::readDirectory() {
    seek(4); // after the version
    font.offsetTable.numTables = readUInt16();
    font.offsetTable.searchRange = readUInt16();
    font.offsetTable.entrySelector = readUInt16();
    font.offsetTable.rangeShift = readUInt16();
    for (uint16_t i = 0; i < font.offsetTable.numTables && !failed; ++i) {
        TtfTableRecord record;
        read(record.tag.data(), 4);
        record.checkSum = readUInt32();
        record.offset = readUInt32();
        record.length = readUInt32();
        if (!failed)
            font.tables.push_back(record);
    }
    return findTables();
}

// Of two tables with the same name the later one counts.
bool TtfFontReader::findTables() {
    struct Entry {
        const char* tag;
        const char* capitalTag;
        uint32_t& index;
        bool isFound = false;
    };
    // The name table must stay last: the result below asks the first five alone, and `hasName`
    // takes the sixth. `index` refers into the font, so a match is stored there at once.
    Entry entries[] = {
        {"cmap", "CMAP", font.tableIndices.cmap}, {"glyf", "GLYF", font.tableIndices.glyf},
        {"head", "HEAD", font.tableIndices.head}, {"loca", "LOCA", font.tableIndices.loca},
        {"maxp", "MAXP", font.tableIndices.maxp}, {"name", "NAME", font.tableIndices.name},
    };
    for (uint32_t i = 0; i < font.tables.size(); ++i) {
        const TtfTableRecord& table = font.tables[i];
        const std::string_view tag(table.tag.data());
        for (Entry& entry : entries) {
            if (tag != entry.tag && tag != entry.capitalTag)
                continue;
            entry.index = i;
            // Subtracts so that no sum of two 32-bit numbers can wrap. In a file of 1000 bytes,
            // offset 900 with length 100 passes and with 101 does not.
            entry.isFound = table.offset <= buffer.size() && table.length <= buffer.size() - table.offset;
        }
    }
    // A font can do without a name.
    hasName = entries[5].isFound;
    return std::all_of(entries, entries + 5, [](const Entry& entry) { return entry.isFound; });
}

void TtfFontReader::readNameTable() {
    constexpr uint16_t fullName = 4;
    font.name = "unknown name";
    if (!hasName)
        return;
    const uint64_t table = font.tables[font.tableIndices.name].offset;
    seek(table + 2); // after the format
    const uint16_t count = readUInt16();
    const uint16_t stringOffset = readUInt16();
    // The first record with this ID wins, whatever its platform or language. Each record takes 12
    // bytes, 6 skipped and 6 read, so the loop needs no seek; once it has jumped to the text it
    // must end.
    for (uint16_t i = 0; i < count && !failed; ++i) {
        skip(6); // platform, encoding and language
        const uint16_t nameID = readUInt16();
        const uint16_t length = readUInt16();
        const uint16_t offset = readUInt16();
        if (failed || nameID != fullName)
            continue;
        seek(table + stringOffset + offset);
        font.name = readString(length);
        return;
    }
}

// Keeps the low bytes of a text of two bytes for each character, up to the first zero.
std::string TtfFontReader::readString(uint16_t length) {
    std::string text;
    for (uint16_t i = 0; i < length / 2; ++i) {
        const auto character = static_cast<char>(readUInt16());
        if (character == 0)
            break;
        text.push_back(character);
    }
    return text;
}

void TtfFontReader::readHeadTable() {
    TtfFont::Head& head = font.head;
    seek(font.tables[font.tableIndices.head].offset);
    head.version = readUInt32();
    head.fontRevision = readUInt32();
    head.checkSumAdjustment = readUInt32();
    head.magicNumber = readUInt32();
    head.flags = readUInt16();
    head.unitsPerEm = readUInt16();
    read(head.created.data(), head.created.size());
    read(head.modified.data(), head.modified.size());
    head.xMin = readInt16();
    head.yMin = readInt16();
    head.xMax = readInt16();
    head.yMax = readInt16();
    head.macStyle = readUInt16();
    head.lowestRecPPEM = readUInt16();
    head.fontDirectionHint = readInt16();
    head.indexToLocFormat = readInt16();
    head.glyphDataFormat = readInt16();
}

void TtfFontReader::readMaxpTable() {
    seek(font.tables[font.tableIndices.maxp].offset);
    font.maxp.version = readUInt32();
    font.maxp.numGlyphs = readUInt16();
}

// The count of glyphs is only a claim, and each of them takes memory: those without a location are missing.
void TtfFontReader::readLocaTable() {
    const TtfTableRecord& table = font.tables[font.tableIndices.loca];
    const bool isShort = font.head.indexToLocFormat == 0;
    const size_t entryCount = table.length / (isShort ? sizeof(uint16_t) : sizeof(uint32_t));
    seek(table.offset);
    // One location more than there are glyphs, for the end of the last. With 10 glyphs and a short
    // table of 8 bytes there are 4 locations and so 3 glyphs. A short entry holds half the offset:
    // 16 stands for byte 32.
    font.locations.resize(std::min(font.maxp.numGlyphs + size_t(1), entryCount));
    for (uint32_t& location : font.locations)
        location = isShort ? readUInt16() * 2U : readUInt32();
}

void TtfFontReader::readGlyfTable() {
    const uint64_t table = font.tables[font.tableIndices.glyf].offset;
    font.glyphs.resize(std::max<size_t>(font.locations.size(), 1) - 1); // the last location only ends a glyph
    for (size_t i = 0; i < font.glyphs.size(); ++i) {
        // Two equal locations mark a glyph without an outline, such as a space.
        if (font.locations[i] == font.locations[i + 1])
            continue;
        seek(table + font.locations[i]);
        // A glyph read in part gives way to an empty one, so that lists which belong together
        // agree in length.
        if (!readGlyph(font.glyphs[i]))
            font.glyphs[i] = TtfGlyph();
    }
}

bool TtfFontReader::readGlyph(TtfGlyph& glyph) {
    glyph.numberOfContours = readInt16();
    glyph.xMin = readInt16();
    glyph.yMin = readInt16();
    glyph.xMax = readInt16();
    glyph.yMax = readInt16();
    if (glyph.numberOfContours > 0)
        return readSimpleGlyph(glyph);
    if (glyph.numberOfContours < 0)
        return readCompositeGlyph(glyph);
    return !failed;
}

// The end points come first, because the last one gives the count of points: with 3 and 7 there
// are 8. Flags, x and y follow in that order, and the flags tell how many bytes each coordinate
// takes. Of the instructions only the length is kept.
bool TtfFontReader::readSimpleGlyph(TtfGlyph& glyph) {
    if (!readEndPoints(glyph))
        return false;
    glyph.instructionLength = readUInt16();
    skip(glyph.instructionLength);
    const size_t pointCount = glyph.endPtsOfContours.back() + size_t(1);
    if (failed || !spend(pointCount))
        return false;
    glyph.flags.resize(pointCount);
    readFlags(glyph);
    readCoordinates(glyph, glyph.xCoordinates, TtfPointFlags::X_SHORT_VECTOR,
                    TtfPointFlags::X_IS_SAME_OR_POSITIVE_X_SHORT_VECTOR);
    readCoordinates(glyph, glyph.yCoordinates, TtfPointFlags::Y_SHORT_VECTOR,
                    TtfPointFlags::Y_IS_SAME_OR_POSITIVE_Y_SHORT_VECTOR);
    return !failed;
}

// They ascend, and the last one leaves room for the count of the points.
bool TtfFontReader::readEndPoints(TtfGlyph& glyph) {
    if (failed || !spend(uint64_t(glyph.numberOfContours)))
        return false;
    // Below 0, so that the first contour may end at point 0.
    int32_t last = -1;
    glyph.endPtsOfContours.reserve(size_t(glyph.numberOfContours));
    for (int16_t i = 0; i < glyph.numberOfContours; ++i) {
        const uint16_t end = readUInt16();
        if (failed || end <= last || end == 0xFFFF)
            return false;
        glyph.endPtsOfContours.push_back(end);
        last = end;
    }
    return true;
}

// A flag with the repeat bit is followed by a count of further points like it: 0x09 and then 2
// give three points the flag 0x01. The repeat bit is dropped, and a count that is too large ends
// with the list.
void TtfFontReader::readFlags(TtfGlyph& glyph) {
    TtfPointFlags flags;
    uint8_t repeatCount = 0;
    for (TtfPointFlags& point : glyph.flags) {
        if (repeatCount > 0) {
            --repeatCount;
        } else {
            flags.bits = readUInt8() & TtfPointFlags::known;
            if (flags.has(TtfPointFlags::REPEAT_FLAG)) {
                repeatCount = readUInt8();
                flags.bits &= uint8_t(~TtfPointFlags::REPEAT_FLAG);
            }
        }
        point = flags;
    }
}

// Each as the distance from the one before.
void TtfFontReader::readCoordinates(const TtfGlyph& glyph, std::vector<int16_t>& coordinates,
                                    TtfPointFlags::Flag isShort, TtfPointFlags::Flag isSameOrPositive) {
    int16_t coordinate = 0;
    coordinates.reserve(glyph.flags.size());
    for (const TtfPointFlags flags : glyph.flags) {
        // A short distance is one unsigned byte, and the second flag is its sign. Without the
        // short flag, the second flag means that the coordinate stays and no bytes follow. Short
        // 100 with the sign flag, then short 30 without it, give 100 and 70.
        if (flags.has(isShort)) {
            const uint8_t distance = readUInt8();
            coordinate = int16_t(flags.has(isSameOrPositive) ? coordinate + distance : coordinate - distance);
        } else if (!flags.has(isSameOrPositive)) {
            coordinate = int16_t(coordinate + readInt16());
        }
        coordinates.push_back(coordinate);
    }
}

// No count of components is stored; the flags of each tell whether another follows. Past the end
// of the data `failed` ends the loop. Instructions stand once, after the last component, whose
// flags announce them.
bool TtfFontReader::readCompositeGlyph(TtfGlyph& glyph) {
    do {
        if (!spend(1))
            return false;
        readComponent(glyph);
        if (failed)
            return false;
    } while (glyph.componentFlags.back().has(TtfComponentFlags::MORE_COMPONENTS));

    if (glyph.componentFlags.back().has(TtfComponentFlags::WE_HAVE_INSTRUCTIONS)) {
        glyph.instructionLength = readUInt16();
        if (!spend(glyph.instructionLength))
            return false;
        glyph.instructions.resize(glyph.instructionLength);
        read(glyph.instructions.data(), glyph.instructions.size());
    }
    return !failed;
}

// Adds one entry to each of the five component lists, even when a read fails, so that one position
// names the same component in all of them.
void TtfFontReader::readComponent(TtfGlyph& glyph) {
    const TtfComponentFlags flags{uint16_t(readUInt16() & TtfComponentFlags::known)};
    glyph.componentFlags.push_back(flags);
    glyph.componentGlyphs.push_back(readUInt16());
    const auto readArgument = [&]() -> int16_t {
        if (flags.has(TtfComponentFlags::ARG_1_AND_2_ARE_WORDS))
            return readInt16();
        // The byte 0xFE is the offset -2 or the point 254.
        const uint8_t byte = readUInt8();
        // Otherwise it is the number of a point.
        return flags.has(TtfComponentFlags::ARGS_ARE_XY_VALUES) ? int8_t(byte) : int16_t(byte);
    };
    glyph.xCoordinates.push_back(readArgument());
    glyph.yCoordinates.push_back(readArgument());
    readTransform(glyph, flags);
}

// The first flag that is set, in this order, decides how many bytes follow: 2, 4 or 8, and none
// without a flag, which leaves the identity. The value 0x2000 is a scale of one half.
void TtfFontReader::readTransform(TtfGlyph& glyph, TtfComponentFlags flags) {
    TtfTransform transform;
    if (flags.has(TtfComponentFlags::WE_HAVE_A_SCALE)) {
        glyph.scale = readUInt16();
        glyph.componentTransforms.push_back({int16_t(glyph.scale), 0, 0, int16_t(glyph.scale)});
    } else {
        if (flags.has(TtfComponentFlags::WE_HAVE_AN_X_AND_Y_SCALE)) {
            transform.xScale = readInt16();
            transform.yScale = readInt16();
        } else if (flags.has(TtfComponentFlags::WE_HAVE_A_TWO_BY_TWO)) {
            transform.xScale = readInt16();
            transform.scale01 = readInt16();
            transform.scale10 = readInt16();
            transform.yScale = readInt16();
        }
        glyph.componentTransforms.push_back(transform);
    }
    // A uniform scale has a field of its own and leaves these at one.
    glyph.xScale = uint16_t(transform.xScale);
    glyph.yScale = uint16_t(transform.yScale);
    glyph.scale01 = uint16_t(transform.scale01);
    glyph.scale10 = uint16_t(transform.scale10);
}

void TtfFontReader::readCmapTable() {
    const uint64_t table = font.tables[font.tableIndices.cmap].offset;
    TtfFont::Cmap& cmap = font.cmap;
    seek(table);
    cmap.version = readUInt16();
    cmap.numTables = readUInt16();
    for (uint64_t i = 0; i < cmap.numTables; ++i) {
        // Records start 4 bytes into the table and take 8 each, so record 2 lies at 20. The
        // position is passed each time because readEncoding also jumps to the subtable.
        const TtfEncodingRecord encoding = readEncoding(table + 4 + 8 * i);
        if (!failed)
            cmap.encodings.push_back(encoding);
    }
    // The last table of each format counts, whatever its platform.
    const auto findLast = [&](uint16_t format) -> const TtfEncodingRecord* {
        const auto last = std::find_if(cmap.encodings.rbegin(), cmap.encodings.rend(),
                                       [=](const auto& encoding) { return encoding.format == format; });
        return last == cmap.encodings.rend() ? nullptr : &*last;
    };
    if (const TtfEncodingRecord* encoding = findLast(0))
        readFormat0(table + encoding->offset);
    if (const TtfEncodingRecord* encoding = findLast(12))
        readFormat12(table + encoding->offset);
    if (const TtfEncodingRecord* encoding = findLast(4))
        readFormat4(table + encoding->offset, *encoding);
}

TtfEncodingRecord TtfFontReader::readEncoding(uint64_t position) {
    TtfEncodingRecord encoding;
    seek(position);
    encoding.platformID = readUInt16();
    encoding.encodingID = readUInt16();
    encoding.offset = readUInt32();
    if (failed)
        return encoding;
    seek(font.tables[font.tableIndices.cmap].offset + uint64_t(encoding.offset));
    encoding.format = readUInt16();
    // Format 12 has 2 bytes of padding and 32-bit fields, of which the low halves are kept. In
    // this reader only readFormat4 uses the length.
    if (encoding.format == 12) {
        skip(2);
        encoding.length = uint16_t(readUInt32());
        encoding.language = uint16_t(readUInt32());
    } else {
        encoding.length = readUInt16();
        encoding.language = readUInt16();
    }
    return encoding;
}

void TtfFontReader::readFormat0(uint64_t subtable) {
    // Past format, length and language, 2 bytes each. A map cut short is dropped whole.
    seek(subtable + 6);
    font.glyphIdArray0.resize(256);
    read(font.glyphIdArray0.data(), font.glyphIdArray0.size());
    if (failed)
        font.glyphIdArray0.clear();
}

void TtfFontReader::readFormat12(uint64_t subtable) {
    constexpr uint64_t groupSize = 12;
    seek(subtable + 12);
    const uint32_t numGroups = readUInt32();
    if (failed)
        return;
    // The claimed count is cut to what the remaining bytes can hold before memory is taken: 100
    // bytes hold 8 groups at most.
    font.format12.numGroups = uint32_t(std::min<uint64_t>(numGroups, bytesLeft() / groupSize));
    font.format12.groups.resize(font.format12.numGroups);
    for (TtfGroup& group : font.format12.groups) {
        group.startCharCode = readUInt32();
        group.endCharCode = readUInt32();
        group.startGlyphID = readUInt32();
    }
}

void TtfFontReader::readFormat4(uint64_t subtable, const TtfEncodingRecord& encoding) {
    TtfFont::Format4& format4 = font.format4;
    font.unicodeEncoding = encoding.encodingID;
    seek(subtable + 6);
    format4.segCount = readUInt16() / 2;
    format4.searchRange = readUInt16();
    format4.entrySelector = readUInt16();
    format4.rangeShift = readUInt16();
    format4.segments.resize(format4.segCount);
    // The file stores the segments by column, first every end code, then every start code and so
    // on, so the list must have its full size before the first column is read.
    const auto readColumn = [&](uint16_t TtfSegment::*field) {
        for (TtfSegment& segment : format4.segments)
            segment.*field = readUInt16();
    };
    readColumn(&TtfSegment::endCode);
    skip(2);
    readColumn(&TtfSegment::startCode);
    readColumn(&TtfSegment::idDelta);
    readColumn(&TtfSegment::idRangeOffset);
    if (failed) {
        format4.segments.clear();
        return;
    }
    // The array has no count; the length of the subtable ends it. With 2 segments the columns end
    // at byte 32, so a length of 40 leaves 4 glyphs. If the data ends first, the glyphs read so
    // far stay.
    do {
        const uint16_t glyph = readUInt16();
        if (failed)
            return;
        format4.glyphIdArray.push_back(glyph);
    } while (buffer.tell() < subtable + encoding.length);
}

// Once `failed` is set the buffer is not asked again, so the position stays put until a seek.
void TtfFontReader::read(void* destination, size_t count) {
    failed = failed || buffer.read(destination, count) != count;
}

uint8_t TtfFontReader::readUInt8() {
    uint8_t byte = 0;
    read(&byte, 1);
    return byte;
}

uint16_t TtfFontReader::readUInt16() {
    // A statement of its own, because C++ does not fix the order in which the operands of | are
    // evaluated. The bytes 12 34 give 0x1234.
    const uint8_t high = readUInt8();
    return uint16_t(high << 8 | readUInt8());
}

uint32_t TtfFontReader::readUInt32() {
    const uint32_t high = readUInt16();
    return high << 16 | readUInt16();
}

// A refusal takes the rest as well, so later glyphs that need entries come out empty too: with 5
// left, asking for 8 fails and leaves 0.
bool TtfFontReader::spend(uint64_t count) {
    if (count > entriesLeft) {
        entriesLeft = 0;
        return false;
    }
    entriesLeft -= count;
    return true;
}

} // namespace Mirath::Image
