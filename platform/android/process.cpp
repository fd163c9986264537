// What every process of the platform finds set up before its own code runs. This library is the one that the
// engine always links, so loading it prepares the process.

#include <cstdlib>
#include <dlfcn.h>
#include <filesystem>

namespace platform {

namespace {

void prepareProcess();

std::filesystem::path ownFile() {
    Dl_info info{};
    dladdr(reinterpret_cast<void*>(&prepareProcess), &info);
    return std::filesystem::absolute(info.dli_fname);
}

[[gnu::constructor]] void prepareProcess() {
    const std::filesystem::path own = ownFile();
    const std::filesystem::path libraries = own.parent_path();
    const std::filesystem::path root = libraries.parent_path();
    setenv("ANDROID_ROOT", root.c_str(), 0);
    setenv("ANDROID_DATA", (root.parent_path() / "data").c_str(), 0);

    // A Java VM loads the engine, and this library with it, out of sight of the process's symbol look-up,
    // where the engine searches for what the platform's processes always have: these functions, the
    // graphic buffers and the text libraries.
    dlopen(own.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_GLOBAL);
    for (const char* name : {"libui.so", "libskia.so", "libharfbuzz_ng.so", "libicuuc.so"})
        dlopen((libraries / name).c_str(), RTLD_LAZY | RTLD_GLOBAL);
}

} // namespace

} // namespace platform
