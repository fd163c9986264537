// Every way out of a busy process, each in a process of its own; see Exits.java. ZEL_EXITS says how often,
// and then holds each to two seconds, for which a loaded machine cannot vouch.

#include "testing/java_vm.h"
#include "testing/run_settings.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

// Does what the java command does.
[[noreturn]] void live(const char* method, int seed) {
    dup2(STDERR_FILENO, STDOUT_FILENO); // where the VM reports a crash
    setenv("ZEL_SEED", std::to_string(seed).c_str(), 1);
    const zel_testing::JavaVm vm;
    vm.run("Exits", method);
    vm.machine()->DetachCurrentThread();
    vm.machine()->DestroyJavaVM();
    std::exit(testing::Test::HasFailure() ? 1 : 0);
}

struct HasNoComplaint final : testing::MatcherInterface<const std::string&> {
    bool MatchAndExplain(const std::string& output, testing::MatchResultListener*) const override {
        return std::ranges::none_of(
            std::array{"fatal error", "FATAL", "Sanitizer", "runtime error", "WARNING"},
            [&](const char* word) { return output.find(word) != std::string::npos; });
    }
    void DescribeTo(std::ostream* text) const override { *text << "has no crash log and no warning"; }
};

void expectEnd(const char* method, int status) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    setenv("ASAN_OPTIONS", "detect_leaks=0", 1); // these processes end in the middle of their work
    const int first = zel_testing::readSetting("ZEL_SEED", 1);
    for (int seed = first; seed < first + zel_testing::readSetting("ZEL_EXITS", 2); ++seed) {
        EXPECT_EXIT(live(method, seed), testing::ExitedWithCode(status),
                    testing::MakeMatcher(new HasNoComplaint))
            << "ZEL_SEED=" << seed;
    }
    unsetenv("ASAN_OPTIONS");
}

} // namespace

extern "C" JNIEXPORT void Java_Exits_startClock(JNIEnv*, jclass) {
    alarm(std::getenv("ZEL_EXITS") ? 2 : 60);
}

TEST(ExitsDeathTest, returnFromMain) {
    expectEnd("returnFromMain", 0);
}

TEST(ExitsDeathTest, onTheUiThread) {
    expectEnd("exitOnTheUiThread", 7);
}

TEST(ExitsDeathTest, inAListener) {
    expectEnd("exitInAListener", 7);
}

TEST(ExitsDeathTest, inATimingFunction) {
    expectEnd("exitInATimingFunction", 7);
}

TEST(ExitsDeathTest, onAnotherThread) {
    expectEnd("exitOnAnotherThread", 7);
}
