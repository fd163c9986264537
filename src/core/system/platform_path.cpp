/*
 * Moves a path from a fixed system folder to the one that its environment variable names.
 */
#include "core/system/platform_path.h"

#include <cstdlib>
#include <string_view>

namespace Mirath::System {

std::string getPlatformPath(const std::string& path) {
    struct Folder {
        std::string_view name;
        const char* variable;
    };
    for (const Folder& folder : {Folder{"/system", "ANDROID_ROOT"}, Folder{"/data", "ANDROID_DATA"}}) {
        // A whole folder name has to match: "/system" and "/system/fonts" do, "/systemx" does not.
        const bool below = path.starts_with(folder.name) &&
                           (path.size() == folder.name.size() || path[folder.name.size()] == '/');
        const char* const place = below ? std::getenv(folder.variable) : nullptr;
        // An unset or empty variable leaves the path as it is.
        if (place != nullptr && *place != '\0')
            return place + path.substr(folder.name.size());
    }
    return path;
}

} // namespace Mirath::System
