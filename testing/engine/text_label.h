/*
 * Takes lines of text through a glyph atlas and an arranger into geometry and textures that a test
 * can read. registerTextServices comes first on a thread that needs the factories. Then a label is
 * built on an atlas, setText gives it glyph runs, and buildGeometry fills the public results. The
 * label refers to the atlas without owning it, so the atlas must outlive the label, whose
 * destructor still hands runs back.
 */
#pragma once

// A text on its way to geometry, as a text layer leads it, and the factories that this takes.

#include "scene_model/engine_model_manager.h"
#include "scene_model/textures/skyline_bin_packer.h"
#include "ui/base/vi_engine_manager.h"
#include "ui/text/atlas/glyph_atlas_cache.h"
#include "ui/text/layout/paragraph_direction.h"
#include "ui/text/layout/text_arranger.h"
#include "ui/text/text_factories_android.h"

namespace zel_testing {

// For the calling thread.
inline void registerTextServices() {
    using namespace Mirath::EngineModel;
    Mirath::UIEngine::registerTextFactories();
    // The qualified call names the one base manager meant here, and the entry is made under the
    // current thread's key.
    EngineModelManager::getInstance().Mirath::Runtime::Manager<RectanglePackerFactory>::set(
        SmartPtr<RectanglePackerFactory>(new SkylineBinPackerFactory),
        Mirath::Runtime::Thread::getCurrentThreadKey());
}

// With a name that needs no Java VM.
inline Mirath::System::SmartPtr<Mirath::UIEngine::Typeface>
makeTypeface(uint32_t style = 0, const std::string& family = "DejaVu Sans") {
    return Mirath::System::SmartPtr<Mirath::UIEngine::Typeface>(
        Mirath::UIEngine::TypefaceFactoryAndroid().create(family, style));
}

// The side is passed twice, so chunks are square.
inline std::unique_ptr<Mirath::UIEngine::GlyphAtlasCache> makeGlyphAtlas(uint32_t chunkSide = 1024,
                                                                         uint32_t maxGlyphSize = 4096) {
    return std::unique_ptr<Mirath::UIEngine::GlyphAtlasCache>(
        Mirath::UIEngine::GlyphAtlasCacheFactoryDefault().create(chunkSide, chunkSide, maxGlyphSize));
}

class TextLabel {
public:
    TextLabel(Mirath::UIEngine::GlyphAtlasCache& atlas, const Mirath::Math::Vector2f& size) : atlas(atlas) {
        arranger.setGlyphAtlas(&atlas);
        arranger.setLayoutSize(size);
        // The largest value, so that the number of lines is in practice unlimited.
        arranger.setMaxLinesCount(UINT64_MAX);
    }
    ~TextLabel() { releaseText(); }

    void setText(const std::vector<std::string>& lines,
                 const Mirath::System::SmartPtr<Mirath::UIEngine::Typeface>& typeface, float size,
                 const Mirath::UIEngine::ShadowDescriptor& newShadow = {}) {
        // Must come before the shadow changes, since the old runs are released under the effect
        // key they were added with.
        releaseText();
        shadow = newShadow;
        // Each line appends one paragraph, so both vectors keep the same order and length for
        // markDirections.
        for (const std::string& line : lines)
            atlas.addText(line, typeface, shadow.effectKey, paragraphs.emplace_back(), size);
        Mirath::UIEngine::markDirections(lines, paragraphs);
        arranger.setFontMetrics(atlas.getFontMetrics(typeface, size));
        arranger.setText(paragraphs, shadow, 0);
    }

    void releaseText() {
        // The exchange empties the member first, so a second call, such as the destructor's after
        // an explicit release, finds nothing to give back twice.
        for (const Mirath::UIEngine::GlyphParagraph& runs : std::exchange(paragraphs, {}))
            atlas.releaseRuns(runs, shadow.effectKey);
    }

    void buildGeometry() {
        atlas.validate();
        arranger.buildTextGeometry(geometries, textures);
    }

    Mirath::UIEngine::TextArranger arranger;
    Mirath::UIEngine::TextArranger::Geometries geometries;
    Mirath::UIEngine::TextArranger::Textures textures;

private:
    Mirath::UIEngine::GlyphAtlasCache& atlas;
    std::vector<Mirath::UIEngine::GlyphParagraph> paragraphs;
    Mirath::UIEngine::ShadowDescriptor shadow;
};

} // namespace zel_testing
