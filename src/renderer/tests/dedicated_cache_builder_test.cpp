/*
 * Uploads textures through a dedicated cache builder in an offscreen context, then draws them with
 * the window's renderer, which must find them finished and upload nothing again. The builder works
 * while its own context is current: prepare() once, build() for each texture, then finish(), after
 * which that context is given up. Textures whose owners are gone stay until killDeadCaches() runs
 * on the window's renderer. The first test checks this by counting GL calls across two threads,
 * the second by comparing pictures on one thread.
 */
#include "renderer/opengl/dedicated_render_cache_builder.h"

#include "platform/gles/call_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/textures/render_texture_2d_cache.h"
#include "renderer/tests/texel_buffer.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "testing/engine/render_window.h"
#include "testing/engine/texture_painter.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

using namespace Mirath::EngineModel;
using namespace Mirath::GraphicsEngine;
using Mirath::Image::ColorConfig;

namespace {

struct Request {
    SmartPtr<TexelBuffer> pixels{new TexelBuffer(9, 5, ColorConfig::RGBA, ColorConfig::Byte)};
    SmartPtr<Texture2DProperty> texture = GraphicBufferTexture2DProperty::createReadOnly(pixels);
};

// Adds up the first argument, not the calls, because glGenTextures and glDeleteTextures take a
// number of names: one call with 3 counts as 3.
std::size_t countTextures(const std::vector<platform::GlCall>& calls, const char* function) {
    std::size_t count = 0;
    for (const platform::GlCall& call : calls) {
        if (call.is(function))
            count += static_cast<std::size_t>(call.arguments[0].number);
    }
    return count;
}

} // namespace

TEST(DedicatedCacheBuilderThreads, uploadsTexturesThatTheRendererDrawsAndDeletes) {
    chooseGlLibrary(zel_testing::GlLibrary::Recording);
    RenderWindow window;
    std::vector<Request> requests(12);
    platform::GlCallCapture capture;

    std::thread([&window, &requests] {
        const std::unique_ptr<Context> context(window.context.createOffscreenContext(1, 1));
        context->makeCurrent();
        {
            // The inner block destroys the builder while its context is still current.
            const std::unique_ptr<DedicatedRenderCacheBuilder> builder(
                window.render->createDedicatedCacheBuilder());
            builder->prepare();
            for (const Request& request : requests)
                builder->build(request.texture);
            builder->finish();
        }
        context->makeDefaultCurrent();
        requests.resize(10); // never drawn, and given up on this thread
    }).join();
    requests.resize(8); // and on the renderer's

    // take() also empties the capture, so each later count covers only what happened since the one
    // before.
    const std::vector<platform::GlCall> uploads = capture.take();
    EXPECT_EQ(std::ranges::count_if(uploads, [](const auto& call) { return call.is("glFinish"); }), 1)
        << "other contexts see only what is finished";
    const std::size_t made = countTextures(uploads, "glGenTextures");
    EXPECT_EQ(made, 12U);
    const TexturePainter painter;
    for (const Request& request : requests) {
        obtainCache(*window.render, *request.texture, 0U).bind(*window.render, 0);
        EXPECT_TRUE(samePicture(request.pixels->getPicture(), painter.paint(*window.render, 9, 5)));
    }
    EXPECT_EQ(countTextures(capture.take(), "glGenTextures"), 0U); // nothing was uploaded again

    window.render->killDeadCaches();
    // Twelve were made; two were dropped on the builder's thread and two here, and those four had
    // to wait for the renderer.
    EXPECT_EQ(countTextures(capture.take(), "glDeleteTextures"), 4U);
    requests.clear();
    window.render->killDeadCaches();
    EXPECT_EQ(countTextures(capture.take(), "glDeleteTextures"), made - 4);
}

// The surface deletes a texture that the builder's context has still bound, and the next one gets its name.
TEST(DedicatedCacheBuilderTest, uploadsIntoTexturesWhoseNamesWereInUseBefore) {
    RenderWindow window;
    glBindTexture(GL_TEXTURE_2D, 0xFFFFFFFE); // from the last name on, the driver gives out free ones
    glBindTexture(GL_TEXTURE_2D, 0);
    const std::unique_ptr<Context> context(window.context.createOffscreenContext(1, 1));
    const std::unique_ptr<DedicatedRenderCacheBuilder> builder(window.render->createDedicatedCacheBuilder());
    const TexturePainter painter;
    for (int round = 0; round < 3; ++round) {
        const Request request;
        context->makeCurrent();
        // The builder is prepared once and then used for three rounds, each with its own finish().
        if (round == 0)
            builder->prepare();
        builder->build(request.texture);
        builder->finish();
        context->makeDefaultCurrent();

        window.context.makeCurrent();
        obtainCache(*window.render, *request.texture, 0U).bind(*window.render, 0);
        EXPECT_TRUE(samePicture(request.pixels->getPicture(), painter.paint(*window.render, 9, 5))) << round;
        // Dropping the cache here lets killDeadCaches() delete the texture in the window's
        // context, so that the next round can be given the same name.
        request.texture->setCache({});
        window.render->killDeadCaches();
    }
}
