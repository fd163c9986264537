/*
 * Checks that GL buffers keep up with the client memory of the vertex and index buffers they
 * mirror. A test changes a holder, announces the change with invalidate, binds its cache, and then
 * either reads the GL buffer back or inspects the captured GL calls. The order matters, because
 * filling a holder announces nothing by itself and the upload waits for the next bind. The two
 * thread tests near the end run the same steps concurrently, with one thread swapping and resizing
 * buffers while the window's thread draws from them.
 */
#include "core/runtime/exception.h"
#include "platform/gles/call_capture.h"
#include "renderer/caches/buffers/composite_vertex_buffer_cache.h"
#include "renderer/caches/buffers/gl_buffer_codes.h"
#include "renderer/caches/buffers/index_buffer_cache.h"
#include "renderer/caches/buffers/vertex_buffer_cache.h"
#include "renderer/caches/cache_creation.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "testing/engine/refusal.h"
#include "testing/engine/render_window.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <random>
#include <thread>

using namespace Mirath::GraphicsEngine;
using namespace Mirath::EngineModel;
using Mirath::System::refusalOf;
using Mirath::System::SmartPtr;

namespace {

using Bytes = std::vector<unsigned char>;

// Reads through the current binding of the target, so the caller must have bound a non-empty
// buffer there. The bytes are copied out before unmapping, since the mapped pointer is invalid
// afterwards.
Bytes readBuffer(GLenum target) {
    GLint size = 0;
    glGetBufferParameteriv(target, GL_BUFFER_SIZE, &size);
    const void* const mapped = glMapBufferRange(target, 0, size, GL_MAP_READ_BIT);
    Bytes bytes(static_cast<std::size_t>(size));
    std::memcpy(bytes.data(), mapped, bytes.size());
    glUnmapBuffer(target);
    return bytes;
}

Bytes bytesOf(const SolidBufferStrategy& buffer) {
    const auto* const first = static_cast<const unsigned char*>(buffer.getBuffer());
    return {first, first + buffer.getBufferSize()};
}

// A vertex is three floats, so 12 bytes; a holder of 20 vertices spans 240. The destructor closes
// access while the object is still a complete Vertices, before the base class starts to go.
struct Vertices : VertexBufferHolder {
    explicit Vertices(std::size_t count, uint32_t usage = BufferUsage::StaticDraw, unsigned char content = 1)
        : VertexBufferHolder(3, BufferDataType::Float, usage) {
        setVertexCount(count);
        fill(count, content);
    }
    ~Vertices() override { closeAccess(); }
    // Writes 12 * count bytes unchecked, so count must not exceed the vertex count. It does not
    // invalidate: the caller decides how much of the change to announce.
    void fill(std::size_t count, unsigned char content) {
        std::fill_n(static_cast<unsigned char*>(getBuffer()), 12 * count, content);
    }
};

// What a vertex attribute reads, once the buffer was bound to it.
Bytes bindAndRead(RenderOpenGL& render, VertexBuffer& buffer) {
    // The bind also uploads pending changes and leaves the buffer on GL_ARRAY_BUFFER, which is
    // where the read below looks.
    obtainCache(render, buffer).bindAsAttribute(render, 0);
    return readBuffer(GL_ARRAY_BUFFER);
}

// Members are built in this order and destroyed in reverse, so the recording library outlives the
// window. The render reference is taken once; replacing the window's renderer in a test would
// leave it dangling.
class BufferCache : public testing::Test {
protected:
    const zel_testing::RecordingLibrary recording;
    RenderWindow window;
    RenderOpenGL& render = *window.render;
};

} // namespace

// Takes 500 random steps that resize, partly rewrite or over-announce the buffer, and compares the
// GL contents with client memory after about half of them. The fixed seed makes a failing step
// repeatable.
TEST_F(BufferCache, followsEveryChange) {
    Vertices vertices(20);
    std::mt19937 random(5);
    for (int step = 0; step < 500; ++step) {
        const auto content = static_cast<unsigned char>(random());
        if (random() % 4 == 0) {
            // Gives 1 to 40 vertices, never zero, so there is always something to upload. The size
            // may shrink as well as grow.
            vertices.setVertexCount(1 + random() % 40);
            vertices.fill(vertices.getVertexCount(), content);
            vertices.invalidate();
        } else if (const std::size_t count = random() % 50; count <= vertices.getVertexCount()) {
            // Only the first count vertices are rewritten and announced; with count 7 that is 84
            // bytes. The rest must keep what earlier steps put there. A count of 0 changes
            // nothing.
            vertices.fill(count, content);
            vertices.invalidate(count);
        } else {
            // With 20 vertices and a count of 45, the upload has to stop at the 240 bytes that
            // exist. The contents stay as they were, so the comparison below still holds.
            vertices.invalidate(count); // more than there are
        }
        // After this the next bind has to show the complete contents again, not just the range
        // announced last.
        if (random() % 8 == 0)
            obtainCache(render, static_cast<VertexBuffer&>(vertices)).forgetObjects();
        // Skipping the bind lets several changes pile up, so one upload has to cover them all, for
        // example a resize followed by a short partial change.
        if (random() % 2 == 0)
            continue;
        const Bytes expected = bytesOf(vertices);
        Bytes shown = bindAndRead(render, vertices);
        // The GL buffer may stay larger than the data after a shrink, so only the leading bytes
        // are compared.
        ASSERT_GE(shown.size(), expected.size());
        shown.resize(expected.size());
        ASSERT_EQ(shown, expected) << step;
    }
}

TEST_F(BufferCache, sendsOnlyWhatChanged) {
    Vertices vertices(20);
    // The capture starts after the first bind, which keeps the initial upload out of the calls
    // that are counted.
    VertexBufferCache& cache = createCache(render, static_cast<VertexBuffer&>(vertices));
    cache.bindAsAttribute(render, 0);
    platform::GlCallCapture capture;
    cache.bindAsAttribute(render, 0);
    // Binding an unchanged buffer to the same attribute again must not reach GL at all.
    EXPECT_TRUE(capture.take().empty());

    vertices.invalidate(10);
    cache.bindAsAttribute(render, 0);
    const std::vector<platform::GlCall> calls = capture.take();
    ASSERT_EQ(calls.size(), 1U);
    EXPECT_TRUE(calls[0].is("glBufferSubData"));
    // The third argument of glBufferSubData is the size: 10 announced vertices * 12 bytes = 120,
    // half of the 240 in the buffer.
    EXPECT_EQ(calls[0].arguments[2].number, 120);
}

// The first of two buffers lives on with the second one's GL buffer.
TEST_F(BufferCache, staysWithTheBufferThatItWasSwappedTo) {
    Vertices first(4, BufferUsage::StaticDraw, 1);
    const Bytes firstBytes = bytesOf(first);
    {
        Vertices second(8, BufferUsage::StaticDraw, 2);
        const Bytes secondBytes = bytesOf(second);
        // Both buffers are uploaded before the swap, so that each has a GL buffer to trade: 48
        // bytes for first, 96 for second.
        bindAndRead(render, first);
        bindAndRead(render, second);
        // The swap trades the GL buffers and leaves the client memory where it is. Until the next
        // invalidate, each holder therefore shows the bytes that the other one uploaded.
        first.swap(second);
        EXPECT_EQ(bindAndRead(render, first), secondBytes);
        EXPECT_EQ(bindAndRead(render, second), firstBytes);
    }
    // The second holder has ended by now. Clearing up after it must spare the GL buffer that first
    // took over.
    render.killDeadCaches();
    first.invalidate();
    Bytes shown = bindAndRead(render, first);
    // The traded GL buffer still has 96 bytes, but first owns only 48. Those lead the buffer after
    // the full invalidate; the tail is cut off before comparing.
    shown.resize(firstBytes.size());
    EXPECT_EQ(shown, firstBytes);
}

// After the swap the holder of 96 bytes sits on a GL buffer of 48, so the next upload needs new
// storage.
TEST_F(BufferCache, growsWhenASmallerOneWasSwappedIn) {
    Vertices small(4);
    Vertices large(8);
    bindAndRead(render, small);
    bindAndRead(render, large);
    small.swap(large);
    large.fill(8, 3);
    // Announces 24 bytes only, yet all 96 must arrive, because new storage has none of the earlier
    // contents.
    large.invalidate(2);
    EXPECT_EQ(bindAndRead(render, large), bytesOf(large));
}

TEST_F(BufferCache, drawsNoMoreIndicesThanThereAre) {
    // The counts all fill the same 36 bytes: 18 * 2, 9 * 4 and 36 * 1. An implementation that
    // mixed up bytes and indices would fail for the wider types. The GL type is a double because
    // captured arguments are compared as numbers.
    const struct {
        uint32_t dataType;
        std::size_t count; // of 36 bytes
        double glType;
    } cases[] = {{BufferDataType::UnsignedShort, 18, GL_UNSIGNED_SHORT},
                 {BufferDataType::UnsignedInt, 9, GL_UNSIGNED_INT},
                 {BufferDataType::UnsignedByte, 36, GL_UNSIGNED_BYTE}};
    for (const auto& [dataType, count, glType] : cases) {
        IndexBufferHolder indices(PrimitiveType::Lines, dataType, BufferUsage::DynamicDraw);
        indices.setSize(count);
        IndexBufferCache& cache = createCache(render, static_cast<IndexBuffer&>(indices));
        platform::GlCallCapture capture;
        cache.draw(render);
        // Asking for 1000 indices must be cut down to the count that exists.
        cache.draw(render, 1000, GL_TRIANGLES);
        // After the shrink the old count is too large in turn, so the last draw may use 4 indices
        // only. The limit has to follow the holder rather than the first upload.
        indices.setSize(4);
        indices.invalidate();
        cache.draw(render, count, GL_TRIANGLES);

        std::vector<platform::GlCall> calls = capture.take();
        // Uploads and binds are captured too; only the draws matter here.
        std::erase_if(calls, [](const auto& call) { return !call.is("glDrawElements"); });
        const std::pair<double, double> expected[] = {
            {GL_LINES, count}, {GL_TRIANGLES, count}, {GL_TRIANGLES, 4}};
        ASSERT_EQ(calls.size(), std::size(expected));
        for (std::size_t i = 0; i < calls.size(); ++i) {
            EXPECT_EQ(calls[i].arguments[0].number, expected[i].first);
            EXPECT_EQ(calls[i].arguments[1].number, expected[i].second);
            EXPECT_EQ(calls[i].arguments[2].number, glType);
        }
    }
}

// A refused validation must not be final: the same holders become valid once they have a size.
TEST_F(BufferCache, isTriedAgainOnceThereAreData) {
    Vertices vertices(0);
    IndexBufferHolder indices(PrimitiveType::Triangles, BufferDataType::UnsignedShort, 0);
    const auto validateVertices = [&] {
        obtainCache(render, static_cast<VertexBuffer&>(vertices)).validate(render);
    };
    const auto validateIndices = [&] {
        obtainCache(render, static_cast<IndexBuffer&>(indices)).validate(render);
    };
    EXPECT_THROW(validateVertices(), Mirath::Runtime::NullPointerException);
    // The second attempt on the same empty buffer must be refused again, not taken for done
    // because the first one ran.
    EXPECT_EQ(refusalOf(validateVertices), "SolidVertexBufferCache::validate: data buffer is NULL");
    EXPECT_EQ(refusalOf(validateIndices), "IndexBufferCache::validate: data buffer is NULL");

    vertices.setVertexCount(1);
    indices.setSize(3);
    validateVertices();
    validateIndices();
    EXPECT_TRUE(vertices.getCache()->isValid());
    EXPECT_TRUE(indices.getCache()->isValid());
}

// Positions and normals of three vertices, drawn as points and written into a second composite buffer.
TEST_F(BufferCache, bindsPartsAndReceivesTransformFeedback) {
    // Each part is filled with its own byte value, content and content + 1, so a mix-up of the two
    // would show in the composite's bytes.
    const auto compose = [](unsigned char content) {
        const SmartPtr<VertexBuffer> positions(new Vertices(3, BufferUsage::StaticDraw, content));
        const SmartPtr<VertexBuffer> normals(new Vertices(3, BufferUsage::StaticDraw, content + 1));
        return CompositeVertexBufferBuilder::create({{"positions", positions}, {"normals", normals}},
                                                    BufferUsage::StaticDraw);
    };
    const auto source = compose(1);
    // Binding the composite first leaves its GL buffer current, so binding one part afterwards
    // takes a single glVertexAttribPointer.
    createCache(render, *source->getCompositeVertexBuffer()).bind(render);
    platform::GlCallCapture capture;
    createCache(render, *source->getBuffer(1)).bindAsAttribute(render, 2);
    const std::vector<platform::GlCall> calls = capture.take();
    ASSERT_EQ(calls.size(), 1U);
    EXPECT_TRUE(calls[0].is("glVertexAttribPointer"));
    // Attribute 2 reads three unnormalized floats. The stride is 24 because each vertex holds a
    // position and a normal of 12 bytes each.
    const std::vector<double> expected{2, 3, GL_FLOAT, GL_FALSE, 24};
    for (std::size_t i = 0; i < expected.size(); ++i)
        EXPECT_EQ(calls[0].arguments[i].number, expected[i]);
    // Normals follow the position within a vertex, so their offset is 12. It travels in the
    // pointer argument and is therefore compared as bits.
    EXPECT_EQ(calls[0].arguments[5].bits, 12U);

    const auto target = compose(7);
    CompositeVertexBufferCache& cache = createCache(render, *target->getCompositeVertexBuffer());
    // The target is read back directly after this call, so binding must already have uploaded its
    // own bytes.
    cache.bindTransformFeedback(render);
    EXPECT_EQ(readBuffer(GL_TRANSFORM_FEEDBACK_BUFFER), bytesOf(*target->getCompositeVertexBuffer()));
}

// Types that exist in desktop OpenGL only are refused by name, whereas unknown codes fall back to
// a default.
TEST(GLBufferCodes, refuseWhatOpenGLESLacks) {
    EXPECT_EQ(refusalOf([] { (void)getGLBufferDataType(BufferDataType::Double); }),
              "GL_DOUBLE is not allowed as buffer data format undel GLES2");
    const std::pair<uint32_t, const char*> refused[] = {{PrimitiveType::QuadStrip, "GL_QUAD_STRIP"},
                                                        {PrimitiveType::Quads, "GL_QUADS"},
                                                        {PrimitiveType::Polygon, "GL_POLYGON"}};
    for (const auto& [type, name] : refused)
        EXPECT_EQ(refusalOf([type = type] { (void)getGLPrimitiveType(type); }),
                  name + std::string(" - is unacceptable as geometry type under GLES2"));
    // The fallbacks agree with each other: an unknown data type counts as GL_FLOAT, and its size
    // is 4 bytes to match.
    EXPECT_EQ(getGLPrimitiveType(1000), GLenum(GL_POINTS));
    EXPECT_EQ(getGLBufferDataType(1000), GLenum(GL_FLOAT));
    EXPECT_EQ(getBufferDataSize(1000), 4U);
}

// A drawable's commands may still name the cache that its buffer has traded for another buffer's.
TEST(BufferCacheThreads, surviveBuffersThatEndWhileTheyAreUploaded) {
    chooseGlLibrary(zel_testing::GlLibrary::Recording);
    RenderWindow window;
    for (int i = 0; i < 300; ++i) {
        Vertices drawn(50);
        auto other = std::make_unique<Vertices>(5000);
        // This reference is kept across the swap, after which the cache belongs to the other
        // holder and loses it when that holder ends. It must stay usable until killDeadCaches runs
        // below.
        auto& cache = obtainCache(*window.render, static_cast<VertexBuffer&>(drawn));
        obtainCache(*window.render, static_cast<VertexBuffer&>(*other));
        std::thread application([&] {
            drawn.swap(*other);
            other->invalidate();
            other.reset();
        });
        for (int draw = 0; draw < 20; ++draw)
            cache.bindAsAttribute(*window.render, 0);
        // Joining first keeps drawn alive for the thread that swaps it, and only then are the dead
        // caches cleared, on the thread that draws.
        application.join();
        window.render->killDeadCaches();
    }
}

TEST(BufferCacheThreads, uploadWhileBuffersAreResizedAndSwapped) {
    chooseGlLibrary(zel_testing::GlLibrary::Recording);
    RenderWindow window;
    Vertices buffers[] = {Vertices(5), Vertices(9)};
    std::atomic<bool> finished = false;
    std::thread application([&] {
        for (std::size_t i = 0; i < 3000; ++i) {
            Vertices& buffer = buffers[i % 2];
            // The remainder is taken before the 1 is added, so sizes run from 1 to 100; i = 15
            // gives 105 % 100 + 1 = 6.
            buffer.setVertexCount(1 + i * 7 % 100);
            buffer.invalidate();
            if (i % 3 == 0)
                buffers[0].swap(buffers[1]);
        }
        finished = true;
    });
    // The flag is set after the last change, so the drawing overlaps the changes for as long as
    // they go on.
    while (!finished) {
        for (Vertices& buffer : buffers)
            obtainCache(*window.render, static_cast<VertexBuffer&>(buffer))
                .bindAsAttribute(*window.render, 0);
    }
    application.join();
    // Contents are not compared, since the thread resized without filling. What must hold is that
    // the GL buffer is large enough for its holder after all the swaps.
    for (Vertices& buffer : buffers) {
        buffer.invalidate();
        EXPECT_GE(bindAndRead(*window.render, buffer).size(), buffer.getBufferSize());
    }
}
