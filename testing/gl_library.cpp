/*
 * Points ANDROID_ROOT at one of two folders, replacing any value the environment already had.
 */
#include "testing/gl_library.h"

#include <cstdlib>

namespace zel_testing {

void chooseGlLibrary(GlLibrary library) {
    const bool recording = library == GlLibrary::Recording;
    setenv("ANDROID_ROOT", recording ? ZEL_SYSTEM_FOLDER "-recording" : ZEL_SYSTEM_FOLDER "-version-2", 1);
}

} // namespace zel_testing
