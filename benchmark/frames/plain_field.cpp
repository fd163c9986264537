/*
 * Draws the grid of rectangles with bare OpenGL ES calls in two ways that share one shader
 * program. PlainField keeps a fixed buffer and a changing matrix for each rectangle, while
 * MergedPlainField moves the corners on the CPU and keeps them all in one buffer. In both, move
 * only changes memory on the CPU side, and draw passes the result to OpenGL. The context must be
 * current for construction, drawing and destruction, and PlainProgram::beginFrame must run before
 * PlainProgram::draw in a frame.
 */
#include "benchmark/frames/plain_field.h"

#include <cstddef>
#include <utility>

namespace benchmark {

namespace {

// The values are the indices of the names in the list that PlainProgram gives to linkProgram, so
// both must keep the same order.
enum Attribute : GLuint { Position, Color };

void addShader(GLuint program, GLenum type, const std::string& source) {
    const char* const text = source.c_str();
    const GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    // An attached shader is only marked here; OpenGL frees it when the program is deleted.
    glDeleteShader(shader);
}

} // namespace

GLuint linkProgram(const std::string& vertexSource, const std::string& fragmentSource,
                   const std::vector<const char*>& attributes) {
    const GLuint program = glCreateProgram();
    addShader(program, GL_VERTEX_SHADER, vertexSource);
    addShader(program, GL_FRAGMENT_SHADER, fragmentSource);
    // Locations take effect at the next link, so they are bound before glLinkProgram.
    for (GLuint location = 0; location < attributes.size(); ++location)
        glBindAttribLocation(program, location, attributes[location]);
    glLinkProgram(program);
    return program;
}

PlainProgram::PlainProgram()
    : program(linkProgram(vertexShader, fragmentShader, {"QEPositions", "QEColors"})) {
    matrixLocation = glGetUniformLocation(program, "QEWorldViewProjection");
    opacityLocation = glGetUniformLocation(program, "QEOpacity");
}

PlainProgram::~PlainProgram() {
    glDeleteProgram(program);
}

void PlainProgram::beginFrame() const {
    glClearColor(1, 1, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glViewport(0, 0, width, height);
    glUseProgram(program);
    glEnableVertexAttribArray(Position);
    glEnableVertexAttribArray(Color);
}

void PlainProgram::draw(GLuint buffer, const Mirath::Math::Matrix4f& matrix, GLenum mode,
                        GLsizei count) const {
    // While a buffer is bound, OpenGL reads the pointer argument as a byte offset into it: 0 for
    // the position, 12 for the colour after three floats.
    const auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glVertexAttribPointer(Position, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(Color, 4, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, color)));
    // OpenGL ES 2 accepts only GL_FALSE for the transpose argument, so callers must hand over the
    // matrix in column order.
    glUniformMatrix4fv(matrixLocation, 1, GL_FALSE, matrix.elements.data());
    glUniform1f(opacityLocation, 1);
    glDrawArrays(mode, 0, count);
}

PlainField::PlainField() : rectangles(rectangleCount) {
    for (int number = 0; number < rectangleCount; ++number) {
        const std::array<Vertex, 4> vertices = getVertices(number);
        GLuint& buffer = rectangles[std::size_t(number)].buffer;
        glGenBuffers(1, &buffer);
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        glBufferData(GL_ARRAY_BUFFER, sizeof(vertices), vertices.data(), GL_STATIC_DRAW);
        move(number, 0);
    }
}

PlainField::~PlainField() {
    for (const Rectangle& rectangle : rectangles)
        glDeleteBuffers(1, &rectangle.buffer);
}

void PlainField::move(int rectangle, int frame) {
    // The product is made once for each move, so drawing a rectangle that rests costs no matrix
    // work.
    rectangles[std::size_t(rectangle)].matrix = (getProjection() * getPlace(rectangle, frame)).transposed();
}

void PlainField::draw() {
    program.beginFrame();
    for (const Rectangle& rectangle : rectangles)
        program.draw(rectangle.buffer, rectangle.matrix, GL_TRIANGLE_STRIP, 4);
}

MergedPlainField::MergedPlainField() : vertices(rectangleCount * twoTriangles.size()) {
    glGenBuffers(1, &buffer);
    for (int number = 0; number < rectangleCount; ++number)
        move(number, 0);
}

MergedPlainField::~MergedPlainField() {
    glDeleteBuffers(1, &buffer);
}

void MergedPlainField::move(int rectangle, int frame) {
    const Mirath::Math::Matrix4f place = getPlace(rectangle, frame);
    std::array<Vertex, 4> corners = getVertices(rectangle);
    for (Vertex& corner : corners) {
        const auto at = place.transformPoint({corner.position[0], corner.position[1], corner.position[2]});
        corner.position = {at.x, at.y, at.z};
    }
    // Rectangle n owns the vertices 6n to 6n + 5, so rectangle 2 writes 12 to 17. The number must
    // be below rectangleCount.
    Vertex* next = &vertices[std::size_t(rectangle) * twoTriangles.size()];
    for (const std::size_t corner : twoTriangles)
        *next++ = corners[corner];
    moved = true;
}

void MergedPlainField::draw() {
    // However many rectangles moved, the buffer is uploaded once, and not at all when none did.
    // The moves in the constructor set the flag, so the first draw fills the buffer.
    if (std::exchange(moved, false)) {
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(),
                     GL_STREAM_DRAW);
    }
    program.beginFrame();
    program.draw(buffer, getProjection().transposed(), GL_TRIANGLES, GLsizei(vertices.size()));
}

} // namespace benchmark
