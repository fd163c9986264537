#pragma once

// The rectangles drawn by OpenGL ES calls alone, as an application without the engine would write them.

#include "benchmark/frames/field.h"
#include "renderer/gl_loader/gl.h"

#include <vector>

namespace benchmark {

// The corners of a strip that make two triangles.
constexpr std::array<std::size_t, 6> twoTriangles = {0, 1, 2, 1, 2, 3};

// The attributes get their locations in this order.
[[nodiscard]] GLuint linkProgram(const std::string& vertexSource, const std::string& fragmentSource,
                                 const std::vector<const char*>& attributes);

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
    const GLuint program;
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
