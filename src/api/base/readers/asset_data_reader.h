#pragma once

// Reads one of the application's assets: opened by name, or the one behind a Java AssetInputStream. Owner and
// thread as for DataReader.

#include "api/base/readers/platform_data_reader.h"

#include <string>

struct AAsset;

namespace Qenx {

class AssetDataReader final : public PlatformDataReader {
public:
    ~AssetDataReader() override { closeAndLogFailure(); }

    // Both answer the length.
    long long init(jobject assetManager, const std::string& name);
    // From here on the stream is the reader's to close, also when this fails.
    long long init(jobject assetStream);
    void close() override;

private:
    int readSource(int size, void* buffer) override;
    void seekSource(long long newPosition) override;

    // Null when closed, be it by this reader or by Java.
    AAsset* getAsset();

    AAsset* openedAsset = nullptr;
    // The platform's AAsset has one member, the pointer that a Java stream keeps: this stands in for one.
    void* assetOfStream = nullptr;
    jfieldID assetField = nullptr;
    bool isAssetFieldLong = true;
};

} // namespace Qenx
