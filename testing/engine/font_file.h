/*
 * Collects big-endian numbers in byte lists, one for each table of a font, and joins them to a
 * file. make fills the tables for the given glyphs, a test may then change the map, and write
 * computes the directory from what the map holds at that moment.
 */
#pragma once

// Writes small TrueType files, sound or not.

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Mirath::Image {

class FontBytes : public std::vector<uint8_t> {
public:
    FontBytes() = default;
    // 16-bit numbers, as most of a font.
    FontBytes(std::initializer_list<int> numbers) {
        for (const int number : numbers)
            add16(number);
    }

    FontBytes& add8(int number) {
        push_back(uint8_t(number));
        return *this;
    }
    // High byte first, and add8 keeps the low eight bits: 0x1234 gives 0x12, 0x34.
    FontBytes& add16(int number) { return add8(number >> 8).add8(number); }
    FontBytes& add32(uint32_t number) { return add16(int(number >> 16)).add16(int(number & 0xFFFF)); }
    FontBytes& add(const std::vector<uint8_t>& bytes) {
        insert(end(), bytes.begin(), bytes.end());
        return *this;
    }
};

struct FontFile {
    std::map<std::string, FontBytes> tables;

    // A font with these glyphs and characters, and nothing that a reader could do without.
    static FontFile make(const std::vector<FontBytes>& glyphs, const FontBytes& cmap) {
        FontFile file;
        // References into a std::map outlive the insertion of other tables.
        FontBytes& loca = file.tables["loca"].add32(0);
        FontBytes& glyf = file.tables["glyf"];
        // Glyphs of 10 and 6 bytes give the locations 0, 10, 16: one more than there are glyphs.
        for (const FontBytes& glyph : glyphs)
            loca.add32(uint32_t(glyf.add(glyph).size()));
        file.tables["cmap"] = cmap;
        file.tables["head"].resize(54);
        file.tables["head"][51] = 1; // long locations
        file.tables["maxp"].add32(0x10000).add16(int(glyphs.size()));
        return file;
    }

    [[nodiscard]] FontBytes write() const {
        FontBytes file{1, 0, int(tables.size()), 0, 0, 0};
        // Five tables have a directory of 12 + 80 bytes, so the first begins at 92.
        size_t offset = 12 + 16 * tables.size();
        for (const auto& [tag, table] : tables) {
            file.add(std::vector<uint8_t>(tag.begin(), tag.end())).add32(0);
            file.add32(uint32_t(offset)).add32(uint32_t(table.size()));
            offset += table.size();
        }
        for (const auto& [tag, table] : tables)
            file.add(table);
        return file;
    }
};

} // namespace Mirath::Image
