/*
 * Builds a program from the caller's vertex shader and a fixed one-colour fragment shader, and
 * sets it up for lines. The constructor compiles and links, and logs failures without throwing.
 * The caller draws between begin() and end(); begin() goes through the renderer's records except
 * for the line width, which end() puts right.
 */
#include "renderer/damage/line_program.h"

#include "core/logging/logging.h"
#include "renderer/caches/programs/build_error.h"
#include "renderer/opengl/render_opengl.h"

#include <string>

namespace Mirath::GraphicsEngine {

namespace {

constexpr GLuint positionsLocation = 0;

// Goes before both shaders: in OpenGL ES a fragment shader has no default precision for floats.
constexpr const char* precision = R"(
#ifdef GL_ES
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
#endif
)";

constexpr const char* fragmentShader = R"(
uniform vec4 color;
void main() {
    gl_FragColor = color;
}
)";

void logFailure(const char* title, const std::string& infoLog) {
    Logging::getModule("Render").debug() << title << ":\n" << infoLog;
}

// Returns the shader even when it did not compile; linking then fails and is logged as well.
GLuint compile(GLenum type, const char* source, const char* failureTitle) {
    const GLuint shader = glCreateShader(type);
    const char* const parts[] = {precision, source};
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint status = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &status);
    if (status != GL_TRUE)
        logFailure(failureTitle, readInfoLog(shader, glGetShaderiv, glGetShaderInfoLog));
    return shader;
}

GLuint link(const char* vertexShader) {
    const GLuint vertex = compile(GL_VERTEX_SHADER, vertexShader, "VERTEX SHADER COMPILATION ERROR");
    const GLuint fragment = compile(GL_FRAGMENT_SHADER, fragmentShader, "FRAGMENT SHADER COMPILATION ERROR");
    const GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    // A location takes effect at the next link, so this must come before glLinkProgram.
    glBindAttribLocation(program, positionsLocation, "positions");
    glLinkProgram(program);
    GLint status = GL_FALSE;
    glGetProgramiv(program, GL_LINK_STATUS, &status);
    if (status != GL_TRUE)
        logFailure("PROGRAM LINK ERROR", readInfoLog(program, glGetProgramiv, glGetProgramInfoLog));
    // Attached shaders are only marked for deletion here; they go away with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    return program;
}

} // namespace

LineProgram::LineProgram(RenderOpenGL& render, const char* vertexShader)
    : render(render), program(link(vertexShader)), colorLocation(findUniform("color")) {}

LineProgram::~LineProgram() {
    render.deleteProgram(program);
}

void LineProgram::begin(GLint components, const Color& color, float lineWidth) {
    render.useProgram(program);
    render.enableVertexAttribArray(positionsLocation);
    // The null pointer means offset 0 in the array buffer bound now, and a stride of 0 means
    // tightly packed positions.
    render.vertexAttribPointer(positionsLocation, components, GL_FLOAT, false, 0, nullptr);
    glUniform4f(colorLocation, color[0], color[1], color[2], color[3]);
    glLineWidth(lineWidth);
}

void LineProgram::end() {
    // The tracker did not see the width set in begin(). Without this it would skip a request for
    // the width it still records, and the overlay's width would stay.
    render.getStateTracker().reapply<GLState::LineWidth>();
}

} // namespace Mirath::GraphicsEngine
