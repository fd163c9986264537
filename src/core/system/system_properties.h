#pragma once

// The platform's system properties and its version as one comparable number. Any thread may call.

#include <cstdint>
#include <string>

namespace Mirath::System {

// The value of a property, or `defaultValue` when it is absent or empty.
[[nodiscard]] std::string getSystemProperty(const std::string& name, const std::string& defaultValue);

[[nodiscard]] constexpr std::uint32_t makeVersion(std::uint8_t major, std::uint8_t minor,
                                                  std::uint16_t patch) {
    return std::uint32_t(major) << 24 | std::uint32_t(minor) << 16 | patch;
}

// The running platform's version, read once. An unknown version counts as newer than all others.
[[nodiscard]] std::uint32_t getOSVersion();
[[nodiscard]] std::string getOSName();

} // namespace Mirath::System

// The names under which the runtime's users know them.
namespace Mirath::Runtime {

using System::getSystemProperty;
[[nodiscard]] inline std::uint32_t getAndroidVersion() {
    return System::getOSVersion();
}
[[nodiscard]] constexpr std::uint32_t makeAndroidVersion(std::uint8_t major, std::uint8_t minor,
                                                         std::uint16_t patch) {
    return System::makeVersion(major, minor, patch);
}

} // namespace Mirath::Runtime
