// libGLESv3.so and libGLESv2.so of the stand-in platform: every function that the OpenGL ES headers declare.
// The engine exports the same names, so a call from here to one of them could come back to the engine.

#define GL_APICALL __attribute__((visibility("default")))
#include "platform/gles/functions.h"

#include <dlfcn.h>

#include <cstring>

#include "platform/egl/gl_lookup.h"

namespace {

platform::GlFunction find(const char* name);

// Starts no driver: many programs load this library and few of them draw.
[[gnu::constructor]] void load() {
    platform::setGlLookup(find);
}

} // namespace

extern "C" {
#define GL_ENTRY(result, name, parameters, arguments)                                                        \
    GL_APICALL result GL_APIENTRY name parameters {                                                          \
        return platform::glFunctions().name arguments;                                                       \
    }
#include "gl_entry_points.inc"
#undef GL_ENTRY
}

namespace {

platform::GlFunction find(const char* wanted) {
#define GL_ENTRY(result, name, parameters, arguments)                                                        \
    if (std::strcmp(wanted, #name) == 0)                                                                     \
        return reinterpret_cast<platform::GlFunction>(&name);
#include "gl_entry_points.inc"
#undef GL_ENTRY
    return nullptr;
}

} // namespace
