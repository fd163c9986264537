/*
 * Checks which draw states a scene yields, in which order, and what each one holds, without
 * drawing anything. Most tests build a scene, collect it for one or two cameras, and compare the
 * pointers found in the states with the nodes they put in. Several collect the same scene again,
 * because much of what is checked lives from frame to frame: used-up cameras and gates, remembered
 * failures, kept memory and pending changes.
 */
#include "renderer/tests/scene_collection.h"

#include "platform/log/log_capture.h"
#include "renderer/caches/targets/render_target_external_render_cache.h"
#include "scene_model/nodes/light_source.h"
#include "scene_model/properties/material.h"
#include "scene_model/textures/render_target.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "testing/engine/source_program.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

using namespace zel_testing;

namespace {

using Drawables = std::vector<Drawable*>;
using Cameras = std::vector<Camera*>;

// Writes the program into the material it is given, so a material shared between drawables would
// end up with the program of the last call.
SmartPtr<Drawable> makeDrawable(const SmartPtr<Material>& material, const char* vertexShader,
                                const char* fragmentShader) {
    material->setProperty("QEProgram", zel_testing::makeSourceProgram(vertexShader, fragmentShader));
    SmartPtr<Drawable> drawable(new Drawable);
    drawable->setGeometry(makeGeometry());
    drawable->addMaterial(material);
    return drawable;
}

} // namespace

TEST_F(SceneCollection, drawsInnerScenesFirst) {
    const SmartPtr<Camera> outer = makeCamera();
    const SmartPtr<Camera> inner = makeCamera();
    const SmartPtr<Camera> once = makeCamera();
    once->setRenderOnce(true);
    const SmartPtr<Drawable> drawables[]{makeDrawable(), makeDrawable(), makeDrawable(), makeDrawable()};

    const auto innermost = makeGroup<Scene>({drawables[0], inner});
    // Only the camera that is no other scene's counts, wherever it lies in the groups.
    const auto middle = makeGroup<Scene>({innermost, drawables[1], makeGroup({outer, makeCamera()})});
    // A camera inside a gate group does not count for the scene around it. This scene therefore
    // yields no state, and its drawable appears in none of those checked below.
    const auto withoutCamera = makeGroup<Scene>({drawables[3], makeGroup<GateGroup>({makeCamera()})});
    const auto root = makeGroup({drawables[2], makeGroup({middle}), withoutCamera, makeGroup<Scene>({once})});

    // Inner scenes come before the scene that contains them, and the camera passed in comes last.
    // The spare camera beside the outer one is not used, as the first one found is taken.
    EXPECT_EQ(camerasOf(*root, {camera.get()}),
              (Cameras{inner.get(), outer.get(), once.get(), camera.get()}));
    const auto& states = render.collectedStates;
    EXPECT_EQ(drawablesOf(*states[0]), Drawables{drawables[0].get()});
    EXPECT_EQ(drawablesOf(*states[1]), Drawables{drawables[1].get()});
    // Index 3 is the outermost camera, after inner, outer and once. It holds a single drawable, so
    // the contents of nested scenes do not leak into the scene around them.
    EXPECT_EQ(drawablesOf(*states[3]), Drawables{drawables[2].get()});

    // The second frame has three states instead of four, because the camera that renders once has
    // had its turn.
    EXPECT_EQ(camerasOf(*root, {camera.get()}), (Cameras{inner.get(), outer.get(), camera.get()}));
    // An application may leave a gap in its list of cameras: the scenes are drawn all the same.
    EXPECT_EQ(camerasOf(*root, {nullptr}), (Cameras{inner.get(), outer.get()}));
}

TEST_F(SceneCollection, drawsGateGroupsOnceForEachOpening) {
    const SmartPtr<Drawable> drawable = makeDrawable();
    const auto gate = makeGroup<GateGroup>({drawable});
    const auto root = makeGroup({gate});
    const SmartPtr<Camera> second = makeCamera();
    // Collects one frame for two cameras and returns the item count of each. A gate that has let
    // the first camera through is closed for the second, hence 1 and 0.
    const auto countItems = [&] {
        const auto& states = collect(*root, {camera.get(), second.get()});
        return std::pair(states[0]->items.size(), states[1]->items.size());
    };
    EXPECT_EQ(countItems(), std::pair(1UL, 0UL));
    // The gate stays closed across frames until it is opened again. A new gate starts open, as the
    // first count shows.
    EXPECT_EQ(countItems(), std::pair(0UL, 0UL));
    gate->open();
    EXPECT_EQ(countItems(), std::pair(1UL, 0UL));
}

TEST_F(SceneCollection, leavesOutWhatTheCameraDoesNotSee) {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    const SmartPtr<Drawable> seen = makeDrawable({{-1, -1, -20}, {1, 1, -10}});
    const SmartPtr<Drawable> behind = makeDrawable({{-1, -1, 10}, {1, 1, 20}});
    // The NaN makes this box unusable. The drawable is kept as long as culling is off and goes
    // once it is on.
    const SmartPtr<Drawable> boxless = makeDrawable({{-1, -1, -20}, {1, nan, -10}});
    const SmartPtr<Drawable> masked = makeDrawable({{-1, -1, -20}, {1, 1, -10}});
    // The masks share no bit, 0b10 & 0b101 being 0, so this drawable is left out even without
    // frustum culling.
    masked->setVisibilityMask(0b10);
    camera->setObjectVisibilityMask(0b101);
    const SmartPtr<Node> sun(new DirectionalLightSource);
    const SmartPtr<Node> lamp(new SpotLightSource);
    const auto root = makeGroup({lamp, seen, makeGroup({behind}), boxless, masked, sun});

    const DrawState& state = *collect(*root, {camera.get()})[0];
    EXPECT_EQ(drawablesOf(state), (Drawables{seen.get(), behind.get(), boxless.get()}));
    // Lights are listed in the order of the walk, and the lamp is the first child while the sun is
    // the last.
    ASSERT_EQ(state.lights.size(), 2U);
    EXPECT_EQ(state.lights[0].type, LightItem::Spot);
    EXPECT_EQ(state.lights[0].light, lamp.get());
    EXPECT_EQ(state.lights[1].type, LightItem::Directional);

    // With culling on, the box at z from 10 to 20 lies behind the camera, which looks along
    // negative z. Only the box from -20 to -10 remains.
    camera->setFrustumCulling(true);
    EXPECT_EQ(drawablesOf(*collect(*root, {camera.get()})[0]), Drawables{seen.get()});
}

TEST_F(SceneCollection, goesOnWithoutADrawableThatFails) {
    // The vertex shader has a syntax error, so no program can be built for this drawable. It
    // stands between two good ones to show that those after it are still reached.
    const SmartPtr<Drawable> broken =
        makeDrawable(SmartPtr<Material>(new Material("default")), "void main( {", "void main() {}");
    const SmartPtr<Drawable> first = makeDrawable();
    const SmartPtr<Drawable> last = makeDrawable();
    const auto root = makeGroup({first, broken, last});

    const platform::LogCapture log;
    // Three frames may leave only one message, so a drawable that has failed must not be reported
    // anew in each frame.
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_EQ(drawablesOf(*collect(*root, {camera.get()})[0]), (Drawables{first.get(), last.get()}));
    EXPECT_EQ(std::ranges::count_if(
                  log.records(),
                  [](const auto& record) { return record.text.starts_with("A drawable is left out: "); }),
              1);
}

TEST_F(SceneCollection, startsAnewAfterAFailedFrame) {
    struct FailingNode final : Node {
        // Throws in the middle of the walk, when some states have already been collected.
        void accept(Visitor&) override { throw std::runtime_error("no"); }
    };
    const SmartPtr<Node> failing(new FailingNode);
    const SmartPtr<Camera> inner = makeCamera();
    const auto scene = makeGroup<Scene>({inner, makeDrawable()});
    const auto root = makeGroup({makeGroup<Scene>({makeCamera()}), scene});
    // Added last, so the scene's camera and drawable are visited before the failure and could
    // leave traces behind.
    scene->addChild(failing);
    EXPECT_THROW(collect(*root, {camera.get()}), std::runtime_error);
    scene->removeChild(failing);
    // Only the inner camera may appear. States left from the failed frame, such as the one for the
    // first scene, would show up as extra entries.
    EXPECT_EQ(camerasOf(*scene, {nullptr}), Cameras{inner.get()});
}

// An unchanged frame finds the memory of the one before.
TEST_F(SceneCollection, keepsItsMemory) {
    const auto scene = makeGroup<Scene>({makeCamera(), makeDrawable()});
    const auto root = makeGroup({scene, makeDrawable(), makeDrawable(), makeDrawable()});
    const auto getMemory = [&] {
        std::vector<const void*> memory;
        for (const DrawState* const state : collect(*root, {camera.get()})) {
            // An empty list need not own any memory, so its address would prove nothing.
            EXPECT_FALSE(state->items.empty());
            memory.push_back(state);
            memory.push_back(state->items.data());
        }
        return memory;
    };
    const std::vector<const void*> memory = getMemory();
    // Two states, one for the inner scene and one for the root, each give their own address and
    // that of their items.
    EXPECT_EQ(memory.size(), 4U);
    EXPECT_EQ(getMemory(), memory);
}

// What is drawn into a texture leaves the changes to the window, which has not shown them yet.
TEST_F(SceneCollection, countsChangesForTheWindowOnly) {
    const SmartPtr<Drawable> drawable = makeDrawable();
    const auto root = makeGroup({drawable});
    render.partialUpdateEnabled = true;
    const auto isDirty = [&](bool forWindow) {
        const DrawState& state = *collect(*root, {camera.get()}, forWindow)[0];
        return render.isDrawableDirty(*state.items[0].drawableCache);
    };
    // The order matters: the frame for a texture comes first and must not use up the change, or
    // the window's frame after it would find nothing dirty.
    EXPECT_FALSE(isDirty(false));
    EXPECT_TRUE(isDirty(true));
}

TEST_F(SceneCollection, findsTexturesThatOthersFill) {
    const SmartPtr<Texture2DAttachmentProperty> texture(new Texture2DAttachmentProperty(
        false, InternalFormat::RGBA, DataFormat::RGBA, DataType::UnsignedByte, TextureFilter::Nearest,
        TextureFilter::Nearest, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
    RenderTargetExternalRender external;
    external.setSize(4, 4);
    external.attachTexture2D(ColorAttachment0, texture, 0);
    // Holds the same texture as the external target but must not be listed, since no application
    // draws into it.
    RenderTargetToTexture ordinary;
    ordinary.attachTexture2D(ColorAttachment0, texture, 0);
    const SmartPtr<Property> video(new Texture2DVideoProperty(
        TextureFilter::Nearest, TextureFilter::Nearest, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));

    const auto makeTextured = [&] {
        const SmartPtr<Material> material(new Material("default"));
        material->setProperty("picture", texture);
        material->setProperty("video", video);
        return makeDrawable(material, "attribute vec4 position; void main() { gl_Position = position; }",
                            "uniform sampler2D picture, video; void main() { gl_FragColor = "
                            "texture2D(picture, vec2(0)) + texture2D(video, vec2(0)); }");
    };
    // Two drawables with separate materials share both textures, so a list without a check for
    // duplicates would hold two entries instead of one.
    const auto root = makeGroup({makeTextured(), makeTextured()});

    const DrawState& state = *collect(*root, {camera.get()})[0];
    ASSERT_EQ(state.items.size(), 2U);
    EXPECT_EQ(state.externalRenderTargets,
              std::vector{static_cast<RenderTargetExternalRenderCache*>(external.getCache().get())});
    EXPECT_EQ(state.videoTextures.size(), 1U);
}

TEST_F(SceneCollection, keepsWhatTouchesTheDamage) {
    const SmartPtr<Camera> intoTexture = makeCamera();
    // This camera does not draw into the window, so the window's damage must leave its five items
    // alone.
    intoTexture->setRenderTarget(SmartPtr<RenderTarget>(new RenderTargetToTexture));
    const auto root =
        makeGroup({makeDrawable(), makeDrawable(), makeDrawable(), makeDrawable(), makeDrawable()});
    const auto& states = collect(*root, {camera.get(), intoTexture.get()});
    render.scissorRect = {.y = 20, .x = 10, .width = 30, .height = 40}; // up to (40, 60)
    // Bounds have their top above their bottom and touching counts as inside. The first ends at x
    // = 9, short of 10, and is dropped; the second ends at 10 and stays. The third meets the
    // corner (40, 60) and stays. The fourth starts at y = 61, above 60, and the fifth ends at 19,
    // below 20, so both go.
    const WindowBounds bounds[]{{.left = 0, .top = 30, .right = 9, .bottom = 25},
                                {.left = 0, .top = 30, .right = 10, .bottom = 25},
                                {.left = 40, .top = 90, .right = 50, .bottom = 60},
                                {.left = 20, .top = 90, .right = 30, .bottom = 61},
                                {.left = 20, .top = 19, .right = 30, .bottom = 0}};
    // Replaces the bounds found by the collection with known ones, which has to happen before the
    // undamaged items are dropped.
    for (DrawState* const state : states)
        for (std::size_t i = 0; i < std::size(bounds); ++i)
            state->items[i].bounds = bounds[i];

    render.partialUpdateEnabled = true;
    render.dropUndamagedItems();
    ASSERT_EQ(states[0]->items.size(), 2U);
    EXPECT_EQ(states[0]->items[0].bounds, bounds[1]);
    EXPECT_EQ(states[0]->items[1].bounds, bounds[2]);
    EXPECT_EQ(states[1]->items.size(), 5U);
}
