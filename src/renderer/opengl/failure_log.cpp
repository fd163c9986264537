#include "renderer/opengl/failure_log.h"

#include <android/log.h>

namespace Mirath::GraphicsEngine {

void FailureLog::report(const char* what, const std::string& cause) {
    constexpr std::size_t mostCauses = 1000; // texts may hold numbers that change with every frame
    const std::string text = std::string(what) + " is left out: " + cause;
    if (reported.size() < mostCauses && reported.insert(text).second)
        __android_log_print(ANDROID_LOG_ERROR, "Core", "%s", text.c_str());
}

} // namespace Mirath::GraphicsEngine
