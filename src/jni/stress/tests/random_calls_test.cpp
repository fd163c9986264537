// Every public call of the Java packages, with any arguments; see RandomCalls.java.

#include "testing/engine/scene_file.h"
#include "testing/engine/system_fonts.h"
#include "testing/java_vm.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

// The files that the calls may open.
fs::path makeAssets() {
    const fs::path folder = fs::temp_directory_path() / ("zel_assets_" + std::to_string(getpid()));
    fs::copy(ZEL_TEXTURE_FOLDER, folder);
    fs::copy(zel_testing::getFontPath("Sans"), folder / "font.ttf");
    const std::vector<uint8_t> scene = zel_testing::scene_file::wholeScene();
    std::ofstream(folder / "whole.scene", std::ios::binary)
        .write(reinterpret_cast<const char*>(scene.data()), std::streamsize(scene.size()));
    return folder;
}

} // namespace

extern "C" JNIEXPORT void Java_Watchdog_endProcess(JNIEnv*, jclass) {
    _exit(1);
}

TEST(RandomCalls, returnOrThrow) {
    const fs::path assets = makeAssets();
    setenv("ZEL_ASSETS", assets.c_str(), 1);
    setenv("JAVA_TOOL_OPTIONS", "-XX:TieredStopAtLevel=1 -XX:+UseSerialGC", 1); // it runs the Java compiler
    zel_testing::JavaVm().runWhole("RandomCalls", "returnOrThrow");
    fs::remove_all(assets);
}
