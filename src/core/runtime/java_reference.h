#pragma once

// Owners of one JNI reference each, which they delete at the end of their scope:
//     JavaLocalRef<jclass> found(JavaMachine::findClass(name, env));
//     JavaGlobalRef<> peer = JavaGlobalRef<>::create(env, object);
// A local reference stays on its thread. Engine threads return to Java only when they end, so that every
// local reference made there needs an owner.

#include "core/runtime/java_machine.h"

#include <utility>

namespace Mirath::Runtime {

template <typename T, auto newReference, auto deleteReference>
class JavaReference {
public:
    JavaReference() = default;

    // Takes over a reference that JNI returned.
    explicit JavaReference(jobject reference) noexcept : reference(static_cast<T>(reference)) {}

    // Makes a reference of this kind to what `object` refers to.
    [[nodiscard]] static JavaReference create(JNIEnv* env, jobject object) {
        return JavaReference((env->*newReference)(object));
    }

    JavaReference(JavaReference&& other) noexcept : reference(other.release()) {}

    JavaReference& operator=(JavaReference&& other) noexcept {
        JavaReference(std::move(other)).swap(*this);
        return *this;
    }

    ~JavaReference() {
        if (reference == nullptr)
            return;
        if (JNIEnv* const env = JavaMachine::getEnv())
            (env->*deleteReference)(reference);
    }

    void swap(JavaReference& other) noexcept { std::swap(reference, other.reference); }

    [[nodiscard]] T get() const noexcept { return reference; }
    [[nodiscard]] T release() noexcept { return std::exchange(reference, nullptr); }
    explicit operator bool() const noexcept { return reference != nullptr; }

private:
    T reference = nullptr;
};

template <typename T = jobject>
using JavaLocalRef = JavaReference<T, &JNIEnv::NewLocalRef, &JNIEnv::DeleteLocalRef>;
template <typename T = jobject>
using JavaGlobalRef = JavaReference<T, &JNIEnv::NewGlobalRef, &JNIEnv::DeleteGlobalRef>;
// The object may be gone: make a local reference to it first, which is null then.
using JavaWeakRef = JavaReference<jweak, &JNIEnv::NewWeakGlobalRef, &JNIEnv::DeleteWeakGlobalRef>;

} // namespace Mirath::Runtime
