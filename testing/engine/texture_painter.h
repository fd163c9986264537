#pragma once

// Shows what a texture holds, texel by texel: draws the texture of unit 0 into a framebuffer of its own.

#include "renderer/gl_loader/gl.h"
#include "renderer/opengl/render_opengl.h"
#include "testing/gl_window.h"

#include <string>

class TexturePainter {
public:
    // `lookup` is a GLSL expression: the colour at `place`, which is (0, 0) at the first texel.
    explicit TexturePainter(const std::string& sampler = "sampler2D",
                            const std::string& lookup = "texture(picture, place)") {
        zel_testing::attachShader(program, GL_VERTEX_SHADER,
                                  "#version 300 es\nout vec2 place; void main() {"
                                  "place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;"
                                  "gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0); }");
        zel_testing::attachShader(program, GL_FRAGMENT_SHADER,
                                  "#version 300 es\n"
                                  "#extension GL_OES_EGL_image_external_essl3 : enable\n"
                                  "precision highp float; in vec2 place; out vec4 color; uniform highp " +
                                      sampler + " picture; void main() { color = " + lookup + "; }");
        glLinkProgram(program);
    }

    // Into the current framebuffer: the first row goes to the bottom.
    void draw(Mirath::GraphicsEngine::RenderOpenGL& render, int width, int height) const {
        render.useProgram(program);
        glViewport(0, 0, width, height);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }

    // The first row at the top.
    [[nodiscard]] zel_testing::Picture paint(Mirath::GraphicsEngine::RenderOpenGL& render, int width,
                                             int height) const {
        GLuint framebuffer = 0;
        GLuint colors = 0;
        glGenFramebuffers(1, &framebuffer);
        glGenRenderbuffers(1, &colors);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, colors);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, colors);
        draw(render, width, height);
        const zel_testing::Picture upsideDown = zel_testing::readPixels(width, height);
        glDeleteFramebuffers(1, &framebuffer);
        glDeleteRenderbuffers(1, &colors);

        zel_testing::Picture picture(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                picture.set(x, y, upsideDown.at(x, height - 1 - y));
        return picture;
    }

private:
    const GLuint program = glCreateProgram();
};
