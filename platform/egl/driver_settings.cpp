/*
 * Guards one process-wide settings object and a store of lasting texts with a single mutex;
 * settings go in and out as whole copies.
 */
#include "platform/egl/driver_settings.h"

#include <cstdlib>
#include <mutex>
#include <sstream>

namespace platform {

namespace {

std::mutex mutex;

DriverSettings& current() {
    static auto* const settings = [] {
        auto* const first = new DriverSettings;
        if (const char* const vendor = std::getenv("ZEL_GL_VENDOR"))
            first->glVendor = vendor;
        return first;
    }();
    return *settings;
}

} // namespace

DriverSettings driverSettings() {
    std::lock_guard lock(mutex);
    return current();
}

void setDriverSettings(const DriverSettings& settings) {
    std::lock_guard lock(mutex);
    current() = settings;
}

std::string announcedExtensions(const char* list, const std::set<std::string>& others) {
    std::set<std::string> names = others;
    std::istringstream words(list);
    // The set sorts the names and drops duplicates: "b a" with others a and c, and c missing,
    // gives "a b".
    for (std::string word; words >> word;)
        names.insert(word);

    const DriverSettings settings = driverSettings();
    std::string text;
    for (const std::string& name : names) {
        if (settings.missing.contains(name))
            continue;
        if (!text.empty())
            text += ' ';
        text += name;
    }
    return text;
}

const char* keepForever(const std::string& text) {
    static auto* const kept = new std::set<std::string>;
    std::lock_guard lock(mutex);
    // Nodes of a set stay where they are and nothing is erased, so the pointer lasts; an equal
    // text gets the same one.
    return kept->insert(text).first->c_str();
}

} // namespace platform
