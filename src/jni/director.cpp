/*
 * Ties native directors to their Java peers and carries Java exceptions through the native code
 * that made the upcall. The peer sits behind a strong or a weak reference, chosen on connection
 * and exchanged when ownership changes. After a failed upcall, raisePending takes the Java
 * exception, and DirectorException reads its texts through further Java calls before it travels on
 * as a C++ exception.
 */
#include "jni/director.h"

#include "jni/java_lookup.h"
#include "jni/java_text.h"

#include <algorithm>

namespace Swig {

using namespace Mirath::Runtime;
using namespace Qenx::JavaWrapper;

namespace {

constinit JavaClass classClass("java/lang/Class");
constinit JavaClass throwableClass("java/lang/Throwable");
constinit JavaMethod getName(classClass, "getName", "()Ljava/lang/String;");
constinit JavaMethod getMessage(throwableClass, "getMessage", "()Ljava/lang/String;");

// Leaves `text` as it is when the method answers null or throws in its turn.
void askForText(JNIEnv* env, jobject object, JavaMethod& method, std::string& text) {
    guard(env, [&] {
        if (const auto answer = callObjectMethod<jstring>(env, object, method))
            readString(env, answer.get(), text);
    });
    // Drops whatever the guard left pending, since the next question to Java must start without an
    // exception.
    env->ExceptionClear();
}

} // namespace

UpcallArgument::UpcallArgument(JNIEnv* env, jobject argument, jobject peer) : LocalRefGuard(env, argument) {
    if (!env->ExceptionCheck())
        return;
    // The argument needs no such line: its base class is already constructed, so the throw below
    // runs that destructor.
    env->DeleteLocalRef(peer);
    throw JavaExceptionPending();
}

bool Director::swig_set_self(JNIEnv* env, jobject self, bool javaOwnsObject, bool weakGlobal) {
    if (strongPeer || weakPeer)
        return false;
    // Strong only for javaOwnsObject true with weakGlobal false; the other three combinations give
    // a weak reference.
    if (weakGlobal || !javaOwnsObject)
        weakPeer = JavaWeakRef::create(env, self);
    else
        strongPeer = JavaGlobalRef<>::create(env, self);
    return true;
}

jobject Director::swig_get_self(JNIEnv* env) const {
    const jobject peer = weakPeer ? weakPeer.get() : strongPeer.get();
    // A weak reference can be cleared at any moment, so callers get a local one, which keeps the
    // peer alive until they delete it.
    return peer != nullptr ? env->NewLocalRef(peer) : nullptr;
}

void Director::swig_java_change_ownership(JNIEnv* env, jobject self, bool javaTakesOwnership) {
    if (javaTakesOwnership && strongPeer) {
        weakPeer = JavaWeakRef::create(env, self);
        strongPeer = {};
    } else if (!javaTakesOwnership && !strongPeer) {
        strongPeer = JavaGlobalRef<>::create(env, self);
        weakPeer = {};
    }
}

Director::SwigDirectorMethod::SwigDirectorMethod(JNIEnv* env, jclass baseClass, const char* name,
                                                 const char* signature)
    : name(name),
      desc(signature),
      methid(env->ExceptionCheck() ? nullptr : env->GetMethodID(baseClass, name, signature)) {}

jclass Director::swig_new_global_ref(JNIEnv* env, const char* className) {
    const JavaLocalRef<jclass> type(env->FindClass(className));
    return type ? JavaGlobalRef<jclass>::create(env, type.get()).release() : nullptr;
}

DirectorException::DirectorException(JNIEnv* env, jthrowable throwable) {
    // The questions below call Java methods, which is not allowed while the exception is pending.
    env->ExceptionClear();
    if (throwable == nullptr)
        return;
    askForText(env, JavaLocalRef<>(env->GetObjectClass(throwable)).get(), getName, className);
    askForText(env, throwable, getMessage, message);
    // Uses the dotted name, so it must precede the replacement: "java.lang.IllegalStateException:
    // closed" here, "java/lang/IllegalStateException" in className afterwards.
    description = className + ": " + message;
    std::replace(className.begin(), className.end(), '.', '/');
}

void DirectorException::raisePending(JNIEnv* env, jobject peer) {
    const LocalRefGuard peerGuard(env, peer);
    const JavaLocalRef<jthrowable> thrown(env->ExceptionOccurred());
    throw DirectorException(env, thrown.get());
}

} // namespace Swig
