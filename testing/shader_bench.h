#pragma once

// Tries shader sources out: on the reference GLSL compiler, and on the machine's OpenGL ES driver, which also
// runs them. It talks to the driver past everything that the engine or the platform's stand-ins do.

#include <array>
#include <map>
#include <string>
#include <vector>

namespace zel_testing {

enum class ShaderStage { Vertex, Fragment };

// What the reference compiler has against a shader; empty when it accepts it.
[[nodiscard]] std::string findShaderErrors(ShaderStage stage, const std::string& source);

// What the driver has against a program; empty when it compiles and links.
[[nodiscard]] std::string findProgramErrors(const std::string& vertexSource,
                                            const std::string& fragmentSource);

// Rows from texture coordinate 0 upwards, four floats a texel; read without filtering.
struct ShaderTexture {
    int width = 1;
    int height = 1;
    std::vector<float> texels;
};

struct ShaderInputs {
    std::map<std::string, ShaderTexture> textures;
    std::map<std::string, std::vector<float>> vec4Arrays;
};

// The colour that a GLSL ES 3.0 fragment shader gives to one pixel, unclamped. Throws std::runtime_error with
// the driver's words when it does not compile.
[[nodiscard]] std::array<float, 4> runFragmentShader(const std::string& source,
                                                     const ShaderInputs& inputs = {});

} // namespace zel_testing
