/*
 * Serves bytes from memory through one read position, whether they belong to the caller or to the
 * buffer itself. The constructors set where the bytes lie and how many there are; reading and
 * seeking then move the position and keep it between 0 and the length. A buffer whose file could
 * not be read stays empty.
 */
#include "import/font/memory_buffer.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>

namespace Mirath::Image {

MemoryBuffer::MemoryBuffer(const void* bytes, size_t size, bool copy)
    : data(static_cast<const uint8_t*>(bytes)), length(size), valid(true) {
    if (!copy)
        return;
    owned = std::make_unique_for_overwrite<uint8_t[]>(size);
    std::copy_n(data, size, owned.get());
    data = owned.get();
}

MemoryBuffer::MemoryBuffer(const std::string& path) {
    std::error_code error;
    const uint64_t size = std::filesystem::file_size(path, error);
    std::ifstream file(path, std::ios::binary);
    if (error || !file)
        return;
    auto bytes = std::make_unique_for_overwrite<uint8_t[]>(size);
    // The file may have shrunk meanwhile.
    if (!file.read(reinterpret_cast<char*>(bytes.get()), std::streamsize(size)))
        return;
    owned = std::move(bytes);
    data = owned.get();
    length = size;
    valid = true;
}

size_t MemoryBuffer::read(void* destination, size_t count) {
    // The position stays within the length, so this cannot wrap. With 10 bytes, position 8 and
    // count 4, 2 bytes are copied.
    const size_t available = std::min<uint64_t>(count, length - position);
    if (available == 0)
        return 0;
    std::memcpy(destination, data + position, available);
    position += available;
    return available;
}

bool MemoryBuffer::seek(uint64_t offset, int whence) {
    switch (whence) {
    case SEEK_SET:
        if (offset > length)
            return false;
        position = offset;
        return true;
    case SEEK_CUR:
        // Compared with what is left, since position + offset could overflow.
        if (offset > length - position)
            return false;
        position += offset;
        return true;
    case SEEK_END:
        if (offset != 0)
            return false;
        position = length;
        return true;
    default:
        return false;
    }
}

} // namespace Mirath::Image
