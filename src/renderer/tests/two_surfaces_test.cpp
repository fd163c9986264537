// What several surfaces show, whichever of them has uploaded it.

#include "platform/egl/driver_settings.h"
#include "platform/log/log_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/targets/texture_2d_attachment_cache.h"
#include "renderer/caches/textures/render_texture_2d_cache.h"
#include "renderer/tests/surface.h"
#include "scene_model/textures/render_target.h"

#include <gtest/gtest.h>

#include <atomic>
#include <barrier>
#include <thread>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;

// Covers two lifetimes: a surface that draws after another has uploaded a change, and surfaces
// that go away while the objects they showed stay alive.
TEST(TwoSurfaces, showTheSameObjectsAndOutliveEachOther) {
    const auto picture = makePicture(red);
    Quad model(white);
    model.showTexture(picture);
    auto first = std::make_unique<Surface>();
    auto second = std::make_unique<Surface>();
    // The loop uses raw pointers because an initializer list only hands out const elements, and a
    // unique_ptr can't be copied out of it.
    for (const auto& surface : {first.get(), second.get()}) {
        surface->add(model.material)->setGeometry(model.getGeometry());
        EXPECT_EQ(surface->draw(), red);
    }
    // Both have drawn red by now, so each has to notice the change. The second draws first, and
    // the first must then show green although it may find the upload already done.
    picture->setGraphicBuffer(makeTexel(green));
    EXPECT_EQ(second->draw(), green);
    EXPECT_EQ(first->draw(), green);

    first.reset();
    EXPECT_EQ(second->draw(), green);
    second.reset();
    // Nobody who has uploaded the picture is left here, yet it has to appear as before.
    Surface third;
    third.add(model.material)->setGeometry(model.getGeometry());
    EXPECT_EQ(third.draw(), green);
}

// Framebuffers belong to one context each.
TEST(TwoSurfaces, drawIntoOneTarget) {
    const SmartPtr<RenderTargetToTexture> target(new RenderTargetToTexture);
    const auto texture = makeTexture();
    target->setSize(QuadScene::width, QuadScene::height);
    target->attachTexture2D(ColorAttachment0, texture, 0);
    Surface surfaces[2];
    SmartPtr<Quad> drawn[2];
    for (int i = 0; i < 2; ++i) {
        QuadScene& scene = surfaces[i].scene;
        const auto camera = QuadScene::makeCamera();
        camera->setRenderTarget(target);
        // The masks 2 and 1 have no bit in common: this camera takes only the large quad, the last
        // one only the small quad that shows the texture. With a common bit the texture could be
        // read while it is being drawn into.
        camera->setObjectVisibilityMask(2);
        // The camera goes to the front so that the target is filled before the last camera shows
        // it.
        scene.cameras.insert(scene.cameras.begin(), camera);
        scene.cameras.back()->setObjectVisibilityMask(1);
        const SmartPtr<Quad> shown = scene.addQuad(white, 0, 0, 10, 10);
        shown->showTexture(texture);
        shown->setVisibilityMask(1);
        drawn[i] = scene.addQuad(white, 0, 0, QuadScene::width, QuadScene::height);
        drawn[i]->setVisibilityMask(2);
    }
    // Neighbouring draws always differ in colour. When surface 1 expects red, surface 0 has just
    // left white in the texture, so a draw that misses the target shows up as the old colour.
    for (const Pixel& color : {red, green, blue}) {
        for (int i = 0; i < 2; ++i) {
            drawn[i]->setColor(color);
            EXPECT_EQ(surfaces[i].draw(), color);
            drawn[i]->setColor(white);
            EXPECT_EQ(surfaces[i].draw(), white);
        }
    }
}

// The application draws once, for the surface that comes first. The next texture has yet to be drawn.
TEST(TwoSurfaces, showWhatAnApplicationDraws) {
    struct Application final : ExternalRenderInterface {
        // Gives true once and false from then on, which limits draw() to a single call over both
        // rounds.
        bool needRedraw() override { return std::exchange(isChanged, false); }
        void draw() override {
            glClearColor(1, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        void init() override {}
        void release() override {}
        // Counting does nothing because the object lives on the stack. It is declared before the
        // target and so outlives it.
        void takeReference() override {}
        void dropReference() override {}

        bool isChanged = true;
    };
    Application application;
    RenderTargetExternalRender target;
    target.setExternalRenderInterface(&application);
    Surface first;
    Surface second;
    for (Surface* const newest : {&first, &second}) {
        // Each round attaches a fresh texture to the same target, so what the first round drew
        // can't pass for the result of the second.
        const auto texture = makeTexture();
        target.setSize(8, 8);
        target.attachTexture2D(ColorAttachment0, texture, 0);
        Quad model(white);
        model.showTexture(texture);
        newest->add(model.material);
        const Pixel shown = newest == &first ? red : Pixel();
        EXPECT_EQ(newest->draw(), shown);
        GLint width = 0;
        newest->use([&] {
            // Binding and asking need the surface's context, hence use(). The width starts at 0,
            // so 8 proves that the texture has storage even in the round where the application
            // draws nothing.
            glBindTexture(GL_TEXTURE_2D, obtainCache(newest->scene.render, *texture).getTextureName());
            glGetTexLevelParameteriv(GL_TEXTURE_2D, 0, GL_TEXTURE_WIDTH, &width);
        });
        EXPECT_EQ(width, 8);
        // A new size alone must not clear what is shown: needRedraw() still says false, so nothing
        // would fill the larger texture.
        target.setSize(16, 16);
        EXPECT_EQ(newest->draw(), shown) << "until the application draws again";
    }
}

// The driver gives the name of a deleted object to the next one, and the old one may still be bound here. A
// mesh without area comes before each that covers the place.
TEST(TwoSurfaces, forgetWhatTheOtherDeletes) {
    // Set before the surfaces are made. It stays in the environment for the rest of the process.
    setenv("force_gl_names_reuse", "true", 1);
    Surface first;
    Surface second;
    for (const Pixel& color : {white, red, white, green, white, blue}) {
        Quad model(white);
        model.showTexture(makePicture(color));
        for (Surface* const surface : {&second, &first}) {
            surface->scene.root.removeAllChildren();
            const SmartPtr<Quad> quad = surface->add(model.material);
            // With its corners in one point the quad covers nothing and the white background
            // shows. The corners are changed before the first draw of this quad. The cast to a
            // reference throws if the buffer is of another type.
            if (color == white) {
                auto& corners = dynamic_cast<VertexBuffer&>(*quad->getGeometry()->getBuffer(0));
                std::fill_n(static_cast<float*>(corners.getBuffer()), 8, 0.F);
            }
            EXPECT_EQ(surface->draw(), color);
        }
        // Both scenes let go of the quads, so that the picture and the mesh of this round can be
        // deleted before the next round creates its own.
        first.scene.root.removeAllChildren();
        second.scene.root.removeAllChildren();
    }
}

// As a surface without a render thread does, which would make the application wait.
TEST(TwoSurfaces, drawAgainWithoutWaitingWhatTheOtherIsUploading) {
    Surface first;
    Surface second;
    Quad model(white);
    const auto picture = makePicture(red);
    model.showTexture(picture);
    for (Surface* const surface : {&first, &second}) {
        surface->add(model.material);
        EXPECT_EQ(surface->draw(), red);
    }
    picture->setGraphicBuffer(makeTexel(green));
    second.scene.render.waitsForOthers = false;
    const platform::LogCapture log;
    {
        RenderOpenGL& other = first.scene.render;
        // Stands in for an upload in progress: the turn is held on this same thread until the
        // scope ends. If the second surface waited for it, the test would hang.
        FillTurn turn(obtainCache(other, static_cast<Texture2DProperty&>(*picture)), other);
        turn.begin();
        // White is the background: the quad is left out and doesn't appear with the old red.
        EXPECT_EQ(second.draw(), white);
        EXPECT_TRUE(second.scene.render.leftOutForOthers);
    }
    EXPECT_EQ(second.draw(), green);
    EXPECT_FALSE(second.scene.render.leftOutForOthers);
    // Leaving something out for a while is no error and must not be logged.
    EXPECT_TRUE(log.records().empty());
}

TEST(TwoSurfaces, leaveOutWhatAContextHoldsThatTheDriverLetsShareNothing) {
    Surface first;
    Quad model(white);
    model.showTexture(makePicture(red));
    first.add(model.material);
    EXPECT_EQ(first.draw(), red);

    platform::DriverSettings settings;
    settings.sharesContexts = false;
    // Comes after the first surface has been made and has drawn, so only the two below start with
    // these settings.
    platform::setDriverSettings(settings);
    const platform::LogCapture log;
    {
        Surface alone;
        Surface another;
        const SmartPtr<Quad> own = alone.scene.addQuad(white, 0, 0, 10, 10);
        own->showTexture(makePicture(green));
        // This material's picture was uploaded by the first surface, out of reach here. The quad
        // is skipped, while the surface's own green one still appears.
        alone.add(model.material);
        EXPECT_EQ(alone.draw(), green);
        EXPECT_EQ(alone.draw(), green);
    }
    const auto count = [&log](const char* beginning) {
        return std::ranges::count_if(log.records(),
                                     [=](const auto& record) { return record.text.starts_with(beginning); });
    };
    // Two surfaces were made and one of them drew twice, yet each message may come only once.
    EXPECT_EQ(count("A surface can't share"), 1);
    EXPECT_EQ(count("A drawable is left out"), 1);
    EXPECT_EQ(first.draw(), red);
}

// The values of uniforms belong to the program.
TEST(TwoSurfacesThreads, drawWithValuesOfTheirOwnAndOneProgram) {
    const Quad model(white);
    const auto drawAll = [&model](const Pixel& color) {
        Surface surface;
        for (int i = 0; i < 20; ++i) {
            const SmartPtr<Quad> quad = surface.scene.addQuad(color, float(12 * i), 0, 10, 10);
            // All 40 quads of both threads get the same program, while their colours differ by
            // thread. A value taken from the other thread would give a wrong pixel.
            quad->material->setProperty("QEProgram", model.material->getProperty("QEProgram"));
        }
        for (int frame = 0; frame < 50; ++frame) {
            const Picture shown = surface.use([&surface] {
                surface.scene.draw();
                return readPixels(QuadScene::width, QuadScene::height);
            });
            // Samples the middle of each quad: number 3 starts at 36 and is read at 41. A failed
            // assertion leaves only drawAll, so the threads are still joined.
            for (int i = 0; i < 20; ++i)
                ASSERT_EQ(shown.at(12 * i + 5, QuadScene::height - 6), color) << frame;
        }
    };
    std::thread other(drawAll, red);
    drawAll(green);
    other.join();
}

// Both find a new texture at the same time: whoever comes second waits.
TEST(TwoSurfacesThreads, showAPictureThatTheOtherIsUploading) {
    constexpr int side = 1024;
    const SmartPtr<TexelBuffer> texels(
        new TexelBuffer(side, side, TexelBuffer::ColorConfig::RGBA, TexelBuffer::ColorConfig::Byte));
    // Every channel becomes 100, which is the pixel expected below. The product starts as size_t:
    // 4 * 1024 * 1024 is 4194304 bytes.
    std::fill_n(static_cast<uint8_t*>(texels->lock()), std::size_t(4) * side * side, uint8_t(100));
    // Thirty textures over the same texels give thirty occasions for both threads to meet at an
    // upload.
    std::vector<SmartPtr<GraphicBufferTexture2DProperty>> pictures(30);
    for (auto& picture : pictures) {
        picture = SmartPtr<GraphicBufferTexture2DProperty>(new GraphicBufferTexture2DProperty);
        picture->setGraphicBuffer(texels);
    }
    std::barrier together(2);
    const auto showAll = [&] {
        Surface surface;
        const SmartPtr<Quad> quad = surface.scene.addQuad(red, 0, 0, 10, 10);
        for (const auto& picture : pictures) {
            quad->showTexture(picture);
            // Both threads go on together, right before the draw that needs the new picture. The
            // check below must not end the loop early, or the other thread would wait here
            // forever.
            together.arrive_and_wait();
            EXPECT_EQ(surface.draw(), (Pixel{100, 100, 100, 100}));
        }
    };
    std::thread other(showAll);
    showAll();
    other.join();
}
