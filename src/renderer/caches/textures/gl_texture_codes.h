#pragma once

// What the scene model's texture codes are called in OpenGL ES. Pure functions, for any thread; they throw
// for codes that OpenGL ES 2 doesn't have.

#include <cstdint>

namespace Mirath::GraphicsEngine {

[[nodiscard]] std::uint32_t getGLInternalFormat(std::uint32_t code);
[[nodiscard]] std::uint32_t getGLDataFormat(std::uint32_t code);
[[nodiscard]] std::uint32_t getGLDataType(std::uint32_t code);
[[nodiscard]] std::uint32_t getGLFilterType(std::uint32_t code);
[[nodiscard]] std::uint32_t getGLWrapType(std::uint32_t code);

} // namespace Mirath::GraphicsEngine
