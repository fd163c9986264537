/*
 * Turns native failures into Java exceptions at the edge of an export. runGuarded runs the work,
 * catches what it throws and hands it to the translate functions, which compose a text and end in
 * Swig::throwJavaException. requireNotNull goes the other way: it raises the Java exception first,
 * then throws JavaExceptionPending so that the native frames unwind to the guard.
 */
#include "jni/call_frame.h"

#include "api/base/log_failure.h"
#include "core/runtime/exception.h"
#include "core/runtime/java_text.h"

#include <sstream>
#include <string>

namespace Swig {

namespace {

// Codes 3 and 8 both give RuntimeException; UnknownError and any number outside the enum take the
// default.
const char* getClassName(int code) {
    switch (code) {
    case OutOfMemoryError:
        return "java/lang/OutOfMemoryError";
    case IOException:
        return "java/io/IOException";
    case RuntimeException:
    case MethodNotImplemented:
        return "java/lang/RuntimeException";
    case IndexOutOfBoundsException:
        return "java/lang/IndexOutOfBoundsException";
    case ArithmeticException:
        return "java/lang/ArithmeticException";
    case IllegalArgumentException:
        return "java/lang/IllegalArgumentException";
    case NullPointerException:
        return "java/lang/NullPointerException";
    default:
        return "java/lang/UnknownError";
    }
}

} // namespace

void throwJavaException(JNIEnv* env, int code, const char* message) noexcept {
    // JNI does not allow FindClass while an exception is pending.
    env->ExceptionClear();
    const Mirath::Runtime::JavaLocalRef<jclass> type(env->FindClass(getClassName(code)));
    // FindClass has then left its own exception pending, so Java still sees a failure.
    if (!type)
        return;
    std::string text; // stays empty when memory has run out: the exception matters more than its words
    Qenx::logFailureOf(message, [&] { text = Mirath::Runtime::toJavaText(message); });
    env->ThrowNew(type.get(), text.c_str());
}

} // namespace Swig

namespace Qenx::JavaWrapper {

using Mirath::System::ExceptionBase;

namespace {

// Module "Core" with information "bad size" gives "ZEL Exception: Module: Core Message: bad size".
// Without a module that part is dropped, and without information what() stands in.
std::ostringstream describe(const ExceptionBase& exception) {
    std::string module;
    std::string information;
    try {
        module = exception.getModuleName();
        information = exception.getAdditionalInformation();
    } catch (...) {
        // What was read so far will do.
    }
    std::ostringstream text;
    text << "ZEL Exception:";
    if (!module.empty())
        text << " Module: " << module;
    text << " Message: " << (information.empty() ? exception.what() : information);
    return text;
}

} // namespace

void translateException(JNIEnv* env, const std::exception& exception) noexcept {
    try {
        // Has to be tested before ExceptionBase, which it also is; otherwise it would reach Java
        // as a RuntimeException. JavaExceptionPending matches no branch, because the Java
        // exception it stands for is already raised.
        if (const auto* null = dynamic_cast<const Mirath::Runtime::NullPointerException*>(&exception)) {
            throwNullPointerException(env, describe(*null).str().c_str());
        } else if (const auto* ofEngine = dynamic_cast<const ExceptionBase*>(&exception)) {
            translateEngineException(env, *ofEngine);
        } else if (dynamic_cast<const JavaExceptionPending*>(&exception) == nullptr) {
            std::ostringstream text;
            text << "ZEL Exception: " << (exception.what() != nullptr ? exception.what() : "");
            throwRuntimeException(env, text);
        }
    } catch (...) {
        // Composing the text can itself throw, for instance for want of memory; this fallback
        // needs only a literal.
        translateUnknownException(env);
    }
}

void translateEngineException(JNIEnv* env, const ExceptionBase& exception) {
    throwRuntimeException(env, describe(exception));
}

void translateUnknownException(JNIEnv* env) noexcept {
    Swig::throwJavaException(env, Swig::RuntimeException, "ZEL Exception: Unknown exception!");
}

void throwRuntimeException(JNIEnv* env, const std::ostringstream& text) {
    Swig::throwJavaException(env, Swig::RuntimeException, text.str().c_str());
}

void throwNullPointerException(JNIEnv* env, const char* text) noexcept {
    Swig::throwJavaException(env, Swig::NullPointerException, text);
}

void requireNotNull(JNIEnv* env, bool condition, const char* text) {
    if (condition)
        return;
    throwNullPointerException(env, text);
    throw JavaExceptionPending();
}

bool runGuarded(JNIEnv* env, void (*run)(void*), void* function) noexcept {
    // Declared outside the try block because the handlers and the final return still use it.
    ExportScope scope;
    try {
        // `function` points to the caller's own object, so it is valid only during this call.
        run(function);
    } catch (const JavaExceptionPending&) {
        // Somebody on the way may have cleared the Java exception; the failure must not pass for success.
        if (scope.finish(env))
            Swig::throwJavaException(env, Swig::RuntimeException, "ZEL Exception: A call into Java failed");
        return false;
    } catch (const std::exception& exception) {
        translateException(env, exception);
    } catch (...) {
        translateUnknownException(env);
    }
    // Serves success and translated failures alike: the result tells whether a Java exception is
    // pending.
    return scope.finish(env);
}

} // namespace Qenx::JavaWrapper
