/*
 * Compares a filtered layer, as the GPU draws it, with the same arithmetic done on the processor.
 * Each Step owns a pass and can apply its effect to a Picture; the fixture puts the passes into
 * one filter, and isFiltered sends the pattern through the steps in order and holds the result
 * against the window. A test that changes the passes must therefore change the steps alike, and
 * new content goes through paintContent unless the old picture is meant to stay.
 */
#include "ui/visual_layers/kinds/tests/picture_stage.h"
#include "ui/widget_layers/tests/tinted.h"

#include <cmath>

namespace pictures {
namespace {

// What a pass does, once for the GPU and once for the processor. No two of them commute.
struct Effect {
    const char* shader;
    bool mirrors;
    float (*channel)(const Vector3f& color, std::size_t index, float tint);
};

// The shader and the function of an entry must agree: .gbr is c[(i + 1) % 3], so red takes green,
// and .grb is c[i == 2 ? 2 : 1 - i], which swaps red and green. The function sees a single pixel,
// so mirroring is left to the flag.
const Effect effects[] = {
    {"texture2D(QETexture, at).gbr * 0.7 + tint.rgb", false,
     [](const Vector3f& c, std::size_t i, float tint) { return c[(i + 1) % 3] * 0.7F + tint; }},
    {"1.0 - texture2D(QETexture, vec2(1.0 - at.x, at.y)).rgb * (1.0 - tint.rgb)", true,
     [](const Vector3f& c, std::size_t i, float tint) { return 1 - c[i] * (1 - tint); }},
    {"texture2D(QETexture, at).grb * (0.6 + tint.rgb)", false,
     [](const Vector3f& c, std::size_t i, float tint) { return c[i == 2 ? 2 : 1 - i] * (0.6F + tint); }},
    {"abs(texture2D(QETexture, at).rgb - tint.rgb)", false,
     [](const Vector3f& c, std::size_t i, float tint) { return std::abs(c[i] - tint); }},
};

struct Step {
    explicit Step(const Effect& effect) : effect(&effect) {
        pass->setProperty("QEProgram", makeProgram("uniform sampler2D QETexture;",
                                                   std::string("vec4(") + effect.shader + ", 1.0)"));
        pass->setProperty("tint", makeProperty(Vector4f(0.1F, 0.2F, 0.3F, 0)));
    }

    [[nodiscard]] Picture apply(const Picture& source) const {
        // Read from the pass each time, so a tint that a test writes there counts for the expected
        // picture as well.
        const Vector4f tint = *findValue<Vector4f>(pass->getProperty("tint"));
        Picture result = source;
        for (int y = 0; y < source.height; ++y) {
            for (int x = 0; x < source.width; ++x) {
                Pixel pixel = source.at(effect->mirrors ? source.width - 1 - x : x, y);
                const Vector3f color = Vector3f(pixel[0], pixel[1], pixel[2]) * (1 / 255.0F);
                // Nothing is clamped, so tints have to keep results within 0 to 1: with a blue
                // tint of 0.3, full red gives 1 * 0.7 + 0.3 = 1. Alpha is left as it is, since the
                // content is opaque and the shaders write 1.0.
                for (std::size_t i = 0; i < 3; ++i)
                    pixel[i] = uint8_t(std::lround(255 * effect->channel(color, i, tint[i])));
                result.set(x, y, pixel);
            }
        }
        return result;
    }

    const Effect* effect;
    SmartPtr<FilterPass> pass{new FilterPass(false)};
};

// The parameter is the number of passes. The layer's content is a child that is larger than it.
class Filters : public testing::TestWithParam<std::size_t> {
protected:
    static constexpr int corner = 8;

    Filters() {
        paintContent(40);
        for (std::size_t i = 0; i < GetParam(); ++i)
            filter->addFilterPass(steps.emplace_back(effects[i]).pass);
        layer->addFilter(filter);
    }

    // Image and pattern change together here. The colours vary along both axes, so a shifted or
    // mirrored picture is noticed, and 5 * 47 = 235 still fits into a byte.
    void paintContent(uint8_t blueness) {
        pattern = [blueness](int x, int y) { return Pixel{uint8_t(5 * x), uint8_t(5 * y), blueness, 255}; };
        content->setImage(paintImage(48, 48, pattern));
    }

    // clipRight is the window column at which an ancestor cuts the layer off: with 20, only 20 - 8
    // = 12 columns are expected.
    [[nodiscard]] testing::AssertionResult isFiltered(int clipRight = 64) {
        // Has the size of the layer and not the 48 of the content, because the passes see the
        // content cut to the layer and mirror it about the layer's width.
        Picture filtered(int(layer->getSize().x), int(layer->getSize().y));
        fillRows(filtered.rgba.data(), 4 * filtered.width, filtered.width, filtered.height, pattern);
        for (const Step& step : steps)
            filtered = step.apply(filtered);
        Picture expected(64, 64);
        for (int y = 0; y < filtered.height; ++y) {
            for (int x = 0; x < std::min(filtered.width, clipRight - corner); ++x)
                expected.set(corner + x, corner + y, filtered.at(x, y));
        }
        return samePicture(expected, stage.draw(), 2);
    }

    const RecordingLibrary recording;
    LayerWindow stage;
    const Layer layer = stage.add({corner, corner}, {40, 32});
    const SmartPtr<WidgetLayerImage> content = stage.add<WidgetLayerImage>({0, 0}, {48, 48}, layer.get());
    const SmartPtr<Filter> filter{new Filter};
    std::vector<Step> steps;
    Pattern pattern;
};

TEST_P(Filters, EqualTheSameArithmeticWhateverChanges) {
    EXPECT_TRUE(isFiltered()) << "as built";

    layer->setSize({25, 44});
    EXPECT_TRUE(isFiltered()) << "another size";

    uint8_t blueness = 0;
    for (const uint32_t options : {FilterOptions::Depth, FilterOptions::None, FilterOptions::Stencil}) {
        layer->setFiltersOptions(options);
        paintContent(blueness += 70); // or a texture that is no longer drawn into would pass
        EXPECT_TRUE(isFiltered()) << "options " << options;
    }

    // The filter is brought into the rotated order by moving its first pass to the end; with a
    // single pass, the same one leaves and comes back.
    std::ranges::rotate(steps, steps.begin() + 1);
    filter->removeFilterPass(std::size_t(0));
    filter->addFilterPass(steps.back().pass);
    EXPECT_TRUE(isFiltered()) << "another order";

    filter->removeFilterPass(steps.back().pass);
    steps.pop_back();
    if (steps.empty())
        layer->setChildrenClipping(true); // as the filter's target did
    EXPECT_TRUE(isFiltered()) << "one pass less";
}

TEST_P(Filters, TakeANewUniformWithoutMakingAnything) {
    platform::GlCallCapture capture;
    stage.waitUntilDrawn();
    // The first draw must show up in the capture, or the empty set at the end would prove nothing.
    EXPECT_TRUE(takeUploads(capture).contains("glGenFramebuffers"));
    for (const Step& step : steps) {
        write(step.pass->getProperty("tint"), Vector4f(0.25F, 0, 0.15F, 0));
        EXPECT_TRUE(isFiltered());
    }
    // This leaves the corner that isFiltered expects, so only the calls are checked from here on.
    layer->setPosition(Vector2f(3, 3));
    stage.waitUntilDrawn();
    EXPECT_EQ(takeUploads(capture), std::multiset<std::string>());
}

TEST_P(Filters, AreNotTakenOverByACameraLayerInTheContent) {
    const auto camera = stage.add<WidgetLayerCamera>({0, 0}, {1, 1}, layer.get());
    camera->setName("of no material");
    camera->setClearColorEnabled(false);
    layer->sendLayerToBack(camera);
    EXPECT_TRUE(isFiltered());
}

TEST_P(Filters, AreNotCulledFarFromTheOrigin) {
    const SmartPtr<WidgetLayerCamera>& camera = stage.surface->getDefaultCamera();
    camera->setFrustumCulling(true);
    // The camera shows 4096 to 4160 and the layer stands at 4096 + 8, so the window looks as
    // before and isFiltered still holds, while a quad left near the origin would be culled.
    WidgetLayerCamera::setupScreenCamera(camera, {4096, 4096, 4160, 4160}, {0, 0, 64, 64}, 500);
    layer->setPosition(Vector2f(4096 + corner, 4096 + corner));
    EXPECT_TRUE(isFiltered());
    paintContent(200);
    EXPECT_TRUE(isFiltered());
}

TEST_P(Filters, KeepTheFirstPictureOfStaticContent) {
    steps.front().pass->setStaticContentEnabled(true);
    EXPECT_TRUE(isFiltered());
    // Bypasses paintContent, so the pattern still describes the first picture: the pass keeps its
    // input, but the new tint does apply to it.
    content->setImage(paintImage(1, 1, flat(white)));
    write(steps.front().pass->getProperty("tint"), Vector4f(0.25F, 0, 0.15F, 0));
    EXPECT_TRUE(isFiltered());

    const auto last = make<Filter>();
    last->addFilterPass(steps.emplace_back(effects[0]).pass);
    layer->addFilter(last);
    EXPECT_TRUE(isFiltered()) << "one more filter";

    paintContent(200);
    steps.front().pass->setMipmapGeneration(true).setProperty("so that the layer hears", makeProperty(0));
    EXPECT_TRUE(isFiltered()) << "a new texture gets a new picture";

    // Gives the layer a change to hear after a setting of the pass; apply reads the halved tint
    // too.
    const auto changeTint = [&] {
        Vector4f& tint = *findValue<Vector4f>(steps.front().pass->getProperty("tint"));
        write(steps.front().pass->getProperty("tint"), tint * 0.5F);
    };
    paintContent(80);
    steps.front().pass->setMipmapGeneration(false);
    changeTint();
    EXPECT_TRUE(isFiltered()) << "and so does the one without mipmaps";
    paintContent(120);
    steps.front().pass->setStaticContentEnabled(false);
    changeTint();
    EXPECT_TRUE(isFiltered()) << "it is static no longer";
}

INSTANTIATE_TEST_SUITE_P(Passes, Filters, testing::Values(1, 2, 3, 4));

using FilteredLayer = Filters;

TEST_P(FilteredLayer, LeavesTheOthersDrawnAtAnySizeAndRecovers) {
    const auto neighbour = stage.add<WidgetLayerImage>({0, 0}, {4, 4});
    neighbour->setColor(Color(0xFF00FF00));
    for (const Vector2f& size : {Vector2f(0, 0), {NAN, NAN}, {-5, 20}, {100'000, 20}, {20, 100'000}}) {
        layer->setSize(size);
        neighbour->setVisibility(true);
        EXPECT_EQ(stage.draw().at(2, 2), green) << size.x << " x " << size.y;
        // True for the two huge sizes alone: comparisons with NaN are false, and neither 0 * 0 nor
        // -5 * 20 is above 0.
        if (size.x * size.y > 0) {
            EXPECT_EQ(stage.draw().at(20, 20)[3], 255) << "a huge layer shows, more coarsely";
        }
        layer->setSize({30, 30});
        // It lies outside the layer, where isFiltered expects nothing.
        neighbour->setVisibility(false);
        EXPECT_TRUE(isFiltered()) << "after " << size.x << " x " << size.y;
    }
}

TEST_P(FilteredLayer, AsksForNoTextureBeyondTheLargest) {
    platform::GlCallCapture capture;
    layer->setSize({100'000, 0});
    stage.waitUntilDrawn();
    std::size_t wide = 0;
    for (const platform::GlCall& call : capture.take()) {
        // Arguments 3 and 4 are width and height. A width up to 48 may belong to the content's own
        // image and is passed over.
        if (!call.is("glTexImage2D") || call.arguments[3].number <= 48)
            continue;
        ++wide;
        EXPECT_LT(call.arguments[3].number, 100'000);
        EXPECT_EQ(call.arguments[4].number, 1);
    }
    EXPECT_EQ(wide, 3U) << "two colour textures and one of depth";
}

TEST_P(FilteredLayer, IsClippedByItsAncestorsAndClipsInsideAnew) {
    const Layer outer = stage.add({0, 0}, {20, 64});
    outer->setChildrenClipping(true);
    outer->addLayer(layer);
    const Layer inner = stage.add({0, 0}, {48, 10}, layer.get());
    inner->setChildrenClipping(true);
    stage.add<WidgetLayerImage>({0, 0}, {48, 48}, inner.get());
    // `below` has to be a copy: through a reference, the new pattern would call itself without
    // end. The white image has 48 rows, of which `inner` lets 10 through.
    pattern = [below = pattern](int x, int y) { return y < 10 ? white : below(x, y); };
    EXPECT_TRUE(isFiltered(20));
    layer->setSize({30, 40});
    EXPECT_TRUE(isFiltered(20));
    outer->setChildrenClipping(false);
    EXPECT_TRUE(isFiltered());
}

TEST_P(FilteredLayer, GivesItsPassesTheDepthOfTheContentIfItHasOne) {
    // Red needs a depth of 0.5 or more, and a texture that is not there would read as 0 and give
    // black.
    steps.back().pass->setProperty(
        "QEProgram", makeProgram("uniform sampler2D QEDepthTexture;",
                                 "vec4(step(0.5, texture2D(QEDepthTexture, at).r), 0.0, 0.0, 1.0)"));
    for (const uint32_t options : {FilterOptions::DepthAndStencil, FilterOptions::Depth}) {
        layer->setFiltersOptions(options);
        EXPECT_EQ(stage.draw().at(20, 20), red) << "options " << options;
    }
}

// The alias makes these tests a suite of their own, which runs with three passes alone.
INSTANTIATE_TEST_SUITE_P(Passes, FilteredLayer, testing::Values(3));

} // namespace
} // namespace pictures
