#pragma once

// One line of pairs of glyphs in a layer: what does not depend on the progress, and the placing of the glyphs
// at a progress. Lengths are in the units of the glyphs' meshes, with the baseline at 0 and y downwards. A
// value inside its label; whoever makes or asks it holds the lock of the glyph cache.

#include "ui/geometry/label/glyph_morph_cache.h"

#include <limits>
#include <optional>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

struct LabelAlignment {
    enum Code : int32_t { Start = 0, Center = 1, End = 2 };
};

struct LabelSettings {
    std::wstring sourceText;
    std::wstring targetText;
    std::string fontFamily = "arial";
    float fontSize = 64;                                 // the height of a capital in pixels
    float letterSpacing = 5;                             // pixels
    int32_t horizontalAlignment = LabelAlignment::Start; // as which other values count
    int32_t verticalAlignment = LabelAlignment::Start;   // other values put the baseline on the top edge
    uint32_t glyphStyle = GlyphStyle::Outlined;
    uint32_t morphVariant = MorphVariant::Regions;
};

struct PlacedGlyph {
    std::optional<GlyphMesh> mesh;  // none between two spaces
    Morphing::ControlBounds<2> box; // the room that it takes, before the shift
    float gap = 0;                  // after it
    Math::Vector2f shift;           // to its place in the layer
};

class LabelLayout {
public:
    // The font is loaded.
    LabelLayout(GlyphMorphCache& cache, const LabelSettings& settings, int32_t fontId, float width,
                float height);

    // From the glyphs' units to the layer's.
    [[nodiscard]] const Math::Vector2f& getScale() const { return scale; }
    [[nodiscard]] bool hasUsableScale() const;

    // Fills an empty list, with one for each pair.
    void place(float progress, std::vector<PlacedGlyph>& glyphs) const;

private:
    // Where a text's first and last characters are that are no white space.
    struct Ink {
        std::size_t firstNonSpace = 0;
        std::size_t lastNonSpace = 0;
    };

    [[nodiscard]] static Ink findInk(const std::wstring& text);
    void measurePairs();
    [[nodiscard]] PlacedGlyph measurePair(std::size_t index, float progress) const;
    [[nodiscard]] float getRestingWidth(const GlyphKey& glyph, const Ink& ink, std::size_t index) const;
    [[nodiscard]] Math::Vector2f getPenStart(float totalWidth) const;

    GlyphMorphCache& cache;
    const int32_t horizontalAlignment;
    const int32_t verticalAlignment;
    const Ink sourceInk;
    const Ink targetInk;
    std::vector<GlyphPairKey> pairs;
    float maxY = std::numeric_limits<float>::min(); // of all pairs, at the start, the middle and the end
    Math::Vector2f scale;
    float capHeight = 0;
    float spaceWidth = 0;
    float spacing = 0;
};

} // namespace Mirath::UIEngine
