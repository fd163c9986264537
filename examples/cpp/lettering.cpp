/*
 * Turns a line of text into a white picture whose alpha is the share of each pixel that the
 * letters cover. Lettering::write first walks through the text to place its glyphs and find the
 * width, then traces their outlines into one Coverage, which records only where coverage changes
 * along a row. toTexture adds these changes up from left to right and has to come last, since it
 * overwrites them. The outlines come from the parsed font, the advances from the raw file kept
 * beside it.
 */
#include "examples/cpp/lettering.h"

#include "import/font/font_manager_ttf.h"
#include "import/font/ttf_glyph_flattener.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <vector>

namespace demo {

using namespace Mirath::Image;

namespace {

// Finds how much of each pixel lies inside of closed outlines: every edge adds what it covers to the pixels
// on its right, and the edge on the other side takes it away again.
class Coverage {
public:
    Coverage(int width, int height) : width(width), height(height), changes(std::size_t(width * height)) {}

    void addLine(Point from, Point to) {
        // The sign must be taken before the ends are swapped: +1 for an edge that goes down, -1
        // for one that goes up. For a level edge the first and last line are equal, so the loop
        // never uses the slope that was divided by zero.
        const float direction = from.y < to.y ? 1 : -1;
        if (direction < 0)
            std::swap(from, to);
        const float slope = (to.x - from.x) / (to.y - from.y);
        const int end = int(std::ceil(to.y * linesPerPixel - 0.5F));
        for (int line = int(std::ceil(from.y * linesPerPixel - 0.5F)); line < end; ++line) {
            const float x = from.x + ((float(line) + 0.5F) / linesPerPixel - from.y) * slope;
            // At x = 3.25 pixel 3 gets 0.75 of the change and pixel 4 the other 0.25, so the
            // running sum is partial in pixel 3 and full from pixel 4 on.
            add(int(x), line / linesPerPixel, direction * (1 - x + std::floor(x)));
            add(int(x) + 1, line / linesPerPixel, direction * (x - std::floor(x)));
        }
    }
    void addCurve(Point from, Point control, Point to) {
        constexpr int parts = 8;
        Point last = from;
        for (int i = 1; i <= parts; ++i) {
            const float t = float(i) / parts;
            const Point next = mix(mix(from, control, t), mix(control, to, t), t);
            addLine(last, next);
            last = next;
        }
    }

    [[nodiscard]] Texture toTexture() {
        for (int y = 0; y < height; ++y)
            for (int x = 1; x < width; ++x)
                at(x, y) += at(x - 1, y);
        // Outlines that run the other way round give negative sums, so only the size counts.
        return paint(Point(float(width), float(height)), [this](Point point) {
            return Color(1, 1, 1, std::abs(at(int(point.x), int(point.y))));
        });
    }

private:
    static constexpr int linesPerPixel = 16;

    float& at(int x, int y) { return changes[std::size_t(y * width + x)]; }
    void add(int x, int y, float share) {
        if (x >= 0 && x < width && y >= 0 && y < height)
            at(x, y) += share / linesPerPixel;
    }

    int width;
    int height;
    std::vector<float> changes;
};

// Between two points off the curve lies one on it.
void addContour(Coverage& coverage, const std::vector<Point>& points, const std::vector<bool>& onCurve) {
    const std::size_t count = points.size();
    const auto getStart = [&](std::size_t i) {
        const std::size_t previous = (i + count - 1) % count;
        return onCurve[previous] ? points[previous] : mix(points[previous], points[i], 0.5F);
    };
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t next = (i + 1) % count;
        // A point on the curve that follows one off it adds nothing here, because the curve before
        // it has already arrived there.
        if (!onCurve[i])
            coverage.addCurve(getStart(i), points[i],
                              onCurve[next] ? points[next] : mix(points[i], points[next], 0.5F));
        else if (onCurve[(i + count - 1) % count])
            coverage.addLine(getStart(i), points[i]);
    }
}

void addGlyph(Coverage& coverage, const TtfGlyph& glyph, Point origin, float scale) {
    std::size_t i = 0;
    for (const std::size_t last : glyph.endPtsOfContours) {
        std::vector<Point> points;
        std::vector<bool> onCurve;
        for (; i <= last; ++i) {
            // Font units grow upwards and rows downwards, hence the minus. The index i runs on
            // from contour to contour, as the ends are counted over the whole glyph.
            points.push_back(origin + Point(glyph.xCoordinates[i], -glyph.yCoordinates[i]) * scale);
            onCurve.push_back(glyph.flags[i].has(TtfPointFlags::ON_CURVE_POINT));
        }
        addContour(coverage, points, onCurve);
    }
}

} // namespace

Lettering::Lettering(const std::string& path) : file(path) {
    if (!FontManagerTtf::readFontFile(path, font))
        throw std::runtime_error("The font " + path + " is missing: install the package fonts-dejavu-core.");
}

Text Lettering::write(const std::string& text, float size) {
    const float scale = size / font.head.unitsPerEm;
    std::vector<std::pair<uint32_t, float>> placed; // each glyph with its distance from the start
    float width = 0;
    for (const unsigned char letter : text) {
        placed.emplace_back(FontManagerTtf::findGlyphIndex(font, letter), width);
        width += getAdvance(placed.back().first) * scale;
    }

    const float ascent = std::ceil(size);
    // The extra column takes the share that addLine passes to the pixel on the right. Size 15
    // gives 15 rows above the baseline and 5 below.
    const Point picture(std::ceil(width) + 1, ascent + std::ceil(size * 0.3F));
    Coverage coverage(int(picture.x), int(picture.y));
    for (const auto& [index, x] : placed)
        for (const TtfGlyph& glyph : flattenTtfGlyph(font, index))
            addGlyph(coverage, glyph, {x, ascent}, scale);
    return {coverage.toTexture(), picture.x, picture.y, ascent};
}

// Outlines do not tell how far apart letters stand; that is in a table of its own.
float Lettering::getAdvance(uint32_t glyph) {
    const auto table = std::ranges::find_if(
        font.tables, [](const TtfTableRecord& record) { return std::string("hmtx") == record.tag.data(); });
    // Each entry has four bytes and starts with the advance, high byte first: 5 and 121 make 1401
    // units. Without the table the advance stays 0.
    std::array<uint8_t, 2> advance{};
    if (table != font.tables.end() && file.seek(table->offset + uint64_t(glyph) * 4, SEEK_SET))
        file.read(advance.data(), advance.size());
    return float(advance[0] * 256 + advance[1]);
}

} // namespace demo
