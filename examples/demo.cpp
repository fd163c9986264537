// demo [FOLDER]: draws a picture with OpenGL ES and writes it into the folder.

#include <cmath>
#include <exception>
#include <filesystem>
#include <iostream>

#include "core/system/platform_path.h"
#include "renderer/gl_loader/gl.h"
#include "renderer/gl_loader/gles_loader.h"
#include "testing/gl_window.h"
#include "testing/png_writer.h"

namespace {

constexpr int WIDTH = 640, HEIGHT = 480, PETALS = 12;

// The corners come from gl_VertexID, so no vertex buffer is needed. The factor 0.75 is HEIGHT /
// WIDTH, 480 / 640, and must follow them; applied after the rotation, it keeps all petals the same
// length on screen. Scaling the whole vec4 also scales alpha, which yields premultiplied colours.
constexpr const char* VERTEX_SHADER = R"(#version 300 es
uniform mat2 rotation;
uniform vec3 petalColor;
out vec4 color;
void main() {
    vec2 corners[3] = vec2[](vec2(0.0, 0.0), vec2(-0.25, 0.85), vec2(0.25, 0.85));
    gl_Position = vec4(rotation * corners[gl_VertexID] * vec2(0.75, 1.0), 0.0, 1.0);
    color = vec4(petalColor, 1.0) * (gl_VertexID == 0 ? 0.9 : 0.35);
})";

constexpr const char* FRAGMENT_SHADER = R"(#version 300 es
precision mediump float;
in vec4 color;
out vec4 pixel;
void main() { pixel = color; })";

GLuint buildProgram() {
    const GLuint program = glCreateProgram();
    for (const auto& [type, source] :
         {std::pair(GL_VERTEX_SHADER, VERTEX_SHADER), {GL_FRAGMENT_SHADER, FRAGMENT_SHADER}}) {
        const GLuint shader = glCreateShader(type);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    return program;
}

void drawPetals() {
    const GLuint program = buildProgram();
    glUseProgram(program);
    glClearColor(0.07f, 0.08f, 0.14f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_BLEND);
    // Matches the premultiplied colours of the vertex shader; petals drawn later partly cover
    // earlier ones.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (int i = 0; i < PETALS; ++i) {
        const float angle = 6.2831853f * float(i) / PETALS;
        // OpenGL reads matrices by columns, so this turns counterclockwise: for i = 3 the angle is
        // 90 degrees and the petal that pointed up points left.
        const float rotation[] = {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle)};
        glUniformMatrix2fv(glGetUniformLocation(program, "rotation"), 1, GL_FALSE, rotation);
        // The channels are about a third of a turn apart: the first petal has red 1 and green and
        // blue near 0.25.
        glUniform3f(glGetUniformLocation(program, "petalColor"), 0.5f + 0.5f * std::cos(angle),
                    0.5f + 0.5f * std::cos(angle - 2.1f), 0.5f + 0.5f * std::cos(angle + 2.1f));
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
}

} // namespace

int main(int argc, char** argv) {
    try {
        const std::filesystem::path file = std::filesystem::path(argc > 1 ? argv[1] : ".") / "picture.png";
        zel_testing::GlWindow window(WIDTH, HEIGHT);
        const std::string library = Mirath::System::getPlatformPath("/system/lib64/libGLESv3.so");
        // A result of 0 means success, and drawPetals may call OpenGL only after that.
        if (Mirath::GraphicsEngine::loadGLESLibrary(library.c_str()) != 0)
            throw std::runtime_error("Cannot open " + library);
        drawPetals();
        // The swap hands the finished frame to the window, whose picture is then read.
        window.swap();
        writePng(file, window.window().picture());
        std::cout << "Wrote " << file.string() << '\n';
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
