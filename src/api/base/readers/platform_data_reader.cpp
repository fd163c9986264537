/*
 * Keeps the position and the bounds for readers of known length, so that subclasses only move
 * bytes. It also closes the Java source and looks up fields for them.
 */
#include "api/base/readers/platform_data_reader.h"

#include "api/base/upcall_scope.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Qenx {

using namespace Mirath::Runtime;

int PlatformDataReader::read(unsigned size, void* buffer) {
    if (size == 0 || position < 0 || position >= length)
        return 0;
    // At position 90 of 100, a request for 50 becomes 10. The last limit keeps the cast to int in
    // range.
    const auto available = std::min<long long>({size, length - position, std::numeric_limits<int>::max()});
    const int count = readSource(static_cast<int>(available), buffer);
    position += count;
    return count;
}

void PlatformDataReader::seek(long long newPosition) {
    // A seek to the current position costs no call to the source.
    if (std::exchange(position, newPosition) != newPosition)
        seekSource(newPosition);
}

void PlatformDataReader::restart() {
    // A failure to close the old source is only logged, so it cannot keep a new one from being
    // opened.
    closeAndLogFailure();
    length = 0;
    position = 0;
}

void PlatformDataReader::closeJavaSource() {
    // Moved out first, so the Java object is closed at most once, even if its close throws.
    const JavaGlobalRef<> source = std::move(javaSource);
    if (!source)
        return;
    const UpcallScope upcall;
    JNIEnv* const env = upcall.getEnv();
    if (const jmethodID close = JavaWrapper::getMethodID(env, source.get(), "close", "()V"))
        env->CallVoidMethod(source.get(), close);
    JavaWrapper::throwIfJavaExceptionPending(env);
}

jfieldID PlatformDataReader::findField(JNIEnv* env, jobject object, const char* name, const char* type) {
    const jfieldID field =
        env->GetFieldID(JavaLocalRef<jclass>(env->GetObjectClass(object)).get(), name, type);
    // A missing field leaves a NoSuchFieldError pending, which would get in the way of the
    // caller's next JNI call, such as a lookup under another name or type.
    env->ExceptionClear();
    return field;
}

} // namespace Qenx
