/*
 * Turns the engine's reads at arbitrary positions into sequential reads and seeks of a DataReader.
 * A read loops over readSome, which serves small pieces from the window and fetches large ones
 * straight into the caller's buffer. Each fetch first moves the reader if it stands elsewhere. The
 * link to the reader is checked on every call, as the reader may end before the stream.
 */
#include "api/base/readers/data_reader_impl.h"

#include "api/base/base.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace Qenx {

namespace {

constexpr std::size_t largestRequest = std::size_t{1} << 30; // Java counts in signed 32 bits
constexpr auto readerIsGone = "Object of DataReader class is NULL";

} // namespace

DataReaderImpl::DataReaderImpl(DataReader& reader, bool ownsReader,
                               std::optional<std::uint64_t> readerPosition)
    : Stream(Read),
      link(reader.getAdapter<AdapterOf<DataReader>>(reader)),
      ownsReader(ownsReader),
      readerPosition(readerPosition) {
    link.hold();
}

DataReaderImpl::~DataReaderImpl() {
    // The order matters: close needs the reader, and destroying it needs the link, which may go
    // away once dropped.
    link.call([](DataReader& reader) { reader.closeAndLogFailure(); });
    if (ownsReader)
        link.call([](DataReader& reader) { destroy(&reader); });
    link.drop();
}

template <typename Function>
void DataReaderImpl::callReader(Function function) {
    if (!link.call(function))
        throw DataReaderFailure(readerIsGone);
}

std::uint64_t DataReaderImpl::getLength() const {
    long long size = 0;
    if (!link.call([&](DataReader& reader) { size = reader.getSize(); }))
        throw DataReaderFailure("Can't get length");
    return static_cast<std::uint64_t>(std::max(size, 0LL));
}

std::uint64_t DataReaderImpl::read(std::uint64_t position, std::uint64_t length, void* buffer,
                                   bool* endOfStream) {
    // Checked up front because bytes still in the window would otherwise be served without
    // noticing that the reader has ended.
    if (link.isOrphan())
        throw DataReaderFailure(readerIsGone);
    const std::span destination(static_cast<std::byte*>(buffer), length);
    std::uint64_t done = 0;
    // A reader may deliver less than asked, so only a step that gives nothing counts as the end.
    // With bytes 0 to 8191 in the window, 400 bytes from 8000 take two steps: 192 from the window,
    // then 208 after refilling it at 8192.
    while (done < length) {
        const std::size_t count = readSome(position + done, destination.subspan(done));
        if (count == 0)
            break;
        done += count;
    }
    if (endOfStream != nullptr)
        *endOfStream = done != length;
    return done;
}

std::uint64_t DataReaderImpl::write(std::uint64_t, std::uint64_t, const void*) {
    throw DataReaderFailure("Can't write, input stream is not writeable");
}

std::size_t DataReaderImpl::readSome(std::uint64_t position, std::span<std::byte> destination) {
    if (const std::size_t count = copyFromWindow(position, destination))
        return count;
    if (destination.size() > windowSize) {
        // Of 20000 bytes, 16384 go directly to the destination; if all arrive, the last 3616 come
        // through the window in the next step, which reads ahead for whatever follows.
        const std::size_t wholeWindows = destination.size() / windowSize * windowSize;
        return fetch(position, destination.first(std::min(wholeWindows, largestRequest)));
    }
    windowLength = 0; // a fetch that fails may have written to it
    windowStart = position;
    windowLength = fetch(position, window);
    return copyFromWindow(position, destination);
}

std::size_t DataReaderImpl::copyFromWindow(std::uint64_t position, std::span<std::byte> destination) const {
    // The first test keeps the unsigned subtraction from wrapping round.
    if (position < windowStart || position - windowStart >= windowLength)
        return 0;
    const std::size_t offset = position - windowStart;
    const std::size_t count = std::min(destination.size(), windowLength - offset);
    std::memcpy(destination.data(), window.data() + offset, count);
    return count;
}

std::size_t DataReaderImpl::fetch(std::uint64_t position, std::span<std::byte> destination) {
    if (!moveReaderTo(position))
        return 0;
    // Fits an int, as a request is either one window or at most 2^30 bytes.
    const int size = static_cast<int>(destination.size());
    int count = 0;
    // Forgotten before the call and set again after it, so if the reader throws, the next fetch
    // seeks instead of trusting an old position.
    readerPosition.reset();
    // The clamp turns a negative count into 0, the end, and keeps a count above the request from
    // reaching past the buffer.
    callReader(
        [&](DataReader& reader) { count = std::clamp(reader.read(size, destination.data()), 0, size); });
    readerPosition = position + count;
    return count;
}

bool DataReaderImpl::moveReaderTo(std::uint64_t position) {
    if (readerPosition == position)
        return true;
    // To an asset, a seek beyond its end is an error. A reader that does not know its size gets the chance.
    long long size = 0;
    callReader([&](DataReader& reader) { size = reader.getSize(); });
    // A negative size means unknown, and the limit is then the largest long long, so the cast in
    // the seek below cannot overflow. A position equal to the size passes, and the read then finds
    // the end.
    if (position > static_cast<std::uint64_t>(size < 0 ? std::numeric_limits<long long>::max() : size))
        return false;
    readerPosition.reset();
    callReader([&](DataReader& reader) { reader.seek(static_cast<long long>(position)); });
    readerPosition = position;
    return true;
}

} // namespace Qenx
