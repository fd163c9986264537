/*
 * Finds the C library's property reader at run time, reads properties through it and packs the
 * release text into one version number. The reader's address and the version are each cached in an
 * atomic of their own. Relaxed order is enough: each is a single value that refers to no other
 * data written beforehand, and threads that race merely repeat the lookup.
 */
#include "core/system/system_properties.h"

#include <array>
#include <atomic>
#include <cstdio>
#include <dlfcn.h>

namespace Mirath::System {

namespace {

using PropertyGetter = int (*)(const char* name, char* value);

PropertyGetter findPropertyGetter() {
    // Null doubles as "not looked up yet", so a failed lookup is tried again at the next call.
    static std::atomic<PropertyGetter> cached{nullptr};
    if (const PropertyGetter getter = cached.load(std::memory_order_relaxed))
        return getter;

    constexpr const char* symbol = "__system_property_get";
    // The handle is not closed, so the library stays loaded for as long as the cached address may
    // be called.
    void* const library = dlopen("libc.so", RTLD_LAZY);
    void* address = library != nullptr ? dlsym(library, symbol) : nullptr;
    if (address == nullptr)
        address = dlsym(RTLD_DEFAULT, symbol); // some C libraries cannot be opened by that name
    const auto getter = reinterpret_cast<PropertyGetter>(address);
    cached.store(getter, std::memory_order_relaxed);
    return getter;
}

} // namespace

std::string getSystemProperty(const std::string& name, const std::string& defaultValue) {
    const PropertyGetter getProperty = findPropertyGetter();
    if (getProperty == nullptr)
        return defaultValue;
    std::array<char, 96> value{}; // the platform writes at most 92 characters
    // The getter returns the length of the value, so anything below 1 means absent, empty or
    // failed.
    return getProperty(name.c_str(), value.data()) < 1 ? defaultValue : std::string(value.data());
}

std::uint32_t getOSVersion() {
    static std::atomic<std::uint32_t> cached{0};
    if (const std::uint32_t version = cached.load(std::memory_order_relaxed))
        return version;

    // The largest 32-bit value, kept when there is no release text, passes every "at least this
    // version" test.
    std::uint32_t version = 0xFFFFFFFF;
    const std::string text = getSystemProperty("ro.build.version.release", "");
    if (!text.empty()) {
        int major = 0;
        int minor = 0;
        int patch = 0;
        // Parts that the text lacks keep their 0: "8.1" becomes 8, 1, 0 and is packed as
        // 0x08010000.
        std::sscanf(text.c_str(), "%d.%d.%d", &major, &minor, &patch);
        version = makeVersion(static_cast<std::uint8_t>(major), static_cast<std::uint8_t>(minor),
                              static_cast<std::uint16_t>(patch));
    }
    cached.store(version, std::memory_order_relaxed);
    return version;
}

std::string getOSName() {
    return "Android";
}

} // namespace Mirath::System
