#pragma once

// The check of JNI calls that may not fail; for the thread that `env` belongs to.

#include "core/runtime/exception.h"

#include <jni.h>
#include <string>
#include <string_view>

namespace Mirath::Runtime {

// Gives back what JNI returned. For null it throws `operation` and `problem` as one text, and clears the Java
// exception behind the failure, so that the caller can go on using JNI. `env` may itself be what is missing.
template <typename Result>
Result requireJava(JNIEnv* env, Result result, std::string_view operation, std::string_view problem) {
    if (env != nullptr)
        env->ExceptionCheck(); // JNI wants to see a check before its next call
    if (result != nullptr)
        return result;
    if (env != nullptr)
        env->ExceptionClear();
    throw Exception(Exception::IllegalState, std::string(operation).append(problem));
}

} // namespace Mirath::Runtime
