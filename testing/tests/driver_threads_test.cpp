#include "testing/gl_window.h"

#include <GLES3/gl3.h>
#include <pthread.h>

#include <atomic>
#include <chrono>
#include <thread>

using zel_testing::attachShader;
using zel_testing::GlWindow;

namespace {

GLuint makePointProgram(const std::string& color) {
    const GLuint program = glCreateProgram();
    attachShader(program, GL_VERTEX_SHADER,
                 "void main() { gl_Position = vec4(0.0, 0.0, 0.0, 1.0); gl_PointSize = 2.0; }");
    attachShader(program, GL_FRAGMENT_SHADER,
                 "precision mediump float; uniform sampler2D picture; void main() { gl_FragColor = " + color +
                     "; }");
    glLinkProgram(program);
    return program;
}

// The bound texture is one green pixel.
void uploadGreen() {
    constexpr GLubyte green[] = {0, 255, 0, 255};
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, green);
}

void makeTexture() {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    uploadGreen();
}

} // namespace

// Each upload has the driver search what all other contexts are drawing.
TEST(Driver, letsOneThreadUploadWhileAnotherDraws) {
    const GlWindow window(8, 8);
    makeTexture();
    const GLuint plain = makePointProgram("vec4(0.5)");
    const GLuint textured = makePointProgram("texture2D(picture, gl_PointCoord)");
    std::atomic<bool> drawing = true;
    std::thread uploader([&] {
        const GlWindow other(1, 1);
        makeTexture();
        while (drawing)
            uploadGreen();
    });
    for (int frame = 0; frame < 3000; ++frame) {
        // A changing number of points first, so that the texture is noted among the bytes of earlier frames.
        glUseProgram(plain);
        glDrawArrays(GL_POINTS, 0, 1 + frame * 7 % 61);
        glUseProgram(textured);
        glDrawArrays(GL_POINTS, 0, 1);
        glFlush();
    }
    drawing = false;
    uploader.join();
    EXPECT_EQ(window.drawn().at(4, 4), (zel_testing::Pixel{0, 255, 0, 255}));
}

// Its fences end while one of its threads holds their mutex.
TEST(Driver, endsAMutexWhenItsHolderHasLetGo) {
    pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
    std::atomic<bool> held = false;
    std::atomic<bool> letGo = false;
    std::thread holder([&] {
        pthread_mutex_lock(&mutex);
        held = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        letGo = true;
        pthread_mutex_unlock(&mutex);
    });
    while (!held)
        std::this_thread::yield();
    EXPECT_EQ(pthread_mutex_destroy(&mutex), 0);
    EXPECT_TRUE(letGo);
    holder.join();
}
