#pragma once

// Which OpenGL ES library the engine finds below /system. Chosen before the first context, since a process
// opens it once.

namespace zel_testing {

enum class GlLibrary {
    Recording, // platform::GlCallCapture sees every call
    VersionTwo // there is no libGLESv3.so
};

void chooseGlLibrary(GlLibrary library);

} // namespace zel_testing
