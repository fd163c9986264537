#pragma once

// Fills what the current context draws into with one colour.

#include "renderer/gl_loader/gl.h"
#include "testing/picture.h"

inline void fill(const zel_testing::Pixel& color) {
    glClearColor(color[0] / 255.F, color[1] / 255.F, color[2] / 255.F, color[3] / 255.F);
    glClear(GL_COLOR_BUFFER_BIT);
}
