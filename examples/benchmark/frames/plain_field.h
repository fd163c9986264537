#pragma once

// The rectangles drawn by OpenGL ES calls alone, as an application without the engine would write them.

#include "core/math/matrix.h"
#include "renderer/gl_loader/gl.h"

#include <vector>

namespace benchmark {

class PlainField {
public:
    PlainField(); // in the current context
    ~PlainField();
    PlainField(const PlainField&) = delete;
    PlainField& operator=(const PlainField&) = delete;

    void move(int rectangle, int frame);
    void draw();

private:
    struct Rectangle {
        GLuint buffer = 0;
        Mirath::Math::Matrix4f matrix;
    };

    const GLuint program = glCreateProgram();
    GLint matrixLocation = 0;
    GLint opacityLocation = 0;
    std::vector<Rectangle> rectangles;
};

} // namespace benchmark
