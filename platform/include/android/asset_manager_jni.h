#pragma once

#include <android/asset_manager.h>
#include <jni.h>

// The native side of an android.content.res.AssetManager; null for any other object.
extern "C" ZEL_PLATFORM_EXPORT AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager);
