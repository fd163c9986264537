#pragma once

// A named logger in the tree below the root module. Each message passes the filters of the module it is
// logged to, then reaches the appenders of that module and of all its ancestors.
// Any thread may log and ask for modules; names, filters and appenders are set before other threads log.

#include "core/logging/appender.h"
#include "core/logging/filter.h"
#include "core/logging/module_stream.h"
#include "core/logging/priority.h"
#include "core/runtime/mutex.h"
#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"

#include <cstdarg>
#include <list>
#include <map>
#include <string>

namespace Mirath::Logging {

class Module : private System::NonCopyable {
public:
    using Modules = std::map<std::string, System::SmartPtr<Module>>;
    using Appenders = std::list<System::SmartPtr<Appender>>;

    Module() = default; // a root
    // Starts with the filters that the parent has now.
    Module(const std::string& name, Module* parent);
    virtual ~Module() = default;

    // Log a text, log after a printf format, or stream values: `debug() << "Size: " << width`.
    // Nothing happens while debug information is switched off.
#define X(priority, shortcut)                                                                                \
    void shortcut(const std::string& message) {                                                              \
        log(Priority::priority, message);                                                                    \
    }                                                                                                        \
    [[gnu::format(printf, 2, 3)]] void shortcut(const char* format, ...);                                    \
    ModuleStream shortcut() {                                                                                \
        return stream(Priority::priority);                                                                   \
    }
    MIRATH_LOG_PRIORITIES(X)
#undef X

    void log(Priority priority, const std::string& message);
    [[gnu::format(printf, 3, 4)]] void log(Priority priority, const char* format, ...);
    [[gnu::format(printf, 3, 0)]] void logv(Priority priority, const char* format, va_list arguments);
    ModuleStream stream(Priority priority) {
        return ModuleStream(this, priority);
    }
    // Logs whether debug information is switched on or off.
    void logUnconditionally(Priority priority, const std::string& message);
    // Hands an event on without asking this module's filters.
    void callAppenders(const Event& event);

    const std::string& getName() const {
        return name;
    }
    // The names of all ancestors and of this module, joined by dots.
    const std::string& getFullName() const {
        return fullName;
    }
    void setName(const std::string& newName);
    bool isRoot() const {
        return parent == nullptr;
    }

    // The child of that name, created on first use. Dots in a name mean nothing.
    Module& getModule(const std::string& childName);
    const Modules& getModules() const {
        return children;
    }
    void removeAllModules();

    FilterList& getFilterList() {
        return filterList;
    }
    const FilterList& getFilterList() const {
        return filterList;
    }
    // `alsoChildren` reaches the direct children only.
    void setFilterList(const FilterList& newFilterList, bool alsoChildren);

    Appenders& getAppenders() {
        return appenders;
    }
    const Appenders& getAppenders() const {
        return appenders;
    }
    void setAppenders(const Appenders& newAppenders) {
        appenders = newAppenders;
    }

private:
    std::string name;
    std::string fullName;
    Module* parent = nullptr; // owns this module
    Modules children;
    FilterList filterList;
    Appenders appenders;
    Runtime::Mutex childrenMutex;
};

} // namespace Mirath::Logging
