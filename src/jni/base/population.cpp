// What the library's classes ask before they ask for a collection.

#include "core/system/native_memory.h"

#include <jni.h>

extern "C" JNIEXPORT jlong JNICALL
Java_com_corvane_android_sdk_zel_base_Population_getNativeMemory(JNIEnv* /*env*/, jclass /*type*/) {
    return Mirath::System::NativeMemory::getTotal();
}
