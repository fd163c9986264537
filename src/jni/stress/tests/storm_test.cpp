// The collector storm and the surfaces that follow each other, see Storm.java and Successors.java, and the
// counts that they compare.

#include "platform/gles/call_capture.h"
#include "testing/gl_library.h"
#include "testing/java_vm.h"

#include <atomic>
#include <cstdlib>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <mutex>
#include <unordered_set>

// The linker's: where this program's code, which holds the engine, begins and ends.
extern "C" const char __executable_start[], etext[];

namespace {

// The blocks that this program has allocated with new, as against the VM and the driver.
class EngineBlocks {
public:
    static void begin() { blocks = new std::unordered_set<void*>; }
    static void add(void* block) {
        change([&] { blocks.load()->insert(block); });
    }
    static void remove(void* block) {
        change([&] { blocks.load()->erase(block); });
    }
    static std::size_t count() {
        const std::lock_guard lock(mutex);
        return blocks.load()->size();
    }

private:
    template <typename Change>
    static void change(Change action) {
        if (!blocks || std::exchange(inside, true))
            return;
        const std::lock_guard lock(mutex);
        action();
        inside = false;
    }

    static inline std::atomic<std::unordered_set<void*>*> blocks = nullptr;
    static inline std::mutex mutex;
    static inline thread_local bool inside = false; // the set allocates too
};

// The sanitizer's or the standard library's, whose checks stay in force.
template <typename Function>
Function* findReplaced(const char* symbol) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, symbol));
}

long changeOfNames(const platform::GlCall& call) {
    const std::string_view name = call.name;
    if (call.is("glCreateProgram") || call.is("glCreateShader"))
        return 1;
    if (call.is("glDeleteProgram") || call.is("glDeleteShader"))
        return -1;
    if (name.starts_with("glGen") && !call.is("glGenerateMipmap"))
        return long(call.arguments[0].number);
    return name.starts_with("glDelete") && name.ends_with('s') ? -long(call.arguments[0].number) : 0;
}

platform::GlCallCapture* capture = nullptr;

[[noreturn]] void count(const char* javaClass, const char* method) {
    setenv("JAVA_TOOL_OPTIONS", "-Xmx32m -XX:+UseSerialGC -XX:TieredStopAtLevel=1", 1);
    zel_testing::chooseGlLibrary(zel_testing::GlLibrary::Recording);
    capture = new platform::GlCallCapture;
    EngineBlocks::begin();
    zel_testing::JavaVm().runWhole(javaClass, method);
    std::exit(testing::Test::HasFailure() ? 1 : 0);
}

} // namespace

[[gnu::noinline]] void* operator new(std::size_t size) {
    static const auto replaced = findReplaced<void*(std::size_t)>("_Znwm");
    void* const block = replaced(size);
    const auto* const caller = static_cast<const char*>(__builtin_return_address(0));
    if (std::less_equal<>()(__executable_start, caller) && std::less<>()(caller, etext))
        EngineBlocks::add(block);
    return block;
}

void operator delete(void* block) noexcept {
    static const auto replaced = findReplaced<void(void*)>("_ZdlPv");
    EngineBlocks::remove(block);
    replaced(block);
}

void operator delete(void* block, std::size_t size) noexcept {
    static const auto replaced = findReplaced<void(void*, std::size_t)>("_ZdlPvm");
    EngineBlocks::remove(block);
    replaced(block, size);
}

extern "C" {

JNIEXPORT jlong Java_Storm_countEngineBlocks(JNIEnv*, jclass) {
    return jlong(EngineBlocks::count());
}

JNIEXPORT jlong Java_Storm_countGlNames(JNIEnv*, jclass) {
    static long names = 0;
    for (const platform::GlCall& call : capture->take())
        names += changeOfNames(call);
    return names;
}
}

// In processes of their own, for the heap's size and the recording library.
TEST(StormDeathTest, leavesNothingBehind) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(count("Storm", "leavesNothingBehind"), testing::ExitedWithCode(0), "");
}

TEST(SuccessorsDeathTest, leaveNothingBehind) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(count("Successors", "leaveNothingBehind"), testing::ExitedWithCode(0), "");
}
