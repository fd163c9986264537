/*
 * Finds, makes and unwraps the Java proxies that carry a native address in a long field. A new
 * proxy receives the address of a heap cell with a handle in it, and the cell passes to Java only
 * once the proxy exists. Reading goes the other way, from the field back to a pointer, after a
 * check of the proxy's class.
 */
#include "jni/java_proxies.h"

#include "jni/java_lookup.h"

#include <memory>

namespace Qenx::JavaWrapper {

using namespace Mirath::Runtime;

namespace {

constinit JavaClass proxyClass("com/corvane/android/sdk/zel/base/QEProxy");
constinit JavaField addressField(proxyClass, "swigCPtr", "J");

// A thread that the VM does not know has nobody to hand a proxy to.
JNIEnv* getEnvIfAttached() {
    // GetEnv does not attach the thread: for an unknown one it answers with an error, and the
    // result is null.
    void* env = nullptr;
    JavaVM* const machine = JavaMachine::getJavaVM();
    return machine != nullptr && machine->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK ? static_cast<JNIEnv*>(env)
                                                                                  : nullptr;
}

} // namespace

jobject getJavaObject(const void* address) {
    return address != nullptr ? JavaMachine::getObjectRegistry()->getObject(address) : nullptr;
}

jobject createJavaObject(const char* className, Handle* cell) {
    JNIEnv* const env = getEnvIfAttached();
    // Neither the class nor the constructor may be looked up while an exception is pending.
    if (env == nullptr || env->ExceptionCheck())
        return nullptr;
    const JavaLocalRef<jclass> type(JavaMachine::findClass(className, env));
    if (!type)
        return nullptr;
    const jmethodID constructor = env->GetMethodID(type.get(), "<init>", "(JZ)V");
    if (constructor == nullptr)
        return nullptr;
    // The two arguments match the signature (JZ)V: the address, and a flag by which the proxy owns
    // the cell.
    return env->NewObject(type.get(), constructor, reinterpret_cast<jlong>(cell), JNI_TRUE);
}

jobject createJavaObject(const char* className, const Handle& handle) {
    auto cell = std::make_unique<Handle>(handle);
    const jobject proxy = createJavaObject(className, cell.get());
    // Ownership moves only after success. If the proxy is null or the call throws, the unique_ptr
    // still deletes the cell and its copy of the handle.
    if (proxy != nullptr)
        static_cast<void>(cell.release());
    return proxy;
}

void* getProxyAddress(JNIEnv* env, jobject proxy, JavaClass& type, const char* refusal) {
    // The field id fits only objects of the proxy class, so the field is read after the class
    // test. Another class gives 0, just as a cleared field does, and both end in the same refusal.
    const jlong address = type.isInstance(env, proxy) ? env->GetLongField(proxy, addressField.get(env)) : 0;
    requireNotNull(env, address != 0, refusal);
    return reinterpret_cast<void*>(address);
}

} // namespace Qenx::JavaWrapper
