// The application lets go of what it no longer shows on any thread, while the renderer draws the rest.

#include "platform/gles/call_capture.h"
#include "renderer/tests/living_scene.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <thread>

using namespace zel_testing;

TEST(SceneReleaseThreads, disturbsNoFrame) {
    chooseGlLibrary(GlLibrary::Recording);
    platform::GlCallCapture capture;
    LivingScene scene(1, {"", false, 1});
    for (int frame = 0; frame < 40; ++frame) {
        const std::jthread thread([former = scene.replaceContent()]() mutable { former.clear(); });
        scene.draw();
    }
    scene.draw();

    std::size_t deletionCount = 0;
    for (const platform::GlCall& call : capture.take()) {
        if (!std::string_view(call.name).starts_with("glDelete"))
            continue;
        ++deletionCount;
        EXPECT_EQ(call.thread, std::this_thread::get_id()) << call.name;
    }
    EXPECT_GT(deletionCount, 500U);
}
