// The natives of QEConfiguration itself, which answer without QEJNI.

#include "jni/java_text.h"
#include "zel_version.h"

extern "C" {

// The virtual machine finds this native by its name, built from package, class and method, so
// renaming one of those in Java means renaming it here too.
JNIEXPORT jint JNICALL Java_com_corvane_android_sdk_zel_base_QEConfiguration_getJniVersion(JNIEnv*, jclass) {
    return Qenx::Version::jniInterface;
}

JNIEXPORT jstring JNICALL Java_com_corvane_android_sdk_zel_base_QEConfiguration_getVersionString(JNIEnv* env,
                                                                                                 jclass) {
    return Qenx::JavaWrapper::createString(env, Qenx::Version::banner);
}
}
