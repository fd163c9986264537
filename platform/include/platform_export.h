#pragma once

// Marks what a stand-in library shows to its callers.
#define ZEL_PLATFORM_EXPORT __attribute__((visibility("default")))
