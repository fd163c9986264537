#pragma once

// Which OpenGL ES library the engine finds below /system. Chosen before the first context, since a process
// opens it once.

namespace zel_testing {

enum class GlLibrary {
    Recording, // platform::GlCallCapture sees every call
    VersionTwo // there is no libGLESv3.so
};

void chooseGlLibrary(GlLibrary library);

// For a fixture, as a member before its window, whose context opens the library.
struct RecordingLibrary {
    RecordingLibrary() { chooseGlLibrary(GlLibrary::Recording); }
};

} // namespace zel_testing
