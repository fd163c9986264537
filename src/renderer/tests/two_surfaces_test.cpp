// A model object has one cache, however many renderers meet it.

#include "platform/log/log_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/render_state_caches.h"
#include "renderer/exception.h"
#include "renderer/tests/quad_scene.h"
#include "renderer/tests/texel_buffer.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

#include <gtest/gtest.h>

#include <atomic>
#include <barrier>
#include <thread>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;

namespace {

SmartPtr<GraphicBuffer> makeTexel(const Pixel& color) {
    const SmartPtr<TexelBuffer> texels(
        new TexelBuffer(1, 1, TexelBuffer::ColorConfig::RGBA, TexelBuffer::ColorConfig::Byte));
    std::ranges::copy(color, static_cast<uint8_t*>(texels->lock()));
    return texels;
}

SmartPtr<GraphicBufferTexture2DProperty> makePicture(const Pixel& color) {
    SmartPtr<GraphicBufferTexture2DProperty> texture(new GraphicBufferTexture2DProperty);
    texture->setGraphicBuffer(makeTexel(color));
    return texture;
}

// A renderer in a context that shares its objects with a window's.
struct SharingRender {
    explicit SharingRender(RenderWindow& window)
        : context(window.context.createOffscreenContext(QuadScene::width, QuadScene::height)),
          render(std::make_unique<RenderOpenGL>(window.provider)) {
        context->makeCurrent();
        render->initInContext();
    }
    ~SharingRender() { context->makeCurrent(); }

    const std::unique_ptr<Context> context;
    const std::unique_ptr<RenderOpenGL> render;
};

} // namespace

TEST(TwoSurfaces, leaveOutWhatTheOtherContextHoldsUntilItEnds) {
    const auto shared = makePicture(red);
    QuadScene second;
    second.addQuad(white, 0, 0, 10, 10)->showTexture(makePicture(green));
    second.draw();
    second.addQuad(white, 20, 0, 10, 10)->showTexture(shared);
    {
        QuadScene first;
        first.addQuad(white, 0, 0, 10, 10)->showTexture(shared);
        first.draw();
        EXPECT_EQ(QuadScene::at(5, 5), red);

        first.window.context.makeDefaultCurrent(); // the second one
        shared->setGraphicBuffer(makeTexel(blue));
        const platform::LogCapture log;
        second.settle();
        EXPECT_EQ(QuadScene::at(5, 5), green);
        EXPECT_EQ(QuadScene::at(25, 5), white);
        EXPECT_EQ(std::ranges::count_if(
                      log.records(),
                      [](const auto& record) { return record.text.starts_with("A drawable is left out"); }),
                  1);
        first.window.context.makeCurrent();
    }
    second.draw();
    EXPECT_EQ(QuadScene::at(25, 5), blue);
}

TEST(TwoSurfaces, shareWhatTheirContextsShareAndOutliveEachOther) {
    QuadScene scene;
    const SmartPtr<Quad> lent(new Quad(red));
    lent->place(0, 0, 10, 10);
    const auto addWithSameMaterial = [&](float x) {
        const SmartPtr<Quad> quad = scene.addQuad(green, x, 0, 10, 10);
        quad->removeAllMaterials();
        quad->addMaterial(lent->material);
    };
    addWithSameMaterial(20);
    {
        const SharingRender other(scene.window);
        other.render->draw(*lent, scene.cameras);
        glFinish();
        scene.window.context.makeCurrent();
        scene.draw();
        EXPECT_EQ(QuadScene::at(25, 5), red);
    }
    scene.window.context.makeCurrent();
    addWithSameMaterial(40);
    for (int frame = 0; frame < 2; ++frame) {
        scene.draw();
        EXPECT_EQ(QuadScene::at(25, 5), red);
        EXPECT_EQ(QuadScene::at(45, 5), red);
    }
}

// The other renderer recorded its own caches into the lists of this one's drawable.
TEST(TwoSurfaces, outliveARendererThatOnlyBorrowed) {
    QuadScene scene;
    const SmartPtr<Quad> quad = scene.addQuad(red, 0, 0, 10, 10);
    scene.draw();
    quad->removeAllMaterials();
    quad->addMaterial(Quad(green).material);
    SharingRender(scene.window).render->draw(scene.root, scene.cameras);
    scene.window.context.makeCurrent();
    scene.draw();
    EXPECT_EQ(QuadScene::at(5, 5), green);
}

// Whichever comes first keeps it.
TEST(TwoSurfacesThreads, agreeWhoseAnObjectIsThatBothMeetAtOnce) {
    std::vector<SmartPtr<DitherProperty>> objects(3000);
    for (SmartPtr<DitherProperty>& object : objects)
        object = SmartPtr<DitherProperty>(new DitherProperty);
    RenderWindow windows[2];
    std::barrier together(2);
    std::atomic<std::size_t> refused = 0;
    const auto meetAll = [&](RenderWindow& window) {
        for (const SmartPtr<DitherProperty>& object : objects) {
            together.arrive_and_wait();
            try {
                obtainCache(*window.render, *object);
            } catch (const Mirath::GraphicsEngine::Exception&) {
                ++refused;
            }
        }
    };
    std::thread other(meetAll, std::ref(windows[0]));
    meetAll(windows[1]);
    other.join();
    EXPECT_EQ(refused, objects.size());
}
