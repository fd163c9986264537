/*
 * Takes a snapshot of context state in the constructor and writes it back in restore. Both talk to
 * whichever context is current, so it has to be the same one for both. restore neither skips
 * values that are unchanged nor alters the snapshot, so it can be called again.
 */
#include "renderer/gl_state/saved_gl_state.h"

namespace Mirath::GraphicsEngine {

namespace {

GLint getInteger(GLenum name) {
    // GL leaves the variable alone when it raises an error, so a name that the context doesn't
    // know gives 0 and not a random number.
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

bool isEnabled(GLenum capability) {
    return glIsEnabled(capability) == GL_TRUE;
}

void setEnabled(GLenum capability, bool enabled) {
    enabled ? glEnable(capability) : glDisable(capability);
}

// OpenGL ES answers enumerations and masks as signed numbers.
GLenum toEnum(GLint value) {
    return static_cast<GLenum>(value);
}

} // namespace

SavedGLState::SavedGLState() {
    framebuffer = getInteger(GL_FRAMEBUFFER_BINDING);
    blending = isEnabled(GL_BLEND);
    blendSourceRGB = getInteger(GL_BLEND_SRC_RGB);
    blendDestinationRGB = getInteger(GL_BLEND_DST_RGB);
    blendSourceAlpha = getInteger(GL_BLEND_SRC_ALPHA);
    blendDestinationAlpha = getInteger(GL_BLEND_DST_ALPHA);
    blendEquationRGB = getInteger(GL_BLEND_EQUATION_RGB);
    blendEquationAlpha = getInteger(GL_BLEND_EQUATION_ALPHA);
    glGetBooleanv(GL_COLOR_WRITEMASK, colorMask.data());
    depthTest = isEnabled(GL_DEPTH_TEST);
    glGetBooleanv(GL_DEPTH_WRITEMASK, &depthMask);
    faceCulling = isEnabled(GL_CULL_FACE);
    culledFace = getInteger(GL_CULL_FACE_MODE);
    frontFace = getInteger(GL_FRONT_FACE);
    stencilFail = getInteger(GL_STENCIL_FAIL);
    stencilFunction = getInteger(GL_STENCIL_FUNC);
    stencilTest = isEnabled(GL_STENCIL_TEST);
    stencilDepthFail = getInteger(GL_STENCIL_PASS_DEPTH_FAIL);
    stencilDepthPass = getInteger(GL_STENCIL_PASS_DEPTH_PASS);
    stencilReference = getInteger(GL_STENCIL_REF);
    stencilValueMask = getInteger(GL_STENCIL_VALUE_MASK);
    stencilWriteMask = getInteger(GL_STENCIL_WRITEMASK);
    depthFunction = getInteger(GL_DEPTH_FUNC);
}

// Without rebindFramebuffer, whatever framebuffer is bound at the call stays bound, and the rest
// is still put back.
void SavedGLState::restore(bool rebindFramebuffer) const {
    if (rebindFramebuffer)
        glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(framebuffer));

    setEnabled(GL_BLEND, blending);
    // Set even while blending is off, because the context keeps the factors apart from the switch
    // and they count again once it is turned on.
    glBlendFuncSeparate(toEnum(blendSourceRGB), toEnum(blendDestinationRGB), toEnum(blendSourceAlpha),
                        toEnum(blendDestinationAlpha));
    glBlendEquationSeparate(toEnum(blendEquationRGB), toEnum(blendEquationAlpha));

    setEnabled(GL_DEPTH_TEST, depthTest);
    glDepthMask(depthMask);
    glDepthFunc(toEnum(depthFunction));

    setEnabled(GL_CULL_FACE, faceCulling);
    glCullFace(toEnum(culledFace));
    glFrontFace(toEnum(frontFace));

    setEnabled(GL_STENCIL_TEST, stencilTest);
    glStencilOp(toEnum(stencilFail), toEnum(stencilDepthFail), toEnum(stencilDepthPass));
    // The mask is held as a signed number: -1 becomes 0xFFFFFFFF again in the cast, so no bit is
    // lost.
    glStencilFunc(toEnum(stencilFunction), stencilReference, static_cast<GLuint>(stencilValueMask));
    glStencilMask(static_cast<GLuint>(stencilWriteMask));

    glColorMask(colorMask[0], colorMask[1], colorMask[2], colorMask[3]);
}

} // namespace Mirath::GraphicsEngine
