#include "api/base/log_failure.h"

#include <android/log.h>

namespace Qenx {

void logFailure(const char* where, const char* text) noexcept {
    __android_log_print(ANDROID_LOG_ERROR, "Core", "%s: %s", where, text != nullptr ? text : "");
}

} // namespace Qenx
