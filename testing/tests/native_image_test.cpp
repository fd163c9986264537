// A graphic buffer as a texture, without the engine: what the processor writes shows, and what is drawn into
// it can be read.

#define EGL_EGLEXT_PROTOTYPES
#define GL_GLEXT_PROTOTYPES
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

#include <GLES2/gl2ext.h>

#include <cstring>
#include <memory>
#include <string>

#include "platform/graphic_buffer/graphic_buffer.h"
#include "testing/gl_window.h"

using zel_testing::GlWindow;
using zel_testing::Picture;
using zel_testing::Pixel;
using zel_testing::samePicture;

namespace {

constexpr int pictureSize = 8;
// Given both when a buffer is allocated and when it is locked, so that it is made for the access
// it gets.
constexpr uint32_t lockUsage = 0x133;
// Without this attribute, EGL may leave the buffer's pixels undefined once the image is created.
constexpr EGLint preserved[] = {EGL_IMAGE_PRESERVED_KHR, EGL_TRUE, EGL_NONE};

// Draws the texture over the whole framebuffer, its first row at the bottom.
class TextureDrawing {
public:
    // An external texture can't be read through a sampler2D, hence the two sampler types. The
    // program stays in use, and its sampler keeps the default unit 0, so draw() needs only a
    // texture bound there.
    explicit TextureDrawing(GLenum target) {
        const std::string sampler = target == GL_TEXTURE_2D ? "sampler2D" : "samplerExternalOES";
        const std::string fragment = "#version 300 es\n"
                                     "#extension GL_OES_EGL_image_external_essl3 : enable\n"
                                     "precision mediump float; in vec2 place; out vec4 color; uniform " +
                                     sampler + " picture; void main() { color = texture(picture, place); }";
        program = glCreateProgram();
        // Needs no vertex buffer: vertices 0, 1 and 2 get the places (0,0), (2,0) and (0,2), thus
        // the positions (-1,-1), (3,-1) and (-1,3). This one triangle covers the framebuffer,
        // inside which place runs from 0 to 1.
        zel_testing::attachShader(program, GL_VERTEX_SHADER,
                                  "#version 300 es\nout vec2 place; void main() {"
                                  "place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;"
                                  "gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0); }");
        zel_testing::attachShader(program, GL_FRAGMENT_SHADER, fragment);
        glLinkProgram(program);
        glUseProgram(program);
    }
    void draw() const { glDrawArrays(GL_TRIANGLES, 0, 3); }

private:
    GLuint program;
};

// Leaves the texture bound, as TextureDrawing expects. The texture shares the image's memory
// instead of copying it. The default minifying filter would need mipmaps, which it lacks, and
// GL_NEAREST also keeps neighboring pixels from mixing.
GLuint createTexture(GLenum target, EGLImageKHR image) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(target, texture);
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glEGLImageTargetTexture2DOES(target, image);
    return texture;
}

struct Format {
    int code;
    int bytes;
    uint8_t orange[4]; // as the buffer stores it
};

constexpr Pixel orangePixel{255, 130, 0, 255}; // exact in RGB565, too
// In two bytes, 255, 130 and 0 become 31, 32 and 0 in 5, 6 and 5 bits, as 130 * 63 / 255 rounds to
// 32. That gives 0xFC00, stored low byte first. The last format stores blue first.
constexpr Format formats[] = {
    {1, 4, {255, 130, 0, 255}}, {3, 3, {255, 130, 0}}, {4, 2, {0x00, 0xFC}}, {5, 4, {0, 130, 255, 255}}};

// The address is for use until the matching unlock(), which is left to the caller.
std::byte* lock(android::GraphicBuffer& buffer) {
    void* address = nullptr;
    buffer.lock(lockUsage, &address);
    return static_cast<std::byte*>(address);
}

void writePixel(android::GraphicBuffer& buffer, const Format& format, int x, int y) {
    std::byte* pixels = lock(buffer);
    // Counted in pixels, not bytes, and possibly larger than the width. With a stride of 8 and 4
    // bytes per pixel, pixel (2, 1) begins at byte (1 * 8 + 2) * 4 = 40.
    const int stride = buffer.getNativeBuffer()->stride;
    std::memcpy(pixels + (y * stride + x) * format.bytes, format.orange, format.bytes);
    buffer.unlock();
}

} // namespace

TEST(NativeImage, showsLaterWritesAtTheNextDraw) {
    for (const Format& format : formats) {
        for (const GLenum target : {GL_TEXTURE_2D, GL_TEXTURE_EXTERNAL_OES}) {
            SCOPED_TRACE("format " + std::to_string(format.code) + ", target " + std::to_string(target));
            GlWindow window(pictureSize, pictureSize);
            auto buffer = std::make_unique<android::GraphicBuffer>(pictureSize, pictureSize, format.code,
                                                                   lockUsage, "test");
            const EGLImageKHR image =
                eglCreateImageKHR(eglGetDisplay(EGL_DEFAULT_DISPLAY), EGL_NO_CONTEXT,
                                  EGL_NATIVE_BUFFER_ANDROID, buffer->getNativeBuffer(), preserved);
            ASSERT_TRUE(image);
            createTexture(target, image);
            const TextureDrawing drawing(target);
            drawing.draw();
            // A new buffer is expected to be all zero. Formats without alpha are sampled as
            // opaque, hence 255 for those of 2 or 3 bytes.
            Picture expected(pictureSize, pictureSize, {0, 0, 0, uint8_t(format.bytes == 4 ? 0 : 255)});
            EXPECT_TRUE(samePicture(expected, window.drawn()));

            // Nothing is uploaded or bound again after this write; the next draw must find it by
            // itself.
            writePixel(*buffer, format, 2, 1);
            // The image must keep the pixels alive without the GraphicBuffer, which is why the
            // buffer is held by a pointer that can be reset.
            buffer.reset();
            drawing.draw();
            // Row 1 of the buffer is drawn second from the bottom, which is row 8 - 2 = 6 of the
            // picture.
            expected.set(2, pictureSize - 2, orangePixel);
            EXPECT_TRUE(samePicture(expected, window.drawn(), 1));
            EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
            EXPECT_TRUE(eglDestroyImageKHR(eglGetDisplay(EGL_DEFAULT_DISPLAY), image));
            // The first call ended the image, so its handle is no longer valid.
            EXPECT_FALSE(eglDestroyImageKHR(eglGetDisplay(EGL_DEFAULT_DISPLAY), image));
        }
    }
}

TEST(NativeImage, bringsDrawnPixelsToTheProcessor) {
    for (const Format& format : formats) {
        SCOPED_TRACE("format " + std::to_string(format.code));
        const GlWindow window(pictureSize, pictureSize);
        const EGLDisplay display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
        android::GraphicBuffer buffer(pictureSize, pictureSize, format.code, lockUsage, "test");
        const EGLImageKHR image = eglCreateImageKHR(display, EGL_NO_CONTEXT, EGL_NATIVE_BUFFER_ANDROID,
                                                    buffer.getNativeBuffer(), preserved);
        const GLuint texture = createTexture(GL_TEXTURE_2D, image);
        GLuint framebuffer = 0;
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        const auto fillAndCompare = [&](bool destroyImage) {
            glClearColor(orangePixel[0] / 255.f, orangePixel[1] / 255.f, orangePixel[2] / 255.f, 1);
            glClear(GL_COLOR_BUFFER_BIT);
            // The processor may read the pixels only after the drawing has ended.
            glFinish();
            // Even with the image gone, the pixels drawn through its texture must reach the
            // buffer.
            if (destroyImage)
                eglDestroyImageKHR(display, image);
            // The last pixel depends on the stride of every row before it: with a stride of 8 and
            // 4 bytes per pixel it begins at (7 * 8 + 7) * 4 = 252.
            const std::byte* last =
                lock(buffer) +
                ((pictureSize - 1) * buffer.getNativeBuffer()->stride + pictureSize - 1) * format.bytes;
            EXPECT_EQ(std::memcmp(last, format.orange, format.bytes), 0);
            // Erased so that the second round can't pass on what the first one left.
            std::memset(const_cast<std::byte*>(last), 0, format.bytes);
            buffer.unlock();
        };
        fillAndCompare(false);
        fillAndCompare(true);
    }
}
