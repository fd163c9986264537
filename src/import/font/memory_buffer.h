#pragma once

// The bytes of a file in memory, read from front to back: what the font reader reads. Belongs to one thread.

#include "core/system/non_copyable.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

namespace Mirath::Image {

class MemoryBuffer : private System::NonCopyable {
public:
    MemoryBuffer() = default;
    // Without `copy` the caller keeps the bytes alive.
    MemoryBuffer(const void* bytes, size_t size, bool copy);
    // Not valid when the file cannot be read whole.
    explicit MemoryBuffer(const std::string& path);

    // Copies as many bytes as there are, up to `count`, and answers how many.
    size_t read(void* destination, size_t count);
    // From the start (SEEK_SET), the position (SEEK_CUR) or, with the offset 0 only, the end (SEEK_END). A
    // refused seek leaves the position.
    bool seek(uint64_t offset, int whence);
    [[nodiscard]] uint64_t tell() const { return position; }
    [[nodiscard]] uint64_t size() const { return length; }
    [[nodiscard]] bool eof() const { return position >= length; }
    // Whether there is anything left to read.
    [[nodiscard]] bool good() const { return valid && !eof(); }

private:
    std::unique_ptr<uint8_t[]> owned; // empty for the caller's bytes
    const uint8_t* data = nullptr;
    uint64_t length = 0;
    uint64_t position = 0;
    bool valid = false;
};

} // namespace Mirath::Image
