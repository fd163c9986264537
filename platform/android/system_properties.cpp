/*
 * Serves system properties from a table in memory. Setting, removing and reading hold the same
 * mutex, and a reader receives a copy of the text, so later changes don't affect it.
 */
#include "system_properties.h"

#include <cstring>
#include <map>
#include <mutex>
#include <sys/system_properties.h>

namespace platform {

namespace {

// Never destroyed: objects with static storage may still read properties while the process ends.
struct Properties {
    std::mutex mutex;
    std::map<std::string, std::string, std::less<>> values{{"ro.build.version.release", "8.0.0"}};
};

Properties& properties() {
    static auto* const instance = new Properties;
    return *instance;
}

} // namespace

void setSystemProperty(const std::string& name, const std::string& value) {
    Properties& table = properties();
    const std::lock_guard lock(table.mutex);
    // Cut so that the text and its closing zero fit the PROP_VALUE_MAX bytes that readers provide.
    table.values[name] = value.substr(0, PROP_VALUE_MAX - 1);
}

void removeSystemProperty(const std::string& name) {
    Properties& table = properties();
    const std::lock_guard lock(table.mutex);
    table.values.erase(name);
}

} // namespace platform

int __system_property_get(const char* name, char* value) {
    platform::Properties& table = platform::properties();
    const std::lock_guard lock(table.mutex);
    const auto found = table.values.find(std::string_view(name));
    // An unknown name reads like an empty value: an empty text and the length 0.
    const std::string text = found == table.values.end() ? "" : found->second;
    std::memcpy(value, text.c_str(), text.size() + 1);
    return static_cast<int>(text.size());
}
