/*
 * Checks that a Java Surface gives native code one window, which follows its size, and none after
 * release(). Each successful ANativeWindow_fromSurface adds a reference that needs its own
 * ANativeWindow_release, even when the pointer is the same.
 */
#include <android/native_window_jni.h>
#include <gtest/gtest.h>

#include "platform/window/native_window.h"
#include "testing/java_vm.h"

TEST(Surface, IsOneWindowForNativeCodeUntilReleased) {
    const zel_testing::JavaVm java;
    JNIEnv* env = java.env();
    const jclass type = env->FindClass("android/view/Surface");
    const jobject surface = env->NewObject(type, env->GetMethodID(type, "<init>", "(II)V"), 30, 20);
    ASSERT_EQ(java.takeException(), "");

    ANativeWindow* window = ANativeWindow_fromSurface(env, surface);
    ASSERT_TRUE(window);
    EXPECT_EQ(ANativeWindow_getWidth(window), 30);
    env->CallVoidMethod(surface, env->GetMethodID(type, "setSize", "(II)V"), 50, 40);
    ASSERT_EQ(java.takeException(), "");
    EXPECT_EQ(ANativeWindow_getHeight(window), 40);
    ANativeWindow* again = ANativeWindow_fromSurface(env, surface);
    EXPECT_EQ(again, window);
    ANativeWindow_release(again);

    env->CallVoidMethod(surface, env->GetMethodID(type, "release", "()V"));
    ASSERT_EQ(java.takeException(), "");
    EXPECT_FALSE(ANativeWindow_fromSurface(env, surface));
    // The first reference is still held, so the window outlives its Surface and keeps the last
    // width.
    EXPECT_EQ(ANativeWindow_getWidth(window), 50);
    ANativeWindow_release(window);
}
