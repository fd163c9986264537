/*
 * Draws textured rectangles with a single program, texture and vertex buffer. SpriteState creates
 * the three and leaves them bound; both sprite classes rely on that when they upload vertices and
 * draw. PlainSprites keeps the corners fixed and changes a matrix for each rectangle, while
 * MergedPlainSprites writes the places into the vertices and draws them with one matrix.
 * Construction, drawing and destruction need the same current context.
 */
#include "benchmark/application/plain_sprites.h"

#include "benchmark/frames/plain_field.h"

#include <cstdint>
#include <utility>

namespace benchmark {

using Mirath::Math::Matrix4f;

namespace {

const std::string spriteVertexShader =
    "attribute vec4 corner; uniform mat4 matrix; varying vec2 place;"
    "void main() { place = corner.zw; gl_Position = matrix * vec4(corner.xy, 0.0, 1.0); }";
const std::string spriteFragmentShader =
    "precision mediump float; uniform sampler2D picture; varying vec2 place;"
    "void main() { gl_FragColor = texture2D(picture, place); }";

// As for layers, y grows downwards.
const Matrix4f projection = Mirath::Math::scaling({1, -1, 1}) * getProjection();

void uploadPicture() {
    std::vector<std::uint8_t> rgba;
    // Red grows with x and green with y: the pixel at x = 2, y = 4 is (50, 100, 255, 255). Alpha
    // is 255 throughout, so the picture is opaque.
    for (int y = 0; y < rectangleSize; ++y)
        for (int x = 0; x < rectangleSize; ++x)
            rgba.insert(rgba.end(), {std::uint8_t(x * 25), std::uint8_t(y * 25), 255, 255});
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, rectangleSize, rectangleSize, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 rgba.data());
    // The default minification filter reads mipmaps, and there are none here, so the texture would
    // be incomplete without this.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void clear() {
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

} // namespace

SpriteState::SpriteState() : program(linkProgram(spriteVertexShader, spriteFragmentShader, {"corner"})) {
    glUseProgram(program);
    matrixLocation = glGetUniformLocation(program, "matrix");
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    uploadPicture();
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    // The attribute remembers the buffer bound at this moment, so the bind has to come first. A
    // stride of 0 means tightly packed: four floats, 16 bytes, for each Corner.
    glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, 0, nullptr);
    glEnableVertexAttribArray(0);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glViewport(0, 0, width, height);
}

SpriteState::~SpriteState() {
    glDeleteBuffers(1, &buffer);
    glDeleteTextures(1, &texture);
    glDeleteProgram(program);
}

void SpriteState::draw(const Matrix4f& matrix, GLenum mode, GLsizei count) const {
    // OpenGL ES 2.0 accepts just GL_FALSE here, so callers transpose the matrix themselves.
    glUniformMatrix4fv(matrixLocation, 1, GL_FALSE, matrix.elements.data());
    glDrawArrays(mode, 0, count);
}

PlainSprites::PlainSprites() {
    // Goes into the buffer that `state` has left bound; moves change matrices, so the corners are
    // uploaded once.
    glBufferData(GL_ARRAY_BUFFER, sizeof(SpriteState::corners), SpriteState::corners, GL_STATIC_DRAW);
    for (int number = 0; number < rectangleCount; ++number)
        move(number, 0);
}

void PlainSprites::move(int rectangle, int frame) {
    matrices[std::size_t(rectangle)] = (projection * getPlace(rectangle, frame)).transposed();
}

void PlainSprites::draw() {
    clear();
    for (const Matrix4f& matrix : matrices)
        state.draw(matrix, GL_TRIANGLE_STRIP, 4);
}

MergedPlainSprites::MergedPlainSprites() : vertices(rectangleCount * twoTriangles.size()) {
    for (int number = 0; number < rectangleCount; ++number)
        move(number, 0);
}

void MergedPlainSprites::move(int rectangle, int frame) {
    const Matrix4f place = getPlace(rectangle, frame);
    SpriteState::Corner* next = &vertices[std::size_t(rectangle) * twoTriangles.size()];
    for (const std::size_t corner : twoTriangles) {
        // Elements 3 and 7 are the x and y translation of a row-major matrix. A rotation or scale
        // in `place` would be lost.
        const auto [x, y, u, v] = SpriteState::corners[corner];
        *next++ = {x + place[3], y + place[7], u, v};
    }
    moved = true;
}

void MergedPlainSprites::draw() {
    // Many moves before a draw cost one upload, and a frame without moves costs none. The
    // constructor's moves set the flag, so the first draw fills the buffer.
    if (std::exchange(moved, false))
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(vertices[0])), vertices.data(),
                     GL_STREAM_DRAW);
    clear();
    state.draw(projection.transposed(), GL_TRIANGLES, GLsizei(vertices.size()));
}

} // namespace benchmark
