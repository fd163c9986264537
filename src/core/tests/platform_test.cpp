#include "core/runtime/dynamic_library.h"
#include "core/system/platform_path.h"
#include "core/system/system_properties.h"
#include "platform/android/system_properties.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <dlfcn.h>

namespace Mirath {

using System::makeVersion;

TEST(Platform, PropertiesFallBackToTheirDefault) {
    platform::setSystemProperty("test.long", std::string(91, 'x'));
    platform::setSystemProperty("test.empty", "");
    EXPECT_EQ(System::getSystemProperty("test.long", ""), std::string(91, 'x'));
    EXPECT_EQ(System::getSystemProperty("test.empty", "default"), "default");
    EXPECT_EQ(System::getSystemProperty("test.absent", "default"), "default");
}

// Versions are read once in the life of a process, so each case runs in one of its own.
class PlatformRelease : public testing::Test {
protected:
    template <typename Check>
    static void inNewProcess(const char* release, Check check) {
        EXPECT_EXIT(
            {
                if (release != nullptr)
                    platform::setSystemProperty("ro.build.version.release", release);
                else
                    platform::removeSystemProperty("ro.build.version.release");
                std::_Exit(check() ? 0 : 1);
            },
            testing::ExitedWithCode(0), "")
            << (release != nullptr ? release : "absent");
    }
};

TEST_F(PlatformRelease, BecomesOneNumber) {
    const struct {
        const char* release;
        uint32_t version;
    } cases[] = {
        {"7.1.2", 0x07010002}, {"8.1", makeVersion(8, 1, 0)}, {"10", 0x0A000000}, {nullptr, 0xFFFFFFFF}};
    for (const auto& [release, version] : cases)
        inNewProcess(release, [version = version] { return System::getOSVersion() == version; });
}

TEST_F(PlatformRelease, DecidesHowLibrariesAreOpened) {
    const auto opensByName = [] {
        return Runtime::openSystemLibrary("libabsent.so", RTLD_LAZY) == nullptr &&
               Runtime::openSystemLibrary("libdl.so.2", RTLD_LAZY) != nullptr;
    };
    const auto opensTheProcess = [] {
        void* const process = Runtime::openSystemLibrary("libabsent.so", RTLD_LAZY);
        return process != nullptr && dlsym(process, "__system_property_get") != nullptr;
    };
    for (const char* release : {"6.0.1", "unknown", static_cast<const char*>(nullptr)})
        inNewProcess(release, opensByName);
    for (const char* release : {"7.0", "8", "10"})
        inNewProcess(release, opensTheProcess);
}

TEST(Platform, PathsFollowTheEnvironment) {
    setenv("ANDROID_ROOT", "/elsewhere/system", 1);
    unsetenv("ANDROID_DATA");
    EXPECT_EQ(System::getPlatformPath("/system/fonts/a.ttf"), "/elsewhere/system/fonts/a.ttf");
    EXPECT_EQ(System::getPlatformPath("/system"), "/elsewhere/system");
    EXPECT_EQ(System::getPlatformPath("/systems/a"), "/systems/a");
    EXPECT_EQ(System::getPlatformPath("/data/a"), "/data/a");
}

} // namespace Mirath
