/*
 * Runs label and shape generators on two threads while the test's own thread loads fonts, changes
 * a font size and tests points. Each worker has one label to itself and shares five other
 * generators with the other worker. Two atomics tie the loops together: the workers go on until
 * the fonts are loaded, and the main loop until both workers are done. A second test checks that a
 * touch inside a label is answered while the glyph cache is locked.
 */
#include "scene_model/geometry/buffer_holders.h"
#include "testing/engine/geometry_contents.h"
#include "testing/engine/system_fonts.h"
#include "ui/geometry/label/label_morph_geometry_generator.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/geometry/shapes/pose_geometry_generator.h"
#include "ui/geometry/shapes/round_border_geometry_generator.h"
#include "ui/geometry/shapes/round_rect_geometry_generator.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace Mirath::UIEngine {
namespace {

using namespace zel_testing;

TEST(GeneratorThreads, TwoGenerateWhileAThirdTestsPointsAndLoadsFonts) {
    loadFont("Sans", "arial");
    LabelMorphGeometryGenerator labels[3];
    labels[0].setTexts(L"tile", L"lift");
    labels[1].setTexts(L"lit", L"till");
    labels[2].setTexts(L"it", L"li");
    // This family arrives with the third font load below, so the workers can meet the label both
    // without and with its font.
    labels[2].setFontFamily("loaded meanwhile 2");
    constexpr float rect[] = {0, 0, 1, 1};
    CircleGeometryGenerator circle({0.5F, 0.5F}, 16, 0.5F);
    RoundRectGeometryGenerator roundRect(rect, 8, 0, 1);
    RoundBorderGeometryGenerator border(rect, 8, 0, 1, 0, 1);
    PoseGeometryGenerator pose(circle.generate(1, {}, 1, 1), {{"small", circle.generate(0.5F, {}, 1, 1)}});
    GeometryGenerator* const shared[] = {&labels[2], &circle, &roundRect, &border, &pose};

    std::atomic<bool> areFontsLoaded = false;
    // Set to 2 before the threads start, so the main loop can't end before they have begun.
    std::atomic<int> generating = 2;
    const auto generate = [&](LabelMorphGeometryGenerator* own, float width) {
        for (int frame = 0; frame < 50 || !areFontsLoaded; ++frame) {
            const float progress = float(frame % 25) / 24;
            EXPECT_TRUE(areIndicesInside(*own->generate(progress, {}, 100, width)));
            for (GeometryGenerator* generator : shared)
                (void)generator->generate(progress, {}, 100, width, {{"small", progress}});
        }
        --generating;
    };
    // Declared after everything the lambda refers to, so both threads are joined before any of it
    // is destroyed.
    const std::jthread first(generate, &labels[0], 200);
    const std::jthread second(generate, &labels[1], 300);

    for (int round = 0; generating > 0; ++round) {
        if (round < 3)
            loadFont("SansMono", "loaded meanwhile " + std::to_string(round));
        areFontsLoaded = round >= 2;
        (void)FontNameRegistry::getFontId(std::to_string(round % 100));
        labels[0].setFontSize(float(60 + round % 2));
        EXPECT_FALSE(labels[0].isBelongsToGeometry({-5, 0}));
        for (GeometryGenerator* generator : shared)
            EXPECT_EQ(generator->isBelongsToGeometry({0.5F, 0.5F}), generator != &pose);
    }
    EXPECT_TRUE(labels[2].generate(0.5F, {}, 100, 200));
}

TEST(GeneratorThreads, ATouchInsideALabelDoesNotWaitForTheCache) {
    LabelMorphGeometryGenerator label;
    // Held until after the join: a touch that waited for this lock would hang the test.
    const auto lock = GlyphMorphCache::getInstance().lock();
    std::jthread([&] { EXPECT_TRUE(label.isBelongsToGeometry({0.5F, 0.5F})); }).join();
}

} // namespace
} // namespace Mirath::UIEngine
