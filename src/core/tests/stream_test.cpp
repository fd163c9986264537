#include "core/system/stream.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

namespace Mirath::System {

namespace {

// Delivers at most three bytes at a time, as a stream over a slow source does.
class ShortReads : public Stream {
public:
    explicit ShortReads(size_t size) : Stream(ReadWrite), bytes(size) {
        std::iota(bytes.begin(), bytes.end(), 0);
    }
    using Stream::read;
    using Stream::write;
    unsigned getCapabilities() const override { return 10; }
    unsigned getPosition() const override { return 0; }
    uint64_t getLength() const override { return bytes.getSize(); }
    uint64_t read(uint64_t position, uint64_t length, void* buffer, bool* endOfStream) override {
        const uint64_t left = getLength() - std::min(position, getLength());
        *endOfStream = reportsEnd && length > left;
        const uint64_t count = std::min<uint64_t>({3, length, left});
        bytes.read(buffer, position, count);
        return count;
    }
    uint64_t write(uint64_t position, uint64_t length, const void* buffer) override {
        bytes.write(buffer, length, position);
        return length;
    }

    Data bytes;
    bool reportsEnd = true;
};

} // namespace

TEST(Stream, ReadExactlyCollectsShortReads) {
    ShortReads stream(10);
    Data target(10, 0xEE);
    ASSERT_TRUE(readExactly(stream, 2, 8, target.getPointer(1)));
    EXPECT_EQ(std::vector(target.begin(), target.end()),
              (std::vector<unsigned char>{0xEE, 2, 3, 4, 5, 6, 7, 8, 9, 0xEE}));
    EXPECT_TRUE(readExactly(stream, 10, 0, nullptr));
    EXPECT_FALSE(readExactly(stream, 3, 8, target.getPointer()));
    // Some sources never report their end: no byte must then be enough.
    stream.reportsEnd = false;
    EXPECT_FALSE(readExactly(stream, 3, 8, target.getPointer()));
}

TEST(Stream, NeverLeavesTheBuffer) {
    ShortReads stream(10);
    Data data(4);
    bool end = false;
    const auto read = [&](uint64_t length, size_t offset) {
        return refusalOf([&] { stream.read(0, length, data, offset, &end); });
    };
    const auto write = [&](uint64_t length, size_t offset) {
        return refusalOf([&] { stream.write(0, length, data, offset); });
    };
    EXPECT_EQ(read(3, 1), "nothing was thrown");
    EXPECT_EQ(read(0, 4), "nothing was thrown");
    EXPECT_EQ(read(4, 1), "can not read, data buffer is too small");
    EXPECT_EQ(read(UINT64_MAX, 2), "can not read, data buffer is too small") << "the sum wraps to 1";
    EXPECT_EQ(write(3, 1), "nothing was thrown");
    EXPECT_EQ(write(0, 9), "can not write, length is 0");
    EXPECT_EQ(write(UINT64_MAX, 2), "can not write, data buffer is too small");
}

TEST(Stream, ModesHaveNames) {
    for (const char* name : {"Read", "Write", "ReadWrite"})
        EXPECT_EQ(Stream::modeToString(Stream::stringToMode(name)), name);
    EXPECT_EQ(refusalOf([] { (void)Stream::stringToMode("read"); }),
              "Can not convert string to the stream mode, string - read");
    EXPECT_EQ(refusalOf([] { (void)Stream::modeToString(0); }),
              "Can not convert value of stream mode to string, value - 0");
}

} // namespace Mirath::System
