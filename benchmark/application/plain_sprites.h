#pragma once

// The picture of MovingLayers.java by OpenGL ES calls alone, and with as few as there can be: one texture,
// one program and one buffer, all set once.

#include "benchmark/frames/field.h"
#include "renderer/gl_loader/gl.h"

#include <vector>

namespace benchmark {

// Leaves its objects bound in the current context.
class SpriteState {
public:
    struct Corner {
        float x, y, u, v;
    };
    // A triangle strip.
    static constexpr Corner corners[] = {{0, rectangleSize, 0, 1},
                                         {rectangleSize, rectangleSize, 1, 1},
                                         {0, 0, 0, 0},
                                         {rectangleSize, 0, 1, 0}};

    SpriteState();
    ~SpriteState();
    SpriteState(const SpriteState&) = delete;
    SpriteState& operator=(const SpriteState&) = delete;

    // `matrix` is transposed for the shader.
    void draw(const Mirath::Math::Matrix4f& matrix, GLenum mode, GLsizei count) const;

private:
    const GLuint program;
    GLint matrixLocation = 0;
    GLuint texture = 0;
    GLuint buffer = 0;
};

// A matrix and a draw call for each rectangle.
class PlainSprites {
public:
    PlainSprites();

    void move(int rectangle, int frame);
    void draw();

private:
    const SpriteState state;
    std::vector<Mirath::Math::Matrix4f> matrices{rectangleCount};
};

// One draw call for all; the vertices are uploaded when a rectangle has moved.
class MergedPlainSprites {
public:
    MergedPlainSprites();

    void move(int rectangle, int frame);
    void draw();

private:
    const SpriteState state;
    std::vector<SpriteState::Corner> vertices;
    bool moved = false;
};

} // namespace benchmark
