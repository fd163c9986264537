#include "renderer/opengl/failure_log.h"

#include "core/logging/log_always.h"

namespace Mirath::GraphicsEngine {

void FailureLog::report(const char* what, const std::string& cause) {
    constexpr std::size_t mostCauses = 1000; // texts may hold numbers that change with every frame
    const std::string text = std::string(what) + " is left out: " + cause;
    if (reported.size() < mostCauses && reported.insert(text).second)
        Logging::logAlways(Logging::Priority::Error, "Core", "%s", text.c_str());
}

} // namespace Mirath::GraphicsEngine
