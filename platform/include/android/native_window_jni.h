#pragma once

// The way from Java's surface to its native window. Any thread of the Java VM.

#include <android/native_window.h>
#include <jni.h>

// The window behind an android.view.Surface with a new reference for the caller; null for a released surface.
extern "C" ANativeWindow* ANativeWindow_fromSurface(JNIEnv* env, jobject surface);
