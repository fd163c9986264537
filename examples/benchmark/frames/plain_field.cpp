/*
 * Draws each rectangle with a vertex buffer, a matrix and a draw call of its own. The constructor
 * builds one program and uploads all vertices once, so the context must be current from there
 * until the destructor is done. After that, move only stores a matrix in memory, and draw sends it
 * along with everything else on each frame, changed or not.
 */
#include "examples/benchmark/frames/plain_field.h"

#include "examples/benchmark/frames/field.h"

#include <cstddef>

namespace benchmark {

namespace {

// The values 0 and 1 serve as attribute locations, both when the program is linked and when draw
// sets the pointers.
enum Attribute : GLuint { Position, Color };

void addShader(GLuint program, GLenum type, const std::string& source) {
    const char* const text = source.c_str();
    const GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    // An attached shader is only marked here; it is freed when the program is deleted, so no
    // handle needs keeping.
    glDeleteShader(shader);
}

} // namespace

PlainField::PlainField() : rectangles(rectangleCount) {
    addShader(program, GL_VERTEX_SHADER, vertexShader);
    addShader(program, GL_FRAGMENT_SHADER, fragmentShader);
    // Locations bound by name take effect at the next link, so both calls come before
    // glLinkProgram. Uniform locations exist only after it.
    glBindAttribLocation(program, Position, "QEPositions");
    glBindAttribLocation(program, Color, "QEColors");
    glLinkProgram(program);
    matrixLocation = glGetUniformLocation(program, "QEWorldViewProjection");
    opacityLocation = glGetUniformLocation(program, "QEOpacity");

    for (int number = 0; number < rectangleCount; ++number) {
        const std::array<Vertex, 4> vertices = getVertices(number);
        GLuint& buffer = rectangles[std::size_t(number)].buffer;
        glGenBuffers(1, &buffer);
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        glBufferData(GL_ARRAY_BUFFER, sizeof(vertices), vertices.data(), GL_STATIC_DRAW);
        // Sets the matrix for frame 0, so that draw works before anyone has called move.
        move(number, 0);
    }
}

PlainField::~PlainField() {
    for (const Rectangle& rectangle : rectangles)
        glDeleteBuffers(1, &rectangle.buffer);
    glDeleteProgram(program);
}

void PlainField::move(int rectangle, int frame) {
    // glUniformMatrix4fv reads column by column, and OpenGL ES 2 cannot transpose on upload, so it
    // is done here.
    rectangles[std::size_t(rectangle)].matrix = (getProjection() * getPlace(rectangle, frame)).transposed();
}

void PlainField::draw() {
    glClearColor(1, 1, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glViewport(0, 0, width, height);
    glUseProgram(program);
    glEnableVertexAttribArray(Position);
    glEnableVertexAttribArray(Color);
    for (const Rectangle& rectangle : rectangles) {
        const auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
        // Must precede the two pointer calls, which record the buffer bound at that moment; their
        // last argument is then an offset into it.
        glBindBuffer(GL_ARRAY_BUFFER, rectangle.buffer);
        glVertexAttribPointer(Position, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                              at(offsetof(Vertex, position)));
        glVertexAttribPointer(Color, 4, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, color)));
        glUniformMatrix4fv(matrixLocation, 1, GL_FALSE, rectangle.matrix.elements.data());
        glUniform1f(opacityLocation, 1);
        // Four corners of a strip give two triangles, so getVertices must list them in strip
        // order.
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    }
}

} // namespace benchmark
