#pragma once

// The OpenGL ES 3.1 functions and extensions. The engine calls its own entry points of these names, which
// forward to the library that was opened at run time; it links no OpenGL ES library. Any thread with a
// context.

#define GL_APICALL __attribute__((visibility("default")))
#define GL_GLEXT_PROTOTYPES 1

#include <GLES3/gl31.h>

#include <GLES2/gl2ext.h>
