// The lens's arithmetic, and the lens on a real surface with two small shaders.

#include "core/runtime/exception.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "testing/engine/layer_window.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/visual_layers/magnifier/magnifier.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

namespace Mirath::UIEngine {

namespace {

using namespace zel_testing;
using Image::ColorConfig;

// Up to this size a coordinate times 4 fits into a colour byte, as 4 * 63 = 252, which gives each
// pixel of the gradient its own colour.
constexpr int side = 64;
constexpr int lensWidth = 24;
constexpr int lensHeight = 16;

// The rectangle begins at the requested point, and "offset" pulls it back. For `makeConfiguration`
// it spans 12 x 8 source pixels, moved by -6 and -4.
constexpr const char* vertexShader = R"(
attribute vec3 QEPositions; attribute vec2 QETextureCoords;
uniform mat4 QEWorldViewProjection; uniform vec4 QETextureRect; uniform vec2 offset;
varying vec2 inLens; varying vec2 inSource;
void main() {
  inLens = QETextureCoords;
  inSource = mix(QETextureRect.xy, QETextureRect.zw, inLens) + offset;
  gl_Position = QEWorldViewProjection * vec4(QEPositions, 1.0);
})";

// Takes the nearest pixel of the source.
constexpr const char* fragmentShader = R"(
precision highp float;
uniform sampler2D QETexture; uniform sampler2D imageMask; uniform vec2 sourceTextureSize;
varying vec2 inLens; varying vec2 inSource;
void main() {
  vec2 centre = (floor(inSource * sourceTextureSize) + 0.5) / sourceTextureSize;
  gl_FragColor = vec4(texture2D(QETexture, centre).rgb, step(0.5, texture2D(imageMask, inLens).a));
})";

// The function returns a packed colour with red in the highest byte and alpha in the lowest, so a
// plain 255 is opaque black.
SmartPtr<Image::Image> makeImage(int width, int height, auto rgbaAt) {
    const SmartPtr<Image::Image> image(new Image::Image(width, height, ColorConfig::RGBA, ColorConfig::Byte));
    for (int i = 0; i < width * height; ++i)
        image->setPixel(i % width, i / width, rgbaAt(i % width, i / width));
    return image;
}

// One corner is cut out.
bool isInMask(int x, int y) {
    // Only the corner at the origin is missing, 6 x 4 pixels, so a mask that is drawn flipped or
    // mirrored changes the picture.
    return x >= 6 || y >= 4;
}

MagnifierConfiguration makeConfiguration() {
    MagnifierConfiguration configuration;
    // The centre of the 24 x 16 lens. `size` stays unset because the mask supplies the measures,
    // and the empty shader names select the defaults.
    configuration.anchor = {12, 8};
    configuration.lensOffset = {0, 2};
    configuration.zoom = 2;
    configuration.mask =
        makeImage(lensWidth, lensHeight, [](int x, int y) { return isInMask(x, y) ? 255 : 0; });
    return configuration;
}

MagnifierConfiguration withoutMask(const Vector2f& size) {
    MagnifierConfiguration configuration;
    configuration.size = size;
    return configuration;
}

// As a lens of that configuration should.
Picture magnify(const Picture& plain, int pointX, int pointY) {
    // Written to a copy, because the enlarged pixels overlap the ones they are read from.
    Picture picture = plain;
    for (int y = 0; y < lensHeight; ++y) {
        for (int x = 0; x < lensWidth; ++x) {
            // The quad's corner is the point minus anchor and lens offset, (12, 10). The source
            // begins at the point minus anchor / zoom, (6, 4), and halving x and y doubles each
            // pixel. At (30, 30) the lens covers x 18 to 41 and y 20 to 35, and shows x 24 to 35
            // and y 26 to 33.
            if (isInMask(x, y))
                picture.set(pointX - 12 + x, pointY - 10 + y,
                            plain.at(pointX - 6 + x / 2, pointY - 4 + y / 2));
        }
    }
    return picture;
}

class MagnifierOnSurface : public testing::TestWithParam<std::tuple<Drawing, bool>> {
protected:
    MagnifierOnSurface() {
        // Registered under the default names, which the material's default program and a
        // configuration without names both use.
        stage.provider->shaders["Magnifier.vert"] = vertexShader;
        stage.provider->shaders["Magnifier.frag"] = fragmentShader;
        stage.surface->setPartialUpdateEnabled(std::get<1>(GetParam()));
        stage.add<WidgetLayerImage>({0, 0}, {side, side})->setImage(makeImage(side, side, [](int x, int y) {
            return uint32_t(4 * x) << 24 | uint32_t(4 * y) << 16 | 255;
        }));
    }

    LayerWindow stage{{.drawing = std::get<0>(GetParam())}};
};

// `configure` leaves the quad as the root's only child. The cast to a reference throws if the node
// is of another type.
EngineModel::Drawable& getQuad(const Magnifier& lens) {
    return dynamic_cast<EngineModel::Drawable&>(*lens.getRootNode()->getChild(0));
}

MaterialMagnifier& getMaterial(const Magnifier& lens) {
    return dynamic_cast<MaterialMagnifier&>(*getQuad(lens).getMaterial());
}

// Keeps the material's own order, so the expectations below also fix the order in which properties
// were first added.
std::string listNames(const Material& material) {
    std::string names;
    for (const auto& entry : material)
        names += entry.getName() + " ";
    return names;
}

} // namespace

TEST_P(MagnifierOnSurface, ShowsWhatLiesUnderThePointTwiceAsLarge) {
    const auto marker = stage.add<WidgetLayerImage>({28, 28}, {3, 2});
    marker->setColor(Image::Color(0xFF0000FF));
    // Both pictures are taken before the lens appears, as the plain input for `magnify`.
    const Picture first = stage.draw();
    marker->setPosition(Vector2f(2, 60));
    const Picture second = stage.draw();

    stage.surface->setMagnifierConfiguration(makeConfiguration());
    stage.surface->showMagnifier({30, 30});
    EXPECT_TRUE(samePicture(magnify(second, 30, 30), stage.draw()));
    // Now the marker lies inside the enlarged part, so the lens must show a new picture of the
    // layers and not the one from the previous frame.
    marker->setPosition(Vector2f(28, 28));
    EXPECT_TRUE(samePicture(magnify(first, 30, 30), stage.draw()));
    stage.surface->showMagnifier({45, 15});
    EXPECT_TRUE(samePicture(magnify(first, 45, 15), stage.draw()));
    // The change lies outside both the quad and the part it shows, and must appear without
    // disturbing the lens.
    marker->setPosition(Vector2f(2, 60)); // far from the lens
    EXPECT_TRUE(samePicture(magnify(second, 45, 15), stage.draw()));
    stage.surface->hideMagnifier();
    EXPECT_TRUE(samePicture(second, stage.draw()));
}

TEST_P(MagnifierOnSurface, ALensThatCannotBeShownLeavesTheFrameAsItIs) {
    const Picture plain = stage.draw();
    // Asked for before any configuration was set.
    stage.surface->showMagnifier({30, 30});
    EXPECT_TRUE(samePicture(plain, stage.draw()));

    MagnifierConfiguration withoutShader = makeConfiguration();
    withoutShader.fragmentShaderName = "missing";
    // Two sizes that give no usable mask, and a fragment shader that does not exist.
    for (const MagnifierConfiguration& bad :
         {withoutMask({INFINITY, INFINITY}), withoutMask({NAN, -4}), withoutShader}) {
        stage.surface->setMagnifierConfiguration(bad);
        EXPECT_TRUE(samePicture(plain, stage.draw()));
        // A second frame, because a configuration that throws stays marked and is tried again;
        // that must not bring the lens up either. The good one afterwards must.
        EXPECT_TRUE(samePicture(plain, stage.draw()));
        stage.surface->setMagnifierConfiguration(makeConfiguration());
        EXPECT_TRUE(samePicture(magnify(plain, 30, 30), stage.draw()));
    }
}

INSTANTIATE_TEST_SUITE_P(Magnifier, MagnifierOnSurface,
                         testing::Values(std::tuple(Drawing::OnRenderThread, false),
                                         std::tuple(Drawing::OnRenderThread, true),
                                         std::tuple(Drawing::OnTimer, false)));

TEST(Magnifier, PlacesItsQuadAndClampsItToTheSource) {
    // Anchor and lens offset add up to (10, 12). Without clamping, (9.3, 14.9) gives (-0.7, 2.9),
    // which is cut to (0, 2), while the shown part still starts at 9.3. In the last two rows the
    // source is narrower than the lens, which is 40 wide.
    const struct {
        bool clamps;
        float sourceWidth;
        Vector2f point;
        Vector2f corner;
        float shownX;
    } cases[] = {
        {false, 100, {-20, 3}, {-30, -9}, -20}, {false, 100, {9.3F, 14.9F}, {0, 2}, 9.3F},
        {true, 100, {2, 12}, {10, 0}, 20},      {true, 100, {95, 11}, {70, -7}, 80},
        {true, 30, {19, 50}, {10, 38}, 20},     {true, 30, {20, 50}, {0, 38}, 10},
    };
    MagnifierConfiguration configuration = withoutMask({40, 30});
    configuration.anchor = {8, 10};
    configuration.contentOffset = {2, 6};
    configuration.lensOffset = {2, 2};
    configuration.zoom = 4;
    for (const auto& [clamps, sourceWidth, point, corner, shownX] : cases) {
        configuration.clampToSurface = clamps;
        Magnifier lens(configuration);
        lens.setSourceSize({sourceWidth, 200});
        lens.setPosition(point);
        const Matrix4f placed = getQuad(lens).getLocalTransformation();
        // Column 3 holds the translation, and the diagonal holds the scale, which is the lens's
        // size.
        EXPECT_EQ(Vector4f(placed(0, 3), placed(1, 3), placed(0, 0), placed(1, 1)),
                  Vector4f(corner.x, corner.y, 40, 30))
            << point.x;
        EXPECT_EQ(getMaterial(lens).getTextureRect(),
                  Vector4f(shownX / sourceWidth, point.y / 200, (shownX + 10) / sourceWidth,
                           (point.y + 7.5F) / 200));
        // Anchor plus content offset is (10, 16). Divided by the zoom of 4 that is (2.5, 4) source
        // pixels, and 4 / 200 = 0.02. Clamping has no part in it.
        EXPECT_EQ(getMaterial(lens).getOffset(), Vector2f(-2.5F / sourceWidth, -0.02F));
    }
}

TEST(Magnifier, FillsAGivenMaskOnlyWhenToldToClearIt) {
    MagnifierConfiguration configuration = makeConfiguration();
    Magnifier lens(configuration);
    // Refreshes only masks that the lens filled itself, so the given one keeps its 255.
    lens.setZoom(3);
    EXPECT_EQ(configuration.mask->getPixel(23, 15), 255U);
    EXPECT_EQ(lens.getMaskState(), 0U);
    lens.clearMask();
    // The lens writes into the very image of the configuration. This is the last pixel, so the
    // fill has reached the end.
    EXPECT_EQ(configuration.mask->getPixel(23, 15), 1U);
    EXPECT_EQ(lens.getMaskState(), 1U);

    for (const auto& [space, format] :
         {std::pair(ColorConfig::RGB, ColorConfig::Byte), {ColorConfig::RGBA, ColorConfig::RGBA4444}}) {
        // At two bytes per pixel, 8 x 8 pixels have 128 bytes, fewer than the 4 * 64 = 256 of
        // unpacked ones. The RGB mask is not filled at all, and its state stays Given.
        configuration.mask.reset(new Image::Image(8, 8, space, format));
        lens.configure(configuration);
        lens.clearMask(); // stays inside pixels of two bytes
        EXPECT_EQ(lens.getMaskState(), space == ColorConfig::RGBA ? 1U : 0U);
    }
}

TEST(MaterialMagnifier, MakesEachPropertyOnceAndWhenItIsNeeded) {
    MaterialMagnifier material;
    EXPECT_EQ(listNames(material), "__program__ __alpha_blend__ sourceTextureSize ");
    // Two separate materials, one shared default program.
    EXPECT_EQ(material.getProperty("__program__"), MaterialMagnifier().getProperty("__program__"));

    MaterialMagnifier bare(MaterialMagnifier::createProgram("a", "b"));
    EXPECT_THROW(bare.setImageMask({}), Runtime::NullPointerException);
    EXPECT_EQ(listNames(bare), "__program__ ");
    const auto image = makeImage(1, 1, [](int, int) { return 0; });
    bare.setTexture(createColorTexture(false));
    bare.setTextureImage(image);
    // `setTextureImage` leaves an image texture in the slot, whatever was there. The next call
    // must keep this same property and only change its image.
    const MaterialMagnifier::Texture made = bare.getTexture();
    EXPECT_EQ(dynamic_cast<EngineModel::ImageTexture2DProperty&>(*made).getImage(), image);
    bare.setTextureImage(image);
    EXPECT_EQ(bare.getProperty("QETexture").get(), made.get());
    bare.setImage(image);
    bare.setImageMask(image);
    bare.setServiceImage(image);
    // Reading is enough to create "offset", with zeros, as the list below shows.
    EXPECT_EQ(bare.getOffset(), Vector2f());
    bare.setSourceTextureSize({2, 2});
    EXPECT_EQ(listNames(bare),
              "__program__ QETexture image imageMask service_texture offset sourceTextureSize ");
}

} // namespace Mirath::UIEngine
