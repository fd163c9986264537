/*
 * Finds Java classes and caches each as one global reference that threads share without a lock.
 */
#include "jni/java_lookup.h"

namespace Qenx::JavaWrapper {

using namespace Mirath::Runtime;

JavaLocalRef<jclass> JavaClass::find(JNIEnv* env, const char* name) {
    if (JavaLocalRef<jclass> type{env->FindClass(name)})
        return type;
    env->ExceptionClear();
    return checkedRef<jclass>(env, JavaMachine::findClass(name, env));
}

jclass JavaClass::get(JNIEnv* env) {
    if (const jclass known = found)
        return known;
    auto global = JavaGlobalRef<jclass>::create(env, find(env, name).get());
    if (!global)
        throw std::bad_alloc();
    jclass ofOtherThread = nullptr;
    // If another thread stored its reference first, that one is returned and ours is deleted with
    // its owner.
    return found.compare_exchange_strong(ofOtherThread, global.get()) ? global.release() : ofOtherThread;
}

} // namespace Qenx::JavaWrapper
