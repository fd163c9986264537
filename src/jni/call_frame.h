#pragma once

// The frame of every export: no native exception leaves it, each becomes a Java exception of the calling
// thread. Whatever is raised here takes the place of an exception that was pending.

#include "api/base/handle.h"
#include "api/base/upcall_scope.h"

#include <exception>
#include <iosfwd>
#include <jni.h>
#include <new>
#include <string_view>
#include <type_traits>

namespace Mirath::System {
class ExceptionBase;
}

namespace Swig {

// The numbers are those of the generated code.
enum JavaExceptionCode : int {
    OutOfMemoryError = 1,
    IOException,
    RuntimeException,
    IndexOutOfBoundsException,
    ArithmeticException,
    IllegalArgumentException,
    NullPointerException,
    MethodNotImplemented,
    UnknownError
};

void throwJavaException(JNIEnv* env, int code, const char* message) noexcept;

consteval bool isDeleteExport(std::string_view name) {
    return name.starts_with("delete_");
}

} // namespace Swig

namespace Qenx::JavaWrapper {

void translateException(JNIEnv* env, const std::exception& exception) noexcept;
void translateEngineException(JNIEnv* env, const Mirath::System::ExceptionBase& exception);
void translateUnknownException(JNIEnv* env) noexcept;
void throwRuntimeException(JNIEnv* env, const std::ostringstream& text);
void throwNullPointerException(JNIEnv* env, const char* text) noexcept;

// Inside a guard: unless the condition holds, ends it with a NullPointerException of exactly this text.
void requireNotNull(JNIEnv* env, bool condition, const char* text);

// One function for all exports, which keeps their handlers out of the generated code.
bool runGuarded(JNIEnv* env, void (*run)(void*), void* function) noexcept;

// Runs the native work of an export. False when a Java exception is pending afterwards.
template <typename Function>
bool guard(JNIEnv* env, Function function) noexcept {
    return runGuarded(
        env, [](void* erased) { (*static_cast<Function*>(erased))(); }, &function);
}

// The address of a new cell that shares the handle, for a proxy to own; 0 for an empty handle.
template <HandleClass T>
jlong newCell(JNIEnv* env, const T& handle) noexcept {
    if (handle.getBody() == nullptr)
        return 0;
    T* const cell = new (std::nothrow) T(handle);
    if (cell == nullptr)
        translateException(env, std::bad_alloc());
    return reinterpret_cast<jlong>(cell);
}

} // namespace Qenx::JavaWrapper
