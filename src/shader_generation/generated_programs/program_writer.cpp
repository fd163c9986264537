/*
 * Picks the kind of program that a set of features calls for and writes both of its shaders.
 * `writeProgram` first sets up the transform, multiplies in the skin if there is one, and then
 * hands the same `ProgramBase` to the writer of that kind, which can rely on the finished
 * transform.
 */
#include "shader_generation/generated_programs/program_writer.h"

namespace Mirath::UIEngine {

using namespace EngineModel::CodeGenerator;

namespace {

void writeSkinning(const ProgramBase& program) {
    ShaderGenerator& vertex = program.vertex;
    linkFunction(vertex, qeReconstructBoneMatrix, {"QEMatrixes"});
    const auto calculateSkinMatrix = vertex.link(qeCalculateSkinMatrix);
    const auto transpose = vertex.link(qeTranspose);
    const auto rows =
        callFunction(calculateSkinMatrix, vertex.getAttribute("QEBones"), vertex.getAttribute("QEWeights"));
    // The skin matrix arrives by rows while GLSL matrices are made of columns, hence the
    // transpose. Multiplied on the right, the skin acts on a position before world, view and
    // projection.
    program.skin = callFunction(transpose, rows);
    program.finalTransform *= program.skin;
}

} // namespace

ProgramKind getProgramKind(const CachedProgramGenerator::Features& features) {
    // Tested first because the lighting pass also reads `QEMaxView`: a material with both would
    // otherwise be taken for a shadow depth program.
    if (features.hasInvMVPMatrix)
        return ProgramKind::FullScreen;
    if (features.hasMaxView)
        return ProgramKind::ShadowDepth;
    if (features.hasZFar)
        return ProgramKind::GBuffer;
    if (features.hasPixelSizeX || features.hasPixelSizeY)
        return ProgramKind::FullScreen;
    return ProgramKind::Forward;
}

void writeProgram(ShaderGenerator& vertex, ShaderGenerator& fragment,
                  const CachedProgramGenerator::Features& features) {
    const ProgramBase program{vertex, fragment, features};
    program.finalTransform = program.worldViewProjection;
    if (features.hasSkinning)
        writeSkinning(program);

    switch (getProgramKind(features)) {
    case ProgramKind::Forward:
        return writeForwardProgram(program);
    case ProgramKind::ShadowDepth:
        return writeShadowDepthProgram(program);
    case ProgramKind::GBuffer:
        return writeGBufferProgram(program);
    case ProgramKind::FullScreen:
        return writeFullScreenProgram(program);
    }
}

// Both sides get the same name and type, because GLSL matches a vertex output to a fragment input
// by name.
Varying declareVarying(const ProgramBase& program, Type type, const std::string& name) {
    return {program.vertex.declare(ShaderGenerator::OutVariable{type, name}),
            program.fragment.declare(ShaderGenerator::InVariable{type, name})};
}

} // namespace Mirath::UIEngine
