// What surfaces that come and go leave behind.

#include "platform/gles/call_capture.h"
#include "renderer/tests/surface.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/render_target.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <map>
#include <optional>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;

namespace {

// How many GL objects there are, by the functions that end them.
class NameCount {
public:
    // Brings the balance up to date with the calls since the last get. Each creation is booked
    // under the name of the function that ends it: glGenTextures with 3 adds 3 to
    // glDeleteTextures, and glDeleteTextures with 2 leaves 1. The totals carry over from one get
    // to the next.
    const std::map<std::string, int>& get() {
        for (const platform::GlCall& call : capture.take()) {
            const std::string_view name = call.name;
            // glGenerateMipmap also starts with glGen but creates no names. Below, glDeleteShader
            // and glDeleteProgram must be matched before the general glDelete case, as their
            // argument is an object's name and not a count.
            if (name.starts_with("glGen") && name != "glGenerateMipmap")
                counts["glDelete" + std::string(name.substr(5))] += int(call.arguments[0].number);
            else if (name.starts_with("glCreate"))
                ++counts["glDelete" + std::string(name.substr(8))];
            else if (name == "glDeleteShader" || name == "glDeleteProgram")
                --counts[std::string(name)];
            else if (name.starts_with("glDelete"))
                counts[std::string(name)] -= int(call.arguments[0].number);
        }
        return counts;
    }

private:
    platform::GlCallCapture capture;
    std::map<std::string, int> counts;
};

// What all surfaces show: an object of every kind that has a cache.
struct SharedObjects {
    SharedObjects() {
        const SmartPtr<CubeMapTextureProperty> cube(new CubeMapTextureProperty(0, 0, 2, 2, 2));
        cube->setTextures(makePicture(green), makePicture(green), makePicture(green), makePicture(green),
                          makePicture(green), makePicture(green));
        // One texture serves as the colour attachment of target and as the picture of quads[2], so
        // it is used by both a framebuffer and a material.
        const auto drawn = makeTexture();
        target->setSize(8, 8);
        target->attachTexture2D(ColorAttachment0, drawn, 0);
        target->attachRenderBuffer(DepthAttachment,
                                   SmartPtr<TextureAttachment>(new StubAttachment(InternalFormat::Depth16)));
        quads[0]->showTexture(makePicture(red));
        quads[1]->showTexture(cube, "samplerCube");
        quads[2]->showTexture(drawn);
        quads[3]->material->setProperty("blending", SmartPtr<Property>(new AlphaBlendProperty));
        quads[3]->material->setProperty("depth", SmartPtr<Property>(new DepthProperty));
        interleave(*quads[3]);
    }

    // Gives the quad a composite vertex buffer and an index buffer. The indices 0, 1, 2, 3 form a
    // strip of two triangles over the same four corners.
    static void interleave(Quad& quad) {
        const auto corners = quad.getGeometry()->getBuffer(0);
        const auto builder = CompositeVertexBufferBuilder::create(
            {{"corner", SmartPtr<VertexBuffer>(corners)}}, BufferUsage::StaticDraw);
        const SmartPtr<IndexBufferHolder> indices(new IndexBufferHolder(
            PrimitiveType::TriangleStrip, BufferDataType::UnsignedByte, BufferUsage::StaticDraw));
        indices->setSize(4);
        for (uint8_t i = 0; i < 4; ++i)
            static_cast<uint8_t*>(indices->getBuffer())[i] = i;
        const SmartPtr<GeometryHolder> geometry(new GeometryHolder(indices));
        geometry->addBuffer("corner", builder->getBuffer(0));
        quad.setGeometry(geometry);
    }

    // Hands over the materials and geometries themselves, not copies of the quads, so that several
    // surfaces hold the same objects at once. The quads get 0, 12, 24 and 36.
    void showOn(Surface& surface) const {
        for (std::size_t i = 0; i < std::size(quads); ++i)
            surface.add(quads[i]->material, float(12 * i))->setGeometry(quads[i]->getGeometry());
        const auto camera = QuadScene::makeCamera();
        camera->setRenderTarget(target);
        // The camera that draws into target goes ahead of those the surface already has.
        surface.scene.cameras.insert(surface.scene.cameras.begin(), camera);
    }

    const SmartPtr<RenderTarget> target{new RenderTargetToTexture};
    const SmartPtr<Quad> quads[4]{SmartPtr<Quad>(new Quad(white)), SmartPtr<Quad>(new Quad(white)),
                                  SmartPtr<Quad>(new Quad(white)), SmartPtr<Quad>(new Quad(blue))};
};

// What is measured after a round: the GL objects not yet deleted, the live caches and the bytes
// that malloc has handed out.
struct Remains {
    std::map<std::string, int> names;
    std::size_t caches;
    std::size_t memory;
};

// Whether another surface shows the same all the time.
class ManySurfaces : public testing::TestWithParam<bool> {
protected:
    // The order of the members matters: the recording is there before the count begins, and the
    // count before any surface exists.
    const RecordingLibrary recording;
    NameCount names;
    const SharedObjects objects;
};

} // namespace

INSTANTIATE_TEST_SUITE_P(BesideALastingOne, ManySurfaces, testing::Bool());

TEST_P(ManySurfaces, leaveNothingBehind) {
    setenv("LP_NUM_THREADS", "0", 1); // the driver's threads would at times keep 270,000 bytes more
    std::unique_ptr<Surface> lasting;
    if (GetParam()) {
        lasting = std::make_unique<Surface>();
        objects.showOn(*lasting);
    }
    std::optional<Remains> first;
    for (int round = 1; round <= 200; ++round) {
        const auto ownPicture = makePicture(white); // outlives its only surface
        // Keeps the registry alive beyond its surface, so that the live caches can still be
        // counted.
        SmartPtr<CacheRegistry> caches;
        {
            Surface surface;
            objects.showOn(surface);
            Quad own(white);
            own.showTexture(ownPicture);
            surface.add(own.material, 100);
            EXPECT_EQ(surface.draw(), red);
            caches = surface.scene.render.getSharedCaches();
            if (lasting) {
                EXPECT_EQ(lasting->draw(), red);
            }
        }
        // Braces evaluate from left to right, so names.get() takes the recorded calls before the
        // heap is read. It runs in every round to keep the recording from piling up.
        const Remains now{names.get(), caches->getLiveCount(), mallinfo2().uordblks};
        // The first rounds may fill what is kept for good, so round 10 is the measure and not
        // zero. From there to round 200 are 190 rounds, so the 100,000 bytes allowed below catch a
        // steady loss of about 530 bytes a round.
        if (round == 10)
            first = now;
        if (round < 200)
            continue;
        EXPECT_EQ(now.names, first->names);
        EXPECT_EQ(now.caches, first->caches);
        EXPECT_LT(now.memory, first->memory + 100'000) << "the driver's own varies by 30,000 bytes";
    }
}
