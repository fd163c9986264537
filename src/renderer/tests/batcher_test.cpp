/*
 * Checks that merging drawables of a batching group changes the number of draw calls but not the
 * picture. A Shape brings its own mesh, material and group; the Batching fixture puts shapes into
 * a QuadScene and either reads the pixels back or records the OpenGL calls of a frame. The uniform
 * "leader" carries a shape's number, which tells whose material a draw call used. The tests mostly
 * draw once, change one thing and draw again, because merged buffers and damage marks live on
 * between frames.
 */
#include "platform/egl/driver_settings.h"
#include "platform/gles/call_capture.h"
#include "renderer/context/gles_library.h"
#include "renderer/tests/quad_scene.h"
#include "renderer/tests/texel_buffer.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "testing/engine/source_program.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <ostream>
#include <span>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;
using Mirath::Math::Matrix4f;

namespace {

// Tests choose from the table by place: 0 is a strip of four vertices, 4 the box with 8 vertices
// and 36 indices. New entries belong at the end.
struct Mesh {
    uint32_t type;
    std::size_t components; // of a position
    // Each corner also yields the texture coordinates and the colour in makeGeometry(), so a mesh
    // needs no further data.
    std::vector<Vector3f> corners;
    // Empty for a mesh drawn straight from its vertices.
    std::vector<uint16_t> indices;
};

// A closed box has far more indices than vertices.
const Mesh meshes[] = {
    {PrimitiveType::TriangleStrip, 3, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 1}}, {}},
    {PrimitiveType::TriangleStrip, 2, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}}, {}},
    {PrimitiveType::TriangleStrip,
     3,
     {{0, 0, 0}, {0, 1, 0}, {.3F, .2F, 0}, {.4F, 1, 0}, {.7F, 0, 0}, {.8F, .8F, 0}, {1, .1F, 0}},
     {}},
    {PrimitiveType::Triangles, 3, {{0, 0, 0}, {1, 0, 0}, {.5F, 1, 0}}, {}},
    {PrimitiveType::Triangles,
     3,
     {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {0, 0, 1}, {1, 0, 1}, {0, 1, 1}, {1, 1, 1}},
     {0, 1, 2, 2, 1, 3, 4, 6, 5, 5, 6, 7, 0, 4, 1, 1, 4, 5,
      2, 3, 6, 6, 3, 7, 0, 2, 4, 4, 2, 6, 1, 5, 3, 3, 5, 7}},
    {PrimitiveType::TriangleStrip, 3, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}}, {2, 0, 3, 1}},
};

class Shape : public Drawable {
public:
    // The defaults give a quad of group 0 that may be merged at once.
    explicit Shape(const Mesh& mesh = meshes[0], uint32_t group = 0)
        : group(new BatchingGroupProperty(group)) {
        material->setProperty("QEProgram", getProgram());
        material->setProperty("leader", leader);
        // The parameter hides the member of the same name, hence this->.
        material->setProperty("QEBatchingGroup", this->group);
        this->group->setBatchingGroupEnabled(true);
        setGeometry(makeGeometry(mesh));
        addMaterial(material);
    }

    void place(float x, float y, float size, float turn = 0) {
        // A turn about z, with fixed x and y parts that tip the shape out of the plane. Depth
        // therefore matters in the picture, and the fixture widens the camera's range for it.
        const Mirath::Math::Quaternionf tilt(0.2F, 0.1F, std::sin(turn / 2), std::cos(turn / 2));
        setWorldTransformation(Mirath::Math::translation({x, y, 0}) * Mirath::Math::rotation(tilt) *
                               Mirath::Math::scaling({size, size * 0.7F, size / 2}));
    }

    const SmartPtr<Material> material{new Material};
    const SmartPtr<BatchingGroupProperty> group;
    // The shader multiplies by min(leader, 1), so numbers from 1 up name a shape without changing
    // its look, while 0.4 darkens it visibly.
    const SmartPtr<TypedPropertyHolder<float>> leader{new TypedPropertyHolder<float>(1)};

    SmartPtr<VertexBufferHolder> addBuffer(const std::string& name, std::size_t components,
                                           std::span<const Vector4f> values) {
        // Values come as four floats, of which only the first few are stored, tightly packed: with
        // two components, {1, 0, 0, 0} adds just 1 and 0. copy_n() returns where the next vertex
        // begins.
        const SmartPtr<VertexBufferHolder> buffer(
            new VertexBufferHolder(components, BufferDataType::Float, BufferUsage::StaticDraw));
        buffer->setVertexCount(values.size());
        auto* scalars = static_cast<float*>(buffer->getBuffer());
        for (const Vector4f& value : values)
            scalars = std::copy_n(value.data(), components, scalars);
        holder->addBuffer(name, buffer);
        return buffer;
    }

    SmartPtr<GeometryHolder> holder;
    // Kept so that a test can overwrite colours that have already been merged.
    SmartPtr<VertexBufferHolder> colors;

private:
    // Sampling gives white without a texture, so that only some shapes need one.
    static SmartPtr<Property> getProgram() {
        // Colour depends on the texture coordinates as well, so a mix-up of any of the three
        // attributes shows in the pixels. Positions with two components still fit the vec3, as
        // OpenGL fills in 0 for z.
        static constexpr const char* vertex =
            "attribute vec3 QEPositions; attribute vec2 QETextureCoords; attribute vec4 QEColors;"
            "uniform mat4 QEWorldViewProjection; varying vec4 color; void main() {"
            "color = vec4(QEColors.rgb * (0.5 + 0.5 * QETextureCoords.x), 1.0);"
            "gl_Position = QEWorldViewProjection * vec4(QEPositions, 1.0); }";
        static constexpr const char* fragment =
            "precision highp float; uniform float leader; uniform sampler2D picture; varying vec4 color;"
            "void main() { gl_FragColor = (color + texture2D(picture, vec2(0.5))) * min(leader, 1.0); }";
        return zel_testing::makeSourceProgram(vertex, fragment);
    }

    SmartPtr<Geometry> makeGeometry(const Mesh& mesh) {
        if (mesh.indices.empty()) {
            holder = SmartPtr<GeometryHolder>(new GeometryHolder(mesh.type));
        } else {
            // The index type has to match the uint16_t of the mesh, and the size has to be set
            // before copying, to make room.
            const SmartPtr<IndexBufferHolder> indices(
                new IndexBufferHolder(mesh.type, BufferDataType::UnsignedShort, BufferUsage::StaticDraw));
            indices->setSize(mesh.indices.size());
            std::ranges::copy(mesh.indices, static_cast<uint16_t*>(indices->getBuffer()));
            holder = SmartPtr<GeometryHolder>(new GeometryHolder(SmartPtr<IndexBuffer>(indices)));
        }
        std::vector<Vector4f> positions;
        std::vector<Vector4f> tints;
        for (const Vector3f& corner : mesh.corners) {
            positions.emplace_back(corner.x, corner.y, corner.z, 0.F);
            // Corners at different places get different colours, so a wrongly merged vertex is
            // seen. Corner (1, 0, 0) becomes (1, 1, 0.5), and (1, 1, 1) becomes (1, 0, 1).
            tints.emplace_back(corner.x, 1 - corner.y, 0.5F + corner.z / 2, 1.F);
        }
        addBuffer("QEPositions", mesh.components, positions);
        addBuffer("QETextureCoords", 2, positions);
        colors = addBuffer("QEColors", 4, tints);
        return holder;
    }
};

// Leaves every matrix as it is. That shows that merely having a modification keeps a shape from
// being merged, whatever it does.
struct Unmodified final : TransformationModification {
    bool modify(Render&, const Matrix4f&, Matrix4f&, Matrix4f&, Matrix4f&) override { return true; }
    [[nodiscard]] bool isAppliedLate() const override { return false; }
};

// One draw call: whose material it used, and its vertices or indices.
struct Draw {
    int leader;
    int count;

    bool operator==(const Draw&) const = default;
};
// GoogleTest finds this by the namespace of Draw and uses it to print lists that differ.
void PrintTo(const Draw& draw, std::ostream* out) {
    *out << draw.leader << " draws " << draw.count;
}

class Batching : public testing::Test {
protected:
    Batching() {
        camera().setBatchingEnabled(true);
        // Deep enough for what is turned out of the plane.
        camera().setProjection(Mirath::Math::scaling({1, 1, 0.01F}) * camera().getProjection());
    }
    // The settings live outside the fixture, so they are put back for the tests that follow.
    ~Batching() override { platform::setDriverSettings({}); }

    // The version string of the driver and the loaded version have to agree, so both are set
    // together.
    void pretendVersion(int version) {
        platform::DriverSettings settings;
        settings.glVersion = version == GLESVersion2 ? "OpenGL ES 2.0" : "OpenGL ES 3.0";
        platform::setDriverSettings(settings);
        setLoadedVersion(version);
    }

    SmartPtr<Shape> add(const SmartPtr<Shape>& shape) {
        shapes.push_back(shape);
        // Numbers count from 1: shapes[1] has leader 2, which is how the expected draws name it.
        shape->leader->set(float(shapes.size()));
        scene.root.addChild(shape);
        return shape;
    }
    SmartPtr<Shape> addQuad(uint32_t group) { return add(SmartPtr<Shape>(new Shape(meshes[0], group))); }

    // Side by side, each turned by another angle.
    void addGrid(int count, float turn = 0) {
        for (int i = 0; i < count; ++i)
            add(SmartPtr<Shape>(new Shape(meshes[i % std::size(meshes)])))->leader->set(1);
        turnAll(turn);
    }
    void turnAll(float turn) {
        // Ten to a row, 25 apart. Shape 23 lands in column 3 of row 2, at x 87.3 and y 62.6,
        // turned by 23 radians more than the first. Any earlier place() is overwritten.
        for (std::size_t i = 0; i < shapes.size(); ++i)
            shapes[i]->place(float(i % 10) * 25 + 12.3F, float(i / 10) * 25 + 12.6F, 13.7F, turn + float(i));
    }

    Picture draw(bool batching) {
        // The setting stays after the call, so a capture() that follows draws in the same mode.
        camera().setBatchingEnabled(batching);
        scene.draw();
        return readPixels(QuadScene::width, QuadScene::height);
    }

    std::vector<platform::GlCall> capture() {
        // Records one whole new frame. After an earlier draw it therefore shows what a repeated
        // frame still has to do.
        platform::GlCallCapture calls;
        scene.draw();
        return calls.take();
    }
    static int count(const std::vector<platform::GlCall>& calls, std::string_view name) {
        return int(std::ranges::count_if(calls, [name](const auto& call) { return call.is(name); }));
    }
    // Without what only moves vertices.
    std::vector<Draw> listDraws() {
        std::vector<Draw> draws;
        // Carried from call to call, since a uniform keeps its value until it is set again. The
        // cast cuts fractions, so a leader of 0.4 would be listed as 0.
        int leader = 0;
        for (const platform::GlCall& call : capture()) {
            if (call.is("glUniform1f"))
                leader = int(call.arguments[1].number);
            else if (call.is("glDrawArrays") && call.arguments[0].bits != GL_POINTS)
                draws.push_back({leader, int(call.arguments[2].number)});
            else if (call.is("glDrawElements"))
                draws.push_back({leader, int(call.arguments[1].number)});
        }
        return draws;
    }

    Camera& camera() { return *scene.cameras.front(); }

    // Declared before the scene, so that it exists before the scene is made and outlasts it.
    const zel_testing::RecordingLibrary recording;
    QuadScene scene;
    std::vector<SmartPtr<Shape>> shapes;
};

} // namespace

// But for a colour that is rounded the other way.
TEST_F(Batching, drawsTheSamePixels) {
    for (const int version : {GLESVersion2, GLESVersion3}) {
        // On OpenGL ES 3 the GPU moves the vertices of up to 60 shapes, so 60 and 61 stand on
        // either side of that limit.
        for (const int size : {1, 60, 61}) {
            SCOPED_TRACE(testing::Message() << size << " shapes, OpenGL ES " << version + 1);
            pretendVersion(version);
            scene.root.removeAllChildren();
            shapes.clear();
            addGrid(size);
            const Picture single = draw(false);
            EXPECT_TRUE(samePicture(single, draw(true), 1));

            const auto calls = capture();
            // The pass with transform feedback is a draw call too. Sixty shapes take two calls on
            // OpenGL ES 3, one to move and one to show; 61 shapes take one, as does any number on
            // OpenGL ES 2.
            const int movedByGPU = version == GLESVersion3 && size <= 60 ? 1 : 0;
            EXPECT_EQ(count(calls, "glBeginTransformFeedback"), movedByGPU);
            EXPECT_EQ(count(calls, "glDrawArrays") + count(calls, "glDrawElements"), 1 + movedByGPU);

            // What is merged already follows its members.
            turnAll(1);
            // Twelve floats are three of the four vertices of the first shape. They are written
            // through the bare pointer, so invalidate() has to announce the change.
            std::ranges::fill(std::span(static_cast<float*>(shapes.front()->colors->getBuffer()), 12), 0.25F);
            shapes.front()->colors->invalidate();
            const Picture changed = draw(true);
            EXPECT_NE(changed, single);
            EXPECT_TRUE(samePicture(draw(false), changed, 1));
        }
    }
}

TEST_F(Batching, leavesOutWhatMergingCantShow) {
    // Each change makes the middle one of three quads unfit for merging with its neighbours.
    const struct {
        const char* name;
        std::function<void(Shape&)> change;
    } cases[] = {
        {"disabled", [](Shape& shape) { shape.group->setBatchingGroupEnabled(false); }},
        {"no group", [](Shape& shape) { shape.material->removeProperty("QEBatchingGroup"); }},
        {"another texture",
         [](Shape& shape) {
             const SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty);
             texture->setGraphicBuffer(SmartPtr<GraphicBuffer>(
                 new TexelBuffer(1, 1, TexelBuffer::ColorConfig::RGBA, TexelBuffer::ColorConfig::Byte)));
             shape.material->setProperty("picture", texture);
         }},
        {"another attribute",
         [](Shape& shape) {
             shape.addBuffer("QENormals", 3, std::vector<Vector4f>(4));
             shape.holder->invalidate();
         }},
        {"culled quad",
         [](Shape& shape) {
             const SmartPtr<CullFaceProperty> culling(new CullFaceProperty);
             culling->setFaceCullingEnabled(true);
             shape.material->setProperty("culling", culling);
         }},
        {"stencil test, from now on",
         [&](Shape& shape) {
             const auto stencil = SmartPtr<StencilProperty>::make();
             shape.material->setProperty("stencil_test", stencil);
             // A stencil property that is switched off does not hinder merging; only enabling it
             // does, without the property being replaced.
             EXPECT_EQ(listDraws(), (std::vector<Draw>{{1, 18}}));
             stencil->setStencilPropertyEnabled(true);
         }},
        {"modified transformation",
         [](Shape& shape) {
             shape.setTransformationModification(SmartPtr<TransformationModification>(new Unmodified));
         }},
        {"end of a clipping region",
         [&](Shape& shape) {
             // This case has to stay last: simpleClipping remains on, and the expectation below
             // reads it.
             scene.render.simpleClipping = true;
             shape.setSimpleClipEnd(true); // not drawn itself
         }},
    };
    addQuad(1);
    addQuad(1);
    addQuad(1);
    for (const auto& [name, change] : cases) {
        // A fresh shape takes the same place each round, so that no change reaches the next case.
        // add() would append it instead, and number it differently.
        scene.root.removeChild(shapes[1]);
        shapes[1] = SmartPtr<Shape>(new Shape(meshes[0], 1));
        shapes[1]->leader->set(2);
        scene.root.insertChild(shapes[1], 1);
        // Proves that the new shape is merged before the change: three quads as two triangles each
        // make 18 vertices.
        EXPECT_EQ(listDraws(), (std::vector<Draw>{{1, 18}})) << name;
        change(*shapes[1]);
        // The middle quad goes first, as its own strip of 4, then the other two as 2 x 6 under the
        // first one's material.
        std::vector<Draw> expected{{2, 4}, {1, 12}};
        if (scene.render.simpleClipping)
            expected.erase(expected.begin());
        EXPECT_EQ(listDraws(), expected) << name;
    }
}

TEST_F(Batching, leavesOutAnotherPartOfTheTexture) {
    const SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty);
    const SmartPtr<TypedPropertyHolder<Vector4f>> part(new TypedPropertyHolder<Vector4f>({0, 0, 1, 1}));
    for (int i = 0; i < 3; ++i) {
        Material& material = *addQuad(1)->material;
        material.setProperty("picture", texture);
        // The clone is another object with an equal value. It merges as long as the values agree,
        // and is left out once the shared one changes.
        material.setProperty("QETextureRect", i == 1 ? part->clone() : part);
    }
    EXPECT_EQ(listDraws(), (std::vector<Draw>{{1, 18}}));
    part->set({0, 0, 0.5F, 1});
    EXPECT_EQ(listDraws(), (std::vector<Draw>{{2, 4}, {1, 12}}));
}

TEST_F(Batching, drawsGroupsInTheOrderOfTheirNumbers) {
    for (const uint32_t group : {5, 2, 5, 2, 7})
        addQuad(group);
    shapes.back()->group->setBatchingGroupEnabled(false);
    // Shape 5 is not merged and comes first. Group 2 follows with shapes 2 and 4, then group 5
    // with shapes 1 and 3, although group 5 was added earlier.
    EXPECT_EQ(listDraws(), (std::vector<Draw>{{5, 4}, {2, 12}, {1, 12}}));
    shapes[2]->group->setId(1);
    // Shape 3 now leads group 1 and is drawn before group 2. A group of one still counts 6, as
    // triangles, and not the 4 of its strip.
    EXPECT_EQ(listDraws(), (std::vector<Draw>{{5, 4}, {3, 6}, {2, 12}, {1, 6}}));
}

TEST_F(Batching, keepsClippedShapesInTheirArea) {
    scene.render.simpleClipping = true;
    addGrid(30);
    shapes[3]->setSimpleClipStart(true);
    // The marker's own extent is the clipping area: x from 60 to 124 and y from 0 to 37.
    shapes[3]->setWorldTransformation(Mirath::Math::translation({60, 0, 0}) *
                                      Mirath::Math::scaling({64, 37, 1}));
    shapes[20]->setSimpleClipEnd(true);
    const Picture single = draw(false);
    EXPECT_TRUE(samePicture(single, draw(true), 1));
    // Shapes 3 and 20 are markers and not drawn. The 16 between them are drawn one by one, and the
    // remaining 12 are merged into a single call.
    EXPECT_EQ(listDraws().size(), 16 + 1U);
}

TEST_F(Batching, uploadsOnlyWhatChanged) {
    const auto countUploads = [this](const std::function<void()>& change) {
        change();
        const auto calls = capture();
        // New buffers count as well, so making one afresh instead of filling the old one is
        // noticed.
        return count(calls, "glBufferData") + count(calls, "glBufferSubData") + count(calls, "glGenBuffers");
    };
    for (const int version : {GLESVersion2, GLESVersion3}) {
        pretendVersion(version);
        addGrid(10);
        scene.settle();
        EXPECT_EQ(countUploads([] {}), 0);
        // On OpenGL ES 3 the GPU moves the vertices, so nothing goes through a buffer. On OpenGL
        // ES 2 the moved vertices are uploaded, once.
        EXPECT_EQ(countUploads([&] { shapes[1]->place(50, 60, 20); }), version == GLESVersion3 ? 0 : 1);
    }
}

TEST_F(Batching, findsTheGroupsOfEachCameraAgain) {
    scene.cameras.push_back(QuadScene::makeCamera());
    scene.cameras[1]->setBatchingEnabled(true);
    // Both cameras see the first quad of each group, but each sees another second one. Their
    // merged groups thus share a leader and differ in content, and telling them apart by the
    // leader alone would upload again in every frame.
    camera().setObjectVisibilityMask(1);
    scene.cameras[1]->setObjectVisibilityMask(2);
    for (const uint32_t group : {7, 2, 5}) {
        addQuad(group); // leads it for both
        addQuad(group)->setVisibilityMask(1);
        addQuad(group)->setVisibilityMask(2);
    }
    scene.draw();
    const auto calls = capture();
    EXPECT_EQ(count(calls, "glBufferData") + count(calls, "glBufferSubData"), 0);
}

TEST_F(Batching, countsMergedShapesAsDrawn) {
    scene.render.partialUpdateEnabled = true;
    addGrid(12);
    scene.settle();
    EXPECT_TRUE(scene.render.dirtyRect.isEmpty());
    // The changed shape is not the leader, so it has no draw call of its own. Its damage must show
    // up in one frame and be gone in the next, as if it had been drawn singly.
    shapes[1]->leader->set(0.5F);
    scene.draw();
    EXPECT_FALSE(scene.render.dirtyRect.isEmpty());
    scene.draw();
    EXPECT_TRUE(scene.render.dirtyRect.isEmpty());
}

TEST_F(Batching, keepsTheMaterialOfAFirstShapeThatIsNotDrawnAgain) {
    scene.render.partialUpdateEnabled = true;
    addQuad(1)->place(5, 5, 20);
    addQuad(1)->place(200, 160, 20);
    scene.settle();
    shapes[1]->place(200, 165, 20);
    // Only the second quad is drawn, 6 vertices, yet with the material of the first, which lies
    // outside the changed area.
    EXPECT_EQ(listDraws(), (std::vector<Draw>{{1, 6}}));
}

// The second shape, far from the first, is what each change has to reach.
TEST_F(Batching, drawsAgainWhatAChangeOfTheGroupReaches) {
    // Most of these leave the second shape itself untouched and alter only what it is drawn with
    // or behind. The functions look into shapes when called, so they find the ones made for their
    // round.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the leader's material", [&] { shapes[0]->leader->set(0.7F); }},
        {"a leader outside the window",
         [&] {
             shapes[0]->place(-90, 5, 20);
             shapes[0]->leader->set(0.7F);
         }},
        {"another leader", [&] { scene.root.removeChild(shapes[0]); }},
        {"no longer merged", [&] { shapes[1]->group->setBatchingGroupEnabled(false); }},
        {"another group", [&] { shapes[1]->group->setId(2); }},
        {"the whole group behind another",
         [&] {
             shapes[0]->group->setId(9);
             shapes[1]->group->setId(9);
         }},
    };
    scene.render.partialUpdateEnabled = true;
    for (const auto& [name, change] : changes) {
        scene.root.removeAllChildren();
        shapes.clear();
        addQuad(1)->place(5, 5, 20);
        addQuad(1)->place(200, 160, 20);
        // Overlaps the second quad, so that a change in the order of the groups can be seen.
        addQuad(5)->place(205, 163, 20);
        // Darker than the leader's 1, so the second quad looks different as soon as its own
        // material is used.
        shapes[1]->leader->set(0.4F);
        scene.settle();
        const Picture before = draw(true);
        change();
        const Picture partial = draw(true);
        EXPECT_NE(partial, before) << name;
        scene.draw();
        EXPECT_TRUE(scene.render.dirtyRect.isEmpty()) << name;
        // With the damage state reset, the next picture serves as the measure for the partial one,
        // which has to match it exactly.
        scene.render.resetDamageState();
        EXPECT_TRUE(samePicture(draw(true), partial)) << name;
    }
}

// The rest of the mesh, and of the group, is drawn.
TEST_F(Batching, leavesOutTrianglesWhoseVerticesAreMissing) {
    Mesh mesh = meshes[4];
    add(SmartPtr<Shape>(new Shape(mesh)))->place(20, 20, 50);
    const Picture whole = draw(true);
    // The box has vertices 0 to 7, so each of the two added triangles names one that does not
    // exist: 8 and 0xFFFF.
    mesh.indices.insert(mesh.indices.end(), {0, 1, 8, 0xFFFF, 0, 1});
    // The temporary shape is gone after this line, but the smart pointer keeps its geometry alive.
    shapes[0]->setGeometry(Shape(mesh).holder);
    EXPECT_TRUE(samePicture(whole, draw(true)));
}
