#pragma once

// Reads the file behind any Java object that has `getFD()` and `close()`, such as a FileInputStream. Owner
// and thread as for DataReader.

#include "api/base/readers/platform_data_reader.h"

namespace Qenx {

class FileDataReader final : public PlatformDataReader {
public:
    ~FileDataReader() override { closeAndLogFailure(); }

    // From here on the source is the reader's to close, also when this fails.
    void init(jobject source);
    void close() override;

private:
    int readSource(int size, void* buffer) override;
    void seekSource(long long newPosition) override;

    void findDescriptor(JNIEnv* env);
    // -1 without one. Asked each time: the next file gets the number of one that the application has closed.
    [[nodiscard]] int getDescriptor() const;

    Mirath::Runtime::JavaGlobalRef<> descriptor; // a java.io.FileDescriptor
    jfieldID number = nullptr;
};

} // namespace Qenx
