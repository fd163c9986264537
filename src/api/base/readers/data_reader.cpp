/*
 * Hands out the engine's stream over a reader and closes readers on behalf of destructors. A weak
 * reference remembers the stream without keeping it alive.
 */
#include "api/base/readers/data_reader.h"

#include "api/base/log_failure.h"
#include "api/base/readers/data_reader_impl.h"
#include "api/base/upcall_scope.h"

#include <utility>

namespace Qenx {

using Mirath::System::SmartPtr;
using Mirath::System::Stream;

SmartPtr<Stream> DataReader::getStream(bool ownsReader) {
    // While a stream lives, it is returned as it is and `ownsReader` has no effect.
    if (SmartPtr<Stream> existing = stream.lock())
        return existing;
    // Where an earlier stream has left the reader, nobody knows.
    const auto position = std::exchange(hadStream, true) ? std::nullopt : std::optional<std::uint64_t>(0);
    // Without a known position, the new stream seeks before its first read.
    const SmartPtr<Stream> fresh(new DataReaderImpl(*this, ownsReader, position));
    stream = fresh;
    return fresh;
}

SmartPtr<Stream> DataReader::getStream(DataReader* reader, bool ownsReader) {
    return reader != nullptr ? reader->getStream(ownsReader) : nullptr;
}

void DataReader::closeAndLogFailure() noexcept {
    ExportScope keptFromCaller;
    logFailureOf("DataReader::close", [this] { close(); });
    keptFromCaller.logKept();
}

} // namespace Qenx
