// The native methods of testing.Screen.

#include "platform/log/log_capture.h"
#include "platform/window/native_window.h"
#include "testing/picture.h"

#include <android/native_window_jni.h>
#include <jni.h>

namespace {

using zel_testing::Picture;

// The height follows from the length: 12 colours at width 4 make 3 rows. The width must not be
// zero, and colours after the last whole row are dropped.
Picture toPicture(JNIEnv* env, int width, jintArray array) {
    std::vector<jint> colors(std::size_t(env->GetArrayLength(array)));
    env->GetIntArrayRegion(array, 0, jsize(colors.size()), colors.data());
    Picture picture(width, int(colors.size()) / width);
    for (int i = 0; i < width * picture.height; ++i) {
        // Java packs alpha into the top byte: 0x80FF0000 becomes red 255, green 0, blue 0 and
        // alpha 128.
        const jint argb = colors[std::size_t(i)];
        picture.set(i % width, i / width,
                    {uint8_t(argb >> 16), uint8_t(argb >> 8), uint8_t(argb), uint8_t(argb >> 24)});
    }
    return picture;
}

} // namespace

extern "C" {

JNIEXPORT jintArray Java_testing_Screen_readWindow(JNIEnv* env, jclass, jobject surface) {
    ANativeWindow* const window = ANativeWindow_fromSurface(env, surface);
    const std::vector<uint8_t> rgba = window->lastFrame().rgba;
    // Gives back the reference that ANativeWindow_fromSurface took; the pixels were copied before.
    window->release();
    // The reverse of toPicture's unpacking: bytes 255, 0, 0, 128 become 0x80FF0000.
    std::vector<jint> colors;
    for (std::size_t i = 0; i < rgba.size(); i += 4)
        colors.push_back(rgba[i + 3] << 24 | rgba[i] << 16 | rgba[i + 1] << 8 | rgba[i + 2]);
    const jintArray array = env->NewIntArray(jsize(colors.size()));
    env->SetIntArrayRegion(array, 0, jsize(colors.size()), colors.data());
    return array;
}

JNIEXPORT jstring Java_testing_Screen_logOf(JNIEnv* env, jclass, jobject action) {
    // Made before the action runs, so that it is there for the action's records.
    const platform::LogCapture capture;
    env->CallVoidMethod(action, env->GetMethodID(env->GetObjectClass(action), "run", "()V"));
    // The exception stays pending, and Java throws it when this method returns.
    if (env->ExceptionCheck())
        return nullptr;
    std::string lines;
    for (const platform::LogRecord& record : capture.records())
        lines += record.text + '\n';
    return env->NewStringUTF(lines.c_str());
}

JNIEXPORT jstring Java_testing_Screen_compare(JNIEnv* env, jclass, jint width, jintArray expected,
                                              jintArray actual, jint tolerance) {
    const auto same = samePicture(toPicture(env, width, expected), toPicture(env, width, actual), tolerance);
    // Null tells Java that the pictures agree within the tolerance; otherwise it gets the
    // description of the difference.
    return same ? nullptr : env->NewStringUTF(same.message());
}

// It does not search Java's heap for addresses.
JNIEXPORT void Java_testing_Screen_showToLeakSanitizer(JNIEnv*, jclass, jlong address) {
    // Static memory is searched, and volatile keeps the compiler from dropping a store that
    // nothing reads.
    [[maybe_unused]] static volatile jlong shown;
    shown = address;
}

} // extern "C"
