/*
 * Carries a message from a log call to the appenders. The printf-style calls go through logv,
 * which formats the text; log then asks the debug switch again, and logUnconditionally builds the
 * event and asks this module's filters. callAppenders climbs from this module to the root.
 * Children are created on demand under childrenMutex, which guards the map of children but not
 * names, filters or appenders.
 */
#include "core/logging/module.h"

#include "core/logging/logging.h"

#include <cstdio>

namespace Mirath::Logging {
namespace {

// A format that still fails with this much room fails for another reason.
constexpr size_t largestRetry = 1 << 20;

[[gnu::format(printf, 1, 0)]] std::string formatted(const char* format, va_list arguments) {
    std::string buffer(1024, '\0');
    for (;;) {
        // vsnprintf uses up the list it is given, so each pass needs a fresh copy.
        va_list copy;
        va_copy(copy, arguments);
        const int length = std::vsnprintf(buffer.data(), buffer.size(), format, copy);
        va_end(copy);
        // The length excludes the terminating null: 1024 characters do not fit into 1024 bytes.
        const bool isComplete = length >= 0 && static_cast<size_t>(length) < buffer.size();
        if (isComplete || (length < 0 && buffer.size() >= largestRetry))
            return buffer.c_str();
        // A known length of 1500 gives 1501 bytes; after an error the buffer doubles until it
        // reaches largestRetry.
        buffer.resize(length >= 0 ? static_cast<size_t>(length) + 1 : buffer.size() * 2);
    }
}

} // namespace

// The parent must not be null. The list is copied, so filters added to the parent's list later do
// not reach this module.
Module::Module(const std::string& name, Module* parent) : parent(parent), filterList(parent->filterList) {
    setName(name);
}

#define X(priority, shortcut)                                                                                \
    void Module::shortcut(const char* format, ...) {                                                         \
        va_list arguments;                                                                                   \
        va_start(arguments, format);                                                                         \
        logv(Priority::priority, format, arguments);                                                         \
        va_end(arguments);                                                                                   \
    }
MIRATH_LOG_PRIORITIES(X)
#undef X

void Module::log(Priority priority, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    logv(priority, format, arguments);
    va_end(arguments);
}

void Module::logv(Priority priority, const char* format, va_list arguments) {
    // Asked before formatting, so a call costs little while logging is off.
    if (Logging::isDebugInfoEnabled())
        log(priority, formatted(format, arguments));
}

void Module::log(Priority priority, const std::string& message) {
    if (Logging::isDebugInfoEnabled())
        logUnconditionally(priority, message);
}

void Module::logUnconditionally(Priority priority, const std::string& message) {
    const Event event(fullName, message, priority);
    if (filterList.decide(event) != FilterResult::Deny)
        callAppenders(event);
}

void Module::callAppenders(const Event& event) {
    // The filters of the ancestors are not asked; only their appenders are used.
    for (Module* module = this; module; module = module->parent) {
        for (const System::SmartPtr<Appender>& appender : module->appenders)
            appender->doAppend(event);
    }
}

void Module::setName(const std::string& newName) {
    name = newName;
    // The root's empty name adds no dot: "Surface" below the root stays "Surface", and its child
    // "Pool" becomes "Surface.Pool".
    const bool hasPrefix = parent && !parent->fullName.empty();
    fullName = hasPrefix ? parent->fullName + "." + name : name;

    const Runtime::LockGuard guard(childrenMutex);
    // Setting the same name again rebuilds the full names of the whole subtree. The map keeps its
    // keys, so getModule() finds a renamed child under its first name.
    for (const auto& [firstName, child] : children)
        child->setName(child->name);
}

Module& Module::getModule(const std::string& childName) {
    // Held from search to insertion, so two threads that ask for one name get the same module.
    const Runtime::LockGuard guard(childrenMutex);
    const auto found = children.find(childName);
    if (found != children.end())
        return *found->second;
    const System::SmartPtr<Module> child(new Module(childName, this));
    return *children.emplace(childName, child).first->second;
}

void Module::removeAllModules() {
    const Runtime::LockGuard guard(childrenMutex);
    // A reference from getModule() does not keep its child alive.
    children.clear();
}

void Module::setFilterList(const FilterList& newFilterList, bool alsoChildren) {
    filterList = newFilterList;
    if (!alsoChildren)
        return;
    const Runtime::LockGuard guard(childrenMutex);
    for (const auto& [childName, child] : children)
        child->filterList = newFilterList;
}

} // namespace Mirath::Logging
