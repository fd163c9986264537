#include "ui/text/layout/line_breaker.h"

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

// A run against the direction of the text is turned round where it stands.
void orderFromLeftToRight(std::vector<LineElement>& elements, bool rightToLeft) {
    for (auto begin = elements.begin(); begin != elements.end();) {
        const GlyphRun* const run = begin->run;
        const auto end =
            std::find_if(begin, elements.end(), [run](const LineElement& next) { return next.run != run; });
        if (run != nullptr && run->rightToLeft != rightToLeft)
            std::reverse(begin, end);
        begin = end;
    }
    if (rightToLeft)
        std::ranges::reverse(elements);
}

void trimSpaces(TextLine& line) {
    std::vector<LineElement>& elements = line.elements;
    elements.erase(std::find_if_not(elements.rbegin(), elements.rend(), isSpace).base(), elements.end());
    elements.erase(elements.begin(), std::ranges::find_if_not(elements, isSpace));
    line.width = getWidth(elements);
}

} // namespace

LineBreaker::LineBreaker(const GlyphAtlasCache& atlas, int64_t maxWidth, uint64_t maxLinesCount,
                         uint64_t truncationKey)
    : atlas(atlas), maxWidth(maxWidth), maxLinesCount(maxLinesCount) {
    if (truncationKey != 0)
        truncation = {.key = truncationKey, .glyph = atlas.getGlyph(truncationKey)};
}

std::vector<TextLine> LineBreaker::breakLines(std::span<const GlyphParagraph> paragraphs, bool rightToLeft) {
    const bool isWhole =
        std::ranges::all_of(paragraphs, [this](const GlyphParagraph& runs) { return addParagraph(runs); });
    if (!isWhole && truncation)
        append(*truncation);
    for (TextLine& line : lines) {
        orderFromLeftToRight(line.elements, rightToLeft);
        trimSpaces(line);
    }
    return std::exchange(lines, {});
}

bool LineBreaker::addParagraph(const GlyphParagraph& runs) {
    if (isLastLine())
        return false;
    lines.emplace_back();
    if (std::ranges::all_of(runs, [this](const GlyphRun& run) { return addRun(run); }))
        return true;
    makeRoomForTruncation();
    return false;
}

// A word is the spaces before it and all up to the next space.
bool LineBreaker::addRun(const GlyphRun& run) {
    std::vector<LineElement> elements;
    elements.reserve(run.keys.size());
    for (std::size_t i = 0; i < run.keys.size(); ++i)
        elements.push_back({run.keys[i], atlas.getGlyph(run.keys[i]), run.clusterValues.at(i), &run});

    for (auto begin = elements.begin(); begin != elements.end();) {
        const auto end =
            std::find_if(std::find_if_not(begin, elements.end(), isSpace), elements.end(), isSpace);
        if (!addWord({begin, end}))
            return false;
        begin = end;
    }
    return true;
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
