/*
 * Runs the listed effects on one stage and measures what they use up: heap allocations of a step,
 * GL calls of a running frame, and GL objects left once an effect is over. The GL calls go through
 * the fixture's capture, from which a test takes them in portions. Whatever was recorded before
 * the measured stretch has to be taken out first, or it is counted too.
 */
#include "platform/gles/call_capture.h"
#include "testing/engine/allocation_count.h"
#include "testing/gl_library.h"
#include "ui/transitions/effects/curve_transition.h"
#include "ui/transitions/tests/transition_stage.h"

#include <set>

namespace Mirath::UIEngine {

namespace {

class TransitionCost : public testing::Test {
protected:
    zel_testing::RecordingLibrary library;
    platform::GlCallCapture capture;
    TransitionStage stage;
};

TEST_F(TransitionCost, ASecondStepAllocatesNothing) {
    if (!zel_testing::countsAllocations)
        GTEST_SKIP() << "allocations are not counted in this build";
    TransitionProgramPropertyStorage programs;
    for (const auto& [name, create] : effects) {
        const SmartPtr<Transition> effect = create(1, Duration::fromSeconds(1));
        effect->setProgramStorage(&programs);
        effect->start(stage.layer->getVisualLayer().get(), {});
        effect->update(Duration::fromMilliseconds(400));
        // Read after the first step, which may still allocate. From 400 ms to 800 ms the number
        // must stand still.
        const std::size_t before = zel_testing::getAllocationCount();
        effect->update(Duration::fromMilliseconds(800));
        EXPECT_EQ(zel_testing::getAllocationCount(), before) << name;
    }
}

TEST_F(TransitionCost, ARunningFrameMakesNothingOnTheGpu) {
    const std::set<std::string> withMeshes{"CurtainTransition", "Cube2Transition", "CurveTransition",
                                           "ThroughTransition"};
    for (const auto& [name, create] : effects) {
        stage.play(name, 1);
        (void)capture.take();
        (void)stage.drawAt(0.4F);
        std::map<std::string, int> calls;
        for (const platform::GlCall& call : capture.take())
            ++calls[call.name];
        EXPECT_GT(calls["glDrawElements"], 0) << name;
        for (const char* const making :
             {"glGenTextures", "glTexImage2D", "glGenFramebuffers", "glGenBuffers", "glLinkProgram"})
            EXPECT_EQ(calls[making], 0) << name << " " << making;
        // This holds both ways: the four named effects must write vertex data in this frame, and
        // the others must not.
        EXPECT_EQ(calls["glBufferData"] + calls["glBufferSubData"] > 0, withMeshes.contains(name)) << name;
    }
}

TEST_F(TransitionCost, NothingStaysOnTheGpuAfterwards) {
    std::map<std::string, int> alive;
    const auto runAndCount = [&](CreateEffect create) {
        EXPECT_TRUE(stage.runToEnd(create(1, Duration::fromMilliseconds(2))));
        stage.surface->requestRedraw();
        stage.waitUntilDrawn();
        for (const platform::GlCall& call : capture.take()) {
            for (const std::string kind : {"Textures", "Framebuffers", "Renderbuffers", "Buffers"}) {
                // The first argument is the number of names that the call makes or deletes, so
                // `glGenTextures(3, ...)` adds 3.
                if (call.is("glGen" + kind) || call.is("glDelete" + kind))
                    alive[kind] += (call.is("glGen" + kind) ? 1 : -1) * int(call.arguments[0].number);
            }
        }
    };
    // The baseline also takes in what setting up the stage has made. A kind enters the map with
    // its first call, so the size of 4 proves that all four kinds were seen and that the last
    // comparison is not empty.
    runAndCount(&CurveTransition::create);
    const std::map<std::string, int> afterFirst = alive;
    ASSERT_EQ(afterFirst.size(), 4U);
    for (int run = 1; run < 20; ++run)
        runAndCount(std::next(effects.begin(), run % effects.size())->second);
    EXPECT_EQ(alive, afterFirst);
}

} // namespace

} // namespace Mirath::UIEngine
