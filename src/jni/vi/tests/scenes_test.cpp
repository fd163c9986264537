// Data readers and scene import. The tests are in Scenes.java, which gets its scene file from here.

#include "testing/engine/scene_file.h"
#include "testing/java_vm.h"

#include <gtest/gtest.h>

namespace {

jbyteArray wholeScene(JNIEnv* env, jclass) {
    const auto file = zel_testing::scene_file::wholeScene();
    const jbyteArray bytes = env->NewByteArray(jsize(file.size()));
    env->SetByteArrayRegion(bytes, 0, jsize(file.size()), reinterpret_cast<const jbyte*>(file.data()));
    return bytes;
}

void runWithScene(const char* method) {
    const zel_testing::JavaVm java;
    JNIEnv* const env = java.env();
    const JNINativeMethod native{const_cast<char*>("wholeScene"), const_cast<char*>("()[B"),
                                 reinterpret_cast<void*>(&wholeScene)};
    const jclass tests = env->FindClass("Scenes");
    ASSERT_EQ(java.takeException(), "");
    ASSERT_EQ(env->RegisterNatives(tests, &native, 1), JNI_OK);
    env->DeleteLocalRef(tests);
    java.runWhole("Scenes", method);
}

} // namespace

#define SCENE_TEST(method)                                                                                   \
    TEST(Scenes, method) {                                                                                   \
        runWithScene(#method);                                                                               \
    }

SCENE_TEST(giveTheSameEventsThroughEveryReader)
SCENE_TEST(passOverWhatTheListenerDeclines)
SCENE_TEST(failAloudOnlyWithoutAListener)
SCENE_TEST(surviveCallBacksThatThrowOrDelete)
SCENE_TEST(surviveReadersThatThrow)
SCENE_TEST(dropWhatAListenerDoesNotOverride)
SCENE_TEST(haveExportsThatReachTheOverrides)
SCENE_TEST(becomeLayersThatAreDrawnAndHit)
