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

// The width and the height, then the colours as 0xAARRGGBB, the top row first. Null before the first frame.
jintArray JNICALL readWindow(JNIEnv* env, jclass, jlong window) {
    const platform::WindowFrame frame = windowOf(window)->lastFrame();
    if (frame.number == 0)
        return nullptr;
    std::vector<jint> values{frame.width, frame.height};
    for (size_t i = 0; i < frame.rgba.size(); i += 4) {
        const uint8_t* pixel = &frame.rgba[i];
        values.push_back(pixel[3] << 24 | pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }
    const auto count = static_cast<jsize>(values.size());
    const jintArray array = env->NewIntArray(count);
    if (array)
        env->SetIntArrayRegion(array, 0, count, values.data());
    return array;
}

void registerMethods(JNIEnv* env, jclass type) {
    char resizeName[] = "resizeWindow", resizeSignature[] = "(JII)V";
    char releaseName[] = "releaseWindow", releaseSignature[] = "(J)V";
    char readName[] = "readWindow", readSignature[] = "(J)[I";
    const JNINativeMethod methods[] = {
        {resizeName, resizeSignature, reinterpret_cast<void*>(&resizeWindow)},
        {releaseName, releaseSignature, reinterpret_cast<void*>(&releaseWindow)},
        {readName, readSignature, reinterpret_cast<void*>(&readWindow)},
    };
    env->RegisterNatives(type, methods, 3);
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
