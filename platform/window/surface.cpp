// android.view.Surface on the native side. The Java object makes its window when native code first asks for
// it, and its native methods are registered then: before that there is nothing for them to do.

#include <android/native_window_jni.h>

#include "platform/window/native_window.h"

namespace {

ANativeWindow* windowOf(jlong handle) {
    return reinterpret_cast<ANativeWindow*>(handle);
}

void JNICALL resizeWindow(JNIEnv*, jclass, jlong window, jint width, jint height) {
    windowOf(window)->setSize(width, height);
}

void JNICALL releaseWindow(JNIEnv*, jclass, jlong window) {
    windowOf(window)->release();
}

void registerMethods(JNIEnv* env, jclass type) {
    char resizeName[] = "resizeWindow", resizeSignature[] = "(JII)V";
    char releaseName[] = "releaseWindow", releaseSignature[] = "(J)V";
    const JNINativeMethod methods[] = {
        {resizeName, resizeSignature, reinterpret_cast<void*>(&resizeWindow)},
        {releaseName, releaseSignature, reinterpret_cast<void*>(&releaseWindow)},
    };
    env->RegisterNatives(type, methods, 2);
}

// The caller holds the surface's monitor.
ANativeWindow* findOrCreate(JNIEnv* env, jobject surface, jclass type) {
    const jfieldID window = env->GetFieldID(type, "window", "J");
    if (const jlong existing = env->GetLongField(surface, window))
        return windowOf(existing);
    if (env->GetBooleanField(surface, env->GetFieldID(type, "released", "Z")))
        return nullptr;
    registerMethods(env, type);
    ANativeWindow* created =
        ANativeWindow::create(env->GetIntField(surface, env->GetFieldID(type, "width", "I")),
                              env->GetIntField(surface, env->GetFieldID(type, "height", "I")));
    env->SetLongField(surface, window, reinterpret_cast<jlong>(created));
    return created;
}

} // namespace

extern "C" ZEL_PLATFORM_EXPORT ANativeWindow* ANativeWindow_fromSurface(JNIEnv* env, jobject surface) {
    const jclass type = env->FindClass("android/view/Surface");
    if (!surface || !type || env->MonitorEnter(surface) != JNI_OK)
        return nullptr;
    ANativeWindow* window = findOrCreate(env, surface, type);
    if (window)
        window->acquire();
    env->MonitorExit(surface);
    env->DeleteLocalRef(type);
    return window;
}
