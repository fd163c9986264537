#pragma once

// A small program that draws lines of one colour over a frame, for the overlays that show what the renderer
// does. It draws through the renderer's records, so the next drawable finds them true. Its owner makes, uses
// and ends it on the render thread with the context current.

#include "renderer/gl_loader/gl.h"

#include <array>

namespace Mirath::GraphicsEngine {

class RenderOpenGL;

class LineProgram {
public:
    using Color = std::array<float, 4>;

    // The vertex shader, without a precision, reads the attribute "positions". When it does not compile, only
    // the log says so: the lines are missing then.
    LineProgram(RenderOpenGL& render, const char* vertexShader);
    ~LineProgram();
    LineProgram(const LineProgram&) = delete;
    LineProgram& operator=(const LineProgram&) = delete;

    [[nodiscard]] GLint findUniform(const char* name) const { return glGetUniformLocation(program, name); }

    // Makes the program current. The bound array buffer holds the positions, of `components` floats each.
    void begin(GLint components, const Color& color, float lineWidth);
    // After the lines: puts the line width back that the renderer knows of.
    void end();

private:
    RenderOpenGL& render;
    GLuint program;
    GLint colorLocation;
};

} // namespace Mirath::GraphicsEngine
