#pragma once

// A source or sink of bytes with random access: what the readers of scenes, textures and fonts consume. Every
// access names its position; there is no cursor to rely on. The implementation says which threads may call.

#include "core/system/data.h"
#include "core/system/non_copyable.h"

#include <cstdint>
#include <string>

namespace Mirath::System {

class Stream : public NonCopyable {
public:
    enum Mode : unsigned { Read = 1, Write = 2, ReadWrite = Read | Write };

    explicit Stream(unsigned mode) : mode(mode) {}
    virtual ~Stream() = default;

    virtual unsigned getCapabilities() const = 0;
    virtual unsigned getPosition() const = 0;
    virtual std::uint64_t getLength() const = 0;
    // Returns how many bytes it copied, and sets `*endOfStream` when the stream ended before `length`.
    virtual std::uint64_t read(std::uint64_t position, std::uint64_t length, void* buffer,
                               bool* endOfStream) = 0;
    virtual std::uint64_t write(std::uint64_t position, std::uint64_t length, const void* buffer) = 0;

    // The same from and to a block of bytes. They throw Exception when the bytes do not lie inside it.
    std::uint64_t read(std::uint64_t position, std::uint64_t length, Data& data, std::size_t dataOffset,
                       bool* endOfStream);
    std::uint64_t write(std::uint64_t position, std::uint64_t length, const Data& data,
                        std::size_t dataOffset);

    [[nodiscard]] unsigned getMode() const { return mode; }
    [[nodiscard]] bool isReadable() const { return mode & Read; }
    [[nodiscard]] bool isWritable() const { return mode & Write; }
    [[nodiscard]] bool hasCapabilities(unsigned mask) const { return (getCapabilities() & mask) == mask; }

    // "Read", "Write" and "ReadWrite". Both throw Exception for anything else.
    [[nodiscard]] static unsigned stringToMode(const std::string& name);
    [[nodiscard]] static std::string modeToString(unsigned mode);

private:
    const unsigned mode;
};

// Reads until `destination` holds `count` bytes. False when the stream ends before that.
[[nodiscard]] bool readExactly(Stream& stream, std::uint64_t position, std::uint64_t count,
                               void* destination);

} // namespace Mirath::System
