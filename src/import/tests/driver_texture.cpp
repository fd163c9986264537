/*
 * Lets the driver decode a compressed texture by drawing it, texel by texel, into a float target
 * of the same size and reading that back. The window supplies the context, so it must exist before
 * the first GL call, and the objects made on the way are released with it.
 */
#include "import/tests/driver_texture.h"

#include "platform/egl/mesa.h"
#include "testing/gl_window.h"

#include <gtest/gtest.h>

namespace Mirath {

namespace {

// Vertices 0, 1 and 2 land at (-1, -1), (3, -1) and (-1, 3), one triangle that covers the whole
// target without vertex data.
const char* const COVER_EVERYTHING = "#version 300 es\n"
                                     "void main() {\n"
                                     "  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);\n"
                                     "  gl_Position = vec4(4.0 * corner - 1.0, 0.0, 1.0);\n"
                                     "}\n";
// texelFetch takes the texel under the pixel, without filtering or scaled coordinates.
const char* const COPY_TEXELS = "#version 300 es\n"
                                "precision highp float;\n"
                                "uniform highp sampler2D picture;\n"
                                "out vec4 color;\n"
                                "void main() { color = texelFetch(picture, ivec2(gl_FragCoord.xy), 0); }\n";

// The objects end with the context.
void useProgram(const platform::GlFunctions& gl) {
    const GLuint program = gl.glCreateProgram();
    zel_testing::attachShader(program, GL_VERTEX_SHADER, COVER_EVERYTHING);
    zel_testing::attachShader(program, GL_FRAGMENT_SHADER, COPY_TEXELS);
    gl.glLinkProgram(program);
    gl.glUseProgram(program);
}

void bindTarget(const platform::GlFunctions& gl, int width, int height) {
    GLuint frameBuffer = 0;
    gl.glGenFramebuffers(1, &frameBuffer);
    gl.glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    GLuint pixels = 0;
    gl.glGenRenderbuffers(1, &pixels);
    gl.glBindRenderbuffer(GL_RENDERBUFFER, pixels);
    // Floats keep negative values and the finer steps of EAC, which a target of bytes would clamp
    // or round.
    gl.glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA32F, width, height);
    gl.glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, pixels);
    gl.glViewport(0, 0, width, height);
}

} // namespace

std::vector<FloatPixel> decodeWithDriver(uint32_t code, int width, int height, const void* blocks,
                                         uint64_t size) {
    const zel_testing::GlWindow window(8, 8);
    const platform::GlFunctions& gl = platform::mesa()->gl;
    useProgram(gl);
    bindTarget(gl, width, height);
    GLuint texture = 0;
    gl.glGenTextures(1, &texture);
    gl.glBindTexture(GL_TEXTURE_2D, texture);
    // The default filter expects mipmaps; with level 0 alone the texture would be incomplete and
    // read as black.
    gl.glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    gl.glCompressedTexImage2D(GL_TEXTURE_2D, 0, code, width, height, 0, GLsizei(size), blocks);
    gl.glDrawArrays(GL_TRIANGLES, 0, 3);
    std::vector<FloatPixel> pixels(std::size_t(width) * height);
    gl.glReadPixels(0, 0, width, height, GL_RGBA, GL_FLOAT, pixels.data());
    EXPECT_EQ(gl.glGetError(), GLenum(GL_NO_ERROR)) << std::hex << code;
    return pixels;
}

} // namespace Mirath
