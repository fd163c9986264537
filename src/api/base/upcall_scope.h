#pragma once

// The two crossings between Java and native code, which together see to it that native code never goes on
// with a Java exception pending. Both are local objects of one thread.

#include "core/runtime/java_reference.h"
#include "core/system/non_copyable.h"

#include <exception>
#include <jni.h>

namespace Qenx {

namespace JavaWrapper {

// Ends an operation whose failure is a Java exception already: the export raises that one and no other.
class JavaExceptionPending : public std::exception {
public:
    const char* what() const noexcept override { return "A Java exception is pending"; }
};

inline void throwIfJavaExceptionPending(JNIEnv* env) {
    if (env->ExceptionCheck())
        throw JavaExceptionPending();
}

// A method of the object's class; null, with the VM's error pending, when there is none.
[[nodiscard]] jmethodID getMethodID(JNIEnv* env, jobject object, const char* name, const char* signature);

} // namespace JavaWrapper

// Stands around every call into Java from inside the engine. An exception that was pending before is put
// aside and comes back at the end. One that is left pending inside goes to the thread's innermost export, or
// without one to the log.
class UpcallScope : private Mirath::System::NonCopyable {
public:
    // Throws when the thread cannot reach Java, as after `System.exit`.
    UpcallScope();
    ~UpcallScope();

    [[nodiscard]] JNIEnv* getEnv() const noexcept { return env; }

private:
    JNIEnv* const env;
    Mirath::Runtime::JavaLocalRef<jthrowable> putAside;
};

// Stands around the native work of an export (see `JavaWrapper::guard`), and keeps the first exception that
// its upcalls leave.
class ExportScope : private Mirath::System::NonCopyable {
public:
    ExportScope() noexcept;
    ~ExportScope();

    // Raises the kept exception, unless another is pending. True when none is pending afterwards.
    [[nodiscard]] bool finish(JNIEnv* env) noexcept;
    // In place of that, where a destructor has made a scope of its own.
    void logKept() noexcept;

private:
    friend class UpcallScope;

    ExportScope* const outer;
    Mirath::Runtime::JavaGlobalRef<jthrowable> kept;
};

} // namespace Qenx
