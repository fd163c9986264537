/*
 * Breaks paragraphs into lines in reading order and only then puts each line's glyphs in their
 * order from left to right. Each paragraph is read into elements that remember their visual place,
 * split into words and spaces, and appended to the last line. The first piece that finds no room
 * on the last allowed line stops everything, and the truncation glyph then replaces as much of
 * that line's end as it needs.
 */
#include "ui/text/layout/line_breaker.h"

#include "ui/text/layout/paragraph_direction.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace Mirath::UIEngine {

namespace {

int64_t getWidth(std::span<const LineElement> elements) {
    int64_t width = 0;
    for (const LineElement& element : elements)
        width += element.getAdvance();
    return width;
}

// The first and those after it that are alike in `property`.
template <typename Property>
std::span<const LineElement> getFront(std::span<const LineElement> elements, Property property) {
    const auto isAlike = [&](const LineElement& next) {
        return std::invoke(property, next) == std::invoke(property, elements.front());
    };
    return {elements.begin(), std::ranges::find_if_not(elements, isAlike)};
}

// The order in which the glyphs of a line stand is theirs in the whole paragraph.
void finish(TextLine& line) {
    // Spaces must go before the sort: here the end of the reading order is the back, but in
    // right-to-left text it is the left side afterwards.
    std::vector<LineElement>& elements = line.elements;
    while (!elements.empty() && elements.back().isSpace())
        elements.pop_back();
    std::ranges::sort(elements, {}, &LineElement::place);
    line.width = getWidth(elements);
}

} // namespace

LineBreaker::LineBreaker(const GlyphAtlasCache& atlas, int64_t maxWidth, uint64_t maxLinesCount,
                         uint64_t truncationKey)
    : atlas(atlas), maxWidth(maxWidth), maxLinesCount(maxLinesCount) {
    if (truncationKey != 0)
        truncation = {.key = truncationKey, .glyph = atlas.getGlyph(truncationKey)};
}

std::vector<TextLine> LineBreaker::breakLines(std::span<const GlyphParagraph> paragraphs) {
    const bool isWhole =
        std::ranges::all_of(paragraphs, [this](const GlyphParagraph& runs) { return addParagraph(runs); });
    if (!isWhole && truncation) {
        // Ends at the latest with an empty line, which takes anything. With a limit of 100, a line
        // of 95 and a truncation glyph of 12, removing a letter of 10 is enough: 85 + 12 = 97.
        while (!fits(truncation->getAdvance()))
            removeLastCharacter();
        append({&*truncation, 1});
    }
    std::ranges::for_each(lines, finish);
    return std::exchange(lines, {});
}

bool LineBreaker::addParagraph(const GlyphParagraph& runs) {
    // Checked before the truncation glyph's place is changed: when no line is left, that glyph
    // still ends the previous paragraph and needs its direction.
    if (isLastLine())
        return false;
    lines.emplace_back();
    // Places count from 0, so -1 sorts to the far left and the maximum to the far right.
    if (truncation)
        truncation->place = isRightToLeft(runs) ? -1 : INT64_MAX;

    const std::vector<LineElement> elements = readGlyphs(runs);
    for (std::span<const LineElement> rest = elements; !rest.empty();) {
        // Either spaces or what stands between them.
        const std::span<const LineElement> word = getFront(rest, &LineElement::isSpace);
        if (!addWord(word))
            return false;
        rest = rest.subspan(word.size());
    }
    return true;
}

// In reading order. A letter and its marks have the same cluster value, and the letter comes first.
std::vector<LineElement> LineBreaker::readGlyphs(const GlyphParagraph& runs) const {
    std::vector<LineElement> elements;
    for (const GlyphRun& run : runs) {
        const std::size_t first = elements.size();
        // The place is taken before any reversal, so it records the order from left to right.
        for (std::size_t i = 0; i < run.keys.size(); ++i)
            elements.push_back({run.keys[i], atlas.getGlyph(run.keys[i]), run.clusterValues.at(i),
                                int64_t(elements.size())});
        if (run.rightToLeft)
            std::reverse(elements.begin() + first, elements.end());
    }
    // Must be stable, as equal cluster values keep the order made above. A right-to-left run with
    // values 7, 5, 5 at places 0, 1, 2 is reversed and ends as places 2, 1, 0.
    std::ranges::stable_sort(elements, {}, &LineElement::clusterValue);
    return elements;
}

bool LineBreaker::addWord(std::span<const LineElement> word) {
    if (word.front().isSpace()) {
        addSpaces(word);
        return true;
    }
    const int64_t width = getWidth(word);
    // Only a word that fits a whole line moves to a new one. With a limit of 100 and 70 taken, a
    // word of 40 moves, but one of 140 starts here and is split. On the last line, a word is
    // filled in as far as it goes.
    if (width <= maxWidth && !fits(width) && !isLastLine())
        lines.emplace_back();
    while (!word.empty()) {
        const std::span<const LineElement> character = getFront(word, &LineElement::clusterValue);
        if (!fits(getWidth(character))) {
            if (isLastLine())
                return false;
            // The new line is empty and so accepts even a character wider than the limit, which
            // keeps the loop advancing.
            lines.emplace_back();
        }
        append(character);
        word = word.subspan(character.size());
    }
    return true;
}

// None begin a line, and those at its end may reach beyond it: they are not shown.
void LineBreaker::addSpaces(std::span<const LineElement> spaces) {
    if (!lines.back().elements.empty())
        append(spaces);
}

void LineBreaker::append(std::span<const LineElement> elements) {
    TextLine& line = lines.back();
    line.elements.insert(line.elements.end(), elements.begin(), elements.end());
    line.width += getWidth(elements);
}

void LineBreaker::removeLastCharacter() {
    TextLine& line = lines.back();
    // Glyphs of one cluster go together, so no letter loses just its marks. The line must not be
    // empty.
    const uint64_t character = line.elements.back().clusterValue;
    while (!line.elements.empty() && line.elements.back().clusterValue == character) {
        line.width -= line.elements.back().getAdvance();
        line.elements.pop_back();
    }
}

} // namespace Mirath::UIEngine
