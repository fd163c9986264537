/*
 * Checks how buffer holders size their storage, report how much of it must be sent, trade caches
 * and are interleaved into one buffer. A cache that copies bytes into a string takes the place of
 * the renderer's, so a test can compare what was sent with what a buffer holds. Bytes are written
 * first, `invalidate` marks them, and the next `upload` copies them under the buffer's lock. A
 * swap moves the caches between two buffers while the buffers keep their own bytes.
 */
#include "core/runtime/exception.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/tests/fakes.h"

#include <gtest/gtest.h>

#include <cstring>
#include <limits>
#include <stdexcept>
#include <string>
#include <thread>

namespace Mirath::EngineModel {
namespace {

// Follows a buffer as the renderer's caches do, by a plain pointer, into a store in place of the GPU's.
class UploadingCache : public FakeCache {
public:
    explicit UploadingCache(SolidBufferStrategy& buffer) : buffer(&buffer) {}

    // Returning true accepts the move, so the swap does not detach this cache.
    [[nodiscard]] bool onSwapped(SolidBufferStrategy& next) override {
        buffer = &next;
        return true;
    }

    // Gives how many bytes were sent.
    std::size_t upload(std::size_t elementSize = 1) {
        // The pointer is read before the lock is held, so a swap may redirect it in between. The
        // lock then belongs to the wrong buffer; it is released at the end of the pass and the
        // loop tries the new one.
        while (true) {
            SolidBufferStrategy* const followed = buffer;
            const auto lock = followed->lockData();
            if (followed == buffer) // else it was swapped just before
                return isValid() ? 0 : uploadFrom(*followed, elementSize);
        }
    }

    std::string store;

private:
    // Runs while `upload` holds the lock of `source`. Only the first `size` bytes are copied; the
    // rest of `store` keeps what earlier uploads left there.
    std::size_t uploadFrom(const SolidBufferStrategy& source, std::size_t elementSize) {
        validate();
        const std::size_t size = source.getInvalidSize(elementSize);
        store.resize(source.getBufferSize());
        // An empty buffer may give a null pointer, which memcpy must not get even for zero bytes.
        if (size != 0)
            std::memcpy(store.data(), source.getBuffer(), size);
        return size;
    }

    // Atomic because the swapping thread writes it while the uploading thread reads it without a
    // lock.
    std::atomic<SolidBufferStrategy*> buffer;
};

// For vertices of one byte, where the vertex count equals the byte count. The count is set first
// so that there is storage to copy into; calling `invalidate` is left to the caller.
void write(VertexBufferHolder& buffer, const std::string& bytes) {
    buffer.setVertexCount(bytes.size());
    std::memcpy(buffer.getBuffer(), bytes.data(), bytes.size());
}

SmartPtr<VertexBufferHolder> makeBytes(const std::string& bytes) {
    SmartPtr<VertexBufferHolder> buffer(
        new VertexBufferHolder(1, BufferDataType::UnsignedByte, BufferUsage::StaticDraw));
    write(*buffer, bytes);
    return buffer;
}

SmartPtr<UploadingCache> attachCache(SolidBufferStrategy& buffer) {
    SmartPtr<UploadingCache> cache(new UploadingCache(buffer));
    buffer.setCache(cache);
    return cache;
}

// With 2-byte shorts, 5 indices take 10 bytes and 5 vertices of 3 components take 5 * 3 * 2 = 30.
// The unknown type has size 0, so its buffers stay empty whatever the count.
TEST(BufferHolders, HoldAsManyBytesAsTheirElementsNeed) {
    constexpr uint32_t unknownType = 9;
    struct Case {
        uint32_t dataType;
        std::size_t indexSize;
    };
    for (const Case& c : {Case{BufferDataType::UnsignedShort, 2}, Case{BufferDataType::UnsignedInt, 4},
                          Case{BufferDataType::Double, 8}, Case{unknownType, 0}}) {
        IndexBufferHolder indices(PrimitiveType::Triangles, c.dataType, BufferUsage::StaticDraw);
        VertexBufferHolder vertices(3, c.dataType, BufferUsage::StaticDraw);
        EXPECT_EQ(vertices.getBuffer(), nullptr);
        indices.setSize(5);
        vertices.setVertexCount(5);
        EXPECT_EQ(indices.getIndexCount(), 5u);
        EXPECT_EQ(indices.getBufferSize(), 5 * c.indexSize);
        EXPECT_EQ(vertices.getBufferSize(), 15 * c.indexSize);
        vertices.setVertexCount(0);
        EXPECT_EQ(vertices.getBuffer(), nullptr);
    }
}

TEST(BufferHolders, KeepTheirCountWhenTheyCannotGrow) {
    constexpr std::size_t hugeCount =
        std::numeric_limits<std::size_t>::max() / 8 + 2; // 32 bytes when wrapped
    VertexBufferHolder vertices(2, BufferDataType::Float, BufferUsage::StaticDraw);
    vertices.setVertexCount(4);
    EXPECT_THROW(vertices.setVertexCount(hugeCount), std::length_error);
    // Two floats make 8 bytes a vertex, so the 4 vertices set before the failed call still account
    // for 32 bytes.
    EXPECT_EQ(vertices.getVertexCount(), 4u);
    EXPECT_EQ(vertices.getBufferSize(), 32u);
}

TEST(BufferUploads, SendWhatChangedSinceTheLastOne) {
    const auto buffer = makeBytes("aabbccddee");
    buffer->invalidate(1);
    const auto cache = attachCache(*buffer);
    buffer->invalidate(1);
    // An element is 2 bytes here, so the buffer has 5. The pending change of one element must not
    // narrow the first upload to 2 bytes, since the cache holds nothing yet.
    EXPECT_EQ(cache->upload(2), 10u) << "the first upload is whole";

    buffer->invalidate(2);
    EXPECT_EQ(cache->upload(2), 4u);
    buffer->invalidate(3);
    // Pending changes merge by the larger count, not by the latest or the sum: 3 elements, then 1,
    // give 3 * 2 = 6 bytes.
    buffer->invalidate(1);
    EXPECT_EQ(cache->upload(2), 6u) << "the larger change still waits";
    buffer->invalidate();
    buffer->invalidate(1);
    EXPECT_EQ(cache->upload(2), 10u) << "the whole buffer still waits";

    // Both counts exceed the 5 elements and must be cut to the 10 bytes stored. The first asks for
    // 12 bytes; the second is 2^63 + 1, whose double wraps to 2, so a plain product would send too
    // little.
    for (const uint64_t beyond : {uint64_t(6), std::numeric_limits<uint64_t>::max() / 2 + 2}) {
        buffer->invalidate(beyond);
        EXPECT_EQ(cache->upload(2), 10u) << beyond;
    }
}

// Members are built in the order of declaration, so the buffers exist before the caches that point
// to them. `first` is not const because one test lets it go.
struct BufferSwap : testing::Test {
    SmartPtr<VertexBufferHolder> first = makeBytes("first");
    const SmartPtr<VertexBufferHolder> second = makeBytes("other");
    const SmartPtr<UploadingCache> firstCache = attachCache(*first);
    const SmartPtr<UploadingCache> secondCache = attachCache(*second);
};

TEST_F(BufferSwap, TradesContentsAndSurvivesTheOtherBuffer) {
    firstCache->upload();
    secondCache->upload();

    const uint64_t swapCount = SolidBufferStrategy::getSwapCount();
    // Both caches are current, so they trade places and stay valid without an upload: `second` now
    // has the store that reads "first".
    first->swap(*second);
    EXPECT_NE(SolidBufferStrategy::getSwapCount(), swapCount);
    EXPECT_EQ(second->getCache(), firstCache);
    EXPECT_TRUE(firstCache->isValid() && secondCache->isValid());
    EXPECT_EQ(firstCache->store, "first");

    // `first` holds `secondCache` since the swap, so its end detaches that one and leaves
    // `firstCache` with `second`.
    first.reset();
    EXPECT_EQ(secondCache->detachCount, 1);
    EXPECT_EQ(firstCache->detachCount, 0);
    write(*second, "newer");
    second->invalidate();
    firstCache->upload();
    EXPECT_EQ(firstCache->store, "newer");
}

TEST_F(BufferSwap, UploadsBothBuffersWhenOneWasOutOfDate) {
    firstCache->upload();
    // `secondCache` has uploaded nothing, so there is no finished content to trade. The caches
    // still change buffers, but both must upload again: `firstCache` gets the bytes of `second`,
    // and `secondCache` those of `first`.
    first->swap(*second);
    firstCache->upload();
    secondCache->upload();
    EXPECT_EQ(firstCache->store, "other");
    EXPECT_EQ(secondCache->store, "first");

    const auto uncached = makeBytes("third");
    // `second` hands `firstCache` over and gets nothing back, as `uncached` had no cache to trade.
    uncached->swap(*second);
    EXPECT_FALSE(second->getCache());
    firstCache->upload();
    EXPECT_EQ(firstCache->store, "third");
}

TEST_F(BufferSwap, DetachesCachesThatCannotFollow) {
    const SmartPtr<FakeCache> rigid(new FakeCache);
    second->setCache(rigid);
    firstCache->upload();
    rigid->validate();
    // `rigid` does not follow, so it is detached and `first` is left without a cache. `firstCache`
    // still moves to `second` and has to upload its bytes, although it was valid before.
    first->swap(*second);
    EXPECT_EQ(rigid->detachCount, 1);
    EXPECT_FALSE(first->getCache());
    firstCache->upload();
    EXPECT_EQ(firstCache->store, "other");
}

TEST(CompositeVertexBuffer, InterleavesItsInputs) {
    const SmartPtr<VertexBufferHolder> positions(
        new VertexBufferHolder(2, BufferDataType::Float, BufferUsage::StaticDraw));
    positions->setVertexCount(4);
    for (int i = 0; i < 8; ++i)
        static_cast<float*>(positions->getBuffer())[i] = static_cast<float>(i);
    const SmartPtr<VertexBufferHolder> empty(
        new VertexBufferHolder(0, BufferDataType::Float, BufferUsage::StaticDraw));
    const SmartPtr<VertexBufferHolder> colors(
        new VertexBufferHolder(4, BufferDataType::UnsignedByte, BufferUsage::StaticDraw));
    colors->setVertexCount(2);
    std::memcpy(colors->getBuffer(), "RGBArgba", 8);

    // A vertex takes 2 * 4 + 0 + 4 = 12 bytes, with the parts at offsets 0, 8 and 8. The longest
    // input has 4 vertices, which makes 48 bytes in all.
    const auto builder = CompositeVertexBufferBuilder::create(
        {{"positions", positions}, {"empty", empty}, {"colors", colors}}, BufferUsage::DynamicDraw);
    EXPECT_THROW(static_cast<void>(builder->getBuffer(builder->getBuffersCount())), std::out_of_range);
    EXPECT_EQ(builder->getBufferName(2), "colors");
    const auto part = builder->getBuffer(2);
    EXPECT_EQ(part->getOffset(), 8u);
    EXPECT_EQ(builder->getBuffer(1)->getOffset(), 8u);
    EXPECT_EQ(part->getStride(), 12u);

    const SmartPtr<CompositeVertexBuffer> composite = part->getCompositeBuffer();
    EXPECT_EQ(composite->getUsageType(), BufferUsage::DynamicDraw);
    ASSERT_EQ(composite->getBufferSize(), 48u);
    const auto* const bytes = static_cast<const char*>(composite->getBuffer());
    const float* const source = static_cast<const float*>(positions->getBuffer());
    // `colors` has 2 vertices, so the composite's other 2 get zero bytes for their colour.
    const std::string colorsByVertex[] = {"RGBA", "rgba", std::string(4, '\0'), std::string(4, '\0')};
    for (std::size_t vertex = 0; vertex < 4; ++vertex) {
        EXPECT_EQ(std::memcmp(bytes + vertex * 12, source + vertex * 2, 8), 0) << vertex;
        EXPECT_EQ(std::string(bytes + vertex * 12 + 8, 4), colorsByVertex[vertex]) << vertex;
    }
}

TEST(CompositeVertexBuffer, RefusesInputsThatItCannotHold) {
    constexpr std::size_t half =
        std::numeric_limits<std::size_t>::max() / 2 + 1; // twice that wraps to nothing
    const SmartPtr<VertexBufferHolder> wide(
        new VertexBufferHolder(half, BufferDataType::Byte, BufferUsage::StaticDraw));
    // With a 64-bit `size_t` the widths 2^63, 2^63 and 1 wrap to a sum of 1, which would pass for
    // a usable stride. `wide` has no vertices and so needs no storage.
    const std::vector<CompositeVertexBufferBuilder::Input> wrapping{
        {"a", wide}, {"b", wide}, {"c", makeBytes("data")}};
    EXPECT_THROW(static_cast<void>(CompositeVertexBufferBuilder::create(wrapping, 0)), std::length_error);
    EXPECT_THROW(static_cast<void>(CompositeVertexBufferBuilder::create({{"a", {}}}, 0)),
                 Runtime::NullPointerException);
    EXPECT_EQ(CompositeVertexBufferBuilder::create({}, 0)->getCompositeVertexBuffer()->getBuffer(), nullptr);
}

// One thread resizes, invalidates and swaps while the other uploads. 2001 swaps are an odd number,
// so each cache ends at the buffer it did not start with: `firstCache` reads "other", and
// `secondCache` has the size of `first`, 2000 % 300 = 200 bytes.
TEST(BufferThreads, ApplicationResizesAndSwapsWhatIsUploaded) {
    const auto first = makeBytes("first");
    const auto second = makeBytes("other");
    const auto firstCache = attachCache(*first);
    const auto secondCache = attachCache(*second);
    std::atomic<bool> done = false;
    std::thread application([&] {
        for (std::size_t i = 0; i < 2001; ++i) {
            first->setVertexCount(i % 300);
            first->invalidate(i % 7);
            second->invalidate();
            first->swap(*second);
        }
        // What both caches had uploaded just before the last swap was traded with them.
        first->invalidate();
        second->invalidate();
        done = true;
    });
    while (!done) {
        firstCache->upload();
        secondCache->upload();
    }
    // After the join nothing changes any more, so one last upload of each cache gives a fixed
    // result.
    application.join();
    firstCache->upload();
    secondCache->upload();
    EXPECT_EQ(firstCache->store, "other");
    EXPECT_EQ(secondCache->store.size(), first->getBufferSize());
}

} // namespace
} // namespace Mirath::EngineModel
