#pragma once

// The way from Java's asset manager to the native one. Any thread of the Java VM.

#include <android/asset_manager.h>
#include <jni.h>

// The native side of an android.content.res.AssetManager; null for any other object.
extern "C" ZEL_PLATFORM_EXPORT AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager);
