#pragma once

// OpenGL ES keeps an error until somebody asks for it. Whoever judges a call by its error first takes away
// what earlier calls have left. On the thread whose context it is.

#include "renderer/gl_loader/gl.h"

namespace Mirath::GraphicsEngine {

inline void clearGLErrors() {
    GLenum error = glGetError();
    while (error != GL_NO_ERROR && error != GL_CONTEXT_LOST_KHR) // a lost context reports its error for ever
        error = glGetError();
}

} // namespace Mirath::GraphicsEngine
