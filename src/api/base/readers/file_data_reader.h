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

    // -1 without one.
    static int getDescriptor(JNIEnv* env, jobject source);

    int descriptor = -1; // the Java object's
};

} // namespace Qenx
