#pragma once

// eglGetProcAddress finds OpenGL ES functions in the library that was opened last, since that one knows of
// images, settings and recordings. Set while that library loads.

#include <EGL/egl.h>

#include "platform/include/platform_export.h"

namespace platform {

using GlFunction = __eglMustCastToProperFunctionPointerType;
using GlLookup = GlFunction (*)(const char* name);

ZEL_PLATFORM_EXPORT void setGlLookup(GlLookup lookup);

// Without an OpenGL ES library, the driver's own function.
GlFunction findGlFunction(const char* name);

} // namespace platform
