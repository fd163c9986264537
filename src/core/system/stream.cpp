/*
 * Turns a block of bytes and an offset into the raw pointer that the implementation's own read and
 * write take, after checking that the range lies inside the block. The same file translates stream
 * modes to names and back through one shared table, and gathers a full count from a stream that
 * may deliver its bytes in parts.
 */
#include "core/system/stream.h"

#include "core/system/exception.h"

#include <array>

namespace Mirath::System {

namespace {

struct ModeName {
    unsigned mode;
    const char* name;
};
constexpr std::array<ModeName, 3> modeNames{
    {{Stream::Read, "Read"}, {Stream::Write, "Write"}, {Stream::ReadWrite, "ReadWrite"}}};

// Subtracting after the first test cannot wrap, while offset + length could for a huge length.
// With 10 bytes and offset 4, length 6 passes and 7 does not; offset 10 passes only with length 0.
bool holds(const Data& data, std::size_t offset, std::uint64_t length) {
    return offset <= data.getSize() && length <= data.getSize() - offset;
}

} // namespace

std::uint64_t Stream::read(std::uint64_t position, std::uint64_t length, Data& data, std::size_t dataOffset,
                           bool* endOfStream) {
    if (!holds(data, dataOffset, length))
        throw Exception("can not read, data buffer is too small");
    return read(position, length, data.getPointer(dataOffset), endOfStream);
}

std::uint64_t Stream::write(std::uint64_t position, std::uint64_t length, const Data& data,
                            std::size_t dataOffset) {
    // Only writing refuses a length of 0; an empty read goes on to the implementation.
    if (length == 0)
        throw Exception("can not write, length is 0");
    if (!holds(data, dataOffset, length))
        throw Exception("can not write, data buffer is too small");
    return write(position, length, data.getPointer(dataOffset));
}

// The comparison is exact, so "read" in lower case throws.
unsigned Stream::stringToMode(const std::string& name) {
    for (const ModeName& entry : modeNames)
        if (name == entry.name)
            return entry.mode;
    throw Exception("Can not convert string to the stream mode, string - " + name);
}

std::string Stream::modeToString(unsigned mode) {
    for (const ModeName& entry : modeNames)
        if (mode == entry.mode)
            return entry.name;
    throw Exception("Can not convert value of stream mode to string, value - " + std::to_string(mode));
}

// If 10 bytes are wanted and the first read brings 4, the next one asks for 6 at position + 4. A
// count of 0 succeeds without touching the stream. After false, the destination may already hold
// the first part.
bool readExactly(Stream& stream, std::uint64_t position, std::uint64_t count, void* destination) {
    auto* target = static_cast<unsigned char*>(destination);
    while (count > 0) {
        bool endOfStream = false;
        const std::uint64_t done = stream.read(position, count, target, &endOfStream);
        // Tested before the end flag, so a read that delivers the last wanted byte succeeds even
        // if it also reports the end.
        if (done >= count)
            return true;
        // A read of 0 bytes without the end flag also stops here, since the loop would otherwise
        // repeat the same request forever.
        if (endOfStream || done == 0)
            return false;
        position += done;
        target += done;
        count -= done;
    }
    return true;
}

} // namespace Mirath::System
