#include "core/runtime/java_peer.h"

#include "core/runtime/condition_variable.h"
#include "core/runtime/java_failure.h"
#include "core/runtime/require_java.h"
#include "core/runtime/thread.h"

#include <algorithm>
#include <map>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Mirath::Runtime {

namespace {

// The owners that Java may call back. An address from Java is only ever looked up here.
class Owners {
public:
    // Never destroyed: Java may still call while the process ends.
    static Owners& getInstance() {
        static auto* const instance = new Owners;
        return *instance;
    }

    void add(const void* owner, std::function<void()> callback) {
        LockGuard guard(lock);
        callbacks[owner] = std::move(callback);
    }

    void remove(const void* owner) {
        LockGuard guard(lock);
        callbacks.erase(owner);
    }

    void waitForCalls(const void* owner) {
        LockGuard guard(lock);
        while (isCalledElsewhere(owner))
            lock.wait(System::Duration::max());
    }

    void callBack(const void* owner) {
        const Call call(owner, Thread::getCurrentThreadKey());
        std::function<void()> callback; // a copy: the call may remove the owner
        {
            LockGuard guard(lock);
            const auto entry = callbacks.find(owner);
            if (entry == callbacks.end())
                return;
            callback = entry->second;
            calls.push_back(call);
        }
        const CallEnd end{*this, call};
        callback();
    }

private:
    using Call = std::pair<const void*, ThreadKey>;

    struct CallEnd {
        Owners& owners;
        Call call;

        ~CallEnd() {
            LockGuard guard(owners.lock);
            owners.calls.erase(std::find(owners.calls.begin(), owners.calls.end(), call));
            owners.lock.broadcast();
        }
    };

    bool isCalledElsewhere(const void* owner) const {
        const ThreadKey self = Thread::getCurrentThreadKey();
        return std::any_of(calls.begin(), calls.end(),
                           [&](const Call& call) { return call.first == owner && call.second != self; });
    }

    ConditionVariable lock;
    std::map<const void*, std::function<void()>> callbacks;
    std::vector<Call> calls;
};

void raise(JNIEnv* env, const std::exception& exception) noexcept {
    try {
        JavaMachine::throwJavaException(env, exception);
    } catch (...) {
        // Java cannot be told, and nothing may unwind into the VM.
    }
}

} // namespace

JavaPeer::ExceptionSetAside::ExceptionSetAside(JNIEnv* env) : env(env), pending(env->ExceptionOccurred()) {
    if (pending)
        env->ExceptionClear();
}

JavaPeer::ExceptionSetAside::~ExceptionSetAside() {
    if (pending)
        env->Throw(pending.get());
}

JavaPeer::JavaPeer(const std::string& nativeClass, const char* invokeSignature, const void* owner,
                   std::function<void()> callback)
    : owner(owner) {
    JNIEnv* const env = JavaMachine::getEnv();
    const std::string operation = nativeClass + "::" + nativeClass + "(), ";
    const auto require = [&](auto result, const std::string& problem) {
        return requireJava(env, result, operation, problem);
    };
    if (env == nullptr)
        throw Exception(Exception::IllegalState, operation + "JNIEnv is NULL");
    const ExceptionSetAside callersException(env);

    const JavaLocalRef<jclass> peerClass(
        require(JavaMachine::findClass("com/corvane/android/sdk/zel/runtime/QE" + nativeClass, env),
                "Can not find java's class " + nativeClass));
    const auto findMethod = [&](const char* name, const char* signature, const std::string& title) {
        return require(env->GetMethodID(peerClass.get(), name, signature),
                       "Can not get " + title + " of " + nativeClass);
    };
    constructor = findMethod("<init>", "(J)V", "constructor");
    releaseMethod = findMethod("release", "()V", "release");
    invokeMethod = findMethod("invokeImpl", invokeSignature, "invokeImpl");
    forceInvokeMethod = findMethod("forceInvokeImpl", "()V", "forceInvokeImpl");

    const JavaLocalRef<> created(
        require(env->NewObject(peerClass.get(), constructor, reinterpret_cast<jlong>(owner)),
                "Can not create " + nativeClass));
    peer = JavaGlobalRef<>(require(env->NewGlobalRef(created.get()), "Can not create objectGlobalRef"));
    Owners::getInstance().add(owner, std::move(callback));
}

JavaPeer::~JavaPeer() {
    Owners::getInstance().remove(owner);
    JNIEnv* const env = JavaMachine::getEnv();
    if (env == nullptr)
        return; // Java has ended with the process: a call that led to its end never returns
    Owners::getInstance().waitForCalls(owner);
    const ExceptionSetAside callersException(env);
    env->CallVoidMethod(peer.get(), releaseMethod);
    env->ExceptionClear();
}

void JavaPeer::onCallback(JNIEnv* env, jlong owner) noexcept {
    try {
        Owners::getInstance().callBack(reinterpret_cast<const void*>(owner));
    } catch (const std::exception& exception) {
        raise(env, exception);
    } catch (...) {
        raise(env, std::runtime_error("unknown exception"));
    }
}

void JavaPeer::throwIfFailed(JNIEnv* env) {
    if (clearJavaFailure(*env))
        throw Exception(Exception::IllegalState, "JavaPeer::call(), java's method failed");
}

} // namespace Mirath::Runtime
