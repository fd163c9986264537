/*
 * Starts and stops the engine in nested scopes, over two lives and on a second thread, and checks
 * what each step leaves behind. An inner startup must leave the outer one's set-up alone when it
 * ends. The second threads are temporary jthreads, which join at the end of their statement, so
 * the engine or stage outlives them.
 */
#include "ui/frame/tests/stage.h"

#include "core/logging/logging.h"
#include "ui/frame/startup/startup_counter.h"

namespace Mirath::UIEngine {

TEST(Startup, TheFirstStartSetsUpAndTheLastShutdownTakesDown) {
    const auto makeSurface = [] { LayersSurface({8, 8}, true, 2, 0); };
    const auto countAppenders = [] {
        return Logging::Logging::getInstance().getRootModule().getAppenders().size();
    };
    // The second round shows that the engine can start again after a full shutdown.
    for (int life = 0; life < 2; ++life) {
        {
            const zel_testing::StartedEngine first;
            {
                const zel_testing::StartedEngine second;
                EXPECT_EQ(StartupCounter::getInstance().getCount(), 2U);
            }
            EXPECT_EQ(countAppenders(), 1U);
            EXPECT_NO_THROW(makeSurface());
        }
        EXPECT_EQ(countAppenders(), 0U);
        EXPECT_EQ(refusalOf(makeSurface), "Render is not initialized");
    }
    // The loop has brought the count back to zero, so one more shutdown must be refused.
    EXPECT_EQ(refusalOf([] { VIEngineStartupAndroid().shutdown(); }),
              "Error: Decrement of StartupCounter called on 0 value!");
}

TEST(Startup, LaterContextsLeaveNoReferencesBehind) {
    const zel_testing::StartedEngine first;
    JNIEnv* const env = first.vm.env();
    // Static, since the replacements below become plain function pointers and their lambdas can
    // capture nothing.
    static const auto* const original = env->functions;
    static int references = 0;
    auto counting = *original;
    counting.NewWeakGlobalRef = [](JNIEnv* env, jobject object) {
        ++references;
        return original->NewWeakGlobalRef(env, object);
    };
    counting.DeleteWeakGlobalRef = [](JNIEnv* env, jweak reference) {
        --references;
        original->DeleteWeakGlobalRef(env, reference);
    };
    env->functions = &counting;
    { const zel_testing::StartedEngine second; }
    // Put back before counting goes out of scope, as env would otherwise keep pointing at a dead
    // local.
    env->functions = original;
    EXPECT_EQ(references, 0);
}

TEST(Startup, AnotherThreadGetsARendererButNoTimers) {
    const zel_testing::StartedEngine engine;
    std::jthread([&] {
        VIEngineStartupAndroid startup;
        startup.startup(engine.provider);
        for (const bool separateRenderThread : {false, true})
            EXPECT_THROW(LayersSurface({8, 8}, separateRenderThread, 2, 0), Exception);
        startup.shutdown();
    });
}

TEST(Startup, LayersBelongToTheThreadOfTheirSurface) {
    Stage stage;
    const auto tile = stage.addTile({0, 0, 8, 8}, red);
    stage.waitUntilDrawn();
    std::jthread([&] {
        EXPECT_EQ(refusalOf([&] { tile->setOpacity(0); }),
                  "GlueLogic::invalidateGlueWidget: call not from UI thread!!!");
    });
}

} // namespace Mirath::UIEngine
