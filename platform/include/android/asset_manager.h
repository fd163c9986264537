#pragma once

// The files that come with an application. Here they are those below a folder.

#include "platform_export.h"

#include <stddef.h>
#include <sys/types.h>

#ifdef __cplusplus
extern "C" {
#endif

typedef struct AAssetManager AAssetManager;
typedef struct AAsset AAsset;

enum { AASSET_MODE_UNKNOWN = 0 };

// Null for a name that is missing or leaves the folder.
ZEL_PLATFORM_EXPORT AAsset* AAssetManager_open(AAssetManager* manager, const char* name, int mode);

ZEL_PLATFORM_EXPORT off_t AAsset_getLength(AAsset* asset);
// The count of bytes, 0 at the end, -1 for an error.
ZEL_PLATFORM_EXPORT int AAsset_read(AAsset* asset, void* buffer, size_t count);
// The new position; -1 for one outside the asset.
ZEL_PLATFORM_EXPORT off_t AAsset_seek(AAsset* asset, off_t offset, int whence);
ZEL_PLATFORM_EXPORT void AAsset_close(AAsset* asset);

#ifdef __cplusplus
}
#endif
