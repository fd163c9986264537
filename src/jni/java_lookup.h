#pragma once

// For conversions written by hand, inside a guard: classes and members that are looked up once for the
// process, and JNI results that are checked. A failure throws JavaExceptionPending. Any thread.
//     static constinit JavaClass rect("android/graphics/Rect");
//     static constinit JavaField left(rect, "left", "I");

#include "jni/call_frame.h"

#include <atomic>
#include <jni.h>

namespace Qenx::JavaWrapper {

// The result of a JNI call that may have raised an exception.
template <typename T>
T checked(JNIEnv* env, T result) {
    throwIfJavaExceptionPending(env);
    return result;
}

// The same for a new local reference, which gets its owner first.
template <typename T = jobject>
Mirath::Runtime::JavaLocalRef<T> checkedRef(JNIEnv* env, jobject result) {
    return checked(env, Mirath::Runtime::JavaLocalRef<T>(result));
}

// The local reference that `create` returns inside a guard of its own. Null when that fails, and without a
// try when a Java exception is pending.
template <typename T, typename Create>
T createGuarded(JNIEnv* env, Create create) noexcept {
    Mirath::Runtime::JavaLocalRef<T> created;
    if (env->ExceptionCheck() || !guard(env, [&] { created = Mirath::Runtime::JavaLocalRef<T>(create()); }))
        return nullptr;
    return created.release();
}

class JavaClass {
public:
    explicit constexpr JavaClass(const char* name) : name(name) {}

    // Also on an engine thread, where FindClass knows only the platform's classes.
    [[nodiscard]] static Mirath::Runtime::JavaLocalRef<jclass> find(JNIEnv* env, const char* name);

    [[nodiscard]] jclass get(JNIEnv* env);
    // False for null.
    [[nodiscard]] bool isInstance(JNIEnv* env, jobject object) {
        return object != nullptr && env->IsInstanceOf(object, get(env));
    }

private:
    const char* const name;
    std::atomic<jclass> found = nullptr; // a global reference for the life of the process
};

template <typename Id, Id (JNIEnv::*lookUp)(jclass, const char*, const char*)>
class JavaMember {
public:
    constexpr JavaMember(JavaClass& owner, const char* name, const char* signature)
        : owner(owner), name(name), signature(signature) {}

    [[nodiscard]] Id get(JNIEnv* env) {
        if (found == nullptr)
            found = checked(env, (env->*lookUp)(owner.get(env), name, signature));
        return found;
    }

private:
    JavaClass& owner;
    const char* const name;
    const char* const signature;
    std::atomic<Id> found = nullptr;
};

using JavaMethod = JavaMember<jmethodID, &JNIEnv::GetMethodID>;
using JavaStaticMethod = JavaMember<jmethodID, &JNIEnv::GetStaticMethodID>;
using JavaField = JavaMember<jfieldID, &JNIEnv::GetFieldID>;

template <typename T = jobject, typename... Arguments>
Mirath::Runtime::JavaLocalRef<T> callObjectMethod(JNIEnv* env, jobject object, JavaMethod& method,
                                                  Arguments... arguments) {
    return checkedRef<T>(env, env->CallObjectMethod(object, method.get(env), arguments...));
}

} // namespace Qenx::JavaWrapper
