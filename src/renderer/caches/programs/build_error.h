#pragma once

// Tells on the debug log why a shader did not compile or a program did not link. Render thread.

#include "renderer/gl_loader/gl.h"

#include <initializer_list>
#include <string>
#include <string_view>

namespace Mirath::GraphicsEngine {

// What the driver says about a shader or a program, asked with the two functions of its kind. Empty when it
// says nothing.
[[nodiscard]] std::string readInfoLog(GLuint object, decltype(&glGetShaderiv) getParameter,
                                      decltype(&glGetShaderInfoLog) getInfoLog);

// Each section is a few lines.
void logBuildError(std::string_view title,
                   std::initializer_list<std::initializer_list<std::string_view>> sections);

} // namespace Mirath::GraphicsEngine
