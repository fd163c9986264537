#pragma once

// Measures and logs elapsed times through the module "ProfilingLogger". Belongs to one thread.

#include "core/system/date_time.h"
#include "core/system/non_copyable.h"

#include <string>

namespace Mirath::Logging {

class Module;

class ProfilingLogger : private System::NonCopyable {
public:
    ProfilingLogger();
    // Logs a measurement that is still running.
    ~ProfilingLogger();

    // Starts a measurement, or starts it again.
    void start(const std::string& name);
    // Logs the time since start(); nothing when no measurement is running.
    void stop(const std::string& name);
    // Logs the time since the library was loaded.
    void mark(const std::string& name);

    // Set while the library is being loaded, before any other thread reads it.
    static void setLoadTime(const System::DateTime& time);
    static System::DateTime getLoadTime();

private:
    Module* module;             // not owned
    System::DateTime startTime; // zero while no measurement is running
};

} // namespace Mirath::Logging
