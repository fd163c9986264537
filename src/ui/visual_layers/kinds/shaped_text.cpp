#include "ui/visual_layers/kinds/shaped_text.h"

#include "ui/text/layout/paragraph_direction.h"
#include "ui/text/shaping/modified_utf8.h"

#include <algorithm>
#include <string_view>

namespace Mirath::UIEngine {

namespace {

constexpr std::size_t spacesOfTab = 4;
constexpr const char* ellipsisText = "\xE2\x80\xA6"; // U+2026

struct Lines {
    std::vector<std::string> texts; // with spaces for the tabs
    // For each UTF-16 unit of each of these, and for its end, the unit of the whole text that it stands for.
    std::vector<std::vector<uint32_t>> origins;
};

// `position` runs through the whole text.
void addLine(Lines& lines, std::string_view line, uint32_t& position) {
    std::string& expanded = lines.texts.emplace_back();
    for (const char byte : line) {
        if (byte == '\t')
            expanded.append(spacesOfTab, ' ');
        else
            expanded += byte;
    }
    std::vector<uint32_t>& origins = lines.origins.emplace_back();
    for (const char16_t unit : decodeModifiedUtf8(line))
        origins.insert(origins.end(), unit == u'\t' ? spacesOfTab : 1, position++);
    origins.push_back(position); // the cluster value of a private-use glyph is where it ends
}

// A break at the very end begins no line.
Lines splitLines(std::string_view text) {
    Lines lines;
    uint32_t position = 0;
    do {
        const std::size_t length = std::min(text.find_first_of("\r\n"), text.size());
        addLine(lines, text.substr(0, length), position);
        text.remove_prefix(length);
        const uint32_t breakLength = text.starts_with("\r\n") ? 2 : text.empty() ? 0 : 1;
        text.remove_prefix(breakLength);
        position += breakLength;
    } while (!text.empty());
    return lines;
}

void countThroughText(GlyphParagraph& runs, const std::vector<uint32_t>& origins) {
    for (GlyphRun& run : runs) {
        for (uint32_t& cluster : run.clusterValues)
            cluster = origins.at(cluster);
    }
}

} // namespace

ShapedText::ShapedText(GlyphAtlasCache& atlas, const std::string& text, const SmartPtr<Typeface>& typeface,
                       uint16_t effectKey, float size)
    : effectKey(effectKey) {
    const Lines lines = splitLines(text);
    glyphLines.resize(lines.texts.size());
    try {
        for (std::size_t i = 0; i < glyphLines.size(); ++i) {
            atlas.addText(lines.texts[i], typeface, effectKey, glyphLines[i], size);
            countThroughText(glyphLines[i], lines.origins[i]);
        }
        atlas.addText(ellipsisText, typeface, effectKey, ellipsis, size);
        markDirections(lines.texts, glyphLines);
    } catch (...) {
        release(atlas);
        throw;
    }
}

void ShapedText::release(GlyphAtlasCache& atlas) {
    for (const GlyphParagraph& runs : glyphLines)
        atlas.releaseRuns(runs, effectKey);
    atlas.releaseRuns(ellipsis, effectKey);
    glyphLines.clear();
    ellipsis.clear();
}

uint64_t ShapedText::getEllipsisGlyph() const {
    return !ellipsis.empty() && !ellipsis.front().keys.empty() ? ellipsis.front().keys.front() : 0;
}

} // namespace Mirath::UIEngine
