#pragma once

// Native windows as the platform's applications know them: a counted handle with a size.

#include <cstdint>

struct ANativeWindow;

extern "C" {

void ANativeWindow_acquire(ANativeWindow* window);
void ANativeWindow_release(ANativeWindow* window);

// Pixels, or a negative error.
int32_t ANativeWindow_getWidth(ANativeWindow* window);
int32_t ANativeWindow_getHeight(ANativeWindow* window);
}
