/*
 * Writes programs with a single output colour, made from a constant colour, a texture or a blend
 * of both, and then faded by an opacity. `writeForwardProgram` fixes the order: the constant
 * colour is prepared first, since the texture step blends with it, and the opacity comes after the
 * colour is complete. The helpers choose the output, the sampling function and the coordinates
 * that suit the shader version and the features.
 */
#include "shader_generation/generated_programs/program_writer.h"

namespace Mirath::UIEngine {

using namespace EngineModel::CodeGenerator;

namespace {

// GLSL ES 3.00 has no `gl_FragColor`, so version 1 declares its own output.
ValueExpression declareFinalColor(ShaderGenerator& fragment) {
    if (fragment.getVersion() == 1)
        return fragment.declare(ShaderGenerator::OutVariable{Type::Vec4, "my_FragColor", 0});
    return fragment.declare(gl_FragColor);
}

const std::string& getSamplingSignature(const ProgramBase& program) {
    if (program.fragment.getVersion() == 1)
        return textureSignature;
    return program.features.hasExternalTexture ? externalTexture2DSignature : texture2DSignature;
}

void writeTextureCoords(const ProgramBase& program, const ValueExpression& output) {
    ShaderGenerator& vertex = program.vertex;
    const auto textureCoords = vertex.getAttribute("QETextureCoords");
    if (!program.features.hasTextureRect) {
        output = textureCoords;
        return;
    }
    const auto moveIntoRect = vertex.link(qeUVwithTextureRect);
    output = callFunction(moveIntoRect, vertex.getUniform("QETextureRect"), textureCoords);
}

FunctionReference linkBlending(const ProgramBase& program) {
    // The blend mode is made of two bits, so 0 to 3 stays within the table. Modes 2 and 3 both
    // multiply, though their descriptors differ and they are cached as two programs.
    const Function* const byMode[] = {&qeBlendOne, &qeBlendAdd, &qeBlendMultiply, &qeBlendMultiply};
    return program.fragment.link(*byMode[program.features.blendMode]);
}

// The texture, laid over the constant colour if there is one.
void writeTexture(const ProgramBase& program, const ValueExpression& finalColor) {
    ShaderGenerator& fragment = program.fragment;
    const auto sample = fragment.declareFunction(getSamplingSignature(program));
    const Varying textureCoords = declareVarying(program, Type::Vec2, "vTextureCoords");
    writeTextureCoords(program, textureCoords.output);

    const auto textureColor = fragment.declare(ShaderGenerator::LocalVariable{Type::Vec4, "textureColor"});
    textureColor = callFunction(sample, fragment.getUniform("QETexture"), textureCoords.input);
    if (program.features.hasColor)
        finalColor = callFunction(linkBlending(program), textureColor, program.constantColor);
    else
        finalColor = textureColor;
}

} // namespace

void writeForwardProgram(const ProgramBase& program) {
    const CachedProgramGenerator::Features& features = program.features;
    const auto& constantColor = program.constantColor;
    const auto finalColor = declareFinalColor(program.fragment);

    if (features.hasColor) {
        // Copied because a uniform is read-only in GLSL, and premultiplying changes the colour:
        // (1, 0.5, 0, 0.5) becomes (0.5, 0.25, 0, 0.5).
        constantColor = program.fragment.getUniform("QEColor");
        if (features.premultiplied)
            selectVec3(constantColor, ".rgb") *= selectFloat(constantColor, ".a");
    }
    if (program.isTextured())
        writeTexture(program, finalColor);
    else if (features.hasColor)
        finalColor = constantColor;

    if (features.hasOpacity) {
        // Premultiplied colours fade in all four components, others in alpha alone. At opacity
        // 0.5, (0.4, 0.2, 0, 0.8) becomes (0.2, 0.1, 0, 0.4) in the first case and (0.4, 0.2, 0,
        // 0.4) in the second. The copied handle still ends in `finalColor`, so the product reaches
        // it.
        const auto faded = features.premultiplied ? finalColor : selectFloat(finalColor, ".a");
        faded *= program.fragment.getUniform("QEOpacity");
    }
    program.clipPosition = callFunction(program.project, program.finalTransform, program.positions);
}

} // namespace Mirath::UIEngine
