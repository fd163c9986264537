#pragma once

// The Java object that calls a native timer or invoker back on the thread that created both. Its owner holds
// it as a member and may use and destroy it on any thread that can reach Java. A Java exception that is
// pending on that thread stays pending.

#include "core/runtime/exception.h"
#include "core/runtime/java_reference.h"
#include "core/system/non_copyable.h"

#include <functional>
#include <string>

namespace Mirath::Runtime {

class JavaPeer : private System::NonCopyable {
public:
    // `nativeClass` is the owner's class; the peer's has "QE" before that name. `callback` runs for each call
    // from Java and may destroy the owner. A failure throws and leaves nothing behind.
    JavaPeer(const std::string& nativeClass, const char* invokeSignature, const void* owner,
             std::function<void()> callback);
    // Waits for a call-back that runs on another thread; none starts afterwards.
    ~JavaPeer();

    // These throw `withoutEnvironment` on a thread that cannot reach Java.
    void release(const char* withoutEnvironment) const { call(releaseMethod, withoutEnvironment); }
    void forceInvoke(const char* withoutEnvironment) const { call(forceInvokeMethod, withoutEnvironment); }
    template <typename... Arguments>
    void invoke(const char* withoutEnvironment, Arguments... arguments) const {
        call(invokeMethod, withoutEnvironment, arguments...);
    }

    // What the peers' native methods do: calls the owner at this address back, unless it is gone. Whatever is
    // thrown becomes a Java exception.
    static void onCallback(JNIEnv* env, jlong owner) noexcept;

private:
    // Java can't be called while an exception of the caller's is pending: this holds it, and raises it again.
    class ExceptionSetAside : private System::NonCopyable {
    public:
        explicit ExceptionSetAside(JNIEnv* env);
        ~ExceptionSetAside();

    private:
        JNIEnv* const env;
        const JavaLocalRef<jthrowable> pending;
    };

    template <typename... Arguments>
    void call(jmethodID method, const char* withoutEnvironment, Arguments... arguments) const {
        JNIEnv* const env = JavaMachine::getEnv();
        if (env == nullptr)
            throw Exception(Exception::IllegalState, withoutEnvironment);
        const ExceptionSetAside callersException(env);
        env->CallVoidMethod(peer.get(), method, arguments...);
        throwIfFailed(env);
    }
    static void throwIfFailed(JNIEnv* env);

    const void* owner;
    jmethodID constructor = nullptr;
    jmethodID releaseMethod = nullptr;
    jmethodID invokeMethod = nullptr;
    jmethodID forceInvokeMethod = nullptr;
    JavaGlobalRef<> peer;
};

} // namespace Mirath::Runtime
