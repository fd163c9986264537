#pragma once

// Tries shader sources out: on the reference GLSL compiler, and on the machine's OpenGL ES driver, which also
// runs them. It talks to the driver past everything that the engine or the platform's stand-ins do.

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace zel_testing {

enum class ShaderStage { Vertex, Fragment };

// What the reference compiler has against a shader; empty when it accepts it.
[[nodiscard]] std::string findShaderErrors(ShaderStage stage, const std::string& source);

// What the reference compiler or the driver has against a program; empty when both compile and link it.
[[nodiscard]] std::string findProgramErrors(const std::string& vertexSource,
                                            const std::string& fragmentSource);

// Rows from texture coordinate 0 upwards, four floats a texel; read without filtering.
struct ShaderTexture {
    int width = 1;
    int height = 1;
    std::vector<float> texels;
};

// What the driver finds in use in a program, as the shaders declare it: "vec4 QEMatrixes[231]".
struct ProgramInterface {
    std::set<std::string> attributes;
    std::set<std::string> uniforms;
};
[[nodiscard]] ProgramInterface findInterface(const std::string& vertexSource,
                                             const std::string& fragmentSource);

struct ShaderInputs {
    std::map<std::string, ShaderTexture> textures = {};
    // Matrices column by column, arrays one element after the other.
    std::map<std::string, std::vector<float>> uniforms = {};
    // Attributes of a vertex shader, varyings of a fragment shader.
    std::map<std::string, std::vector<float>> variables = {};
};

// These run a shader of either GLSL ES version once, beside the least that makes a program of it. They throw
// std::runtime_error with the driver's words when it does not compile.

// The colour that a fragment shader gives to one pixel, unclamped.
[[nodiscard]] std::array<float, 4> runFragmentShader(const std::string& source,
                                                     const ShaderInputs& inputs = {});
// What a vertex shader writes into one of its outputs; components that the output lacks are 0.
[[nodiscard]] std::array<float, 4> runVertexShader(const std::string& source, const std::string& output,
                                                   const ShaderInputs& inputs);

} // namespace zel_testing
