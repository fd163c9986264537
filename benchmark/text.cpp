// From a string to finished geometry: shaping, the glyph atlas and the arranger.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "scene_model/textures/texture_property.h"
#include "testing/engine/text_label.h"

namespace benchmark {

namespace {

using namespace zel_testing;

constexpr float textSize = 32;
constexpr uint16_t softShadow = 4;

// A label with an atlas of its own, whose chunk another text keeps alive, as on a screen.
class ShownText {
public:
    // The neighbour's geometry is built first, because withNewGlyphs reads
    // neighbour.textures.front(), which would be undefined on an empty list.
    explicit ShownText(const std::string& text) : lines{text} {
        neighbour.setText({"#"}, typeface, textSize);
        neighbour.buildGeometry();
    }

    // Only the label lets go of its text between steps and the atlas is left alone, so glyphs from
    // an earlier step can be found again. The row keeps a pointer to this object, which must
    // outlive it.
    Row withKnownGlyphs(const std::string& name) {
        return {.name = name, .step = [this] { show(0); }, .prepare = [this] { label.releaseText(); }};
    }

    Row withNewGlyphs(const std::string& name, uint16_t shadowCode) {
        const auto forget = [this] {
            // The label releases its text before the atlas is validated, so that by then only the
            // neighbour still uses the atlas.
            label.releaseText();
            atlas->validate();
            // As a renderer does once it has uploaded them.
            static_cast<Mirath::EngineModel::Texture2DProperty&>(*neighbour.textures.front()).discardData();
        };
        return {.name = name, .step = [this, shadowCode] { show(shadowCode); }, .prepare = forget};
    }

private:
    void show(uint16_t shadowCode) {
        // A shadowCode of 0 goes through the same three calls as 4 does, so the rows differ in the
        // effect key and not in the path.
        label.setText(lines, typeface, textSize, {.effectKey = shadowCode});
        label.buildGeometry();
        label.arranger.buildShadowGeometry(label.geometries, label.textures);
    }

    const std::vector<std::string> lines;
    const Mirath::System::SmartPtr<Mirath::UIEngine::Typeface> typeface = makeTypeface();
    // Declared before both labels, which are built on a reference to it: members are made in this
    // order and destroyed in reverse.
    const std::unique_ptr<Mirath::UIEngine::GlyphAtlasCache> atlas = makeGlyphAtlas();
    TextLabel neighbour{*atlas, {100, 100}};
    TextLabel label{*atlas, {1080, 1920}};
};

void measureText(const std::string& title, const std::string& text) {
    // One object for each row, so that none finds glyphs which another has put into its atlas.
    ShownText known(text);
    ShownText fresh(text);
    ShownText shadowed(text);
    measure(title, {known.withKnownGlyphs("known glyphs"), fresh.withNewGlyphs("new glyphs", 0),
                    shadowed.withNewGlyphs("new glyphs, with a shadow of radius 4", softShadow)});
}

std::string makePage(std::size_t length) {
    std::string page;
    while (page.size() < length)
        page += "The quick brown fox jumps over the lazy dog, 1234567890 times. Pack my box with five dozen "
                "liquor jugs! How vexingly QUICK daft ZEBRAS jump; Sphinx of black quartz, judge my vow. ";
    // The loop overshoots by less than one repetition, and the cut then leaves exactly length
    // characters.
    return page.substr(0, length);
}

const Group group("text", "from a string to its geometry, with new glyphs and with known ones", [] {
    registerTextServices();
    measureText("A label of 20 characters", "Battery level: 87 %.");
    measureText("A page of 2,000 characters", makePage(2000));
});

} // namespace

} // namespace benchmark
