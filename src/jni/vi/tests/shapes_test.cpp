// Filters, geometry generators, the frame-rate indicator and typefaces, from Java.

#include "platform/gles/call_capture.h"
#include "testing/gl_library.h"
#include "testing/java_vm.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <string>

ZEL_JAVA_TEST(Filters, Filters, areDrawnClonedAndAnimated)
ZEL_JAVA_TEST(Filters, Filters, keepTheirPassesAndProperties)

ZEL_JAVA_TEST(Generators, Generators, clipWithAShapeFromJava)
ZEL_JAVA_TEST(Generators, Generators, keepTheLastShapeWhenTheyGiveNoOther)
ZEL_JAVA_TEST(Generators, Generators, hearOfTheWeightsOfPoses)
ZEL_JAVA_TEST(Generators, Generators, mayEndTheirLayersInAHitTest)
ZEL_JAVA_TEST(Generators, Generators, comeFromTheFactory)
ZEL_JAVA_TEST(Generators, Generators, growTheirCornersAndBorders)
ZEL_JAVA_TEST(Generators, Generators, bendByWeightsAndKnots)
ZEL_JAVA_TEST(Generators, Generators, morphTextsInALoadedFont)
ZEL_JAVA_TEST(Generators, Generators, fillAnImageLayerWithALabel)
ZEL_JAVA_TEST(Generators, Generators, refuseBadInput)
ZEL_JAVA_TEST(GeneratorThreads, Generators, liveAsLongAsTheirLayersHaveThem)
ZEL_JAVA_TEST(GeneratorThreads, Generators, keepAResultForEachThreadThatDraws)

ZEL_JAVA_TEST(IndicatorThreads, Indicators, paintAnOverlay)
ZEL_JAVA_TEST(IndicatorThreads, Indicators, serveTwoSurfaces)
ZEL_JAVA_TEST(IndicatorThreads, Indicators, hearOfFramesWhileTheyAreInstalled)

ZEL_JAVA_TEST(Typefaces, Typefaces, areSharedUntilTheyAreReset)

extern "C" JNIEXPORT jstring Java_Indicators_listMakingCalls(JNIEnv* env, jclass, jobject action) {
    platform::GlCallCapture capture;
    env->CallVoidMethod(action, env->GetMethodID(env->GetObjectClass(action), "run", "()V"));
    if (env->ExceptionCheck())
        return nullptr;
    std::string names;
    for (const platform::GlCall& call : capture.take()) {
        const std::string name = call.name;
        const bool makes = name.starts_with("glGen") || name.starts_with("glCreate");
        if (makes && names.find(name) == std::string::npos)
            names += name + ' ';
    }
    return env->NewStringUTF(names.c_str());
}

// In a process of its own, which has not opened the plain library yet.
TEST(IndicatorsDeathTest, makeNothingAfterTheirFirstFrame) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto count = [] {
        zel_testing::chooseGlLibrary(zel_testing::GlLibrary::Recording);
        zel_testing::JavaVm().runWhole("Indicators", "makeNothingAfterTheirFirstFrame");
        std::exit(HasFailure() ? 1 : 0);
    };
    EXPECT_EXIT(count(), testing::ExitedWithCode(0), "");
}
