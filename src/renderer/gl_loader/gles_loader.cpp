/*
 * Forwards the exported gl... functions through a table of pointers that dlsym fills. One list of
 * functions, included three times with different meanings of GLES_FUNCTION, makes the table, the
 * lookups and the exported functions, so the three stay in step. Before a library is loaded and
 * after it is unloaded, the slots hold doNothing().
 */
#include "renderer/gl_loader/gles_loader.h"

#include "renderer/gl_loader/gl.h"

#include <dlfcn.h>

namespace Mirath::GraphicsEngine {

namespace {

// Stands in a slot whose function the library lacks.
template <typename Result, typename... Parameters>
Result GL_APIENTRY doNothing(Parameters...) {
    // Zero, null or nothing at all, depending on the function's result type.
    return Result();
}

struct EntryPoints {
#define GLES_FUNCTION(result, name, parameters, arguments) result(GL_APIENTRY* name) parameters = doNothing;
#include "renderer/gl_loader/gles_functions.inc"
#undef GLES_FUNCTION
};

constinit EntryPoints entryPoints;
constinit void* library = nullptr;

template <typename Result, typename... Parameters>
void lookUp(const char* name, Result(GL_APIENTRY*& slot)(Parameters...)) {
    // A missing function leaves doNothing() in its slot, so calling it returns at once instead of
    // jumping to null.
    if (void* const function = dlsym(library, name))
        slot = reinterpret_cast<Result(GL_APIENTRY*)(Parameters...)>(function);
}

} // namespace

int loadGLESLibrary(const char* path) {
    if (library != nullptr)
        return 0;
    library = dlopen(path, RTLD_LAZY);
    if (library == nullptr)
        return 1;
#define GLES_FUNCTION(result, name, parameters, arguments) lookUp(#name, entryPoints.name);
#include "renderer/gl_loader/gles_functions.inc"
#undef GLES_FUNCTION
    return 0;
}

bool isGLESLibraryLoaded() {
    return library != nullptr;
}

void unloadGLESLibrary() {
    if (library == nullptr)
        return;
    // Comes before dlclose, so that no slot is left pointing into unloaded code.
    entryPoints = {};
    dlclose(library);
    library = nullptr;
}

} // namespace Mirath::GraphicsEngine

extern "C" {
#define GLES_FUNCTION(result, name, parameters, arguments)                                                   \
    GL_APICALL result GL_APIENTRY name parameters {                                                          \
        return Mirath::GraphicsEngine::entryPoints.name arguments;                                           \
    }
#include "renderer/gl_loader/gles_functions.inc"
#undef GLES_FUNCTION
}
