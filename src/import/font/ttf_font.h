#pragma once

// A TrueType font as its file describes it. Filled by TtfFontReader, and never changed once FontManagerTtf
// holds it, so any thread may read it then.

#include "import/font/ttf_glyph.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::Image {

struct TtfTableRecord {
    std::array<char, 5> tag{}; // with a zero at the end
    uint32_t checkSum = 0;
    uint32_t offset = 0; // from the start of the file
    uint32_t length = 0;
};

// Names a table that maps characters to glyphs.
struct TtfEncodingRecord {
    uint16_t platformID = 0;
    uint16_t encodingID = 0;
    uint32_t offset = 0; // from the start of the cmap table
    uint16_t format = 0;
    uint16_t length = 0;
    uint16_t language = 0;
};

// A run of characters in a table of format 4, and of format 12.
struct TtfSegment {
    uint16_t endCode = 0;
    uint16_t startCode = 0;
    uint16_t idDelta = 0;
    uint16_t idRangeOffset = 0;
};

struct TtfGroup {
    uint32_t startCharCode = 0;
    uint32_t endCharCode = 0;
    uint32_t startGlyphID = 0;
};

struct TtfFont {
    struct OffsetTable {
        uint16_t numTables = 0;
        uint16_t searchRange = 0;
        uint16_t entrySelector = 0;
        uint16_t rangeShift = 0;
    };

    struct Head {
        uint32_t version = 0;
        uint32_t fontRevision = 0;
        uint32_t checkSumAdjustment = 0;
        uint32_t magicNumber = 0;
        uint16_t flags = 0;
        uint16_t unitsPerEm = 0;
        std::array<uint8_t, 8> created{}; // in the byte order of the file
        std::array<uint8_t, 8> modified{};
        int16_t xMin = 0;
        int16_t yMin = 0;
        int16_t xMax = 0;
        int16_t yMax = 0;
        uint16_t macStyle = 0;
        uint16_t lowestRecPPEM = 0;
        int16_t fontDirectionHint = 0;
        int16_t indexToLocFormat = 0;
        int16_t glyphDataFormat = 0;
    };

    struct Maxp {
        uint32_t version = 0;
        uint16_t numGlyphs = 0;
    };

    struct Cmap {
        uint16_t version = 0;
        uint16_t numTables = 0;
        std::vector<TtfEncodingRecord> encodings;
    };

    struct Format12 {
        uint32_t numGroups = 0;
        std::vector<TtfGroup> groups;
    };

    struct Format4 {
        uint16_t segCount = 0;
        uint16_t searchRange = 0;
        uint16_t entrySelector = 0;
        uint16_t rangeShift = 0;
        std::vector<TtfSegment> segments;
        std::vector<uint16_t> glyphIdArray;
    };

    // Positions in `tables`. A table that the font lacks has position 0.
    struct TableIndices {
        uint32_t cmap = 0;
        uint32_t glyf = 0;
        uint32_t head = 0;
        uint32_t loca = 0;
        uint32_t maxp = 0;
        uint32_t name = 0;
    };

    OffsetTable offsetTable;
    std::vector<TtfTableRecord> tables;
    std::string name;
    Head head;
    Maxp maxp;
    std::vector<TtfGlyph> glyphs; // one for each glyph index
    Cmap cmap;
    Format12 format12;
    Format4 format4;
    uint16_t unicodeEncoding = 0;       // of the table of format 4; 0 stands for a symbol font
    std::vector<uint8_t> glyphIdArray0; // 256 glyphs, or none without a table of format 0
    std::vector<uint32_t> locations;    // where each glyph starts in the glyf table, and where the last ends
    TableIndices tableIndices;
};

} // namespace Mirath::Image
