/*
 * Lays out a grid of 40 by 25 small rectangles and gives their corners, colours and places as pure
 * functions of a rectangle's number and a frame. Each field applies getPlace and then
 * getProjection to the corners from getVertices, so all draw the same picture. The two shader
 * strings take the product of both matrices as one uniform.
 */
#pragma once

// The scene to measure: a window full of small rectangles that may move up and down. It is drawn by the
// engine and by plain OpenGL ES code.

#include "core/math/transform.h"

#include <array>
#include <cmath>
#include <string>

namespace benchmark {

constexpr int columns = 40;
constexpr int rows = 25;
constexpr int rectangleCount = columns * rows;
constexpr int rectangleSize = 10;
constexpr int distance = 12;
constexpr int width = columns * distance;
constexpr int height = rows * distance;

struct Vertex {
    std::array<float, 3> position;
    std::array<float, 4> color;
};

// A triangle strip.
inline std::array<Vertex, 4> getVertices(int rectangle) {
    const float red = float(rectangle % columns) / columns;
    // The row wraps after the last one: rectangle 1000 gives 1000 / 40 % 25 = 0 and lies over
    // rectangle 0.
    const float green = float(rectangle / columns % rows) / rows;
    return {{{{0, 0, 0}, {red, green, 1, 1}},
             {{rectangleSize, 0, 0}, {red, green, 1, 1}},
             {{0, rectangleSize, 0}, {red, green, 0, 1}},
             {{rectangleSize, rectangleSize, 0}, {red, green, 0, 1}}}};
}

inline Mirath::Math::Matrix4f getPlace(int rectangle, int frame) {
    const float x = float(rectangle % columns * distance);
    const float y = float(rectangle / columns % rows * distance);
    // The sine shifts a rectangle by at most one unit, so the gap of 12 - 10 = 2 units between
    // rows is never crossed.
    return Mirath::Math::translation({x, y + std::sin(float(frame + rectangle) / 10), 0});
}

inline Mirath::Math::Matrix4f getProjection() {
    // Scaling acts first: the corner (480, 300) becomes (2, 2) and then (1, 1), the corner of clip
    // space.
    return Mirath::Math::translation({-1, -1, 0}) * Mirath::Math::scaling({2.F / width, 2.F / height, 1});
}

inline const std::string vertexShader =
    "attribute vec3 QEPositions; attribute vec4 QEColors; uniform mat4 QEWorldViewProjection;"
    "varying vec4 color; void main() { color = QEColors;"
    "gl_Position = QEWorldViewProjection * vec4(QEPositions, 1.0); }";
inline const std::string fragmentShader =
    "precision mediump float; uniform float QEOpacity; varying vec4 color;"
    "void main() { gl_FragColor = color * QEOpacity; }";

} // namespace benchmark
