/*
 * Logs durations between start() and stop(), and moments counted from a load time that all loggers
 * share. The lines go out at Debug priority.
 */
#include "core/logging/profiling_logger.h"

#include "core/logging/logging.h"

namespace Mirath::Logging {
namespace {

// Counts from static initialization until setLoadTime() replaces it.
System::DateTime loadTime = System::DateTime::now();

long millisecondsSince(const System::DateTime& time) {
    return (System::DateTime::now() - time).toMilliseconds();
}

} // namespace

ProfilingLogger::ProfilingLogger() : module(&getModule("ProfilingLogger")) {}

ProfilingLogger::~ProfilingLogger() {
    try {
        stop("Destructor call");
    } catch (...) {
        // A measurement must not end the process.
    }
}

void ProfilingLogger::start(const std::string& name) {
    // A measurement still running is dropped without a line.
    startTime = System::DateTime::now();
    // Passed as a message, not a format, so a percent sign is logged as it stands.
    module->debug(name);
}

void ProfilingLogger::stop(const std::string& name) {
    if (startTime == System::DateTime())
        return;
    module->debug("%s took %ld ms", name.c_str(), millisecondsSince(startTime));
    // Marks the measurement as ended, so the destructor does not log it again.
    startTime = System::DateTime();
}

void ProfilingLogger::mark(const std::string& name) {
    module->debug("%s happened at %ld ms", name.c_str(), millisecondsSince(loadTime));
}

void ProfilingLogger::setLoadTime(const System::DateTime& time) {
    loadTime = time;
}

System::DateTime ProfilingLogger::getLoadTime() {
    return loadTime;
}

} // namespace Mirath::Logging
