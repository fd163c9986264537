#pragma once

// On a device EGL takes a native window as what it is, an ANativeWindow*. The installed header knows that
// type under the platform's name only.

#ifndef ANDROID
#define ANDROID
#include_next <EGL/eglplatform.h>
#undef ANDROID
#else
#include_next <EGL/eglplatform.h>
#endif
