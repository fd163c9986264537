#pragma once

// What the generated directors stand on. A director implements a call-back interface by calling the Java
// object that it is connected with; the names here are those that the generated code uses. Java connects a
// director before the engine gets it, and upcalls then run on any thread without a lock.

#include "api/base/upcall_scope.h"
#include "core/runtime/java_reference.h"
#include "core/system/foreign_exception.h"
#include "core/system/non_copyable.h"

#include <array>
#include <cstddef>
#include <jni.h>
#include <string>

namespace Swig {

class LocalRefGuard : private Mirath::System::NonCopyable {
public:
    LocalRefGuard(JNIEnv* env, jobject reference) noexcept : env(env), reference(reference) {}
    ~LocalRefGuard() {
        if (reference != nullptr)
            env->DeleteLocalRef(reference);
    }

private:
    JNIEnv* const env;
    const jobject reference;
};

// Owns an object that was made as the argument of an upcall. If making it failed, the upcall ends here, and
// nobody else will delete its reference to the peer.
class UpcallArgument : private LocalRefGuard {
public:
    UpcallArgument(JNIEnv* env, jobject argument, jobject peer);
};

// Which methods the Java class overrides.
template <std::size_t count>
struct BoolArray : std::array<bool, count> {
    BoolArray() : std::array<bool, count>{} {}
};

class Director {
public:
    explicit Director(JNIEnv*) {}
    virtual ~Director() = default;

    // Only the first connection counts.
    bool swig_set_self(JNIEnv* env, jobject self, bool javaOwnsObject, bool weakGlobal);
    // A local reference to the peer; null without one, or when it was collected.
    [[nodiscard]] jobject swig_get_self(JNIEnv* env) const;
    // A director that Java owns holds its peer weakly, any other strongly.
    void swig_java_change_ownership(JNIEnv* env, jobject self, bool javaTakesOwnership);

protected:
    struct JNIEnvWrapper : Qenx::UpcallScope {
        explicit JNIEnvWrapper(const Director*) {}
        [[nodiscard]] JNIEnv* getJNIEnv() const { return getEnv(); }
    };

    // A method as the Java base class has it.
    struct SwigDirectorMethod {
        SwigDirectorMethod(JNIEnv* env, jclass baseClass, const char* name, const char* signature);

        const char* name;
        const char* desc;
        jmethodID methid;
    };

    // The proxy has forgotten its address before the director ends: there is nothing to tell it.
    void swig_disconnect_director_self(const char*) {}
    static jclass swig_new_global_ref(JNIEnv* env, const char* className);

private:
    // At most one of the two is set.
    Mirath::Runtime::JavaGlobalRef<> strongPeer;
    Mirath::Runtime::JavaWeakRef weakPeer;
};

// What a Java override threw, on its way through the native code that called it.
class DirectorException : public Mirath::System::ForeignException {
public:
    DirectorException(JNIEnv* env, jthrowable throwable);

    // Ends an upcall that threw: clears the Java exception, deletes the reference to the peer, and throws.
    [[noreturn]] static void raisePending(JNIEnv* env, jobject peer);

    const char* what() const noexcept override { return message.c_str(); }
    const char* describe() const noexcept override { return description.c_str(); }
    // As in "java/lang/IllegalStateException"; empty when it could not be had.
    [[nodiscard]] const std::string& getClassName() const noexcept { return className; }

private:
    std::string className;
    std::string message = "Could not get exception message in JavaExceptionMessage";
    std::string description;
};

} // namespace Swig
