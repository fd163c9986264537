#pragma once

// A source of bytes that the application supplies, and the engine's stream over it. The application owns the
// reader; one thread at a time uses it, that of the load.

#include "api/base/adapter.h"
#include "core/system/smart_ptr.h"
#include "core/system/stream.h"

#include <ios>
#include <string>

namespace Qenx {

class DataReader : public AdapterOwner {
public:
    virtual ~DataReader() = default;

    virtual long long getSize() = 0;
    // Copies up to `size` bytes and moves on by as many; 0 or less at the end.
    virtual int read(unsigned size, void* buffer) = 0;
    virtual void seek(long long position) = 0;
    virtual void close() = 0;

    // The reader's one stream, which keeps its Java object alive and closes it at its own end. With
    // `ownsReader` a new stream deletes it too. If the reader ends first, the stream's reads fail.
    [[nodiscard]] Mirath::System::SmartPtr<Mirath::System::Stream> getStream(bool ownsReader);
    // Empty for a null reader.
    [[nodiscard]] static Mirath::System::SmartPtr<Mirath::System::Stream> getStream(DataReader* reader,
                                                                                    bool ownsReader);

    // For destructors: whatever `close` throws, natively or in Java, goes to the log.
    void closeAndLogFailure() noexcept;

private:
    Mirath::System::WeakPtr<Mirath::System::Stream> stream;
    bool hadStream = false;
};

// What readers and their streams throw. Its base class would add words of its own to the text.
class DataReaderFailure : public std::ios_base::failure {
public:
    explicit DataReaderFailure(const std::string& text) : failure(text), text(text) {}

    const char* what() const noexcept override { return text.c_str(); }

private:
    std::string text;
};

} // namespace Qenx
