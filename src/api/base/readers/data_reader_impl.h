#pragma once

// The engine's stream over a DataReader. Every call of a reader may be a call into Java, so small reads are
// served from a window that is read ahead. Made by `DataReader::getStream`; one thread at a time.

#include "api/base/readers/data_reader.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

namespace Qenx {

class DataReaderImpl : public Mirath::System::Stream {
public:
    DataReaderImpl(DataReader& reader, bool ownsReader, std::optional<std::uint64_t> readerPosition);
    ~DataReaderImpl() override;

    unsigned getCapabilities() const override { return 10; }
    unsigned getPosition() const override { return 0; }
    std::uint64_t getLength() const override;
    std::uint64_t read(std::uint64_t position, std::uint64_t length, void* buffer,
                       bool* endOfStream) override;
    std::uint64_t write(std::uint64_t position, std::uint64_t length, const void* buffer) override;

private:
    static constexpr std::size_t windowSize = 8192;

    // These deliver what one step gives, which is nothing only at the end of the source.
    std::size_t readSome(std::uint64_t position, std::span<std::byte> destination);
    std::size_t copyFromWindow(std::uint64_t position, std::span<std::byte> destination) const;
    std::size_t fetch(std::uint64_t position, std::span<std::byte> destination);
    // False for a position beyond the end.
    bool moveReaderTo(std::uint64_t position);

    template <typename Function>
    void callReader(Function function);

    AdapterOf<DataReader>& link; // held
    const bool ownsReader;
    std::optional<std::uint64_t> readerPosition; // unknown after a call that failed
    std::uint64_t windowStart = 0;
    std::size_t windowLength = 0;
    std::array<std::byte, windowSize> window{};
};

} // namespace Qenx
