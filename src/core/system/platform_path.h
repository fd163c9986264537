#pragma once

// Finds the platform's files. Every path below /system or /data that the engine names goes through here,
// since the process's environment says where these two folders are.

#include <string>

namespace Mirath::System {

// "/system/fonts" becomes "$ANDROID_ROOT/fonts", "/data/x" becomes "$ANDROID_DATA/x"; other paths stay.
[[nodiscard]] std::string getPlatformPath(const std::string& path);

} // namespace Mirath::System
