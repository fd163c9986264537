// libGLESv3.so and libGLESv2.so of the stand-in platform: every function that the OpenGL ES headers declare.
// The engine exports the same names, so a call from here to one of them could come back to the engine.

#define GL_APICALL __attribute__((visibility("default")))
#include "platform/gles/functions.h"

#include <cstring>

#include "platform/egl/gl_lookup.h"
#include "platform/gles/call_capture.h"

namespace {

platform::GlFunction find(const char* name);

// Starts no driver: many programs load this library and few of them draw.
[[gnu::constructor]] void load() {
    platform::setGlLookup(find);
}

} // namespace

#ifdef ZEL_RECORD_CALLS
namespace {

template <typename Result, typename... Parameters>
struct RecordedFunction {
    const char* name;
    Result (GL_APIENTRY* platform::GlFunctions::*function)(Parameters...);

    Result operator()(Parameters... parameters) const {
        using platform::GlArgument;
        const auto answer =
            platform::GlCallRecorder::record(name, std::vector<GlArgument>{GlArgument::from(parameters)...});
        if (!answer)
            return (platform::glFunctions().*function)(parameters...);
        if constexpr (std::is_pointer_v<Result>)
            return reinterpret_cast<Result>(*answer);
        else
            return Result(*answer);
    }
};

template <typename Result, typename... Parameters>
RecordedFunction(const char*, Result (*platform::GlFunctions::*)(Parameters...))
    -> RecordedFunction<Result, Parameters...>;

} // namespace

#define CALL(name)                                                                                           \
    RecordedFunction {                                                                                       \
#name, &platform::GlFunctions::name                                                                  \
    }
#else
#define CALL(name) platform::glFunctions().name
#endif

extern "C" {
#define GL_ENTRY(result, name, parameters, arguments)                                                        \
    GL_APICALL result GL_APIENTRY name parameters {                                                          \
        return CALL(name) arguments;                                                                         \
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
