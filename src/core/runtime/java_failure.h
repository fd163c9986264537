#pragma once

// For calls into classes that a platform may lack or forbid, where a failure is an answer and no error.

#include <jni.h>

namespace Mirath::Runtime {

// Whether the last call raised a Java exception, which is cleared so that the next call may be made.
inline bool clearJavaFailure(JNIEnv& env) {
    if (!env.ExceptionCheck())
        return false;
    env.ExceptionClear();
    return true;
}

} // namespace Mirath::Runtime
