#include "testing/shader_bench.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

#include <dlfcn.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <stdexcept>

#include <unistd.h>

namespace zel_testing {

namespace {

void require(bool condition, const std::string& message) {
    if (!condition)
        throw std::runtime_error(message);
}

template <class Function>
Function findEglFunction(const char* name) {
    static void* const library = dlopen("libEGL.so.1", RTLD_NOW | RTLD_LOCAL);
    require(library != nullptr, "The machine has no EGL driver");
    return reinterpret_cast<Function>(dlsym(library, name));
}

template <class Function>
Function findGlFunction(const char* name) {
    static const auto getProcAddress = findEglFunction<decltype(&::eglGetProcAddress)>("eglGetProcAddress");
    return reinterpret_cast<Function>(getProcAddress(name));
}

#define EGL(name) findEglFunction<decltype(&::name)>(#name)
#define GL(name) findGlFunction<decltype(&::name)>(#name)

// A context without a surface, current on the thread while it lives.
class DriverContext {
public:
    DriverContext() : display(openDisplay()) {
        const EGLint attributes[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        EGL(eglChooseConfig)(display, attributes, &config, 1, &count);
        EGL(eglBindAPI)(EGL_OPENGL_ES_API);
        const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
        context = EGL(eglCreateContext)(display, config, EGL_NO_CONTEXT, version);
        require(EGL(eglMakeCurrent)(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context),
                "The driver gives no OpenGL ES 3 context");
    }
    ~DriverContext() {
        EGL(eglMakeCurrent)(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        EGL(eglDestroyContext)(display, context);
    }
    DriverContext(const DriverContext&) = delete;
    DriverContext& operator=(const DriverContext&) = delete;

private:
    // Opened once and never closed: closing unloads the driver.
    static EGLDisplay openDisplay() {
        static const EGLDisplay display = [] {
            const EGLDisplay opened =
                EGL(eglGetPlatformDisplay)(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
            require(EGL(eglInitialize)(opened, nullptr, nullptr), "The EGL driver does not start");
            return opened;
        }();
        return display;
    }

    EGLDisplay display;
    EGLContext context = EGL_NO_CONTEXT;
};

GLuint compile(GLenum stage, const std::string& source) {
    const GLuint shader = GL(glCreateShader)(stage);
    const char* const text = source.c_str();
    GL(glShaderSource)(shader, 1, &text, nullptr);
    GL(glCompileShader)(shader);
    GLint compiled = GL_FALSE;
    GL(glGetShaderiv)(shader, GL_COMPILE_STATUS, &compiled);
    char log[4096] = "";
    GL(glGetShaderInfoLog)(shader, sizeof log, nullptr, log);
    require(compiled, std::string(log) + "\n" + source);
    return shader;
}

// The objects live as long as their context.
GLuint link(const std::string& vertexSource, const std::string& fragmentSource) {
    const GLuint program = GL(glCreateProgram)();
    GL(glAttachShader)(program, compile(GL_VERTEX_SHADER, vertexSource));
    GL(glAttachShader)(program, compile(GL_FRAGMENT_SHADER, fragmentSource));
    GL(glLinkProgram)(program);
    GLint linked = GL_FALSE;
    GL(glGetProgramiv)(program, GL_LINK_STATUS, &linked);
    char log[4096] = "";
    GL(glGetProgramInfoLog)(program, sizeof log, nullptr, log);
    require(linked, log);
    return program;
}

void makeTexture(int width, int height, const float* texels) {
    GLuint texture = 0;
    GL(glGenTextures)(1, &texture);
    GL(glBindTexture)(GL_TEXTURE_2D, texture);
    GL(glTexImage2D)(GL_TEXTURE_2D, 0, GL_RGBA32F, width, height, 0, GL_RGBA, GL_FLOAT, texels);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        GL(glTexParameteri)(GL_TEXTURE_2D, filter, GL_NEAREST);
    for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        GL(glTexParameteri)(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
}

// One pixel of four floats to draw into.
void bindTarget() {
    GLuint frameBuffer = 0;
    GLuint pixel = 0;
    GL(glGenFramebuffers)(1, &frameBuffer);
    GL(glBindFramebuffer)(GL_FRAMEBUFFER, frameBuffer);
    GL(glGenRenderbuffers)(1, &pixel);
    GL(glBindRenderbuffer)(GL_RENDERBUFFER, pixel);
    GL(glRenderbufferStorage)(GL_RENDERBUFFER, GL_RGBA32F, 1, 1);
    GL(glFramebufferRenderbuffer)(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, pixel);
    require(GL(glCheckFramebufferStatus)(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE,
            "The driver does not draw into floats");
    GL(glViewport)(0, 0, 1, 1);
}

void bindInputs(GLuint program, const ShaderInputs& inputs) {
    int unit = 0;
    for (const auto& [name, texture] : inputs.textures) {
        GL(glActiveTexture)(GL_TEXTURE0 + unit);
        makeTexture(texture.width, texture.height, texture.texels.data());
        GL(glUniform1i)(GL(glGetUniformLocation)(program, name.c_str()), unit++);
    }
    for (const auto& [name, values] : inputs.vec4Arrays) {
        GL(glUniform4fv)
        (GL(glGetUniformLocation)(program, name.c_str()), static_cast<GLsizei>(values.size() / 4),
         values.data());
    }
}

} // namespace

std::string findShaderErrors(ShaderStage stage, const std::string& source) {
    const std::string path =
        "/tmp/shader_bench." + std::to_string(getpid()) + (stage == ShaderStage::Vertex ? ".vert" : ".frag");
    std::ofstream(path) << source;
    FILE* const compiler = popen(("glslangValidator " + path + " 2>&1").c_str(), "r");
    require(compiler != nullptr, "The reference compiler does not start");
    std::string output;
    for (int c = fgetc(compiler); c != EOF; c = fgetc(compiler))
        output += static_cast<char>(c);
    const int result = pclose(compiler);
    unlink(path.c_str());
    return result == 0 ? "" : output + "\n" + source;
}

std::string findProgramErrors(const std::string& vertexSource, const std::string& fragmentSource) {
    const DriverContext context;
    try {
        link(vertexSource, fragmentSource);
        return "";
    } catch (const std::runtime_error& error) {
        return std::string("The driver refuses it: ") + error.what();
    }
}

std::array<float, 4> runFragmentShader(const std::string& source, const ShaderInputs& inputs) {
    // One triangle that covers the pixel.
    const char* const vertexSource = "#version 300 es\nvoid main()\n{\n"
                                     "  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);\n"
                                     "  gl_Position = vec4(corner * 4.0 - 1.0, 0.0, 1.0);\n}\n";
    const DriverContext context;
    const GLuint program = link(vertexSource, source);
    GL(glUseProgram)(program);
    bindInputs(program, inputs);
    bindTarget();
    GL(glDrawArrays)(GL_TRIANGLES, 0, 3);
    std::array<float, 4> pixel{};
    GL(glReadPixels)(0, 0, 1, 1, GL_RGBA, GL_FLOAT, pixel.data());
    require(GL(glGetError)() == GL_NO_ERROR, "The driver reports an error after drawing");
    return pixel;
}

} // namespace zel_testing
