/*
 * Opens a window with a current OpenGL ES context and turns its pixels into pictures with the
 * first row at the top. The constructor goes through EGL step by step, each step using the handle
 * from the one before, and the destructor undoes them. Pixels come by two ways: a swapped frame is
 * taken from the native window, while readPixels asks the context for what is in the current
 * framebuffer.
 */
#include "testing/gl_window.h"

#include <cstring>
#include <stdexcept>
#include <string>

#include "platform/egl/mesa.h"

namespace zel_testing {

namespace {

// Serves handles and EGL's boolean results alike, since both are false when a call fails. The
// value passes through, so a call can be checked where it is assigned.
template <typename Handle>
Handle require(Handle handle, const char* what) {
    if (!handle)
        throw std::runtime_error(std::string("No window with OpenGL ES: ") + what + " failed with error " +
                                 std::to_string(eglGetError()));
    return handle;
}

EGLConfig chooseConfig(EGLDisplay display) {
    const EGLint attributes[] = {EGL_SURFACE_TYPE,
                                 EGL_WINDOW_BIT,
                                 EGL_RENDERABLE_TYPE,
                                 EGL_OPENGL_ES2_BIT,
                                 EGL_RED_SIZE,
                                 8,
                                 EGL_GREEN_SIZE,
                                 8,
                                 EGL_BLUE_SIZE,
                                 8,
                                 EGL_ALPHA_SIZE,
                                 8,
                                 EGL_DEPTH_SIZE,
                                 24,
                                 EGL_STENCIL_SIZE,
                                 8,
                                 EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // EGL reports success even when no configuration matches, so the count is tested too. The
    // sizes asked for are minimums.
    require(eglChooseConfig(display, attributes, &config, 1, &count) && count, "eglChooseConfig");
    return config;
}

// Reads with the plain alignment and into memory, whatever the context's own settings are.
class PlainPacking {
public:
    PlainPacking() {
        gl.glGetIntegerv(GL_PIXEL_PACK_BUFFER_BINDING, &buffer);
        // With a buffer bound here, glReadPixels would take its pointer as an offset into that
        // buffer instead of an address.
        gl.glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        for (Setting& setting : settings) {
            gl.glGetIntegerv(setting.name, &setting.before);
            // Alignment 1 leaves no padding: with 8, a row of 3 pixels would take 16 bytes instead
            // of 12. Zero for the row length means the width that is read.
            gl.glPixelStorei(setting.name, setting.name == GL_PACK_ALIGNMENT ? 1 : 0);
        }
    }
    ~PlainPacking() {
        for (const Setting& setting : settings)
            gl.glPixelStorei(setting.name, setting.before);
        gl.glBindBuffer(GL_PIXEL_PACK_BUFFER, GLuint(buffer));
    }

private:
    struct Setting {
        GLenum name;
        GLint before = 0;
    };

    const platform::GlFunctions& gl = platform::mesa()->gl;
    GLint buffer = 0;
    Setting settings[4] = {
        {GL_PACK_ALIGNMENT}, {GL_PACK_ROW_LENGTH}, {GL_PACK_SKIP_ROWS}, {GL_PACK_SKIP_PIXELS}};
};

} // namespace

Picture NativeWindow::picture() const {
    platform::WindowFrame frame = window->lastFrame();
    Picture picture;
    picture.width = frame.width;
    picture.height = frame.height;
    // The frame is a local object, so its pixels can be moved out.
    picture.rgba = std::move(frame.rgba);
    return picture;
}

GlWindow::GlWindow(int width, int height) : nativeWindow(width, height) {
    display = require(eglGetDisplay(EGL_DEFAULT_DISPLAY), "eglGetDisplay");
    require(eglInitialize(display, nullptr, nullptr), "eglInitialize");
    const EGLConfig config = chooseConfig(display);
    const EGLint attributes[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    context = require(eglCreateContext(display, config, EGL_NO_CONTEXT, attributes), "eglCreateContext");
    surface = require(eglCreateWindowSurface(display, config, nativeWindow.get(), nullptr),
                      "eglCreateWindowSurface");
    require(eglMakeCurrent(display, surface, surface, context), "eglMakeCurrent");
}

GlWindow::~GlWindow() {
    // A context or surface that is still current is not destroyed until it is released, so this
    // comes first. The native window, a member, goes after this body, when the surface is already
    // gone.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroySurface(display, surface);
    eglDestroyContext(display, context);
    eglTerminate(display);
}

Picture GlWindow::drawn() const {
    // Reads whichever framebuffer is bound, so a test that bound its own sees that one.
    return readPixels(nativeWindow->getWidth(), nativeWindow->getHeight());
}

void GlWindow::swap() {
    require(eglSwapBuffers(display, surface), "eglSwapBuffers");
}

Picture readPixels(int width, int height) {
    const PlainPacking packing;
    Picture picture(width, height);
    std::vector<uint8_t> bottomUp(picture.rgba.size());
    platform::mesa()->gl.glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, bottomUp.data());
    const size_t rowBytes = size_t(width) * 4;
    // OpenGL's first row is the bottom one. With a height of 3, row 0 is copied from row 2, row 1
    // from itself and row 2 from row 0.
    for (int y = 0; y < height; ++y)
        std::memcpy(&picture.rgba[y * rowBytes], &bottomUp[(height - 1 - y) * rowBytes], rowBytes);
    return picture;
}

void attachShader(unsigned program, unsigned stage, const std::string& source) {
    const platform::GlFunctions& gl = platform::mesa()->gl;
    const char* const text = source.c_str();
    const GLuint shader = gl.glCreateShader(stage);
    gl.glShaderSource(shader, 1, &text, nullptr);
    gl.glCompileShader(shader);
    gl.glAttachShader(program, shader);
    // Only marks the shader: it stays while attached, and goes when the program is deleted.
    gl.glDeleteShader(shader);
}

} // namespace zel_testing
