#include "core/runtime/dynamic_library.h"

#include "core/system/system_properties.h"

#include <cstdlib>
#include <dlfcn.h>

namespace Mirath::Runtime {

void* openSystemLibrary(const char* filename, int flags) {
    // An unknown release counts as the oldest here: there, opening by name always works.
    static const int release = std::atoi(getSystemProperty("ro.build.version.release", "").c_str());
    return dlopen(release < 7 ? filename : nullptr, flags);
}

} // namespace Mirath::Runtime
