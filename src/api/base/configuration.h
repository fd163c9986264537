#pragma once

// The settings of the whole library, each of which lives in the engine, and its version. Any thread.

#include <string>

namespace Qenx {

struct Configuration {
    static void setDebugInfoEnabled(bool enabled);
    [[nodiscard]] static bool isDebugInfoEnabled();
    static void setSystraceEnabled(bool enabled);
    [[nodiscard]] static bool isSystraceEnabled();

    // 1 is OpenGL ES 2, 2 is OpenGL ES 3; all else is 0, which asks for the best and means that none is
    // loaded. Throws once a library is loaded.
    static void setGLESVersion(int code);
    [[nodiscard]] static int getGLESVersion(bool requested);

    // Major, minor, patch and build number; 0 for any other index.
    [[nodiscard]] static int getVersionInformation(int index);
    [[nodiscard]] static std::string getBuildDate();
};

} // namespace Qenx
