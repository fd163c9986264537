/*
 * Drives a renderer through random changes of a scene and hands out the pictures that result. The
 * constructor fills the scene; liveOn() then picks changes from two tables of member functions,
 * applies them, draws and swaps, and draw() repeats the frame without a change. One generator
 * decides about the scene and another about buffer ages, so scenes of one seed get the same
 * changes whatever the platform.
 */
#pragma once

// A window whose scene goes through everything that may happen between two frames, at random. Scenes of one
// seed live the same life.

#include "platform/egl/driver_settings.h"
#include "renderer/tests/quad_scene.h"
#include "renderer/tests/texel_buffer.h"
#include "scene_model/nodes/light_source.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/render_target.h"

#include <cmath>
#include <functional>
#include <iterator>
#include <random>
#include <string>
#include <utility>

namespace zel_testing {

using Mirath::Math::Matrix4f;
using Mirath::Math::translation;

// The same answers for everybody who asks the same questions.
class Choices {
public:
    explicit Choices(unsigned seed) : random(seed) {}

    // Takes the remainder, so count must not be 0 and lists to pick from must not be empty.
    std::size_t below(std::size_t count) { return random() % count; }
    bool oneIn(std::size_t count) { return below(count) == 0; }
    // Often a whole number.
    float between(float low, float high) {
        // Goes in thousandths of the range: between(0, 8) gives at most 7.992 and reaches 8 by
        // rounding. Rounding can also leave the range: with 0.3 as the low end, 0 may come out.
        const float value = low + (high - low) * float(below(1000)) / 1000;
        return oneIn(2) ? std::round(value) : value;
    }
    template <typename List>
    auto& of(List& list) {
        return list[below(std::size(list))];
    }

private:
    std::mt19937 random;
};

// Layers may share one.
struct Look {
    // Program and picture come from outside and may serve several looks. The other properties
    // belong to this look and are changed in place later, which alters all layers that share it.
    Look(const SmartPtr<Property>& program, const SmartPtr<Property>& picture) {
        material->setProperty("QEProgram", program);
        material->setProperty("picture", picture);
        material->setProperty("color", color);
        material->setProperty("blending", blending);
        material->setProperty("lines", lines);
        material->setProperty("QEBatchingGroup", group);
    }

    const SmartPtr<Material> material{new Material};
    const SmartPtr<TypedPropertyHolder<Vector4f>> color{new TypedPropertyHolder<Vector4f>};
    const SmartPtr<AlphaBlendProperty> blending{new AlphaBlendProperty};
    const SmartPtr<LineWidthProperty> lines{new LineWidthProperty};
    const SmartPtr<BatchingGroupProperty> group{new BatchingGroupProperty};
};

class Layer : public Drawable {
public:
    Layer(const SmartPtr<Look>& look, uint32_t shape) : look(look) {
        // Room for four corners has to exist before bend() writes its eight floats.
        vertices->setVertexCount(4);
        geometry = SmartPtr<GeometryHolder>(new GeometryHolder(shape));
        geometry->addBuffer("QEPositions", vertices);
        bend(1);
        setGeometry(geometry);
        addMaterial(look->material);
    }

    // A rectangle for 1.
    void bend(float corner) {
        // The fourth corner moves on the diagonal: (1, 1) completes a unit square, (0, 0) folds it
        // onto the first corner. The buffer is written directly, so vertices and geometry are both
        // told.
        std::ranges::copy(std::array{0.F, 0.F, 1.F, 0.F, 0.F, 1.F, corner, corner},
                          static_cast<float*>(vertices->getBuffer()));
        vertices->invalidate();
        geometry->invalidate();
    }

    SmartPtr<Look> look;

private:
    const SmartPtr<VertexBufferHolder> vertices{
        new VertexBufferHolder(2, BufferDataType::Float, BufferUsage::StaticDraw)};
    SmartPtr<GeometryHolder> geometry;
};

// Moves along x in world space, after the layer's own placement, by a distance that can change
// without a new object.
struct Shift final : TransformationModification {
    bool modify(Mirath::GraphicsEngine::Render&, const Matrix4f&, Matrix4f& world, Matrix4f&,
                Matrix4f&) override {
        world = translation({distance, 0, 0}) * world;
        return true;
    }
    [[nodiscard]] bool isAppliedLate() const override { return true; }

    float distance = 0;
};

struct Platform {
    const char* name;
    bool drawsWhole;
    int bufferAge; // `variable`: told to the renderer

    static constexpr int variable = -1;
};

class LivingScene {
public:
    static constexpr int width = 150; // no whole tiles
    static constexpr int height = 100;

    LivingScene(unsigned seed, const Platform& platform)
        : platform(platform), choose(seed), choosePlatform(seed) {
        render.simpleClipping = true;
        render.partialUpdateEnabled = !platform.drawsWhole;
        // Only a platform of variable age has its renderer ask for it here. The callback keeps the
        // address of this scene, which therefore must not move.
        if (platform.bufferAge == Platform::variable)
            render.setBufferAgeCallback([this](int& age) { return window.context.age(age); });

        fill();
        cameras.front()->setBatchingEnabled(true);
        cameras.front()->setFrustumCulling(true);
        second->setClearColorEnabled(false);
        observer->setRenderTarget(makeTarget(makeTexture()));
    }

    // Everything that is drawn in the next frame: pictures for others and then the window.
    std::vector<Picture> liveOn() {
        pictures.clear();
        changes.clear();
        screen->setContentChanged(false);
        // None, one or two changes, each with a chance of 1 in 12 to be a rare one.
        for (std::size_t count = choose.below(3); count > 0; --count) {
            const Change& change = choose.oneIn(12) ? choose.of(rareChanges) : choose.of(commonChanges);
            changes += std::string(" ") + change.name;
            (this->*change.make)();
        }
        drawFrame();
        pictures.push_back(window.picture());
        return pictures;
    }

    // Begins anew with other things. Returns all that there were before.
    std::vector<SmartPtr<Node>> replaceContent() {
        // These references keep the old nodes alive after they leave the root. The list of layers
        // is emptied as well, since fill() hangs new layers on new pages.
        std::vector<SmartPtr<Node>> former;
        for (std::size_t i = 0; i < root.getChildCount(); ++i)
            former.push_back(root.getChild(i));
        root.removeAllChildren();
        layers.clear();
        fill();
        return former;
    }

    // Shows the same once more.
    void draw() { render.draw(root, cameras); }

    [[nodiscard]] std::string describe() const { return std::string(platform.name) + ", after:" + changes; }

private:
    static SmartPtr<Property> makeProgram() {
        constexpr const char* vertex =
            "attribute vec2 QEPositions; uniform mat4 QEWorldViewProjection; varying vec2 place;"
            "void main() { place = QEPositions;"
            "gl_Position = QEWorldViewProjection * vec4(QEPositions, 0.0, 1.0); }";
        // The picture scales the colour by 0.5 to 1, so black texels halve it instead of hiding
        // it.
        constexpr const char* fragment =
            "precision highp float; varying vec2 place; uniform vec4 color; uniform sampler2D picture;"
            "uniform vec4 DiffuseColor[2]; void main() {"
            "gl_FragColor = color * (0.5 + 0.5 * texture2D(picture, place)) + 0.2 * DiffuseColor[0]; }";
        return zel_testing::makeSourceProgram(vertex, fragment);
    }

    static SmartPtr<Camera> makeCamera() {
        SmartPtr<Camera> camera(new Camera);
        camera->setViewport({}, {width, height});
        // Makes one unit one pixel, counted from the lower left corner: x = 75 of 150 becomes 2 *
        // 75 / 150 - 1 = 0.
        camera->setProjection(translation({-1, -1, 0}) *
                              Mirath::Math::scaling({2.F / width, 2.F / height, 0.001F}));
        return camera;
    }

    static SmartPtr<RenderTarget> makeTarget(const SmartPtr<Texture2DAttachmentProperty>& texture) {
        SmartPtr<RenderTarget> target(new RenderTargetToTexture);
        target->setSize(width, height);
        target->attachTexture2D(ColorAttachment0, texture, 0);
        return target;
    }

    void drawFrame() {
        // A variable age is chosen anew in about one frame of ten and holds until then. The
        // settings are passed on before the draw, in which the renderer may ask for the age.
        if (platform.bufferAge != Platform::variable)
            settings.bufferAge = platform.bufferAge;
        else if (choosePlatform.oneIn(10))
            settings.bufferAge = choosePlatform.of(bufferAges);
        platform::setDriverSettings(settings);
        draw();
        window.context.swapBuffers();
    }

    void fill() {
        // The order matters: makeLook() picks from the textures, makeLayer() may take the flock,
        // and addLayer() needs the pages.
        for (SmartPtr<GraphicBufferTexture2DProperty>& texture : textures) {
            texture = SmartPtr<GraphicBufferTexture2DProperty>(new GraphicBufferTexture2DProperty);
            paint(*texture);
        }
        for (SmartPtr<Group>& page : pages) {
            page = SmartPtr<Group>(new Group);
            root.addChild(page);
        }
        flock = makeLook();
        flock->group->setBatchingGroupEnabled(true);
        makeInnerScene();
        for (int i = 0; i < 12; ++i)
            addLayer();
    }
    SmartPtr<Look> makeLook() {
        SmartPtr<Look> look(new Look(program, choose.of(textures)));
        color(*look);
        regroup(*look);
        return look;
    }
    SmartPtr<Layer> makeLayer() {
        // The strip is listed twice and so comes up half the time. Of the four vertices, plain
        // triangles use the first three, so bend() does not show there.
        constexpr uint32_t shapes[] = {PrimitiveType::TriangleStrip, PrimitiveType::TriangleStrip,
                                       PrimitiveType::Triangles, PrimitiveType::LineStrip};
        SmartPtr<Layer> layer(new Layer(choose.oneIn(3) ? flock : makeLook(), choose.of(shapes)));
        place(*layer);
        return layer;
    }
    // Drawn once for each change, into a texture that a layer shows.
    void makeInnerScene() {
        // The inner scene has its own camera, which draws into this texture, and the screen layer
        // shows the texture in the outer scene. The gate stands between the root and the inner
        // scene.
        const SmartPtr<Texture2DAttachmentProperty> picture = makeTexture();
        const SmartPtr<Scene> inner(new Scene);
        const SmartPtr<Camera> camera = makeCamera();
        camera->setRenderTarget(makeTarget(picture));
        inner->addChild(camera);
        innerLayer = makeLayer();
        inner->addChild(innerLayer);
        gate = SmartPtr<GateGroup>(new GateGroup);
        gate->addChild(inner);
        root.addChild(gate);
        screen = SmartPtr<Layer>(
            new Layer(SmartPtr<Look>(new Look(program, picture)), PrimitiveType::TriangleStrip));
        place(*screen);
        root.addChild(screen);
    }

    void place(Layer& layer) {
        // Layers may start up to 20 pixels outside on the left and below, or reach past the right
        // and the top. They are scaled first, then turned about their corner (0, 0), then moved;
        // the quaternion takes half the angle.
        const float x = choose.between(-20, width);
        const float y = choose.between(-20, height);
        const float turn = choose.oneIn(3) ? choose.between(0, 3) : 0;
        const float w = choose.between(1, 50);
        const float h = choose.between(1, 40);
        layer.setLocalTransformation(
            translation({x, y, 0}) *
            Mirath::Math::rotation(Mirath::Math::Quaternionf(0, 0, std::sin(turn / 2), std::cos(turn / 2))) *
            Mirath::Math::scaling({w, h, 1}));
    }
    void color(Look& look) {
        Vector4f value;
        for (std::size_t i = 0; i < 4; ++i)
            value[i] = choose.between(0, 100) / 100;
        look.color->set(value);
    }
    void regroup(Look& look) {
        look.group->setBatchingGroupEnabled(choose.oneIn(2));
        look.group->setId(uint32_t(choose.below(2)));
    }
    void paint(GraphicBufferTexture2DProperty& texture) {
        // The picture changes by a new buffer of one texel, not by writing into the one in use.
        const SmartPtr<TexelBuffer> texels(
            new TexelBuffer(1, 1, TexelBuffer::ColorConfig::RGBA, TexelBuffer::ColorConfig::Byte));
        std::generate_n(static_cast<uint8_t*>(texels->lock()), 4,
                        [this] { return uint8_t(choose.below(256)); });
        texture.setGraphicBuffer(texels);
    }

    // What may happen between two frames.
    void move() { place(*choose.of(layers)); }
    void fade() { color(*choose.of(layers)->look); }
    void bend() { choose.of(layers)->bend(choose.between(0, 3)); }
    void blend() { choose.of(layers)->look->blending->setAlphaBlendingEnabled(choose.oneIn(2)); }
    void thicken() { choose.of(layers)->look->lines->setWidth(choose.between(1, 8)); }
    void changeGroup() { regroup(*choose.of(layers)->look); }
    void hide() { choose.of(layers)->setVisibilityMask(choose.below(4)); }
    void repaint() { paint(*choose.of(textures)); }
    void addLayer() {
        layers.push_back(makeLayer());
        choose.of(pages)->addChild(layers.back());
    }
    void removeLayer() {
        // Keeps at least four layers, since choose.of(layers) cannot pick from an empty list.
        if (layers.size() < 5)
            return;
        const std::size_t index = choose.below(layers.size());
        layers[index]->getParent()->removeChild(layers[index]);
        layers.erase(layers.begin() + std::ptrdiff_t(index));
    }
    void replaceLayer() {
        SmartPtr<Layer>& layer = choose.of(layers);
        // Page and index are read before the removal, while the layer still has its parent. The
        // variable refers into the list, so the assignment below replaces the entry there too. The
        // new layer takes over index and transformation; look and shape are chosen anew.
        Group& page = *layer->getParent();
        const std::size_t index = page.getChildIndex(layer.get());
        const Matrix4f place = layer->getLocalTransformation();
        page.removeChild(layer);
        layer = makeLayer();
        layer->setLocalTransformation(place);
        page.insertChild(layer, index);
    }
    void reorder() {
        const SmartPtr<Layer>& layer = choose.of(layers);
        // Taken out before the new position is drawn: if it returns to the same page, that has one
        // child fewer by then, and the position must not exceed the count.
        layer->getParent()->removeChild(layer);
        Group& page = *choose.of(pages);
        page.insertChild(layer, choose.below(page.getChildCount() + 1));
    }
    void movePage() {
        const float x = choose.between(-50, 50);
        choose.of(pages)->setLocalTransformation(translation({x, 0, 0}));
    }
    // From one layer of a page to a later one.
    void clip() {
        Group& page = *choose.of(pages);
        // Sets the marks of the whole page anew. With four layers, 1 starts clipping at layer 1
        // and ends it at layer 3, 3 starts it at the last layer without an end, and 4 leaves the
        // page without marks. The cast holds because pages get nothing but layers.
        const std::size_t first = choose.below(page.getChildCount() + 1);
        for (std::size_t i = 0; i < page.getChildCount(); ++i) {
            auto& layer = static_cast<Layer&>(*page.getChild(i));
            layer.setSimpleClipStart(i == first);
            layer.setSimpleClipEnd(first + 1 < page.getChildCount() && i + 1 == page.getChildCount());
        }
    }
    void shift() {
        // One modification serves all layers that have it, so a new distance moves them together,
        // even when this layer loses it.
        const bool isShifted = choose.oneIn(2);
        choose.of(layers)->setTransformationModification(isShifted ? modification : SmartPtr<Shift>());
        modification->distance = choose.between(-30, 30);
    }
    void changeInnerScene() {
        // The screen's own properties stay as they are while its texture is drawn again, so the
        // change has to be announced; liveOn() takes the mark back before the next frame's
        // changes.
        color(*innerLayer->look);
        place(*innerLayer);
        gate->open();
        screen->setContentChanged(true);
    }
    void light() {
        if (choose.oneIn(3))
            root.removeChild(lamp);
        else
            root.addChild(lamp);
        lamp->setColor(Vector4f(1, 1, 1, 0) * choose.between(0, 3));
    }
    void changeBackground() {
        cameras.front()->setClearColor(Mirath::Image::Color(0xFF000000 + choose.below(256)));
    }
    void useSecondCamera() {
        // The first camera is not removed, as others rely on cameras.front(). The second one's
        // values change even while it is out of use.
        if (cameras.size() == 1)
            cameras.push_back(second);
        else if (choose.oneIn(2))
            cameras.pop_back();
        const float x = choose.between(0, width);
        const float y = choose.between(0, height);
        second->setViewport({x, y}, Vector2f(width, height) * choose.between(0.3F, 2));
        second->setClearColorEnabled(choose.oneIn(8));
        second->setObjectVisibilityMask(1 + choose.below(3));
    }
    void cutSecondCamera() {
        const float x = choose.between(0, width);
        const float y = choose.between(0, height);
        second->setScissorsRect({x, y}, {50, 40});
        second->setScissors(choose.oneIn(2));
    }
    void takeScreenshot() {
        // Shows the changes made so far in this frame, not those still to come. The pixels are
        // read before the next draw.
        render.draw(root, observer.get());
        pictures.push_back(readPixels(width, height));
    }
    void drawUnwatched() {
        // The former value is put back, because it is false for platforms that draw whole frames.
        // The frame is swapped but its picture is not kept; the next one has to cope with a frame
        // drawn without partial updates.
        const bool isPartial = std::exchange(render.partialUpdateEnabled, false);
        drawFrame();
        render.partialUpdateEnabled = isPartial;
    }

    // Ages 1 to 3 are each twice as likely as 4 or 0.
    static constexpr int bufferAges[] = {1, 1, 2, 2, 3, 3, 4, 0}; // 0 is a new buffer in each frame

    struct Change {
        const char* name;
        void (LivingScene::*make)();
    };
    static constexpr Change commonChanges[] = {
        {"move", &LivingScene::move},
        {"fade", &LivingScene::fade},
        {"bend", &LivingScene::bend},
        {"blend", &LivingScene::blend},
        {"thicken", &LivingScene::thicken},
        {"group", &LivingScene::changeGroup},
        {"hide", &LivingScene::hide},
        {"repaint", &LivingScene::repaint},
        {"add", &LivingScene::addLayer},
        {"remove", &LivingScene::removeLayer},
        {"replace", &LivingScene::replaceLayer},
        {"move page", &LivingScene::movePage},
        {"clip", &LivingScene::clip},
        {"shift", &LivingScene::shift},
        {"inner scene", &LivingScene::changeInnerScene},
        {"screenshot", &LivingScene::takeScreenshot},
    };
    // Most of them have everything drawn again.
    static constexpr Change rareChanges[] = {
        {"reorder", &LivingScene::reorder},
        {"light", &LivingScene::light},
        {"background", &LivingScene::changeBackground},
        {"second camera", &LivingScene::useSecondCamera},
        {"scissors", &LivingScene::cutSecondCamera},
        {"unwatched frame", &LivingScene::drawUnwatched},
    };

    const Platform platform;
    Choices choose;
    Choices choosePlatform;
    platform::DriverSettings settings;
    // Declared before program, textures and nodes, so it is destroyed after these members.
    RenderWindow window{width, height};
    Mirath::GraphicsEngine::RenderOpenGL& render = *window.render;

    const SmartPtr<Property> program = makeProgram();
    std::array<SmartPtr<GraphicBufferTexture2DProperty>, 2> textures;
    const SmartPtr<Shift> modification{new Shift};
    const SmartPtr<PointLightSource> lamp{new PointLightSource};
    SmartPtr<Look> flock; // that several layers share

    Group root;
    std::array<SmartPtr<Group>, 3> pages;
    std::vector<SmartPtr<Layer>> layers; // on the pages
    SmartPtr<GateGroup> gate;
    SmartPtr<Layer> innerLayer;
    SmartPtr<Layer> screen;

    std::vector<SmartPtr<Camera>> cameras{makeCamera()};
    const SmartPtr<Camera> second = makeCamera();
    const SmartPtr<Camera> observer = makeCamera();

    // Of this frame.
    std::vector<Picture> pictures;
    std::string changes;
};

} // namespace zel_testing
