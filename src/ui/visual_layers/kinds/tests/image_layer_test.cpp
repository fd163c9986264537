/*
 * Checks what an image layer shows, by drawing it in a small window and reading the pixels back,
 * and in places by what it logs, uploads or counts as memory. The fixture puts one layer at the
 * origin, which the tests give plain pictures, textures, nine-patch frames and geometry, drawing
 * after the changes. For nine-patch frames the expected picture is computed pixel by pixel and
 * compared with the whole window, so any other layer has to be hidden first. Several tests change
 * from one kind of content to another and expect nothing of the former to remain.
 */
#include "core/logging/logging.h"
#include "core/system/native_memory.h"
#include "platform/log/log_capture.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/graphic_buffers/graphic_buffer_image_wrap.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "testing/engine/system_fonts.h"
#include "ui/geometry/label/label_morph_geometry_generator.h"
#include "ui/geometry/shapes/circle_geometry_generator.h"
#include "ui/geometry/shapes/static_geometry_generator.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"

#include <cmath>
#include <thread>

namespace pictures {
namespace {

using namespace Mirath::EngineModel;

class ImageLayer : public testing::Test {
protected:
    // The layer begins without a picture, in which state it is drawn as a white block. Several
    // tests rely on white for that reason.
    ImageLayer() { layer = stage.add<WidgetLayerImage>({0, 0}, {32, 32}); }

    // Holds for a layer at the origin that fits into the window. Pixels beyond the size stay blank
    // in the expected picture, so anything drawn outside the frame fails as well.
    void expectFrame(const Vector2f& size) {
        Picture expected(64, 64);
        for (int y = 0; y < size.y; ++y) {
            for (int x = 0; x < size.x; ++x)
                expected.set(x, y, frameColor(float(x), float(y), size));
        }
        EXPECT_TRUE(samePicture(expected, stage.draw(), 2));
    }

    const RecordingLibrary recording;
    // Renderer and video stand before the stage, so they are still there while it ends.
    ColorRenderer renderer{red};
    ColorVideo video{red};
    LayerWindow stage;
    SmartPtr<WidgetLayerImage> layer;
};

TEST_F(ImageLayer, MixesPictureColourAndBackgroundAsItsValuesSay) {
    EXPECT_EQ(layer->getColor(), Color(0xFFFFFFFF));
    EXPECT_EQ(layer->getBlendMode(), 2);
    EXPECT_TRUE(layer->isAlphaBlendingEnabled());
    EXPECT_FALSE(layer->isPreMultipliedRGBAEnabled());
    stage.surface->getDefaultCamera()->setClearColor(Color(0xFF0000C8));
    layer->setImage(paintImage(1, 1, flat({100, 40, 0, 128})));

    // Mode 0 adds colour and picture, 1 takes their mean and 2 multiplies them. In the first row
    // alpha 128 leaves 100 * 128 / 255 = 50 and 40 * 128 / 255 = 20, and the background's blue of
    // 200 gives 200 * 127 / 255 = 100. In the last row the mean of 40 and 200 is 120, and that of
    // the alphas 128 and 255 is 191.
    const struct {
        uint32_t color;
        int mode;
        bool premultiplied;
        bool blends;
        Pixel expected;
    } cases[] = {
        {0xFFFFFFFF, 2, false, true, {50, 20, 100, 255}}, {0xFF80FF00, 2, false, true, {25, 20, 100, 255}},
        {0x80FFFFFF, 2, true, true, {50, 20, 150, 255}},  {0xFFFFFFFF, 2, false, false, {100, 40, 0, 128}},
        {0xFF102030, 2, false, true, {3, 3, 100, 255}},   {0xFF102030, 0, false, true, {116, 72, 48, 255}},
        {0xFF00C800, 1, false, false, {50, 120, 0, 191}},
    };
    for (const auto& c : cases) {
        layer->setColor(Color(c.color));
        if (layer->getBlendMode() != c.mode) // each of these two changes the program by itself
            layer->setBlendMode(c.mode);
        // A premultiplied picture is not multiplied by its own alpha again. In the third row the
        // colour's alpha of 128 takes 100 to 50, while both alphas together cover a quarter of the
        // background, which leaves 150 of its 200.
        if (layer->isPreMultipliedRGBAEnabled() != c.premultiplied)
            layer->setPreMultipliedRGBAEnabled(c.premultiplied);
        layer->setAlphaBlendingEnabled(c.blends);
        EXPECT_TRUE(samePicture(Picture(1, 1, c.expected), Picture(1, 1, stage.draw().at(9, 9)), 2))
            << &c - cases;
        EXPECT_EQ(*findValue<int>(layer->getVisualLayer()->makeDefaultProperty("QEBlendMode")), c.mode);
    }
}

TEST_F(ImageLayer, FollowsItsTextureForAsLongAsItShowsIt) {
    const SmartPtr<ImageTexture2DProperty> texture(new ImageTexture2DProperty);
    texture->setImage(paintImage(2, 2, flat(red)));
    const auto second = stage.add<WidgetLayerImage>({32, 32}, {8, 8});
    layer->setTexture(texture);
    second->setTexture(texture);
    // The same texture comes and goes under a second name. Its removal there must not stop the
    // layer from following it as its picture.
    layer->setProperty("other", texture);
    layer->removeProperty("other");
    EXPECT_EQ(stage.draw().at(9, 9), red);

    texture->setImage(paintImage(2, 2, flat(green)));
    EXPECT_EQ(stage.draw().at(9, 9), green);
    EXPECT_EQ(stage.draw().at(35, 35), green);

    layer->setNinePatchImage(makeFrame());
    // Hidden because it would appear as a block at (32, 32) in the comparison. From here on no
    // visible layer shows the texture, and its next change must leave the frame as it is.
    second->setVisibility(false);
    expectFrame({32, 32});
    texture->setImage(paintImage(2, 2, flat(blue)));
    expectFrame({32, 32});

    layer->setImage(paintImage(2, 2, flat(red)));
    EXPECT_EQ(stage.draw().at(1, 1), red);
    layer->setImage({});
    EXPECT_EQ(stage.draw().at(1, 1), white);
}

TEST_F(ImageLayer, RepeatsAPictureThatIsScrolled) {
    layer->setImage(paintImage(16, 16, [](int x, int) { return x < 8 ? red : blue; }));
    EXPECT_EQ(stage.draw().at(20, 9), blue);
    // Two widths of the picture now fill the layer. Column 12 lies at 0.78 of the first and is
    // blue, column 20 at 1.28, which repeats as 0.28 and is red.
    layer->setContentRect({0, 0, 2, 1});
    const Picture picture = stage.draw();
    EXPECT_EQ((std::array{picture.at(4, 9), picture.at(12, 9), picture.at(20, 9), picture.at(28, 9)}),
              (std::array{red, blue, red, blue}));
}

TEST_F(ImageLayer, DrawsItsFirstMeshWhateverTheBuffersHold) {
    const SmartPtr<GeometryHolder> mesh(new GeometryHolder(PrimitiveType::TriangleStrip));
    // Lays out the corners (0, 0), (1, 0), (0, 1) and (1, 1), the order that a strip of two
    // triangles needs. Components after the second are filled with 1, so buffers with more than
    // two of them still describe a flat square.
    const auto add = [&mesh](const char* name, size_t components) {
        const SmartPtr<VertexBufferHolder> buffer(
            new VertexBufferHolder(components, BufferDataType::Float, 0));
        buffer->setVertexCount(4);
        for (size_t corner = 0; corner < 4; ++corner) {
            auto* const vertex = static_cast<float*>(buffer->getBuffer()) + corner * components;
            std::fill_n(vertex, components, 1.0F);
            vertex[0] = float(corner & 1);
            vertex[1] = float(corner >> 1);
        }
        mesh->addBuffer(name, buffer);
    };
    add("QEPositions", 4);
    add("QETextureCoords", 3);
    // Differs from the others in type and has no vertex count set. The layer has to draw the mesh
    // in spite of it.
    mesh->addBuffer("unread", SmartPtr<Buffer>(new VertexBufferHolder(4, BufferDataType::UnsignedByte, 0)));
    layer->setGeometryGenerator(SmartPtr<GeometryGenerator>(new StaticGeometryGenerator(mesh)));
    layer->setImage(paintImage(2, 1, [](int x, int) { return x == 0 ? red : blue; }));
    const Picture picture = stage.draw();
    EXPECT_EQ(picture.at(4, 16), red);
    EXPECT_EQ(picture.at(28, 16), blue);
}

TEST_F(ImageLayer, ShowsNoBlockInPlaceOfAMorphingTextThatDrawsNothing) {
    // Looks at what the window holds. The layer has no picture, so falling back to its plain
    // rectangle would show at once as a white block.
    const auto isBlank = [&] { return stage.window.picture() == Picture(64, 64, nothing); };
    const SmartPtr<LabelMorphGeometryGenerator> label(new LabelMorphGeometryGenerator);
    layer->setGeometryGenerator(label);
    stage.waitUntilDrawn();
    EXPECT_TRUE(isBlank()) << "no text";
    label->setTexts(L"Hi", L"Hi");
    label->notifyGeometryChanged();
    stage.waitUntilDrawn();
    EXPECT_TRUE(isBlank()) << "no font";

    // Joined at once, so both calls have returned before the wait begins. No change is announced
    // here, and the layer has to find out by itself that it can now draw its text.
    std::thread([] { loadFont("Sans", "other"), loadFont("Sans", "arial"); }).join();
    EXPECT_TRUE(stage.vm.runUntil([&] { return !isBlank(); })) << "the font has come";
    // The new text has no visible glyphs, so whatever still shows is left over from "Hi".
    label->setTexts(L" ", L"");
    label->notifyGeometryChanged();
    stage.waitUntilDrawn();
    EXPECT_TRUE(isBlank()) << "the text before";
}

TEST_F(ImageLayer, LogsWhatIsNoPictureAndTakesItsOtherChanges) {
    Mirath::Logging::Logging::setDebugInfoEnabled(true);
    const platform::LogCapture log;
    layer->setNinePatchImage(makeFrame());
    stage.waitUntilDrawn();
    float width = 40;
    // A cube map, an external texture and a plain number cannot serve as the picture here. Each
    // comes together with a new width, 41 to 43, and the frame set before must stay and take that
    // width.
    for (const SmartPtr<Property>& refused :
         {SmartPtr<Property>(new CubeMapTextureProperty(1, 1, 2, 2, 2)),
          SmartPtr<Property>(new ExternalTexture2DProperty("name")), makeProperty(1.0F)}) {
        layer->setTexture(refused);
        layer->setSize({++width, 20});
        expectFrame({width, 20});
    }
    // The message comes once for the three, of which the plain number is no texture at all.
    EXPECT_EQ(log.countWith("VisualLayerImage::update error, - Property is not a TextureProperty"), 1);
    layer->setImage(paintImage(1, 1, flat(green)));
    EXPECT_EQ(stage.draw().at(1, 1), green);
}

TEST_F(ImageLayer, NinePatchFollowsSizeAndShapeAndRecoversFromBadSizes) {
    layer->setNinePatchImage(makeFrame());
    // Shows through (62, 62) that the frame is drawn even when the nine-patch has a size it cannot
    // use. It is hidden before each comparison with the whole window.
    const auto other = stage.add<WidgetLayerImage>({60, 60}, {4, 4});
    for (const float bad : {0.0F, NAN, 100000.0F, INFINITY, -5.0F}) {
        other->setVisibility(true);
        layer->setSize({bad, bad});
        EXPECT_EQ(stage.draw().at(62, 62), white) << bad;
        other->setVisibility(false);
        // A usable size right after each bad one, so that nothing of the bad size may stay behind
        // in the grid.
        layer->setSize({50, 21});
        expectFrame({50, 21});
    }

    layer->setGeometryGenerator(
        SmartPtr<GeometryGenerator>(new CircleGeometryGenerator({0.5F, 0.5F}, 32, 0.5F)));
    layer->setGeometryGeneratorParam(1);
    layer->setSize({40, 40});
    // The circle cuts off the corner, so the nine-patch has to follow the generator. Once that is
    // taken away, the full frame must come back.
    EXPECT_EQ(stage.draw().at(1, 1), nothing);
    layer->setGeometryGenerator({});
    expectFrame({40, 40});

    layer->setNinePatchImage({});
    EXPECT_EQ(stage.draw().at(1, 1), white);
}

TEST_F(ImageLayer, NinePatchClipsWithTheGridThatItHasNow) {
    // Without columns that stretch, the grid covers only the right end.
    const auto picture = paintImage(8, 8, flat(red));
    layer->setNinePatchBitmap(SmartPtr<GraphicBuffer>(new GraphicBufferImageWrap(picture)),
                              stretching({}, {2, 6}));
    layer->setChildrenClipping(true);
    // Wider than its parent, so it shows where the clipping ends: first only the strip at the
    // right passes, and (4, 4) is cut off. With the plain image the whole 32 columns pass, and
    // (40, 4) is cut off.
    stage.add<WidgetLayerImage>({0, 0}, {64, 8}, layer.get());
    EXPECT_EQ(stage.draw().at(28, 4), white);
    EXPECT_EQ(stage.draw().at(4, 4), nothing);
    layer->setImage(picture);
    EXPECT_EQ(stage.draw().at(4, 4), white);
    EXPECT_EQ(stage.draw().at(40, 4), nothing);
}

// Or dropped layers would fill the memory before a collection is due.
TEST_F(ImageLayer, NinePatchCountsItsPixelsWhenTheRendererHasThem) {
    using Mirath::System::NativeMemory;
    // Draws once first, so that memory taken for the first frame is not counted as the picture's.
    stage.waitUntilDrawn();
    const int64_t before = NativeMemory::getTotal();
    layer->setNinePatchBitmap(
        SmartPtr<GraphicBuffer>(new GraphicBufferImageWrap(paintImage(100, 100, flat(red)))),
        stretching({2, 6}, {2, 6}));
    EXPECT_EQ(stage.draw().at(9, 9), red);
    // 100 * 100 pixels of 4 bytes are 40,000.
    EXPECT_GE(NativeMemory::getTotal(), before + 40'000);
}

TEST_F(ImageLayer, ShowsWhatIsDrawnIntoItsTextureWithPartialRedraw) {
    const SmartPtr<Texture2DAttachmentProperty> texture(
        new Texture2DAttachmentProperty(false, InternalFormat::RGBA, DataFormat::RGBA, 0, 1, 1, 2, 2));
    // Local to the test, while the stage belongs to the fixture and ends later. For this reason
    // the surface is destroyed at the end of the test, while the target still exists.
    RenderTargetExternalRender target;
    target.attachTexture2D(ColorAttachment0, texture, 0);
    target.setExternalRenderInterface(&renderer);
    layer->setTexture(texture);
    stage.surface->setPartialUpdateEnabled(true);
    for (const Pixel color : {red, green, blue, red, green, blue}) {
        // Only the content of the texture changes and no setter of the layer is called, yet
        // partial redraw has to repaint the area that shows it.
        renderer.show(color);
        EXPECT_EQ(stage.draw().at(9, 9), color);
    }
    stage.surface->destroy();
}

TEST_F(ImageLayer, ShowsEachFrameOfAVideoTexture) {
    const SmartPtr<Texture2DVideoProperty> texture(new Texture2DVideoProperty(1, 1, 2, 2));
    texture->setUpdater(&video);
    layer->setTexture(texture);
    stage.surface->setPartialUpdateEnabled(true);
    // With three colours in turn, neither of the two frames before can pass for the present one.
    for (const Pixel color : {red, green, blue, red, green, blue}) {
        video.color = color;
        texture->textureUpdated();
        EXPECT_EQ(stage.draw().at(4, 9), color);
    }
}

TEST_F(ImageLayer, MovingFadingAndTintingUploadNothing) {
    CanvasPainter painter(flat(blue));
    platform::GlCallCapture capture;
    layer->setImage(paintImage(4, 4, flat(red)));
    const auto frame = stage.add<WidgetLayerImage>({0, 0}, {30, 30});
    frame->setNinePatchImage(makeFrame());
    const auto canvas = stage.add<WidgetLayerBitmap>({0, 0}, {10, 10}, nullptr, CanvasFormat::RGBA8888);
    canvas->setRedrawListener(&painter);
    const std::vector<SmartPtr<WidgetLayer>> layers{
        layer, frame, canvas, stage.add<WidgetLayerOGL>({0, 0}, {10, 10}, nullptr, &renderer, 0),
        stage.add<WidgetLayerVideo>({0, 0}, {10, 10}, nullptr, &video)};
    const Picture before = stage.draw();
    // Proves that the capture sees uploads at all, and takes them out, so that the second look
    // covers just what follows.
    EXPECT_FALSE(takeUploads(capture).empty());

    for (const SmartPtr<WidgetLayer>& each : layers) {
        each->setPosition(Vector2f(5, 7));
        each->setOpacity(0.5F);
    }
    layer->setColor(Color(0xFF808080));
    frame->setColor(Color(0xFF808080));
    // Setting the size it already has must not build the frame's geometry again.
    frame->setSize(frame->getSize());
    // If the changes had not been drawn, finding no uploads would prove nothing.
    EXPECT_NE(stage.draw(), before);
    // The layer's target keeps its size, so drawing into it again needs no new storage.
    renderer.show(green);
    stage.waitUntilDrawn();
    EXPECT_EQ(takeUploads(capture), std::multiset<std::string>());
}

} // namespace
} // namespace pictures
