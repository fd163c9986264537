// What a layer pays for a new geometry from a generator: a shape, a pose and a morphing label.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "testing/engine/system_fonts.h"
#include "ui/geometry/label/label_morph_geometry_generator.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/geometry/shapes/pose_geometry_generator.h"
#include "ui/geometry/shapes/round_rect_geometry_generator.h"

#include <deque>
#include <optional>

namespace benchmark {

namespace {

using namespace Mirath::UIEngine;

constexpr float width = 1000;
constexpr float height = 100;

// All generators get the same width and height, and a null pointer as the current geometry. The
// generators and the targets are made before measuring, so only generate is timed.
void measureShapes() {
    const SmartPtr<GeometryGenerator::Geometry> current;
    constexpr float rect[] = {0, 0, 1, 1};
    RoundRectGeometryGenerator roundRect(rect, 16, 0, 1);

    CircleGeometryGenerator disc({0.5F, 0.5F}, 9999, 0.5F);
    PoseGeometryGenerator::Targets targets;
    GeometryGenerator::Parameters weights;
    // The targets are the disc at 0, 1/8 and so on to 7/8, and the base pose is the disc at 1.
    // Targets and weights share their keys, "0" to "7". Each weight is 0.1, so all eight take part
    // with a sum of 0.8.
    for (int target = 0; target < 8; ++target) {
        targets[std::to_string(target)] = disc.generate(float(target) / 8, current, height, width);
        weights[std::to_string(target)] = 0.1F;
    }
    PoseGeometryGenerator pose(disc.generate(1, current, height, width), targets);

    measure("A shape", {{"rounded rectangle, 16 points a corner",
                         [&] { (void)roundRect.generate(0.5F, current, height, width); }},
                        {"pose, 10,000 vertices and 8 targets",
                         [&] { (void)pose.generate(0, current, height, width, weights); }}});
}

// Twenty letters that go through the steps of their morph.
class PlayedLabel {
public:
    // The cache and the label start empty, and show needs a label, so the constructor already
    // builds both.
    PlayedLabel(uint32_t style, uint32_t variant)
        : style(style),
          variant(variant),
          name("style " + std::to_string(style) + ", variant " + std::to_string(variant)) {
        forgetGlyphs();
    }

    // Each prepare throws the cache away untimed, so each timed step lays the label out from
    // nothing.
    [[nodiscard]] Row makeLayoutRow() {
        return {.name = name, .step = [this] { show(0); }, .prepare = [this] { forgetGlyphs(); }};
    }

    // Times only steps that the current cache has not shown yet. When advance comes round to step
    // 1, prepare starts a new cache and pays for the layout with show(0), outside the timing. The
    // 22 steps from 1 to 23 without 12 then follow, each shown once before the next new cache.
    [[nodiscard]] Row makeFirstShowingRow() {
        // The labels are shared by all three tables, so the count starts again; the first advance
        // then leads to 1 and to a new cache.
        step = 0;
        const auto prepare = [this] {
            advance();
            if (step != 1)
                return;
            forgetGlyphs();
            show(0);
        };
        return {.name = name, .step = [this] { show(step); }, .prepare = prepare};
    }

    // Shows all 25 steps once while the row is made, so that every timed step repeats one that
    // this cache has seen. Here prepare only advances and keeps the cache.
    [[nodiscard]] Row makeLaterShowingRow() {
        for (int shown = 0; shown < stepCount; ++shown)
            show(shown);
        return {.name = name, .step = [this] { show(step); }, .prepare = [this] { advance(); }};
    }

private:
    static constexpr int stepCount = 25;

    // Not to the ends or the middle, which the layout has shown.
    void advance() {
        // With 25 steps, 25 / 2 is 12, so 0, 12 and 24 are skipped: 11 leads to 13, and 23 leads
        // to 1.
        do
            step = (step + 1) % stepCount;
        while (step % (stepCount / 2) == 0);
    }

    void forgetGlyphs() {
        // The label was built on the old cache, so it goes before the cache is replaced.
        label.reset();
        label.emplace(cache.emplace());
        label->setTexts(L"Sphinxofblackquartz8", L"TheQuickBrownFoxJump");
        label->setGlyphStyle(style);
        label->setMorphVariant(variant);
    }

    // Shows the middle of a step: 0 gives 0.02, 12 gives 0.5 and 24 gives 0.98.
    void show(int shown) { (void)label->generate((float(shown) + 0.5F) / stepCount, current, height, width); }

    const uint32_t style;
    const uint32_t variant;
    const std::string name;
    const SmartPtr<GeometryGenerator::Geometry> current;
    std::optional<GlyphMorphCache> cache;
    std::optional<LabelMorphGeometryGenerator> label;
    int step = 0;
};

void measureLabels() {
    zel_testing::loadFont("Sans", "arial");
    // The rows keep pointers to the labels; a deque grows at its end without moving those it has.
    std::deque<PlayedLabel> labels;
    for (const uint32_t style : {GlyphStyle::Filled, GlyphStyle::Outlined}) {
        for (const uint32_t variant :
             {MorphVariant::Regions, MorphVariant::ThroughReference, MorphVariant::Outlines})
            labels.emplace_back(style, variant);
    }
    // Makes the rows just before their table is measured, because making a row can itself change
    // the label's step and cache.
    const auto measureEach = [&](const std::string& title, Row (PlayedLabel::*makeRow)()) {
        std::vector<Row> rows;
        for (PlayedLabel& label : labels)
            rows.push_back((label.*makeRow)());
        measure(title, rows);
    };
    measureEach("A label of 20 letters, its layout with an empty cache", &PlayedLabel::makeLayoutRow);
    measureEach("A label of 20 letters, the first showing of a step", &PlayedLabel::makeFirstShowingRow);
    measureEach("A label of 20 letters, a later showing of a step", &PlayedLabel::makeLaterShowingRow);
}

const Group group("geometry", "generated shapes, poses and morphing labels", [] {
    measureShapes();
    measureLabels();
});

} // namespace

} // namespace benchmark
