#pragma once

// Wraps, cuts off and aligns the glyphs of a text layer and makes textured quads of them. Setters only note
// a change; the next query lays the text out. One layer owns it, and uses it on the thread that updates the
// layer. Positions are pixels from the layer's top left corner; geometry takes the layer as the unit square.

#include "core/math/rectangle.h"
#include "core/math/vector.h"
#include "scene_model/fwd.h"
#include "ui/text/atlas/glyph_run.h"
#include "ui/text/glyphs/glyph_metrics.h"
#include "ui/text/layout/glyph_quad.h"
#include "ui/text/layout/shadow_descriptor.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Mirath::UIEngine {

class GlyphAtlasCache;
struct TextLine;

class TextArranger {
public:
    using Geometries = std::vector<System::SmartPtr<EngineModel::Geometry>>;
    using Textures = std::vector<System::SmartPtr<EngineModel::TextureProperty>>;

    // One horizontal and one vertical value make a gravity. 0 is the top, and the side where reading begins.
    enum Gravity : uint32_t {
        Left = 1,
        Right = 2,
        CenterHorizontal = Left | Right,
        Top = 4,
        Bottom = 8,
        CenterVertical = Top | Bottom,
    };

    virtual ~TextArranger() = default;

    void setLayoutSize(const Math::Vector2f& size);
    void setFontMetrics(const GlyphFontMetrics& metrics);
    // Paragraphs as `markDirections` leaves them. The glyph of `newTruncationKey`, unless that is 0, stands
    // where the text is cut off.
    void setText(const std::vector<GlyphParagraph>& paragraphs, const ShadowDescriptor& newShadow,
                 uint64_t newTruncationKey);
    void setMaxLinesCount(uint64_t count);
    void setTextColor(const Math::Vector4f& color);
    // In cluster values.
    void setTextSelection(uint64_t start, uint64_t length);
    void setSelectionTextColor(const Math::Vector4f& color);
    void setSelectionBackgroundColor(const Math::Vector4f& color);
    void setTextGravity(uint32_t newGravity);
    // Not owned. It must have been validated since the text's glyphs were added.
    void setGlyphAtlas(GlyphAtlasCache* cache) { glyphAtlas = cache; }

    [[nodiscard]] bool isLayoutValid() const { return layoutValid; }
    // Throws for a glyph that the cache does not know; the layout then stays invalid.
    void ensureLayout();

    // Whether there is a selection, and the rectangle around it in the unit square.
    [[nodiscard]] bool hasContent();
    [[nodiscard]] Math::Rectangle getContentRect();

    // Replace both lists: each geometry is drawn with the texture of the same index. Always true.
    bool buildTextGeometry(Geometries& geometries, Textures& textures);
    // Without a shadow, the lists stay as they are.
    bool buildShadowGeometry(Geometries& geometries, Textures& textures);

private:
    template <typename T>
    void change(T& setting, const T& value);
    void changeSelectionColor(Math::Vector4f& setting, const Math::Vector4f& color);

    void layOut();
    [[nodiscard]] int64_t getFirstBaseline(int64_t lineCount) const;
    [[nodiscard]] int64_t getLineStart(int64_t lineWidth, bool rightToLeft) const;
    void placeLine(const TextLine& line, int64_t baseline, bool rightToLeft);
    void placeShadow(uint64_t key, const Math::Rectangle& glyphPixels);
    void extendSelection(const Math::Rectangle& cell);
    [[nodiscard]] bool isSelected(uint64_t selectionValue) const;

    void buildGeometry(const GlyphQuadsByChunk& quads, const Math::Vector4f& color, Geometries& geometries,
                       Textures& textures) const;
    [[nodiscard]] System::SmartPtr<EngineModel::Geometry> makeGeometry(std::span<const GlyphQuad> quads,
                                                                       const Math::Vector4f& color) const;

    Math::Vector2f layoutSize;
    GlyphFontMetrics fontMetrics;
    std::vector<GlyphParagraph> lines;
    ShadowDescriptor shadow;
    uint64_t truncationKey = 0;
    uint32_t gravity = 0;
    uint64_t maxLinesCount = 1;
    Math::Vector4f textColor{0, 0, 0, 1};
    Math::Vector4f selectionTextColor{0, 0, 0, 1};
    Math::Vector4f selectionBackgroundColor{0, 0, 1, 0.5F};
    uint64_t selectionStart = 0;
    uint64_t selectionLength = 0;
    GlyphAtlasCache* glyphAtlas = nullptr;

    // What the layout found.
    bool layoutValid = false;
    std::optional<Math::Rectangle> selectionRect; // none while no selected glyph is laid out
    GlyphQuadsByChunk textQuads;
    GlyphQuadsByChunk shadowQuads;
};

} // namespace Mirath::UIEngine
