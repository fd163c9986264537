// Assets as the files below a folder, for native code and for android.content.res.AssetManager.

#include <android/asset_manager_jni.h>

#include <algorithm>
#include <climits>
#include <fcntl.h>
#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// The state of one open file, owned by an AAsset or, as a number, by a Java stream until closeFile
// frees it. Reads use this position and not the descriptor's own.
struct OpenFile {
    int descriptor = -1;
    off_t length = 0;
    off_t position = 0;
};

} // namespace

struct AAssetManager {
    fs::path folder;
};

// Its only member is what a Java stream keeps in mAsset: a cell with that value serves as an AAsset.
struct AAsset {
    OpenFile* file;
};

namespace {

std::string getText(JNIEnv* env, jbyteArray utf8) {
    std::string text(env->GetArrayLength(utf8), '\0');
    env->GetByteArrayRegion(utf8, 0, jsize(text.size()), reinterpret_cast<jbyte*>(text.data()));
    return text;
}

// Returns null unless the name leads to a regular file below the folder. A zero byte is refused
// because the system call would take the name to end there.
OpenFile* openFile(const fs::path& folder, const std::string& name) {
    if (name.find('\0') != std::string::npos)
        return nullptr;
    std::error_code error;
    const fs::path root = fs::canonical(folder, error);
    // Resolves links and "..", and an absolute name replaces the root altogether, so the check has
    // to use the result. If this fails the path is empty and counts as outside.
    const fs::path path = fs::canonical(root / name, error);
    // Compares whole path components: a folder "assets2" is not inside of "assets", though the
    // text begins alike.
    const bool isInside =
        std::mismatch(root.begin(), root.end(), path.begin(), path.end()).first == root.end();
    if (root.empty() || !isInside || !fs::is_regular_file(path, error))
        return nullptr;
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    // Seeking to the end yields the length; the descriptor may stay there, as pread takes its own
    // offset.
    return descriptor < 0 ? nullptr : new OpenFile{descriptor, lseek(descriptor, 0, SEEK_END)};
}

void closeFile(OpenFile* file) {
    close(file->descriptor);
    delete file;
}

// One for each folder and for the life of the process: nothing tells native code of a Java manager's end.
AAssetManager* getManagerOf(const std::string& folder) {
    static std::mutex mutex;
    static auto* const managers = new std::map<std::string, AAssetManager>;
    const std::lock_guard lock(mutex);
    // A known folder gives the same manager again. Map entries don't move, so the pointer stays
    // valid when others are added.
    return &managers->try_emplace(folder, AAssetManager{folder}).first->second;
}

} // namespace

// Returns null for anything but a Java AssetManager; its folder field holds the path as bytes.
AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager) {
    const jclass type = env->FindClass("android/content/res/AssetManager");
    AAssetManager* manager = nullptr;
    if (type && assetManager && env->IsInstanceOf(assetManager, type)) {
        const jobject folder = env->GetObjectField(assetManager, env->GetFieldID(type, "folder", "[B"));
        manager = getManagerOf(getText(env, static_cast<jbyteArray>(folder)));
        env->DeleteLocalRef(folder);
    }
    env->DeleteLocalRef(type);
    return manager;
}

AAsset* AAssetManager_open(AAssetManager* manager, const char* name, int /*mode*/) {
    OpenFile* const file = openFile(manager->folder, name);
    return file ? new AAsset{file} : nullptr;
}

off_t AAsset_getLength(AAsset* asset) {
    return asset->file->length;
}

// Returns 0 at the end of the file and -1 on failure, which leaves the position as it was. The
// count is limited because the result is an int.
int AAsset_read(AAsset* asset, void* buffer, size_t count) {
    OpenFile& file = *asset->file;
    const ssize_t done = pread(file.descriptor, buffer, std::min<size_t>(count, INT_MAX), file.position);
    file.position += std::max<ssize_t>(done, 0);
    return static_cast<int>(done);
}

off_t AAsset_seek(AAsset* asset, off_t offset, int whence) {
    OpenFile& file = *asset->file;
    const off_t origin = whence == SEEK_CUR ? file.position : whence == SEEK_END ? file.length : 0;
    // Checks the offset before adding it, so the sum can't overflow. With a length of 100 and a
    // position of 40, SEEK_CUR accepts -40 to 60.
    if (offset < -origin || offset > file.length - origin)
        return -1;
    return file.position = origin + offset;
}

void AAsset_close(AAsset* asset) {
    closeFile(asset->file);
    delete asset;
}

// The VM finds native methods by this name pattern, so the last part must equal the Java method's
// name.
#define ASSET_MANAGER_METHOD(Result, name)                                                                   \
    extern "C" ZEL_PLATFORM_EXPORT Result JNICALL Java_android_content_res_AssetManager_##name

// Java keeps the pointer as a number, 0 if the file could not be opened, and gives it back to
// closeAsset.
ASSET_MANAGER_METHOD(jlong, openAsset)(JNIEnv* env, jclass, jbyteArray folder, jbyteArray name) {
    return reinterpret_cast<jlong>(openFile(getText(env, folder), getText(env, name)));
}

ASSET_MANAGER_METHOD(jint, readAsset)
(JNIEnv* env, jclass, jlong file, jbyteArray bytes, jint offset, jint count) {
    // A temporary wrapper: the position advances in the OpenFile behind it and so survives this
    // call.
    AAsset asset{reinterpret_cast<OpenFile*>(file)};
    std::string buffer(count, '\0');
    const int done = AAsset_read(&asset, buffer.data(), buffer.size());
    if (done > 0)
        env->SetByteArrayRegion(bytes, offset, done, reinterpret_cast<const jbyte*>(buffer.data()));
    return done;
}

ASSET_MANAGER_METHOD(jlong, getRemaining)(JNIEnv*, jclass, jlong address) {
    const OpenFile& file = *reinterpret_cast<OpenFile*>(address);
    return file.length - file.position;
}

ASSET_MANAGER_METHOD(void, closeAsset)(JNIEnv*, jclass, jlong file) {
    closeFile(reinterpret_cast<OpenFile*>(file));
}
