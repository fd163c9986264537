#include "ui/text/layout/line_breaker.h"

#include "ui/text/layout/paragraph_direction.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

namespace {

constexpr auto isSpace = [](const LineElement& element) { return element.isSpace(); };

int64_t getWidth(std::span<const LineElement> elements) {
    int64_t width = 0;
    for (const LineElement& element : elements)
        width += element.getAdvance();
    return width;
}

// A word is the spaces before it and all up to the next space or the end of its run.
auto findWordEnd(std::span<const LineElement> elements) {
    const auto belongs = [run = elements.front().run](bool space) {
        return [=](const LineElement& next) { return next.run == run && next.isSpace() == space; };
    };
    const auto letters = std::ranges::find_if_not(elements, belongs(true));
    return std::find_if_not(letters, elements.end(), belongs(false));
}

// The order in which the glyphs of a line stand is theirs in the whole paragraph.
void finish(TextLine& line) {
    std::vector<LineElement>& elements = line.elements;
    elements.erase(std::find_if_not(elements.rbegin(), elements.rend(), isSpace).base(), elements.end());
    elements.erase(elements.begin(), std::ranges::find_if_not(elements, isSpace));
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
    if (!isWhole && truncation)
        append(*truncation);
    std::ranges::for_each(lines, finish);
    return std::exchange(lines, {});
}

bool LineBreaker::addParagraph(const GlyphParagraph& runs) {
    if (isLastLine())
        return false;
    lines.emplace_back();
    if (truncation)
        truncation->place = isRightToLeft(runs) ? -1 : INT64_MAX;

    const std::vector<LineElement> elements = readGlyphs(runs);
    for (std::span<const LineElement> rest = elements; !rest.empty();) {
        const std::span<const LineElement> word(rest.begin(), findWordEnd(rest));
        if (!addWord(word)) {
            makeRoomForTruncation();
            return false;
        }
        rest = rest.subspan(word.size());
    }
    return true;
}

// In reading order. A letter and its marks have the same cluster value, and the letter comes first.
std::vector<LineElement> LineBreaker::readGlyphs(const GlyphParagraph& runs) const {
    std::vector<LineElement> elements;
    for (const GlyphRun& run : runs) {
        const std::size_t first = elements.size();
        for (std::size_t i = 0; i < run.keys.size(); ++i)
            elements.push_back({run.keys[i], atlas.getGlyph(run.keys[i]), run.clusterValues.at(i), &run,
                                int64_t(elements.size())});
        if (run.rightToLeft)
            std::reverse(elements.begin() + first, elements.end());
    }
    std::ranges::stable_sort(elements, {}, &LineElement::clusterValue);
    return elements;
}

bool LineBreaker::addWord(std::span<const LineElement> word) {
    const int64_t width = getWidth(word);
    const bool tooLong = width > maxWidth;
    if (!tooLong && !isLastLine() && !fits(width))
        lines.emplace_back();
    if (lines.back().elements.empty())
        word = {std::ranges::find_if_not(word, isSpace), word.end()};

    for (const LineElement& element : word) {
        if (!fits(element.getAdvance())) {
            if (isLastLine())
                return false;
            if (tooLong)
                lines.emplace_back();
        }
        append(element);
    }
    return true;
}

void LineBreaker::append(const LineElement& element) {
    lines.back().elements.push_back(element);
    lines.back().width += element.getAdvance();
}

void LineBreaker::makeRoomForTruncation() {
    TextLine& line = lines.back();
    while (!line.elements.empty() && !fits(truncation ? truncation->getAdvance() : 0)) {
        line.width -= line.elements.back().getAdvance();
        line.elements.pop_back();
    }
}

} // namespace Mirath::UIEngine
