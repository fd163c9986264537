/*
 * Compiles, links and runs shaders on the driver behind platform::mesa(), and asks
 * glslangValidator, as a child process, for its opinion. Functions that need the driver make a
 * DriverContext first; the helpers then work on the current context, and their objects are left to
 * go with it. The two run functions take the same path: link, make the program current, set the
 * inputs, bind a target of one pixel, draw one point, read the result back. Failures travel as
 * exceptions from require; findProgramErrors turns those of compiling and linking into text.
 */
#include "testing/shader_bench.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include <unistd.h>

#include "platform/egl/private_context.h"

namespace zel_testing {

namespace {

void require(bool condition, const std::string& message) {
    if (!condition)
        throw std::runtime_error(message);
}

const platform::GlFunctions& gl() {
    // Asked on each call, so a machine without the driver gets an exception and not a null access.
    require(platform::mesa() != nullptr, "The machine has no OpenGL ES driver");
    return platform::mesa()->gl;
}

// A context without a surface, current on the thread while it lives.
class DriverContext {
private:
    const platform::GlFunctions& driver = gl(); // before a context can be had
    platform::PrivateContext context{EGL_NO_CONFIG_KHR};
    // Declared after the context it refers to, and therefore destroyed before it.
    const platform::PrivateContext::Use use{context, EGL_NO_SURFACE};
};

GLuint compile(GLenum stage, const std::string& source) {
    const GLuint shader = gl().glCreateShader(stage);
    const char* const text = source.c_str();
    gl().glShaderSource(shader, 1, &text, nullptr);
    gl().glCompileShader(shader);
    GLint compiled = GL_FALSE;
    gl().glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    // Empty from the start, so that it is a valid string even if the driver writes nothing.
    char log[4096] = "";
    gl().glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    // The source goes into the message because it may come from writeVertexShader and can be seen
    // nowhere else.
    require(compiled, std::string(log) + "\n" + source);
    return shader;
}

// The objects live as long as their context. A captured output is written into the transform feedback.
GLuint link(const std::string& vertexSource, const std::string& fragmentSource,
            const char* capturedOutput = nullptr) {
    const GLuint program = gl().glCreateProgram();
    gl().glAttachShader(program, compile(GL_VERTEX_SHADER, vertexSource));
    gl().glAttachShader(program, compile(GL_FRAGMENT_SHADER, fragmentSource));
    // The choice of captured outputs takes effect at the next link, so it has to come before it.
    if (capturedOutput != nullptr)
        gl().glTransformFeedbackVaryings(program, 1, &capturedOutput, GL_INTERLEAVED_ATTRIBS);
    gl().glLinkProgram(program);
    GLint linked = GL_FALSE;
    gl().glGetProgramiv(program, GL_LINK_STATUS, &linked);
    char log[4096] = "";
    gl().glGetProgramInfoLog(program, sizeof log, nullptr, log);
    require(linked, log);
    return program;
}

// Leaves the new texture bound to the active texture unit, which the caller selects beforehand.
void makeTexture(int width, int height, const float* texels) {
    GLuint texture = 0;
    gl().glGenTextures(1, &texture);
    gl().glBindTexture(GL_TEXTURE_2D, texture);
    gl().glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, width, height, 0, GL_RGBA, GL_FLOAT, texels);
    // The default minification filter wants mipmaps. Without them the texture would be incomplete
    // and would read as black.
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        gl().glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        gl().glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
}

// One pixel of four floats to draw into.
void bindTarget() {
    GLuint frameBuffer = 0;
    GLuint pixel = 0;
    gl().glGenFramebuffers(1, &frameBuffer);
    gl().glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    gl().glGenRenderbuffers(1, &pixel);
    gl().glBindRenderbuffer(GL_RENDERBUFFER, pixel);
    gl().glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA32F, 1, 1);
    gl().glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, pixel);
    // Drawing into 32-bit floats is an extension in OpenGL ES 3.0, so a driver may refuse.
    require(gl().glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE,
            "The driver does not draw into floats");
    gl().glViewport(0, 0, 1, 1);
}

// An attribute or uniform that a program uses.
struct ActiveVariable {
    std::string name; // without the "[0]" of arrays
    GLenum type = 0;
    GLint count = 0;
};

// Serves attributes and uniforms alike, since glGetActiveAttrib and glGetActiveUniform take the
// same arguments.
template <class GetActive>
std::vector<ActiveVariable> listActive(GLuint program, GLenum countName, GetActive getActive) {
    GLint count = 0;
    gl().glGetProgramiv(program, countName, &count);
    std::vector<ActiveVariable> variables(count);
    for (GLint index = 0; index < count; ++index) {
        char name[256] = "";
        ActiveVariable& variable = variables[index];
        getActive(program, index, sizeof name, nullptr, &variable.count, &variable.type, name);
        variable.name = name;
        // "QEMatrixes[0]" is cut to its first 10 characters. Without a bracket find gives npos,
        // and the minimum keeps the whole name.
        variable.name.resize(std::min(variable.name.size(), variable.name.find('[')));
    }
    return variables;
}

std::vector<ActiveVariable> listUniforms(GLuint program) {
    return listActive(program, GL_ACTIVE_UNIFORMS, gl().glGetActiveUniform);
}

std::set<std::string> writeDeclarations(const std::vector<ActiveVariable>& variables) {
    static const std::map<GLenum, std::string> typeNames = {
        {GL_FLOAT, "float"},          {GL_FLOAT_VEC2, "vec2"},
        {GL_FLOAT_VEC3, "vec3"},      {GL_FLOAT_VEC4, "vec4"},
        {GL_FLOAT_MAT4, "mat4"},      {GL_INT, "int"},
        {GL_SAMPLER_2D, "sampler2D"}, {GL_SAMPLER_EXTERNAL_OES, "samplerExternalOES"},
    };
    std::set<std::string> declarations;
    for (const ActiveVariable& variable : variables) {
        // An array of one element is reported with a count of 1 and so looks like a plain
        // variable.
        const std::string size = variable.count > 1 ? "[" + std::to_string(variable.count) + "]" : "";
        // A type that the table lacks ends in std::out_of_range.
        declarations.insert(typeNames.at(variable.type) + " " + variable.name + size);
    }
    return declarations;
}

// Acts on the current program. The number of elements follows from the values given, not from the
// declaration: 32 floats for a mat4 set two matrices, and 7 floats for a vec3 set two vectors and
// leave the last float unused. An int takes the first value.
void setUniform(GLint location, const ActiveVariable& uniform, const std::vector<float>& values) {
    const float* const data = values.data();
    switch (uniform.type) {
    case GL_INT:
        return gl().glUniform1i(location, static_cast<GLint>(values.at(0)));
    case GL_FLOAT:
        return gl().glUniform1fv(location, static_cast<GLsizei>(values.size()), data);
    case GL_FLOAT_VEC2:
        return gl().glUniform2fv(location, static_cast<GLsizei>(values.size() / 2), data);
    case GL_FLOAT_VEC3:
        return gl().glUniform3fv(location, static_cast<GLsizei>(values.size() / 3), data);
    case GL_FLOAT_VEC4:
        return gl().glUniform4fv(location, static_cast<GLsizei>(values.size() / 4), data);
    case GL_FLOAT_MAT4:
        return gl().glUniformMatrix4fv(location, static_cast<GLsizei>(values.size() / 16), GL_FALSE, data);
    default:
        throw std::runtime_error("The bench can not set the uniform " + uniform.name);
    }
}

// The program must already be current, since glUniform calls go to the current program and not to
// the one passed here.
void bindInputs(GLuint program, const ShaderInputs& inputs) {
    int unit = 0;
    for (const auto& [name, texture] : inputs.textures) {
        // Each texture gets a unit of its own, selected before makeTexture binds to it; the
        // sampler is then told the number of that unit.
        gl().glActiveTexture(GL_TEXTURE0 + unit);
        makeTexture(texture.width, texture.height, texture.texels.data());
        gl().glUniform1i(gl().glGetUniformLocation(program, name.c_str()), unit++);
    }
    // Goes through the uniforms in use, because they bring the type that setUniform needs. Values
    // for a name that the program does not use are passed over, and a uniform without values keeps
    // its initial zero.
    for (const ActiveVariable& uniform : listUniforms(program)) {
        const auto values = inputs.uniforms.find(uniform.name);
        if (values != inputs.uniforms.end())
            setUniform(gl().glGetUniformLocation(program, uniform.name.c_str()), uniform, values->second);
    }
}

void bindAttributes(GLuint program, const ShaderInputs& inputs) {
    for (const auto& [name, values] : inputs.variables) {
        // Missing components are filled up as OpenGL does: {2, 3} arrives as (2, 3, 0, 1). There
        // is room for four values at most.
        std::array<float, 4> value{0, 0, 0, 1};
        std::copy(values.begin(), values.end(), value.begin());
        const GLint location = gl().glGetAttribLocation(program, name.c_str());
        // The location is -1 for an attribute that the shader does not use. No vertex arrays are
        // enabled, so the single vertex takes the constant value.
        if (location >= 0)
            gl().glVertexAttrib4fv(location, value.data());
    }
}

// Both stages of a program must be of one GLSL version. A source that does not begin with exactly
// this line gets a partner without a version line, which means GLSL ES 1.00.
const char* getVersionLine(const std::string& partner) {
    const char* const line = "#version 300 es\n";
    return partner.starts_with(line) ? line : "";
}

// Puts a point on the one pixel and hands the varyings to the fragment shader.
std::string writeVertexShader(const std::string& fragmentSource, const ShaderInputs& inputs) {
    const std::string version = getVersionLine(fragmentSource);
    std::ostringstream declarations;
    std::ostringstream statements;
    // Nine digits are enough to bring a float back exactly.
    statements.precision(9);
    for (const auto& [name, values] : inputs.variables) {
        // The number of values decides the type: one is a float, two to four are a vec2 to vec4.
        const std::string type = values.size() == 1 ? "float" : "vec" + std::to_string(values.size());
        declarations << (version.empty() ? "varying " : "out ") << type << " " << name << ";\n";
        // {1, 0.5} for v becomes "v = vec2(1, 0.5);". A single float gets its constructor too,
        // because GLSL ES would not assign the integer 1 to a float.
        statements << "  " << name << " = " << type << "(";
        // By reference, since the comma depends on whether this is the address of the first value.
        for (const float& value : values)
            statements << (&value == values.data() ? "" : ", ") << value;
        statements << ");\n";
    }
    return version + declarations.str() +
           "void main()\n{\n  gl_Position = vec4(0.0, 0.0, 0.0, 1.0);\n  gl_PointSize = 1.0;\n" +
           statements.str() + "}\n";
}

// OpenGL keeps an error until it is asked for, so one question after reading back also covers the
// calls before.
void requireNoError() {
    require(gl().glGetError() == GL_NO_ERROR, "The driver reports an error after drawing");
}

struct StageSource {
    ShaderStage stage;
    // A reference: the source must outlive the call that this is made for.
    const std::string& source;
};

// What the reference compiler says of shaders that it cannot compile, or link when there are two.
std::string askReferenceCompiler(const std::vector<StageSource>& shaders) {
    // With -l the compiler also links the stages, which makes sense for a pair only.
    std::string command = shaders.size() > 1 ? "glslangValidator -l" : "glslangValidator";
    std::vector<std::string> paths;
    for (const StageSource& shader : shaders) {
        const char* const suffix = shader.stage == ShaderStage::Vertex ? ".vert" : ".frag";
        // The process number keeps programs that run at the same time apart; the suffix tells the
        // compiler the stage.
        paths.push_back("/tmp/shader_bench." + std::to_string(getpid()) + suffix);
        // The temporary stream closes at the end of the statement, so the file is complete before
        // the compiler starts.
        std::ofstream(paths.back()) << shader.source;
        command += " " + paths.back();
    }
    FILE* const compiler = popen((command + " 2>&1").c_str(), "r");
    require(compiler != nullptr, "The reference compiler does not start");
    std::string output;
    // An int, to tell EOF from a byte of 255. Reading to the end first keeps the compiler from
    // waiting on a full pipe.
    for (int c = fgetc(compiler); c != EOF; c = fgetc(compiler))
        output += static_cast<char>(c);
    // Waits for the compiler to end, so the files can go afterwards.
    const int result = pclose(compiler);
    for (const std::string& path : paths)
        unlink(path.c_str());
    // The exit status decides, as the compiler may print something even on success. If it is not
    // installed, the shell's complaint is returned as the error.
    if (result == 0)
        return "";
    for (const StageSource& shader : shaders)
        output += "\n" + shader.source;
    return output;
}

} // namespace

std::string findShaderErrors(ShaderStage stage, const std::string& source) {
    return askReferenceCompiler({{stage, source}});
}

std::string findProgramErrors(const std::string& vertexSource, const std::string& fragmentSource) {
    const std::string errors =
        askReferenceCompiler({{ShaderStage::Vertex, vertexSource}, {ShaderStage::Fragment, fragmentSource}});
    if (!errors.empty())
        return errors;
    // Made outside the try block: a missing driver is an exception for the caller, not an error of
    // the program.
    const DriverContext context;
    try {
        link(vertexSource, fragmentSource);
        return "";
    } catch (const std::runtime_error& error) {
        return std::string("The driver refuses it: ") + error.what();
    }
}

ProgramInterface findInterface(const std::string& vertexSource, const std::string& fragmentSource) {
    const DriverContext context;
    const GLuint program = link(vertexSource, fragmentSource);
    return {writeDeclarations(listActive(program, GL_ACTIVE_ATTRIBUTES, gl().glGetActiveAttrib)),
            writeDeclarations(listUniforms(program))};
}

std::array<float, 4> runFragmentShader(const std::string& source, const ShaderInputs& inputs) {
    const DriverContext context;
    const GLuint program = link(writeVertexShader(source, inputs), source);
    gl().glUseProgram(program);
    bindInputs(program, inputs);
    bindTarget();
    gl().glDrawArrays(GL_POINTS, 0, 1);
    std::array<float, 4> pixel{};
    // Read as floats from a float target, so values below 0 or above 1 survive.
    gl().glReadPixels(0, 0, 1, 1, GL_RGBA, GL_FLOAT, pixel.data());
    requireNoError();
    return pixel;
}

std::array<float, 4> runVertexShader(const std::string& source, const std::string& output,
                                     const ShaderInputs& inputs) {
    const DriverContext context;
    // The fragment shader is empty, but a program needs one; the captured output is named at
    // linking.
    const GLuint program =
        link(source, std::string(getVersionLine(source)) + "void main() {}\n", output.c_str());
    gl().glUseProgram(program);
    bindInputs(program, inputs);
    bindAttributes(program, inputs);
    bindTarget(); // asked for even though nothing is drawn into it

    std::array<float, 4> value{};
    GLuint buffer = 0;
    gl().glGenBuffers(1, &buffer);
    gl().glBindBufferBase(GL_TRANSFORM_FEEDBACK_BUFFER, 0, buffer);
    // Filled with zeros first: a float output overwrites 4 of the 16 bytes, and the rest stays 0.
    gl().glBufferData(GL_TRANSFORM_FEEDBACK_BUFFER, sizeof value, value.data(), GL_STATIC_READ);
    // Capturing comes before rasterization, so the point need not be drawn.
    gl().glEnable(GL_RASTERIZER_DISCARD);
    gl().glBeginTransformFeedback(GL_POINTS);
    gl().glDrawArrays(GL_POINTS, 0, 1);
    // Has to end before the buffer is mapped for reading.
    gl().glEndTransformFeedback();
    const void* const captured =
        gl().glMapBufferRange(GL_TRANSFORM_FEEDBACK_BUFFER, 0, sizeof value, GL_MAP_READ_BIT);
    require(captured != nullptr, "The driver does not show what it captured");
    std::memcpy(value.data(), captured, sizeof value);
    requireNoError();
    return value;
}

} // namespace zel_testing
