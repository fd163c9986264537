#pragma once

// The platform's system properties. Any thread may read them.

#include "platform_export.h"

#define PROP_VALUE_MAX 92

#ifdef __cplusplus
extern "C" {
#endif

// Copies the value with its final zero, at most PROP_VALUE_MAX bytes, and returns its length: 0 when there is
// no such property.
ZEL_PLATFORM_EXPORT int __system_property_get(const char* name, char* value);

#ifdef __cplusplus
}
#endif
