#pragma once

// What the scene model's codes for render states mean in OpenGL ES. Codes that it lacks throw. Any thread.

#include "renderer/gl_loader/gl.h"

#include <cstdint>

namespace Mirath::GraphicsEngine {

[[nodiscard]] GLenum getGLBlendFactor(std::uint32_t factor);
[[nodiscard]] GLenum getGLBlendEquation(std::uint32_t equation);
[[nodiscard]] GLenum getGLStencilFunction(std::uint32_t function);
[[nodiscard]] GLenum getGLStencilOperation(std::uint32_t operation);
[[nodiscard]] GLenum getGLCullType(std::uint32_t type);
[[nodiscard]] GLenum getGLFrontType(std::uint32_t type);

} // namespace Mirath::GraphicsEngine
