#pragma once

// The rectangles drawn by OpenGL ES calls alone, as an application without the engine would write them.

#include "benchmark/frames/field.h"
#include "renderer/gl_loader/gl.h"

#include <vector>

namespace benchmark {

// The program that both fields draw with, in the current context.
class PlainProgram {
public:
    PlainProgram();
    ~PlainProgram();
    PlainProgram(const PlainProgram&) = delete;
    PlainProgram& operator=(const PlainProgram&) = delete;

    void beginFrame() const;
    // `matrix` is transposed for the shader.
    void draw(GLuint buffer, const Mirath::Math::Matrix4f& matrix, GLenum mode, GLsizei count) const;

private:
    const GLuint program = glCreateProgram();
    GLint matrixLocation = 0;
    GLint opacityLocation = 0;
};

// A buffer and a draw call for each rectangle.
class PlainField {
public:
    PlainField();
    ~PlainField();

    void move(int rectangle, int frame);
    void draw();

private:
    struct Rectangle {
        GLuint buffer = 0;
        Mirath::Math::Matrix4f matrix;
    };

    const PlainProgram program;
    std::vector<Rectangle> rectangles;
};

// One buffer and one draw call for all; it is uploaded when a rectangle has moved.
class MergedPlainField {
public:
    MergedPlainField();
    ~MergedPlainField();

    void move(int rectangle, int frame);
    void draw();

private:
    const PlainProgram program;
    GLuint buffer = 0;
    std::vector<Vertex> vertices;
    bool moved = false;
};

} // namespace benchmark
