#pragma once

// The state of the current context that the application's own OpenGL ES code may change and the renderer
// relies on. Read when it is made; a local value on the render thread.

#include "renderer/gl_loader/gl.h"

#include <array>

namespace Mirath::GraphicsEngine {

class SavedGLState {
public:
    SavedGLState();

    void restore(bool rebindFramebuffer) const;

private:
    GLint framebuffer;
    bool blending;
    GLint blendSourceRGB, blendDestinationRGB, blendSourceAlpha, blendDestinationAlpha;
    GLint blendEquationRGB, blendEquationAlpha;
    std::array<GLboolean, 4> colorMask{};
    bool depthTest;
    GLboolean depthMask = GL_TRUE;
    bool faceCulling;
    GLint culledFace, frontFace;
    GLint stencilFail, stencilFunction;
    bool stencilTest;
    GLint stencilDepthFail, stencilDepthPass, stencilReference, stencilValueMask, stencilWriteMask;
    GLint depthFunction;
};

} // namespace Mirath::GraphicsEngine
