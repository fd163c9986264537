/*
 * Overloads pick the GL call that fits the C++ type of the value. The array forms take a pointer
 * and an element count; the template for single values passes its argument on to them as an array
 * of one, while bool, int and float go straight to the scalar calls.
 */
#pragma once

// Sends a value of any type that a uniform can have to the current program. Matrices go up as they are.
// Render thread, context current.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "core/math/vector.h"
#include "renderer/gl_loader/gl.h"

#include <cstddef>

namespace Mirath::GraphicsEngine {

inline void sendUniforms(GLint location, GLsizei count, const float* values) {
    glUniform1fv(location, count, values);
}
inline void sendUniforms(GLint location, GLsizei count, const int* values) {
    glUniform1iv(location, count, values);
}

// N is settled at compile time: 2 and 3 have calls of their own, and other sizes get the one for
// four components. The cast needs a vector to be N floats without padding.
template <std::size_t N>
void sendUniforms(GLint location, GLsizei count, const Math::Vector<float, N>* values) {
    constexpr auto send = N == 2 ? glUniform2fv : N == 3 ? glUniform3fv : glUniform4fv;
    send(location, count, reinterpret_cast<const float*>(values));
}
template <std::size_t N>
void sendUniforms(GLint location, GLsizei count, const Math::Vector<int, N>* values) {
    constexpr auto send = N == 2 ? glUniform2iv : N == 3 ? glUniform3iv : glUniform4iv;
    send(location, count, reinterpret_cast<const int*>(values));
}
inline void sendUniforms(GLint location, GLsizei count, const Math::Quaternion<float>* values) {
    glUniform4fv(location, count, reinterpret_cast<const float*>(values));
}
template <std::size_t N>
void sendUniforms(GLint location, GLsizei count, const Math::Matrix<float, N>* values) {
    constexpr auto send = N == 2 ? glUniformMatrix2fv : N == 3 ? glUniformMatrix3fv : glUniformMatrix4fv;
    // With GL_FALSE nothing is transposed, so GL reads the floats column by column.
    send(location, count, GL_FALSE, reinterpret_cast<const float*>(values));
}

inline void sendUniform(GLint location, bool value) {
    glUniform1i(location, value ? 1 : 0);
}
inline void sendUniform(GLint location, int value) {
    glUniform1i(location, value);
}
inline void sendUniform(GLint location, float value) {
    glUniform1f(location, value);
}
// Plain bool, int and float prefer the overloads above. A type without a matching sendUniforms,
// such as unsigned, fails to compile here.
template <typename Value>
void sendUniform(GLint location, const Value& value) {
    sendUniforms(location, 1, &value);
}

} // namespace Mirath::GraphicsEngine
