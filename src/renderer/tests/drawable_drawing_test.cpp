// What a frame makes of unusual drawables and scenes.

#include "platform/log/log_capture.h"
#include "renderer/tests/quad_scene.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/textures/render_target.h"

#include <gtest/gtest.h>

using namespace zel_testing;

namespace {

// Only the vertex count is set and nothing is written; the tests rely on the contents being zero.
SmartPtr<VertexBufferHolder> makeZeros(std::size_t components) {
    SmartPtr<VertexBufferHolder> buffer(
        new VertexBufferHolder(components, BufferDataType::Float, BufferUsage::StaticDraw));
    buffer->setVertexCount(4);
    return buffer;
}

class DrawableDrawing : public testing::Test {
protected:
    // The cast holds because the quads used here keep their vertices in a GeometryHolder.
    static GeometryHolder& geometryOf(const Quad& quad) {
        return static_cast<GeometryHolder&>(*quad.getGeometry());
    }

    // Leaves five attributes pointing at offsets into a buffer that is gone.
    void drawAndReleaseInterleavedMesh() {
        // The program below reads a to e but not z, which comes first so that the others start
        // further into the shared vertex.
        const auto parts = CompositeVertexBufferBuilder::create({{"z", makeZeros(4)},
                                                                 {"a", makeZeros(4)},
                                                                 {"b", makeZeros(4)},
                                                                 {"c", makeZeros(4)},
                                                                 {"d", makeZeros(4)},
                                                                 {"e", makeZeros(4)}},
                                                                BufferUsage::StaticDraw);
        const SmartPtr<Quad> mesh = scene.addQuad(red, 0, 0, 10, 10);
        for (std::size_t i = 0; i < parts->getBuffersCount(); ++i)
            geometryOf(*mesh).addBuffer(parts->getBufferName(i), parts->getBuffer(i));
        mesh->material->setProperty(
            "QEProgram",
            makeSourceProgram(
                "attribute vec4 a, b, c, d, e; void main() { gl_Position = a + b + c + d + e; }", inRed));
        scene.draw();
        // The scene lets go of the mesh here, the local pointers only on return, so the next
        // drawing finds the attribute state without its owner.
        scene.root.removeAllChildren();
    }

    static constexpr const char* inRed = "void main() { gl_FragColor = vec4(1, 0, 0, 1); }";
    QuadScene scene;
};

} // namespace

TEST_F(DrawableDrawing, leavesOutVerticesOfMoreThanFourComponents) {
    // The limit is tested for a buffer of its own and for a part of a composite, as GL takes one
    // to four components for an attribute.
    const SmartPtr<Buffer> buffers[] = {makeZeros(5), CompositeVertexBufferBuilder::create(
                                                          {{"corner", makeZeros(6)}}, BufferUsage::StaticDraw)
                                                          ->getBuffer(0)};
    for (const SmartPtr<Buffer>& buffer : buffers) {
        drawAndReleaseInterleavedMesh();
        const SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::TriangleStrip));
        // "corner" is the attribute that the quads' program reads, so this buffer cannot simply go
        // unused.
        geometry->addBuffer("corner", buffer);
        scene.addQuad(red, 0, 0, 10, 10)->setGeometry(geometry);
        scene.addQuad(green, 20, 0, 10, 10);

        // Begins after the set-up, so the one expected record comes from settling this scene.
        const platform::LogCapture log;
        scene.settle();
        // The neighbour is still drawn: the refusal concerns one drawable, not the frame.
        EXPECT_EQ(QuadScene::at(25, 5), green);
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
        EXPECT_EQ(std::ranges::count_if(
                      log.records(),
                      [](const auto& record) { return record.text.starts_with("A drawable is left out"); }),
                  1);
    }
}

TEST_F(DrawableDrawing, givesEveryColumnOfAMatrixAttributeAValue) {
    // A mat4 takes four attribute locations and a buffer of four components fills the first. The
    // rest need the constant 0, 0, 0, 1: then one = 0 + 1 * 1 * 1 = 1 and the quad keeps its size.
    // A zero in any last component would shrink it to a point.
    for (const bool hasBuffer : {false, true}) {
        // Leaves old array pointers at the locations that the matrix columns may take.
        drawAndReleaseInterleavedMesh();
        const SmartPtr<Quad> quad = scene.addQuad(green, 0, 0, 10, 10);
        if (hasBuffer)
            geometryOf(*quad).addBuffer("bend", makeZeros(4));
        // In place only when the last three columns end in 1.
        quad->material->setProperty(
            "QEProgram",
            makeSourceProgram("attribute vec2 corner; attribute mat4 bend; uniform mat4 "
                              "QEWorldViewProjection; void main() {"
                              "float one = bend[0].x + bend[1].w * bend[2].w * bend[3].w;"
                              "gl_Position = QEWorldViewProjection * vec4(corner * one, 0.0, 1.0); }",
                              inRed));
        scene.draw();
        EXPECT_EQ(QuadScene::at(5, 5), red) << hasBuffer;
    }
}

TEST_F(DrawableDrawing, laysMaterialsOverEachOtherAsTheyWereAdded) {
    const Pixel colors[] = {red, green, blue};
    // These quads are not in the scene; they only lend their materials to the one that is.
    const Quad owners[] = {Quad(red), Quad(green), Quad(blue)};
    const SmartPtr<Quad> quad = scene.addQuad(white, 0, 0, 10, 10);
    // From the fourth step on, each material is already there, and adding it again must bring it
    // to the top.
    for (const std::size_t next : {1, 0, 2, 0, 1, 2}) {
        quad->addMaterial(owners[next].material);
        scene.draw();
        EXPECT_EQ(QuadScene::at(5, 5), colors[next]);
    }
    // The last three steps added red, green and blue in that order, so without blue the top one is
    // green.
    quad->removeMaterial(quad->material);
    quad->removeMaterial(owners[2].material);
    scene.draw();
    EXPECT_EQ(QuadScene::at(5, 5), green);
}

TEST_F(DrawableDrawing, goesOnWhenAnObjectInUseLetsItsCacheGo) {
    const SmartPtr<Quad> quad = scene.addQuad(red, 0, 0, 10, 10);
    scene.draw();
    // Takes the caches away from a program and a buffer that the drawable's commands still use;
    // the next frame has to make them again.
    propertyCast<ProgramProperty>(*quad->material->getProperty("QEProgram"))->setCache({});
    static_cast<VertexBuffer&>(*quad->getGeometry()->getBuffer("corner")).setCache({});
    scene.draw();
    EXPECT_EQ(QuadScene::at(5, 5), red);
}

TEST_F(DrawableDrawing, fillsTargetsFromScenesThatTheOuterCameraDoesNotSee) {
    const auto farAway = Mirath::Math::translation({5000, 0, 0});
    // The outer camera now sees only what lies around x = 5000, while the inner scenes have their
    // content at 0.
    scene.cameras.front()->setWorldTransformation(farAway);
    scene.cameras.front()->setFrustumCulling(true);
    const auto addScene = [&](const Pixel& color) {
        const SmartPtr<Scene> inner(new Scene);
        const SmartPtr<Quad> content(new Quad(color));
        content->place(0, 0, QuadScene::width, QuadScene::height);
        // Each inner scene gets a camera of its own, returned so that the caller can give it a
        // target.
        SmartPtr<Camera> camera = QuadScene::makeCamera();
        inner->addChild(camera);
        inner->addChild(content);
        scene.root.addChild(inner);
        return camera;
    };
    const SmartPtr<Texture2DAttachmentProperty> picture = makeTexture();
    const SmartPtr<RenderTarget> target(new RenderTargetToTexture);
    target->setSize(QuadScene::width, QuadScene::height);
    target->attachTexture2D(ColorAttachment0, picture, 0);
    // Green goes into the texture, whereas the blue scene has no target and would draw to the
    // window.
    addScene(green)->setRenderTarget(target);
    const SmartPtr<Camera> withoutTarget = addScene(blue);
    // Placed at 5000, this quad appears at the window's origin and shows the texture there.
    scene.addQuad(red, 5000, 0, 10, 10)->showTexture(picture);

    scene.draw();
    // The texture is filled in the same frame that shows it, although its scene is out of the
    // outer camera's view.
    EXPECT_EQ(QuadScene::at(5, 5), green);
    // Without a target, being out of view is reason enough to skip the scene.
    EXPECT_FALSE(withoutTarget->isRendered());
}
