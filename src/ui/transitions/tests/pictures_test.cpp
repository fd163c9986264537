/*
 * Compares what the effects draw with whole pictures and with single points. The test pages carry
 * their own coordinates: red grows with the column, green with the row, and blue is one value for
 * a whole page, so a colour tells which page is seen and which point of it. For the points in
 * `sights`, `getColorAt` reads the colour where a place appears, and `Share::of` works out the
 * colour it must have. A stage serves many effects in turn; each `play` sets up the next one and
 * leaves its first frame in the window.
 */
#include "ui/transitions/tests/transition_stage.h"

namespace Mirath::UIEngine {

namespace {

// `right` and `bottom` are the first column and row left out. By default 3 pixels go on each side.
struct Area {
    int left = 3;
    int top = 3;
    int right = TestPage::width - 3;
    int bottom = TestPage::height - 3;
};

Picture cut(const Picture& picture, const Area& area = {}) {
    Picture part(area.right - area.left, area.bottom - area.top);
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x)
            part.set(x, y, picture.at(area.left + x, area.top + y));
    return part;
}

// In two directions the curtain's last strip is already turning.
Area getRestingArea(const std::string& name, unsigned direction) {
    // Fields that are not named keep their defaults, so this takes 8 columns off at the right and
    // 3 pixels elsewhere.
    if (name == "CurtainTransition" && direction == 2)
        return {.right = TestPage::width - 8};
    if (name == "CurtainTransition" && direction == 3)
        return {.bottom = TestPage::height - 10};
    return {};
}

TEST(EffectPictures, BeginWithTheOldPageAndEndWithTheNew) {
    TransitionStage stage;
    for (const auto& [name, create] : effects) {
        for (unsigned direction = 1; direction <= 4; ++direction) {
            for (const bool blending : {true, false}) {
                SCOPED_TRACE(name + " " + std::to_string(direction) + (blending ? "" : " without blending"));
                stage.play(name, direction, blending);
                const Area resting = getRestingArea(name, direction);
                // Only the beginning needs the resting area; for the end the default cut is
                // enough.
                EXPECT_TRUE(
                    samePicture(cut(oldPage.getPicture(), resting), cut(stage.window.picture(), resting), 3));
                EXPECT_TRUE(samePicture(cut(newPage.getPicture()), cut(stage.drawAt(1)), 3));
            }
        }
    }
}

// Pages are premultiplied, so over black a lower alpha changes nothing.
TEST(EffectPictures, ShowATranslucentPageAsItIs) {
    TransitionStage stage;
    const SmartPtr<Image::Image> translucent = oldPage.getImage();
    const SmartPtr<Image::Image> empty = newPage.getImage();
    // Byte 3 of each pixel is alpha. The old page keeps its colours but gets an alpha of 100; the
    // new page becomes 0 throughout and so adds nothing to the picture.
    for (int byte = 0; byte < 4 * TestPage::width * TestPage::height; ++byte) {
        empty->getData()[byte] = 0;
        if (byte % 4 == 3)
            translucent->getData()[byte] = 100;
    }
    static_cast<EngineModel::ImageTexture2DProperty&>(*stage.oldTexture).setImage(translucent);
    static_cast<EngineModel::ImageTexture2DProperty&>(*stage.newTexture).setImage(empty);
    for (const auto& [name, create] : effects) {
        SCOPED_TRACE(name);
        stage.play(name, 1);
        // The untouched page is expected. An effect that multiplied by alpha once more would show
        // only 100 / 255 of its colour.
        EXPECT_TRUE(samePicture(cut(oldPage.getPicture()), cut(stage.window.picture()), 3));
    }
}

struct Place {
    double x, y, z;
};

// Red, green and blue where the place appears, between the four nearest pixels.
Vector3f getColorAt(const Picture& picture, const Place& place) {
    // The eye is 1 before the middle of the page, so the distance from the middle is divided by 1
    // - z, and z must stay below 1. For x = -0.1636 and z = -0.6718, 0.5 - 0.6636 / 1.6718 is
    // about 0.103: a point beside the page is in view. Half a pixel is taken off because a pixel's
    // colour belongs to its centre.
    const double x = (0.5 + (place.x - 0.5) / (1 - place.z)) * picture.width - 0.5;
    const double y = (0.5 + (place.y - 0.5) / (1 - place.z)) * picture.height - 0.5;
    Vector3f color;
    // The nearer pixel weighs more: at x = 114.84 column 114 counts 0.16 and column 115 counts
    // 0.84. Since the next column and row are read too, the place must not lie on the rim of the
    // picture.
    for (const int column : {int(x), int(x) + 1}) {
        for (const int row : {int(y), int(y) + 1}) {
            const zel_testing::Pixel pixel = picture.at(column, row);
            color += Vector3f(pixel[0], pixel[1], pixel[2]) *
                     float((1 - std::abs(x - column)) * (1 - std::abs(y - row)));
        }
    }
    return color;
}

// A point of a page, and what shading and blending leave of its colour.
struct Share {
    double u, v, weight;

    // Red and green grow by 2 per pixel, measured at pixel centres: column 10 has u = 10.5 /
    // width, which gives 2 * 10.5 - 1 = 20. A share left at {} has the weight 0 and adds nothing.
    [[nodiscard]] Vector3f of(const TestPage& page) const {
        return Vector3f(float(2 * u * TestPage::width - 1), float(2 * v * TestPage::height - 1), page.blue) *
               float(weight);
    }
};

struct Sight {
    std::string effect;
    unsigned direction;
    Place place;
    Share oldShare;
    Share newShare;
};

// At 40 %, worked out from angles and times, not by this code. The two effects that turn about z have a
// square layer.
const Sight sights[] = {
    {"Curtain", 1, {0.0429, 0.3, -0.0121}, {}, {0.0333, 0.3, 0.9467}},
    {"Curtain", 1, {0.6914, 0.7, -0.0107}, {0.7, 0.7, 0.9533}, {}},
    {"Curtain", 2, {0.8238, 0.3, -0.0121}, {}, {0.8333, 0.3, 0.9467}},
    {"Curtain", 3, {0.3, 0.7034, -0.0249}, {}, {0.3, 0.7222, 0.9333}},
    {"Curtain", 4, {0.3, 0.5923, -0.0249}, {0.3, 0.6111, 0.9333}, {}},
    {"Folding", 1, {0.6637, 0.3, -0.1408}, {0.25, 0.3, 0.6}, {}},
    {"Folding", 1, {0.2121, 0.6, -0.0495}, {}, {0.75, 0.6, 0.8}},
    {"Folding", 1, {0.9385, 0.5, -0.2174}, {0.6, 0.5, 0.44}, {}},
    {"Folding", 3, {0.3, 0.3363, -0.1408}, {0.3, 0.75, 0.7143}, {}},
    {"CoverWithNextPage", 1, {0.3472, 0.7429, 0}, {}, {0.85, 0.1, 1}},
    {"CoverWithNextPage", 1, {0.8, 0.2, 0}, {0.8, 0.2, 1}, {}},
    {"CoverWithNextPage", 4, {0.34, 0.1596, 0}, {}, {0.85, 0.8, 1}},
    {"Cube2", 2, {0.2028, 0.25, -0.2853}, {0.5, 0.25, 0.884}, {}},
    {"Cube2", 2, {0.3262, 0.75, -0.1528}, {0.5, 0.75, 0.9407}, {}},
    {"Cube2", 1, {0.2154, 0.3, -0.2464}, {}, {0.7, 0.3, 0.816}},
    {"Curve", 2, {0.4494, 0.4233, 0.4547}, {0.821, 0.4286, 0.8271}, {}},  // on the bulge
    {"Curve", 2, {0.5279, 0.4221, 0.5429}, {0.9081, 0.4286, 0.8971}, {}}, // on the bulge
    {"Curve", 2, {0.1, 0.5, 0}, {0.1, 0.5, 1}, {}},
    {"Curve", 2, {0.95, 0.5, 0}, {}, {0.95, 0.5, 1}},
    {"FadeInOut", 1, {0.3, 0.7, 0}, {0.3, 0.7, 0.36}, {0.3, 0.7, 0.4}},
    {"FadeInOut", 3, {0.9, 0.1, 0}, {0.9, 0.1, 0.36}, {0.9, 0.1, 0.4}},
    {"Flip3", 1, {0.568, 0.2927, -0.6528}, {0.4, 0.3, 1}, {}},
    {"Flip3", 2, {0.2573, 0.3239, -0.5606}, {0.4, 0.3, 1}, {}},
    {"Gallery", 2, {0.3281, 0.31, -0.1894}, {0.3, 0.3, 1}, {}},
    {"Gallery", 2, {0.5749, 1.0725, -0.3319}, {0.6, 0.95, 0.5}, {}}, // the mirror image
    {"Gallery", 1, {-0.1636, 0.5, -0.6718}, {}, {0.9, 0.5, 1}},
    {"Pivot", 1, {0.4806, 0.7351, 0}, {}, {0.7, 0.5, 1}},
    {"Pivot", 1, {0.2571, 0.08, 0}, {0.65, 0.3, 1}, {}},
    {"Pivot", 2, {0.4277, 0.4063, 0}, {}, {0.2, 0.8, 1}},
    {"RotateCube", 1, {0.7474, 0.3, -0.229}, {0.5, 0.3, 0.8}, {}},
    {"RotateCube", 2, {0.8345, 0.6, -0.2667}, {}, {0.3, 0.6, 0.7}},
    {"Scale", 1, {0.5982, 0.4018, 0}, {0.5982, 0.4018, 0.6727}, {0.8, 0.2, 0.3273}},
    {"Scale", 1, {0.7, 0.5, 0}, {0.7, 0.5, 1}, {}},
    {"Through", 1, {0.5, 0.5, 0}, {0.5, 0.5, 0.0676}, {0.5, 0.5, 0.8693}}, // the first tile
    {"Through", 1, {0.3, 0.07, 0.0467}, {0.3, 0.07, 0.8444}, {}},          // one that has just begun
    {"Through", 1, {0.98, 0.03, 0}, {0.98, 0.03, 1}, {}},                  // one of the last
    {"Wave", 1, {0.815, 0.5, 0}, {0.839, 0.5, 0.36}, {0.839, 0.5, 0.4}},
    {"Wave", 1, {0.5, 0.19, 0}, {0.5, 0.172, 0.36}, {0.5, 0.172, 0.4}},
    {"Wipe", 1, {0.3, 0.5, 0}, {}, {0.3, 0.5, 1}},
    {"Wipe", 1, {0.46, 0.5, 0}, {0.46, 0.5, 0.5}, {0.46, 0.5, 0.5}},
    {"Wipe", 3, {0.5, 0.4, 0}, {0.5, 0.4, 1}, {}},
    {"Wipe", 3, {0.5, 0.54, 0}, {0.5, 0.54, 0.5}, {0.5, 0.54, 0.5}},
};

TEST(EffectPictures, ShowEachPointOfThePagesWhereItBelongs) {
    TransitionStage oblong;
    TransitionStage square(240, 240);
    for (const Sight& sight : sights) {
        TransitionStage& stage =
            sight.effect == "CoverWithNextPage" || sight.effect == "Pivot" ? square : oblong;
        stage.play(sight.effect + "Transition", sight.direction);
        const Vector3f seen = getColorAt(stage.drawAt(0.4F), sight.place);
        // Where `Wipe` has 0.5 of each page, blue must be the mean of the two blues. The tolerance
        // of 2 is the step from one pixel to the next in red or green.
        const Vector3f expected = sight.oldShare.of(oldPage) + sight.newShare.of(newPage);
        for (std::size_t channel = 0; channel < 3; ++channel)
            EXPECT_NEAR(seen[channel], expected[channel], 2)
                << sight.effect << " " << sight.direction << " at x = " << sight.place.x << ", channel "
                << channel;
        // The two stages take turns, so nothing is left running on the one that is not used next.
        stage.layer->removeAllAnimations();
    }
}

TEST(EffectPictures, HaveAShadowBesideTheNewPage) {
    TransitionStage stage(240, 240);
    // Points just beside the new page. The old page has the same blue all over, so a lower value
    // there comes from something dark laid on top.
    const std::pair<const char*, Place> rims[] = {{"CoverWithNextPageTransition", {0.490, 0.8105, 0}},
                                                  {"PivotTransition", {0.2123, 0.306, 0}}};
    for (const auto& [name, place] : rims) {
        stage.play(name, 1, false);
        const float blue = getColorAt(stage.drawAt(0.4F), place).z;
        EXPECT_LT(blue, oldPage.blue - 8) << name;
        EXPECT_GT(blue, oldPage.blue / 2) << name << ": the old page shines through";
    }
}

TEST(EffectPictures, CrossFadeOverAWholeOldPageWithoutBlending) {
    TransitionStage stage;
    for (const char* const name : {"FadeInOutTransition", "WaveTransition"}) {
        stage.play(name, 1, false);
        // The old page is drawn whole and the new one covers it with 0.4. With blending, `sights`
        // expects only 0.36 of the old page, which is 0.6 * 0.6.
        EXPECT_NEAR(getColorAt(stage.drawAt(0.4F), {0.5, 0.5, 0}).z, 0.6 * oldPage.blue + 0.4 * newPage.blue,
                    2)
            << name;
    }
}

TEST(EffectPictures, DependOnTheProgressAlone) {
    TransitionStage stage;
    for (const std::string name :
         {"CurtainTransition", "Cube2Transition", "RotateCubeTransition", "ThroughTransition"}) {
        for (const unsigned direction : {1, 3}) {
            SCOPED_TRACE(name + " " + std::to_string(direction));
            stage.play(name, direction);
            const Picture direct = stage.drawAt(0.2F);
            // The picture has to change in between, or the next comparison would prove nothing.
            EXPECT_NE(stage.drawAt(1), direct);
            EXPECT_TRUE(samePicture(direct, stage.drawAt(0.2F))) << "backwards";

            const SmartPtr<Transition> effect = stage.play(name, direction);
            EXPECT_NE(stage.drawAt(0.35F), direct);
            // The elements stand as at 0.35. After the reset the same effect must draw what a
            // fresh one drew at 0.2, with nothing left over from that step.
            effect->resetElements();
            EXPECT_TRUE(samePicture(direct, stage.drawAt(0.2F))) << "in a second cycle";
        }
    }
}

TEST(EffectPictures, OfAnUnknownDirectionAreThoseOfAKnownOne) {
    TransitionStage stage;
    const std::pair<std::string, unsigned> likeness[] = {
        {"Curtain", 1}, {"Folding", 1},           {"Cube2", 1}, {"Flip3", 1}, {"RotateCube", 1},
        {"Wipe", 1},    {"CoverWithNextPage", 3}, {"Pivot", 2}};
    for (const auto& [name, known] : likeness) {
        stage.play(name + "Transition", known);
        const Picture expected = stage.drawAt(0.4F);
        // The effect still reports the 6 it was given; the fallback shows only in the picture. It
        // differs by effect: 3 for `CoverWithNextPage`, 2 for `Pivot` and 1 for the others listed.
        EXPECT_EQ(stage.play(name + "Transition", 6)->getDirection(), 6U);
        EXPECT_TRUE(samePicture(expected, stage.drawAt(0.4F))) << name;
    }
}

} // namespace

} // namespace Mirath::UIEngine
