/*
 * Reads an Android asset through the native asset API. One init opens the asset by name and owns
 * it; the other borrows the asset inside a Java stream and keeps that stream instead. Reading and
 * seeking both go through getAsset, which hides the difference and gives null once the source is
 * closed. Either init first closes what the reader had before, so a reader can be used again.
 */
#include "api/base/readers/asset_data_reader.h"

#include "api/base/upcall_scope.h"

#include <android/asset_manager.h>
#include <android/asset_manager_jni.h>
#include <cstdio>
#include <utility>

namespace Qenx {

long long AssetDataReader::init(jobject assetManager, const std::string& name) {
    restart();
    const UpcallScope upcall;
    AAssetManager* const manager =
        assetManager != nullptr ? AAssetManager_fromJava(upcall.getEnv(), assetManager) : nullptr;
    if (manager == nullptr)
        throw DataReaderFailure("Can't load asset manager");
    openedAsset = AAssetManager_open(manager, name.c_str(), AASSET_MODE_UNKNOWN);
    if (openedAsset == nullptr)
        throw DataReaderFailure("Can't open asset");
    return length = AAsset_getLength(openedAsset);
}

long long AssetDataReader::init(jobject assetStream) {
    restart();
    if (assetStream != nullptr) {
        const UpcallScope upcall;
        // Taken before anything that can fail, so that closing the reader also closes the stream
        // after a failed init.
        javaSource = Mirath::Runtime::JavaGlobalRef<>::create(upcall.getEnv(), assetStream);
        // The type of the field depends on the platform version, and JNI finds a field only by its
        // exact type. The flag remembers which getter fits.
        assetField = findField(upcall.getEnv(), assetStream, "mAsset", "J");
        isAssetFieldLong = assetField != nullptr;
        if (!isAssetFieldLong)
            assetField = findField(upcall.getEnv(), assetStream, "mAsset", "I");
    }
    AAsset* const asset = getAsset();
    if (asset == nullptr)
        throw DataReaderFailure("Can't get asset descriptor mAsset");
    // Calls seekSource directly: restart has already set the position to 0, so seek(0) would see
    // no change and do nothing.
    seekSource(0); // Java may have read from it
    return length = AAsset_getLength(asset);
}

void AssetDataReader::close() {
    // The pointer is cleared as the asset is closed, so a second close does nothing.
    if (openedAsset != nullptr)
        AAsset_close(std::exchange(openedAsset, nullptr));
    closeJavaSource();
}

AAsset* AssetDataReader::getAsset() {
    if (!javaSource || assetField == nullptr)
        return openedAsset;
    // Asked each time: an application that closes its stream early frees the asset.
    const UpcallScope upcall;
    JNIEnv* const env = upcall.getEnv();
    // The pointer returned refers to this reader's own member, so it must not go to AAsset_close.
    // The stream's asset is closed by closing the stream.
    assetOfStream =
        reinterpret_cast<void*>(isAssetFieldLong ? env->GetLongField(javaSource.get(), assetField)
                                                 : env->GetIntField(javaSource.get(), assetField));
    return assetOfStream != nullptr ? reinterpret_cast<AAsset*>(&assetOfStream) : nullptr;
}

int AssetDataReader::readSource(int size, void* buffer) {
    AAsset* const asset = getAsset();
    // A closed asset and a failed read both end as a negative count and share one exception; 0 is
    // the normal end.
    const int count = asset != nullptr ? AAsset_read(asset, buffer, size) : -1;
    if (count < 0)
        throw DataReaderFailure("Asset reading error");
    return count;
}

void AssetDataReader::seekSource(long long newPosition) {
    AAsset* const asset = getAsset();
    if (asset == nullptr || AAsset_seek(asset, newPosition, SEEK_SET) < 0)
        throw DataReaderFailure("Asset seek error");
}

} // namespace Qenx
