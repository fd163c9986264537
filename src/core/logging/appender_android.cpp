/*
 * Passes a finished line to logAlways, which asks neither filters nor the debug switch.
 */
#include "core/logging/appender_android.h"

#include "core/logging/log_always.h"

namespace Mirath::Logging {

void AppenderAndroid::write(const Event& event, const std::string& text) {
    logAlways(event.getPriority(), event.getModule().c_str(), "%s", text.c_str());
}

const std::string& AppenderAndroid::getName() const {
    // Never deleted, so the reference stays valid while the process exits.
    static const std::string& name = *new std::string("Android");
    return name;
}

} // namespace Mirath::Logging
