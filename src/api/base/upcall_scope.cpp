/*
 * Carries Java exceptions across nested native and Java calls. Each upcall scope clears what was
 * pending when it began and throws it again at its end; what the upcall itself left goes to the
 * innermost export scope of the thread, which a thread-local chain finds. That scope raises it in
 * Java on finish, or logs it. Without an export the exception is logged at once, each distinct
 * line once.
 */
#include "api/base/upcall_scope.h"

#include "api/base/log_failure.h"
#include "core/logging/told_once.h"
#include "core/runtime/exception.h"
#include "core/runtime/fast_mutex.h"
#include "core/runtime/java_text.h"

#include <utility>

namespace Qenx {

using namespace Mirath::Runtime;

namespace {

thread_local ExportScope* innermostExport = nullptr;

JavaLocalRef<jthrowable> takePending(JNIEnv* env) {
    if (!env->ExceptionCheck())
        return {};
    JavaLocalRef<jthrowable> pending(env->ExceptionOccurred());
    env->ExceptionClear();
    return pending;
}

// A forgotten override fails again with every step of an animation.
bool isNew(const std::string& line) {
    static auto& lock = *new FastMutex; // neither is ever destroyed: upcalls go on while the process ends
    static auto& told = *new Mirath::Logging::ToldOnce;
    const LockGuard guard(lock);
    return told.isNew(line);
}

void logDropped(JNIEnv* env, jthrowable exception) {
    constexpr auto what = "A call into Java failed";
    const jmethodID toString = JavaWrapper::getMethodID(env, exception, "toString", "()Ljava/lang/String;");
    const JavaLocalRef<jstring> text(toString != nullptr ? env->CallObjectMethod(exception, toString)
                                                         : nullptr);
    // The lookup or the call of toString may itself have thrown. That second exception is cleared
    // here, before any further JNI call, and the text is then not used.
    const bool hasText = !takePending(env) && text;
    logFailureOf(what, [&] {
        if (const std::string line = hasText ? readJavaText(*env, text.get()) : ""; isNew(line))
            logFailure(what, line.c_str());
    });
}

} // namespace

jmethodID JavaWrapper::getMethodID(JNIEnv* env, jobject object, const char* name, const char* signature) {
    return env->GetMethodID(JavaLocalRef<jclass>(env->GetObjectClass(object)).get(), name, signature);
}

UpcallScope::UpcallScope() : env(JavaMachine::getEnv()) {
    if (env == nullptr)
        throw Exception(Exception::IllegalState, "UpcallScope::UpcallScope(), JNIEnv is NULL");
    putAside = takePending(env);
}

UpcallScope::~UpcallScope() {
    if (const JavaLocalRef<jthrowable> left = takePending(env)) {
        if (innermostExport == nullptr)
            logDropped(env, left.get());
        else if (!innermostExport->kept)
            innermostExport->kept = JavaGlobalRef<jthrowable>::create(env, left.get());
    }
    // Comes last, because logging the other exception calls into Java, which JNI does not allow
    // while one is pending.
    if (putAside)
        env->Throw(putAside.get());
}

ExportScope::ExportScope() noexcept : outer(std::exchange(innermostExport, this)) {}

ExportScope::~ExportScope() {
    innermostExport = outer;
}

bool ExportScope::finish(JNIEnv* env) noexcept {
    if (env->ExceptionCheck())
        return false;
    if (kept)
        env->Throw(kept.get());
    // A kept exception has just been thrown and is now pending, so the answer is false.
    return !kept;
}

void ExportScope::logKept() noexcept {
    // The temporary scope lives to the end of the statement: anything pending is put aside while
    // the kept exception is logged, and thrown again afterwards.
    if (kept)
        logFailureOf("ExportScope::logKept", [this] { logDropped(UpcallScope().getEnv(), kept.get()); });
}

} // namespace Qenx
