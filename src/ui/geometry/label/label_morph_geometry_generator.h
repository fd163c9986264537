#pragma once

// One line of text that turns into another, character by character, as the parameter runs from 0 to 1. Any
// thread may use it: the lock of the glyph cache guards all labels of the process.

#include "core/system/color.h"
#include "ui/geometry/geometry_generator.h"
#include "ui/geometry/label/font_news.h"
#include "ui/geometry/label/label_layout.h"

#include <optional>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

class LabelMorphGeometryGenerator : public GeometryGenerator, private System::Listener<FontNews*> {
public:
    LabelMorphGeometryGenerator() = default;
    // With a cache other than the process's, which must outlive it.
    explicit LabelMorphGeometryGenerator(GlyphMorphCache& cache) : cache(cache) {}

    // `LabelSettings` tells the meanings and the defaults. The shorter text is padded with spaces.
    void setTexts(const std::wstring& source, const std::wstring& target);
    // The font must be loaded under the lower-case form of this name.
    void setFontFamily(const std::string& family) { change(settings.fontFamily, family); }
    void setFontSize(float size) { change(settings.fontSize, size); }
    void setLetterSpacing(float spacing) { change(settings.letterSpacing, spacing); }
    void setColor(const Image::Color& value) { change(color, value); }
    void setHorizontalAlignment(int32_t alignment) { change(settings.horizontalAlignment, alignment); }
    void setVerticalAlignment(int32_t alignment) { change(settings.verticalAlignment, alignment); }
    // These two ignore codes that labels don't know, and take effect with the next layout.
    void setGlyphStyle(uint32_t style);
    void setMorphVariant(uint32_t variant);
    // The text is laid out anew at its next use. Tells no listener.
    void invalidate();

    // The same object for the same size and progress. It has no vertices where nothing is to be drawn, as
    // while the font is not loaded; the listeners hear when that comes.
    using GeometryGenerator::generate;
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width) override;
    // The whole layer, and the boxes of glyphs that stick out of it.
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f& point) override;

    void addGeometryChangedListener(GeometryChangedListener* listener) override;
    void removeGeometryChangedListener(GeometryChangedListener* listener) override;

private:
    struct Size {
        float width = 0;
        float height = 0;

        bool operator==(const Size&) const = default;
    };

    template <typename T>
    void change(T& setting, const T& value) {
        const auto lock = cache.lock();
        setting = value;
        dropLayout();
    }
    void dropLayout() {
        layout.reset();
        morphValid = false;
    }

    void onNotify(FontNews* news) override;
    [[nodiscard]] bool canBeLaidOutNow();

    void update(const Size& size, float progress);
    void layOut();
    void build();

    GlyphMorphCache& cache = GlyphMorphCache::getInstance();
    LabelSettings settings;
    Image::Color color{0xFF000000}; // the geometry carries none
    std::optional<Size> lastSize;   // none before the first generation
    float lastProgress = -1;
    std::optional<LabelLayout> layout; // none while it does not match the settings and the size
    bool morphValid = false;           // whether the next two match the layout and the progress
    std::vector<PlacedGlyph> placedGlyphs;
    SmartPtr<Geometry> geometry;
};

} // namespace Mirath::UIEngine
