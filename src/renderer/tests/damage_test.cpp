/*
 * Draws a scene of quads with partial updates on and checks which part of the window counts as
 * changed. A test lets the scene settle, makes one change and draws one frame; dirtyRect then
 * holds what changed, and scissorRect the area really redrawn, which may be larger. Quads are
 * placed from the bottom of the window while damage counts from its top, so expected rows are
 * written as top minus a height. The scene lives on within a test, so later steps build on earlier
 * ones.
 */
#include "renderer/exception.h"
#include "renderer/tests/quad_scene.h"
#include "scene_model/nodes/light_source.h"
#include "scene_model/textures/render_target.h"

#include <gtest/gtest.h>

#include <functional>
#include <ostream>
#include <utility>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;
using Mirath::Math::Matrix4f;

namespace Mirath::GraphicsEngine {

// Compares floats exactly, which works because the expected edges are whole pixels.
static bool operator==(const DirtyRect& a, const DirtyRect& b) {
    return a.x0 == b.x0 && a.y0 == b.y0 && a.x1 == b.x1 && a.y1 == b.y1;
}
static void PrintTo(const DirtyRect& r, std::ostream* out) {
    *out << '(' << r.x0 << ' ' << r.y0 << ' ' << r.x1 << ' ' << r.y1 << ')';
}

} // namespace Mirath::GraphicsEngine

namespace {

class Damage : public testing::Test {
protected:
    // The quads are member initializers and so already in the scene when it settles here.
    Damage() {
        scene.render.partialUpdateEnabled = true;
        scene.settle();
    }

    // Origin at the top left, as the renderer hands it on.
    DirtyRect draw() {
        scene.draw();
        return scene.render.dirtyRect;
    }
    // Settling first keeps earlier changes out of the result, so the rectangle belongs to this
    // change alone.
    DirtyRect changedBy(const std::function<void()>& change) {
        scene.settle();
        change();
        return draw();
    }
    // Makes sure that the settled scene does not redraw everything anyway; otherwise a true result
    // would say nothing about the change.
    bool repaintsAllAfter(const std::function<void()>& change) {
        scene.settle();
        EXPECT_FALSE(drewWholeSurface());
        change();
        scene.draw();
        // Whoever tells the platform of the damage reads these two.
        EXPECT_EQ(scene.render.dirtyRectFull, drewWholeSurface());
        // The rectangle has to be the whole surface exactly when the whole surface is drawn:
        // neither may claim more than the other.
        EXPECT_EQ(scene.render.dirtyRect == (DirtyRect{0, 0, QuadScene::width, QuadScene::height}),
                  drewWholeSurface());
        return drewWholeSurface();
    }
    // Looks at the scissor rectangle, since this is what limits drawing, also for damage left from
    // earlier frames.
    [[nodiscard]] bool drewWholeSurface() const {
        const ScissorRect& area = scene.render.scissorRect;
        return area.x == 0 && area.y == 0 && area.width == QuadScene::width &&
               area.height == QuadScene::height;
    }
    Camera& camera() { return *scene.cameras.front(); }
    // Draws a picture for somebody else.
    void observe() { scene.render.draw(scene.root, observer.get()); }

    QuadScene scene;
    // Covers x 10 to 40 and, from the bottom, y 20 to 60; many expected rectangles below derive
    // from these numbers.
    SmartPtr<Quad> first = scene.addQuad(red, 10, 20, 30, 40);
    SmartPtr<Quad> second = scene.addQuad(green, 100, 50, 10, 10);

private:
    // The target is as large as the window, so the same coordinates can be read from either
    // picture.
    static SmartPtr<Camera> makeObserver(const SmartPtr<Texture2DAttachmentProperty>& texture) {
        const SmartPtr<RenderTargetToTexture> target(new RenderTargetToTexture);
        target->setSize(QuadScene::width, QuadScene::height);
        target->attachTexture2D(ColorAttachment0, texture, 0);
        SmartPtr<Camera> observer = QuadScene::makeCamera();
        observer->setRenderTarget(target);
        return observer;
    }

    // Has to be declared before the observer, whose initializer uses it.
    const SmartPtr<Texture2DAttachmentProperty> texture = makeTexture();
    const SmartPtr<Camera> observer = makeObserver(texture);
};

// Turns heights into rows from the top: a quad from y 20 to 60 has its damage from top - 60 to top
// - 20.
constexpr float top = QuadScene::height;

} // namespace

TEST_F(Damage, isWhereDrawablesChanged) {
    EXPECT_TRUE(changedBy([] {}).isEmpty());
    EXPECT_EQ(changedBy([&] { first->setColor(blue); }), (DirtyRect{10, top - 60, 40, top - 20}));
    // Damage joins the old and the new place: x 10 to 40 with 50 to 80 gives 10 to 80, y 20 to 60
    // with 30 to 70 gives 20 to 70.
    EXPECT_EQ(changedBy([&] { first->place(50, 30, 30, 40); }), (DirtyRect{10, top - 70, 80, top - 20}));
    EXPECT_EQ(changedBy([&] { scene.root.removeChild(second); }), (DirtyRect{100, top - 60, 110, top - 50}));
    EXPECT_EQ(changedBy([&] { scene.root.addChild(second); }), (DirtyRect{100, top - 60, 110, top - 50}));

    // Outside the window nothing is drawn, so the drawable keeps its mark; nobody sees it.
    EXPECT_EQ(changedBy([&] { second->place(500, 50, 10, 10); }), (DirtyRect{100, top - 60, 110, top - 50}));
    // The first quad now stands at x 50 to 80 and y 30 to 70. The second one, still marked as
    // changed outside the window, must add nothing.
    EXPECT_EQ(changedBy([&] { first->setColor(red); }), (DirtyRect{50, top - 70, 80, top - 30}));

    // A technic that no camera draws.
    const SmartPtr<Material> unused(new Material("unused"));
    const SmartPtr<TypedPropertyHolder<float>> value(new TypedPropertyHolder<float>);
    unused->setProperty("value", value);
    first->addMaterial(unused);
    EXPECT_TRUE(changedBy([&] { value->set(1); }).isEmpty());

    // A line has no area, but pixels.
    EXPECT_EQ(changedBy([&] { second->place(20, 100, 50, 0); }), (DirtyRect{20, top - 101, 70, top - 99}));
}

TEST_F(Damage, isWhatAnotherClippingRegionUncovers) {
    scene.render.simpleClipping = true;
    // The region is smaller than the second quad, 5 by 5 against 10 by 10, and hides part of it.
    const SmartPtr<Quad> clip = scene.addQuad(blue, 100, 50, 5, 5);
    clip->setSimpleClipStart(true);
    // Takes the second quad out and appends it again, so that it comes after the start of the
    // region and is clipped by it. Removing the region then damages the whole quad, although the
    // quad itself did not change.
    scene.root.addChild((scene.root.removeChild(second), second));
    EXPECT_EQ(changedBy([&] { scene.root.removeChild(clip); }), (DirtyRect{100, top - 60, 110, top - 50}));
}

TEST_F(Damage, isEverythingThatADrawableOfUnknownExtentMayCover) {
    // Setting the box is followed by invalidate so that the drawable counts as changed.
    const auto setBox = [&](const Mirath::BoundingBox& box) {
        static_cast<GeometryHolder&>(*second->getGeometry()).setBoundingBox(box);
        second->getGeometry()->invalidate();
    };
    const DirtyRect whole{0, 0, QuadScene::width, top};
    constexpr float infinite = std::numeric_limits<float>::infinity();
    EXPECT_EQ(changedBy([&] { setBox(Mirath::BoundingBox::none()); }), whole);
    // An unknown extent costs a full redraw when the drawable changes, not in each later frame.
    EXPECT_TRUE(draw().isEmpty());
    EXPECT_EQ(changedBy([&] { setBox({{0, 0, 0}, {infinite, 1, 0}}); }), whole);
    EXPECT_TRUE(draw().isEmpty());

    // Carries the corners under a name of their own and gets no bounding box, so nothing tells the
    // extent.
    const SmartPtr<GeometryHolder> withoutPositions(new GeometryHolder(PrimitiveType::TriangleStrip));
    withoutPositions->addBuffer("corner", second->getGeometry()->getBuffer("corner"));
    EXPECT_EQ(changedBy([&] { second->setGeometry(withoutPositions); }), whole);
    EXPECT_TRUE(draw().isEmpty());

    // Their shader says how large they are.
    const SmartPtr<GeometryHolder> points(new GeometryHolder(PrimitiveType::Points));
    // The box is finite this time, yet it bounds the centres of the points and not their size.
    points->addBuffer("corner", second->getGeometry()->getBuffer("corner"));
    points->setBoundingBox({{0, 0, 0}, {1, 1, 0}});
    second->setGeometry(points);
    EXPECT_EQ(changedBy([&] { second->setColor(red); }), whole);
    EXPECT_TRUE(draw().isEmpty());
}

TEST_F(Damage, isWhereverBonesMayTakeAMesh) {
    // The shader below adds this value to each corner before the quad's own scaling, so the mesh
    // leaves the place that its bounding box gives.
    const SmartPtr<TypedPropertyHolder<Vector4f>> bone(new TypedPropertyHolder<Vector4f>);
    first->material->setProperty("QEMatrixes", bone);
    first->material->setProperty(
        "QEProgram",
        makeSourceProgram(
            "attribute vec2 corner; uniform mat4 QEWorldViewProjection; uniform vec4 QEMatrixes;"
            "void main() { gl_Position = QEWorldViewProjection * (vec4(corner, 0.0, 1.0) + QEMatrixes); }",
            "void main() { gl_FragColor = vec4(1, 0, 0, 1); }"));
    // An offset of 6 and 3 in a quad of 30 by 40 moves it by 180 and 120 pixels, to x 190 to 220
    // and y 140 to 180. The old place has to be cleared and the new one drawn.
    changedBy([&] { bone->set({6, 3, 0, 0}); });
    EXPECT_EQ(QuadScene::at(20, 30), white);
    EXPECT_EQ(QuadScene::at(200, 150), red);
    EXPECT_TRUE(draw().isEmpty());
}

TEST_F(Damage, followsTheCamerasViewport) {
    // The new viewport damages the whole window, not just its own part. Afterwards the first
    // quad's edges are halved: x 10 to 40 becomes 5 to 20, y 20 to 60 becomes 10 to 30.
    EXPECT_EQ(changedBy([&] {
                  camera().setViewport({0, 0}, {128, 96});
              }),
              (DirtyRect{0, 0, QuadScene::width, top}));
    // The drawables are half as large now.
    EXPECT_EQ(changedBy([&] { first->setColor(blue); }), (DirtyRect{5, top - 30, 20, top - 10}));
    // Clearing reaches beyond the viewport.
    EXPECT_EQ(changedBy([&] { camera().setClearColorEnabled(false); }),
              (DirtyRect{0, 0, QuadScene::width, top}));

    camera().setScissorsRect({0, 0}, {16, 20});
    camera().setScissors(true);
    EXPECT_EQ(changedBy([] {}), (DirtyRect{0, top - 20, 16, top}));
    // The halved quad is cut by the scissors, which end at x 16 and y 20: what remains is x 5 to
    // 16 and y 10 to 20.
    EXPECT_EQ(changedBy([&] { first->setColor(red); }), (DirtyRect{5, top - 20, 16, top - 10}));
}

TEST_F(Damage, isEverythingWhenNoDrawableTellsOfTheChange) {
    const SmartPtr<PointLightSource> light(new PointLightSource);
    const SmartPtr<Camera> other = QuadScene::makeCamera();
    // Without this the second camera would clear away what the first one drew.
    other->setClearColorEnabled(false);
    // The order of the rows matters, since each change stays in the scene: scissors are on before
    // they move, the light is added before it changes, and a second camera joins before the two
    // swap places. After the swap the one at the front, which leaves, is the one that joined.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"clear colour", [&] { camera().setClearColor(Mirath::Image::Color(0xFF0000FF)); }},
        {"scissors", [&] { camera().setScissors(true); }},
        {"moved scissors",
         [&] {
             camera().setScissorsRect({20, 10}, {16, 20});
         }},
        {"scissors elsewhere",
         [&] {
             camera().setScissorsRect({40, 10}, {16, 20});
         }},
        {"no scissors", [&] { camera().setScissors(false); }},
        {"technic", [&] { camera().setTechnicName("other"); }},
        {"mirroring", [&] { camera().setMirrorY(true); }},
        {"batching", [&] { camera().setBatchingEnabled(true); }},
        {"order", [&] { scene.root.insertChild((scene.root.removeChild(first), first), 1); }},
        {"new light", [&] { scene.root.addChild(light); }},
        {"changed light",
         [&] {
             light->setColor({1, 0, 0, 1});
         }},
        {"moved light",
         [&] {
             light->setWorldTransformation(Mirath::Math::translation({1, 0, 0}));
         }},
        {"dimmed light", [&] { light->setQuadAttenuation(2); }},
        {"joining camera", [&] { scene.cameras.push_back(other); }},
        {"camera order", [&] { std::swap(scene.cameras[0], scene.cameras[1]); }},
        {"leaving camera", [&] { scene.cameras.erase(scene.cameras.begin()); }},
        {"a frame that was not watched",
         [&] {
             // A frame drawn with partial updates off leaves no record of its damage, so the next
             // one cannot rely on what the buffers hold.
             scene.render.partialUpdateEnabled = false;
             scene.draw();
             scene.render.partialUpdateEnabled = true;
         }},
        {"reset", [&] { scene.render.resetDamageState(); }},
    };
    for (const auto& [name, change] : changes)
        EXPECT_TRUE(repaintsAllAfter(change)) << name;
}

// The application may give a geometry new vertices at any time, also after the damage was found.
TEST_F(Damage, isStillToComeWhenADrawableChangesInTheMiddleOfAFrame) {
    // Runs an action while the renderer asks for the transformation of a drawable, which is in the
    // middle of a frame.
    struct Interruption final : TransformationModification {
        bool modify(Render&, const Matrix4f&, Matrix4f&, Matrix4f&, Matrix4f&) override {
            // Swaps in an empty action before running the old one, so the change happens once and
            // not again in later frames.
            std::exchange(action, [] {})();
            return false;
        }
        [[nodiscard]] bool isAppliedLate() const override { return false; }

        std::function<void()> action = [] {};
    };
    const SmartPtr<Interruption> interruption(new Interruption);
    first->setTransformationModification(interruption);
    // Covers x 0 to 200 and y 0 to 100, much more than the first quad, so the two damages cannot
    // be confused.
    const SmartPtr<Quad> large = scene.addQuad(blue, 0, 0, 200, 100);
    scene.settle();
    interruption->action = [&] { large->getGeometry()->invalidate(); };
    first->setColor(green);
    // The first frame reports just the quad that changed beforehand. The invalidation that came
    // during it must not get lost: it shows up in the second frame, and the third is empty again.
    EXPECT_EQ(draw(), (DirtyRect{10, top - 60, 40, top - 20}));
    EXPECT_EQ(draw(), (DirtyRect{0, top - 100, 200, top}));
    EXPECT_TRUE(draw().isEmpty());
}

TEST_F(Damage, isAllThatIsDrawn) {
    scene.settle();
    // Paints over the window behind the renderer's back, so blue pixels afterwards are those that
    // it left alone.
    glClearColor(0, 0, 1, 1); // what is not drawn again stays
    glClear(GL_COLOR_BUFFER_BIT);
    first->setColor(green);
    scene.draw();
    EXPECT_EQ(QuadScene::at(20, 30), green);
    // Lies outside the quad but is white again, because the redrawn area is larger than the
    // damage. The second quad and the far corner stay blue.
    EXPECT_EQ(QuadScene::at(5, 5), white);
    EXPECT_EQ(QuadScene::at(105, 55), blue);
    EXPECT_EQ(QuadScene::at(200, 180), blue);
}

TEST_F(Damage, isUnknownInBuffersOlderThanItsRecord) {
    // Captured by reference, so the test can change the age between frames.
    int age = 1;
    scene.render.setBufferAgeCallback([&](int& answer) {
        answer = age;
        return true;
    });
    EXPECT_FALSE(repaintsAllAfter([&] { first->setColor(blue); }));
    // Age 4 reaches further back than the record, so everything is drawn; age 3 is still covered.
    EXPECT_TRUE(repaintsAllAfter([&] { age = 4; }));
    age = 3;
    scene.settle();
    EXPECT_FALSE(drewWholeSurface());
}

TEST_F(Damage, isLeftAloneByPicturesForOthers) {
    // Turned on to show that pictures for others do not get the marking: the middle of the
    // observer's picture has to stay white.
    scene.render.dirtyRectVisualization = true;
    scene.settle();
    const DirtyRect before = scene.render.dirtyRect;
    // The observer draws this change first. It must neither touch the window's damage nor use the
    // change up, as the window has not shown it yet.
    first->setColor(blue);
    observe();
    EXPECT_EQ(scene.render.dirtyRect, before);
    EXPECT_EQ(QuadScene::at(20, 30), blue); // the picture stays bound for whoever reads it
    EXPECT_EQ(QuadScene::at(QuadScene::width / 2, QuadScene::height / 2), white);

    // The window's own frame still finds the change that the observer has already drawn.
    EXPECT_EQ(draw(), (DirtyRect{10, top - 60, 40, top - 20}));
}

// A scene within may have a camera of its own that draws to the window all the same.
TEST_F(Damage, isEverythingAfterAPictureForOthersThatReachedTheWindow) {
    EXPECT_FALSE(repaintsAllAfter([&] { observe(); }));
    // The camera inside has no render target, so drawing for the observer reaches the window as
    // well. Its content is then no longer what the record says, and the next frame has to draw
    // everything.
    const SmartPtr<Scene> inner(new Scene);
    inner->addChild(QuadScene::makeCamera());
    scene.root.addChild(inner);
    EXPECT_TRUE(repaintsAllAfter([&] { observe(); }));
}
