/*
 * Tests textures that are uploaded on background threads, with both ways of drawing. Requests are
 * queued with a builder, started by pushQueue() and reported to a listener. Captured GL calls then
 * tell which thread uploaded and which texture names were bound. The tests also end a surface with
 * its textures just made, or with most of its queue still waiting.
 */
#include "ui/frame/tests/stage.h"

#include "platform/gles/call_capture.h"
#include "testing/engine/render_window.h"
#include "testing/gl_library.h"

#include <set>

namespace Mirath::UIEngine {

namespace {

using BackgroundTextureThreads = WithBothControllers;
RUN_WITH_BOTH_CONTROLLERS(BackgroundTextureThreads);

// Each id below 32 gets its own red value, so a mixed-up texture shows: id 29 gives 232, and a
// green bar 13 pixels wide. Ids 0 and 16 have no bar but differ in red, 0 and 128.
Picture getPattern(uint32_t id) {
    Picture picture(16, 16, {uint8_t(id * 8), 10, 20, 255});
    paint(picture, {0, 0, int(id % 16), 5}, green);
    return picture;
}

SmartPtr<GraphicBuffer> toBuffer(const Picture& picture) {
    const SmartPtr<GraphicBuffer> buffer = makeBuffer(picture.width, picture.height);
    // The temporary lock lives until the end of the statement, so the whole copy is made under it.
    std::memcpy(EngineModel::GraphicBufferLock(*buffer).get(), picture.rgba.data(), picture.rgba.size());
    return buffer;
}

struct RecycledBuffer : EngineModel::GraphicBufferRawMemory {
    RecycledBuffer() : GraphicBufferRawMemory(4, 4, Image::ColorConfig::RGBA, Image::ColorConfig::Byte) {}
    void* lock() override { throw std::runtime_error("the bitmap is recycled"); }
};

// glTexImage2D with a null pointer only reserves storage, so it counts only when it brings pixels.
bool isUpload(const platform::GlCall& call) {
    return call.is("glTexSubImage2D") || (call.is("glTexImage2D") && call.arguments.back().bits != 0);
}

} // namespace

TEST_P(BackgroundTextureThreads, AreRightAtOnceAndCostTheFrameNoUpload) {
    const zel_testing::RecordingLibrary library;
    // Declared before the stage and so destroyed after it: the builder's requests hold its
    // address.
    Listener listener;
    Stage stage({.drawing = GetParam(), .backgroundThreads = 3});
    const auto tile = stage.addTile({0, 0, 16, 16}, Color(0xFFFFFFFF));
    std::set<uint32_t> finished;
    listener.action = [&] {
        finished.insert(listener.id);
        tile->setTexture(listener.texture);
        EXPECT_TRUE(samePicture(getPattern(listener.id), shoot(*tile))) << listener.id;
    };
    platform::GlCallCapture capture;
    BackgroundPropertyCacheBuilder& builder = *stage.surface->getBackgroundPropertyCacheBuilder();
    // Queued first, so its failure must not stop the 30 good requests behind it. Id 100 lies
    // outside their range and would stand out if it were reported.
    builder.createRequest(SmartPtr<GraphicBuffer>(new RecycledBuffer), &listener, 100);
    for (uint32_t id = 0; id < 30; ++id)
        builder.createRequest(toBuffer(getPattern(id)), &listener, id);
    stage.waitUntilDrawn();
    EXPECT_EQ(listener.calls, 0) << "before the queue is pushed";

    builder.pushQueue();
    ASSERT_TRUE(stage.hears(listener, 30));
    stage.waitUntilDrawn();
    // A set drops duplicates, so 30 entries without 100 mean that each good request was reported.
    EXPECT_EQ(finished.size(), 30U);
    EXPECT_FALSE(finished.contains(100));
    const std::thread::id drawing = stage.getDrawingThread();
    int uploads = 0;
    for (const platform::GlCall& call : capture.take()) {
        uploads += isUpload(call);
        EXPECT_FALSE(isUpload(call) && call.thread == drawing);
    }
    // Proves that the capture saw the uploads; with none recorded, the check in the loop would
    // pass for nothing.
    EXPECT_GE(uploads, 30);
}

// All contexts share: what isn't deleted by then stays for as long as the process runs.
TEST_P(BackgroundTextureThreads, EndWithTheSurfaceThoughNoFrameFollows) {
    const zel_testing::RecordingLibrary library;
    GLuint texture = 0;
    {
        Listener listener;
        Stage stage({.drawing = GetParam(), .backgroundThreads = 1});
        const std::thread::id drawing = stage.getDrawingThread();
        platform::GlCallCapture capture;
        BackgroundPropertyCacheBuilder& builder = *stage.surface->getBackgroundPropertyCacheBuilder();
        builder.createRequest(toBuffer(getPattern(1)), &listener, 1);
        builder.pushQueue();
        ASSERT_TRUE(stage.hears(listener));
        // Keeps the last name bound off the drawing thread. If that were 0, or no such call was
        // made, the assertion below would stop the test.
        for (const platform::GlCall& call : capture.take()) {
            if (call.is("glBindTexture") && call.thread != drawing)
                texture = GLuint(call.arguments[1].bits);
        }
        // Gives up the listener's reference just before the stage ends, so no later frame can do
        // the deleting.
        listener.texture.reset();
    }
    const RenderWindow window;
    ASSERT_NE(texture, 0U);
    EXPECT_FALSE(glIsTexture(texture));
}

TEST_P(BackgroundTextureThreads, ASurfaceThatEndsInMidQueueLeavesAnotherDrawing) {
    Listener listener;
    Stage other({.drawing = GetParam()});
    const auto tile = other.addTile({0, 0, 64, 64}, red);
    other.waitUntilDrawn();
    {
        Stage stage({.drawing = GetParam(), .backgroundThreads = 3});
        BackgroundPropertyCacheBuilder& builder = *stage.surface->getBackgroundPropertyCacheBuilder();
        // One buffer serves all 500 requests, which makes a long queue without 500 copies of the
        // pixels.
        const SmartPtr<GraphicBuffer> buffer = toBuffer(Picture(256, 256));
        for (uint32_t id = 0; id < 500; ++id)
            builder.createRequest(buffer, &listener, id);
        builder.pushQueue();
        ASSERT_TRUE(stage.hears(listener));
    }
    // Read once the surface has ended. Drawing the other stage gives late reports a chance to
    // arrive, and one would raise the count.
    const int heard = listener.calls;
    tile->setColor(green);
    EXPECT_TRUE(samePicture(Picture(64, 64, {0, 255, 0, 255}), other.draw()));
    EXPECT_EQ(listener.calls, heard);
}

} // namespace Mirath::UIEngine
