// A frame in which nothing changed costs nothing but its draw calls, whatever the scene has been through.

#include "platform/gles/call_capture.h"
#include "renderer/tests/living_scene.h"
#include "testing/engine/allocation_count.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <set>

using namespace zel_testing;
using platform::GlCall;

namespace {

// What a frame may call: the rest uploads, looks up, makes or deletes something.
bool isForDrawing(std::string_view name) {
    // Matched as beginnings of names: "glUniform" admits glUniform4fv, whereas
    // glGetUniformLocation, glBufferData and glGenTextures match none and count as extra work.
    static constexpr std::string_view prefixes[] = {"glBind",
                                                    "glUniform",
                                                    "glDraw",
                                                    "glClear",
                                                    "glUseProgram",
                                                    "glActiveTexture",
                                                    "glEnable",
                                                    "glDisable",
                                                    "glVertexAttrib",
                                                    "glViewport",
                                                    "glScissor",
                                                    "glBlend",
                                                    "glColorMask",
                                                    "glStencil",
                                                    "glDepthMask",
                                                    "glCullFace",
                                                    "glFrontFace",
                                                    "glLineWidth",
                                                    "glBeginTransformFeedback",
                                                    "glEndTransformFeedback"};
    return std::ranges::any_of(prefixes,
                               [name](std::string_view prefix) { return name.starts_with(prefix); });
}

// Until every buffer of the window shows the last change, and what that took is deleted.
void settle(LivingScene& scene) {
    // The first frames after a change may still upload or delete, which the tests must not
    // measure.
    for (int frame = 0; frame < 5; ++frame)
        scene.draw();
}

} // namespace

TEST(IdleFrame, onlyDraws) {
    // The seed comes from the test program's flag, so a failing run can be repeated.
    const auto seed = unsigned(GTEST_FLAG_GET(random_seed));
    chooseGlLibrary(GlLibrary::Recording);
    for (const bool drawsWhole : {false, true}) {
        // A buffer age of 1 says that the buffer still holds the previous frame; drawsWhole turns
        // partial updates off.
        LivingScene scene(seed, {"", drawsWhole, 1});
        std::set<std::string> others;
        std::size_t drawCount = 0;
        for (int i = 0; i < 100; ++i) {
            scene.liveOn();
            settle(scene);
            // The capture starts after settling, so it sees one frame in which nothing changed.
            platform::GlCallCapture capture;
            scene.draw();
            for (const GlCall& call : capture.take()) {
                drawCount += std::string_view(call.name).starts_with("glDraw") ? 1 : 0;
                if (!isForDrawing(call.name))
                    others.insert(call.name);
            }
        }
        // Comparing with an empty set prints the names of unwanted calls. The draw count keeps the
        // test from passing with frames that draw nothing.
        EXPECT_EQ(others, std::set<std::string>());
        EXPECT_GT(drawCount, 100U);
    }
}

TEST(IdleFrame, allocatesNothing) {
    if (!countsAllocations)
        GTEST_SKIP();
    const auto seed = unsigned(GTEST_FLAG_GET(random_seed));
    for (const bool drawsWhole : {false, true}) {
        LivingScene scene(seed, {"", drawsWhole, 1});
        for (int i = 0; i < 100; ++i) {
            scene.liveOn();
            settle(scene);
            // The driver compiles what it needs in the first of them.
            std::size_t least = countAllocations([&] { scene.draw(); });
            // Up to three more frames, ending with the first that allocates nothing; the variable
            // holds the latest count. An allocation that recurs in each frame still fails.
            for (int repetition = 0; least != 0 && repetition < 3; ++repetition)
                least = countAllocations([&] { scene.draw(); });
            ASSERT_EQ(least, 0U) << "seed " << seed << scene.describe();
        }
    }
}

TEST(AnimatedFrame, allocatesNothing) {
    if (!countsAllocations)
        GTEST_SKIP();
    QuadScene scene;
    scene.render.partialUpdateEnabled = true;
    const SmartPtr<Quad> quad = scene.addQuad(red, 0, 0, 10, 10);
    std::size_t allocations = 0;
    // Each round overwrites the count, so the last frame is the one that matters; those before it
    // may allocate while memory grows to its lasting size.
    for (uint8_t frame = 0; frame < 10; ++frame)
        allocations = countAllocations([&] {
            // The changes themselves are counted along with the draw, so they may not allocate
            // either.
            quad->setColor({frame, 0, 0, 255});
            quad->place(frame, 0, 10, 10);
            scene.draw();
        });
    EXPECT_EQ(allocations, 0U);
}
