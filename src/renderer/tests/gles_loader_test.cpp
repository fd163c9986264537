/*
 * Checks the functions that forward to a loaded OpenGL ES library, and the choice of that library.
 * One list of functions is expanded twice: into declarations, and into a test call for each entry
 * that compares name, arguments and result with what the capture saw. The other tests load
 * libraries that are absent, have no GL functions or have a certain version, and look at return
 * values, version and messages.
 */
#include "renderer/gl_loader/gles_loader.h"

#include "core/system/platform_path.h"
#include "platform/gles/call_capture.h"
#include "platform/log/log_capture.h"
#include "renderer/context/gles_library.h"
#include "renderer/gl_loader/gl.h"
#include "testing/engine/refusal.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>
#include <utility>

using namespace Mirath::GraphicsEngine;
using Mirath::System::getPlatformPath;
using Mirath::System::refusalOf;
using platform::GlArgument;
using platform::GlCall;
using platform::GlCallCapture;
using zel_testing::GlLibrary;

extern "C" {
#define GLES_FUNCTION(result, name, parameters, arguments) GL_APICALL result GL_APIENTRY name parameters;
#include "renderer/gl_loader/gles_functions.inc"
#undef GLES_FUNCTION
}

namespace {

constexpr std::uint64_t answer = 93;

// Each argument tells its position.
template <typename Value>
Value makeArgument(std::size_t position) {
    // Distinct values reveal swapped or dropped arguments: the third is 3, or 0x3000 if it is a
    // pointer.
    if constexpr (std::is_pointer_v<Value>)
        return reinterpret_cast<Value>(0x1000 * (position + 1));
    else
        return static_cast<Value>(position + 1);
}

template <typename Result, typename... Parameters>
void expectForwarded(GlCallCapture& capture, const char* name, Result (*function)(Parameters...)) {
    // Builds the tuple from the function's own parameter types, so one helper fits the different
    // signatures.
    const auto arguments = [&]<std::size_t... positions>(std::index_sequence<positions...>) {
        return std::tuple<Parameters...>{makeArgument<Parameters>(positions)...};
    }
    (std::index_sequence_for<Parameters...>());

    // The cast covers results that are pointers or narrow integers; 93 fits into a single byte.
    if constexpr (std::is_void_v<Result>)
        std::apply(function, arguments);
    else
        EXPECT_EQ(std::apply(function, arguments), (Result)answer) << name;

    const std::vector<GlCall> calls = capture.take();
    ASSERT_EQ(calls.size(), 1U) << name;
    EXPECT_STREQ(calls[0].name, name);
    const std::vector<GlArgument> expected = std::apply(
        [](auto... values) { return std::vector<GlArgument>{GlArgument::from(values)...}; }, arguments);
    EXPECT_TRUE(std::ranges::equal(
        calls[0].arguments, expected,
        [](const GlArgument& a, const GlArgument& b) { return a.number == b.number && a.bits == b.bits; }))
        << name;
}

// The process as it was before its first context.
void startOver() {
    // A strategy is refused while a library is loaded, so it is reset last.
    unloadGLESLibrary();
    setLoadedVersion(GLESNotLoaded);
    setLoadStrategy(GLESLoadAutomatic);
}

} // namespace

TEST(GLESLoader, forwardsEveryFunctionWithItsArgumentsAndResult) {
    startOver();
    chooseGlLibrary(GlLibrary::Recording);
    loadLibrary();
    GlCallCapture capture;
    capture.answerAll(answer);
    int count = 0;
#define GLES_FUNCTION(result, name, parameters, arguments)                                                   \
    expectForwarded(capture, #name, &name);                                                                  \
    ++count;
#include "renderer/gl_loader/gles_functions.inc"
#undef GLES_FUNCTION
    // Guards against entries that vanish from the list, which the expansion alone would not
    // notice.
    EXPECT_EQ(count, 674);
}

TEST(GLESLoader, doesNothingForFunctionsThatTheLibraryLacks) {
    startOver();
    EXPECT_EQ(loadGLESLibrary("/no/such/library.so"), 1);
    EXPECT_FALSE(isGLESLibraryLoaded());
    EXPECT_EQ(glCreateProgram(), 0U);

    // This library loads but has none of the GL functions: calls then give 0 or null, or do
    // nothing. From here on a wrong path returns 0 too, since a library is in place.
    EXPECT_EQ(loadGLESLibrary(getPlatformPath("/system/lib64/liblog.so").c_str()), 0);
    EXPECT_EQ(loadGLESLibrary("/no/such/library.so"), 0); // one is loaded
    EXPECT_EQ(glGetString(GL_VERSION), nullptr);
    glClear(GL_COLOR_BUFFER_BIT);
}

TEST(GLESLibrary, isOfVersionThreeWhereThereIsOne) {
    startOver();
    const platform::LogCapture log;
    loadLibrary();
    // The second call finds the library loaded and must not log the message again.
    loadLibrary();
    EXPECT_EQ(getLoadedVersion(), GLESVersion3);
    const platform::LogRecord expected{
        3, "Core", "glproxy: loaded OpenGL ES shared library version: 3 (/system/lib64/libGLESv3.so)"};
    EXPECT_EQ(std::ranges::count(log.records(), expected), 1);
    EXPECT_EQ(refusalOf([] { setLoadStrategy(GLESLoadVersion2); }),
              "Can not change load strategy when Open GL ES library is already loaded");
    EXPECT_EQ(getLoadStrategy(), GLESLoadAutomatic);
}

TEST(GLESLibrary, isOfVersionTwoWhenAskedForOrAlone) {
    startOver();
    setLoadStrategy(GLESLoadVersion2);
    loadLibrary();
    EXPECT_EQ(getLoadedVersion(), GLESVersion2);

    startOver();
    chooseGlLibrary(GlLibrary::VersionTwo);
    setLoadStrategy(GLESLoadVersion3);
    EXPECT_EQ(refusalOf(loadLibrary), "Failed to load OpenGL ES library");
    EXPECT_EQ(getLoadedVersion(), GLESNotLoaded);
    // The failure left no library loaded, so the strategy may change without starting over, and
    // the automatic one settles for version 2.
    setLoadStrategy(GLESLoadAutomatic);
    loadLibrary();
    EXPECT_EQ(getLoadedVersion(), GLESVersion2);
}
