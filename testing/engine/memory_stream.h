#pragma once

// A file in memory. Readers must not ask for bytes beyond its end: a stream of an application may call such a
// read complete.

#include "core/system/stream.h"

#include <algorithm>
#include <cstdint>
#include <gtest/gtest.h>
#include <vector>

namespace Mirath {

class MemoryStream : public System::Stream {
public:
    explicit MemoryStream(std::vector<uint8_t> bytes) : Stream(Read), bytes(std::move(bytes)) {}
    using Stream::read;
    using Stream::write;

    [[nodiscard]] unsigned getCapabilities() const override { return 0; }
    [[nodiscard]] unsigned getPosition() const override { return 0; }
    [[nodiscard]] uint64_t getLength() const override { return bytes.size(); }
    uint64_t read(uint64_t position, uint64_t length, void* buffer, bool* endOfStream) override {
        *endOfStream = false;
        const uint64_t start = std::min<uint64_t>(position, bytes.size());
        EXPECT_LE(length, bytes.size() - start) << "read beyond the end";
        std::copy_n(bytes.begin() + start, std::min(length, bytes.size() - start),
                    static_cast<uint8_t*>(buffer));
        return length;
    }
    uint64_t write(uint64_t, uint64_t, const void*) override { return 0; }

private:
    const std::vector<uint8_t> bytes;
};

} // namespace Mirath
