#pragma once

// Writes the bodies of generated programs. Statements are C++ assignments of expressions: `a *= b` adds the
// line "a *= b;" to the shader that `a` belongs to.

#include "shader_generation/generated_programs/cached_program_generator.h"
#include "shader_generation/glsl_library/helpers.h"

namespace Mirath::UIEngine {

enum class ProgramKind {
    Forward,     // a colour, a texture or both, faded by an opacity
    ShadowDepth, // the distance from the light
    GBuffer,     // colour, normal and depth into a target each
    FullScreen,  // lights what a G-buffer holds, blurs a shadow map, or both
};

[[nodiscard]] ProgramKind getProgramKind(const CachedProgramGenerator::Features& features);

void writeProgram(CodeGenerator::ShaderGenerator& vertex, CodeGenerator::ShaderGenerator& fragment,
                  const CachedProgramGenerator::Features& features);

// What the programs of all kinds begin with. The members are declared in the shaders in this order.
struct ProgramBase {
    using ShaderGenerator = CodeGenerator::ShaderGenerator;
    using ValueExpression = CodeGenerator::ValueExpression;
    using Type = CodeGenerator::Type;

    ShaderGenerator& vertex;
    ShaderGenerator& fragment;
    const CachedProgramGenerator::Features& features;

    ValueExpression clipPosition = vertex.declare(CodeGenerator::gl_Position);
    ValueExpression worldViewProjection = vertex.declare(CodeGenerator::QEWorldViewProjection);
    ValueExpression world = vertex.declare(CodeGenerator::QEWorld);
    ValueExpression view = vertex.declare(CodeGenerator::QEView);
    CodeGenerator::FunctionReference project = vertex.link(CodeGenerator::qeProject);
    ValueExpression positions = vertex.getAttribute("QEPositions");
    ValueExpression finalTransform =
        vertex.declare(ShaderGenerator::LocalVariable{Type::Mat4, "finalTransform"});
    ValueExpression skin = vertex.declare(ShaderGenerator::LocalVariable{Type::Mat4, "skin"});
    ValueExpression constantColor =
        fragment.declare(ShaderGenerator::LocalVariable{Type::Vec4, "constantColor"});

    [[nodiscard]] bool isTextured() const { return features.hasTexture && features.hasTextureCoords; }
};

// A value that the vertex shader hands to the fragment shader.
struct Varying {
    CodeGenerator::ValueExpression output;
    CodeGenerator::ValueExpression input;
};
[[nodiscard]] Varying declareVarying(const ProgramBase& program, CodeGenerator::Type type,
                                     const std::string& name);

void writeForwardProgram(const ProgramBase& program);
void writeShadowDepthProgram(const ProgramBase& program);
void writeGBufferProgram(const ProgramBase& program);
void writeFullScreenProgram(const ProgramBase& program);

} // namespace Mirath::UIEngine
