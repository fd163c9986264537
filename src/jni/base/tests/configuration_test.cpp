/*
 * Runs Java's settings before and after the graphics library is loaded, in that order, and checks
 * that systrace is enabled in the engine.
 */
#include "core/logging/logging.h"
#include "renderer/context/gles_library.h"
#include "testing/java_vm.h"

#include <gtest/gtest.h>

ZEL_JAVA_TEST(Configuration, Settings, versionIsTold)

TEST(Configuration, SettingsReachTheEngine) {
    const zel_testing::JavaVm vm;
    vm.run("Settings", "beforeLoading");
    EXPECT_TRUE(Mirath::Logging::Logging::isSystraceEnabled());
    Mirath::GraphicsEngine::loadLibrary();
    vm.run("Settings", "afterLoading");
}
