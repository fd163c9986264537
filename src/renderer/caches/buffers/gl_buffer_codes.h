#pragma once

// What the scene model's codes for buffers and geometries mean in OpenGL ES. Codes of things that it lacks
// throw. Any thread.

#include "renderer/gl_loader/gl.h"

#include <cstddef>
#include <cstdint>

namespace Mirath::GraphicsEngine {

// Of one scalar; unknown codes count as float.
[[nodiscard]] GLenum getGLBufferDataType(std::uint32_t dataType);
[[nodiscard]] std::size_t getBufferDataSize(std::uint32_t dataType);

[[nodiscard]] GLenum getGLBufferUsage(std::uint32_t usage);
[[nodiscard]] GLenum getGLPrimitiveType(std::uint32_t primitiveType);

} // namespace Mirath::GraphicsEngine
