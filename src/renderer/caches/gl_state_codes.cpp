/*
 * Turns render state codes into GL enums by using each code as a position in a constant table. A
 * code past the end of its table throws InvalidArgument with the message of the getter that was
 * called.
 */
#include "renderer/caches/gl_state_codes.h"

#include "renderer/exception.h"
#include "scene_model/codes.h"

#include <span>

namespace Mirath::GraphicsEngine {

namespace {

[[noreturn]] void refuse(const char* message) {
    throw Exception(Exception::InvalidArgument, message);
}

// The index into the table is the scene model's code.
GLenum translate(std::span<const GLenum> table, std::uint32_t code, const char* refusal) {
    // The code is unsigned, so one comparison covers all bad values: with 3 entries, 2 is the last
    // code accepted.
    if (code >= table.size())
        refuse(refusal);
    return table[code];
}

// The order is the mapping: code 6 gives GL_SRC_ALPHA and code 14 the last entry. An entry
// inserted in the middle would shift the meaning of all later codes.
constexpr GLenum blendFactors[] = {
    GL_ZERO,
    GL_ONE,
    GL_SRC_COLOR,
    GL_ONE_MINUS_SRC_COLOR,
    GL_DST_COLOR,
    GL_ONE_MINUS_DST_COLOR,
    GL_SRC_ALPHA,
    GL_ONE_MINUS_SRC_ALPHA,
    GL_DST_ALPHA,
    GL_ONE_MINUS_DST_ALPHA,
    GL_CONSTANT_COLOR,
    GL_ONE_MINUS_CONSTANT_COLOR,
    GL_CONSTANT_ALPHA,
    GL_ONE_MINUS_CONSTANT_ALPHA,
    GL_SRC_ALPHA_SATURATE,
};

constexpr GLenum blendEquations[] = {GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT};

// GL's own numbering starts with GL_NEVER, but here code 0 is GL_ALWAYS, so a code can't be turned
// into an enum by adding a base.
constexpr GLenum stencilFunctions[] = {
    GL_ALWAYS, GL_NEVER, GL_LESS, GL_LEQUAL, GL_GREATER, GL_GEQUAL, GL_EQUAL, GL_NOTEQUAL,
};

// Codes 3 and 5 stop at the ends of the stencil range, while 4 and 6 wrap around.
constexpr GLenum stencilOperations[] = {
    GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_INCR_WRAP, GL_DECR, GL_DECR_WRAP, GL_INVERT,
};

constexpr GLenum cullTypes[] = {GL_BACK, GL_FRONT, GL_FRONT_AND_BACK};
// Code 0 makes counter-clockwise faces the front, code 1 clockwise ones.
constexpr GLenum frontTypes[] = {GL_CCW, GL_CW};

} // namespace

GLenum getGLBlendFactor(std::uint32_t factor) {
    return translate(blendFactors, factor, "RenderAlphaBlendCache::getGLBlendFactor: unknown blend factor");
}

GLenum getGLBlendEquation(std::uint32_t equation) {
    // Minimum and maximum are known codes that OpenGL ES 2 has no equation for, so they get
    // messages of their own before the lookup.
    if (equation == EngineModel::BlendEquation::Minimum)
        refuse("GL_MIN blend function not allowed under GLES2");
    if (equation == EngineModel::BlendEquation::Maximum)
        refuse("GL_MAX blend function not allowed under GLES2");
    return translate(blendEquations, equation,
                     "RenderAlphaBlendCache::getGLBlendEquation: unknown blend equation function");
}

GLenum getGLStencilFunction(std::uint32_t function) {
    return translate(stencilFunctions, function,
                     "RenderStencilCache:getGLStencilFunction: unknown stencil function");
}

GLenum getGLStencilOperation(std::uint32_t operation) {
    return translate(stencilOperations, operation,
                     "RenderStencilCache:getGLStencilOperation: unknown stencil operation");
}

GLenum getGLCullType(std::uint32_t type) {
    return translate(cullTypes, type, "Incorrect CullFace type");
}

GLenum getGLFrontType(std::uint32_t type) {
    return translate(frontTypes, type, "Incorrect FrontFace type");
}

} // namespace Mirath::GraphicsEngine
