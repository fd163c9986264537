// The programs of shadow mapping and deferred shading. Depths travel between them packed into colours.

#include "shader_generation/generated_programs/program_writer.h"

namespace Mirath::UIEngine {

using namespace EngineModel::CodeGenerator;

namespace {

// Assigning to the returned handle writes a statement into `main`, so the order of the C++
// assignments is the order of the GLSL ones.
ValueExpression declareLocal(ShaderGenerator& shader, Type type, const std::string& name) {
    return shader.declare(ShaderGenerator::LocalVariable{type, name});
}

ValueExpression declareTarget(ShaderGenerator& fragment, const std::string& name, unsigned location) {
    return fragment.declare(ShaderGenerator::OutVariable{Type::Vec4, name, location});
}

// The vertex as the camera sees it.
ValueExpression writeViewPosition(const ProgramBase& program) {
    // Built up as view * world * skin, so a vertex is first skinned, then placed in the world,
    // then seen from the camera. `viewPos` and `wv` are declared under fixed names, so a program
    // may call this only once.
    const auto viewPos = declareLocal(program.vertex, Type::Vec4, "viewPos");
    const auto wv = declareLocal(program.vertex, Type::Mat4, "wv");
    wv = program.view;
    wv *= program.world;
    if (program.features.hasSkinning)
        wv *= program.skin;
    viewPos = callFunction(program.project, wv, program.positions);
    return viewPos;
}

// A colour takes the place of the texture's.
void writeAlbedo(const ProgramBase& program) {
    ShaderGenerator& fragment = program.fragment;
    const auto albedo = declareTarget(fragment, "my_FragData0", 0);
    if (program.isTextured()) {
        // `textureSignature` fits without a check, because `getShaderVersion` gives version 1 to
        // every kind but the forward one.
        const auto sample = fragment.declareFunction(textureSignature);
        const Varying textureCoords = declareVarying(program, Type::Vec2, "vTextureCoords");
        textureCoords.output = program.vertex.getAttribute("QETextureCoords");
        albedo = callFunction(sample, fragment.getUniform("QETexture"), textureCoords.input);
    }
    // With both features present both assignments are written and the later one wins at run time,
    // so this has to stay below the texture.
    if (program.features.hasColor) {
        program.constantColor = fragment.getUniform("QEColor");
        albedo = program.constantColor;
    }
}

// What the functions of the full-screen passes share.
struct FullScreenPass {
    ShaderGenerator& fragment;
    ValueExpression textureCoords;
    FunctionReference packDepth;
    FunctionReference unpackDepth;
};

// Runs in the vertex shader; the interpolated ray lets `writeLighting` turn a stored depth back
// into a position for each fragment.
void writeFrustumRay(const ProgramBase& program, const ValueExpression& output) {
    const auto calculateFrustumRay = program.vertex.link(qeCalculateFrustumRay);
    output =
        callFunction(calculateFrustumRay, program.vertex.getUniform("QEInvMVPMatrix"), program.positions);
}

// Lights what the G-buffer holds and darkens it where the light does not reach.
void writeLighting(const FullScreenPass& pass, const ValueExpression& frustumRay) {
    ShaderGenerator& fragment = pass.fragment;
    // `main` calls neither function, so the references are dropped. They are linked first because
    // GLSL wants a function declared ahead of its callers.
    fragment.link(qeLinstep);
    fragment.link(qeReduceLightBleeding);
    const auto getShadow = linkFunction(fragment, qeGetShadowVSM,
                                        {"QEViewLight", "QEProjLight", "QEViewSceneInversed", "QEMaxView",
                                         "QEDepthBlurred", "QEDepthBlurredSquared"});
    const auto calculateShading =
        linkFunction(fragment, qeCalculateShading, {"QELightVec", "QEAmbientLight"});
    const auto unpackNormal = fragment.link(qeUnPackNormal);
    const auto getPosition = fragment.link(qeVSPositionFromDepth);
    const auto sample = fragment.declareFunction(textureSignature);
    const auto read = [&](const char* map) {
        return callFunction(sample, fragment.getUniform(map), pass.textureCoords);
    };

    const auto colorTex = declareLocal(fragment, Type::Vec4, "colorTex");
    const auto normal = declareLocal(fragment, Type::Vec3, "normal");
    const auto depth = declareLocal(fragment, Type::Float, "depth");
    const auto pos = declareLocal(fragment, Type::Vec3, "pos");
    const auto s = declareLocal(fragment, Type::Float, "s");
    // Each step feeds a later one: the unpacked depth and the ray give a position, the position
    // gives the shadow factor `s`, and colour, normal and `s` give the lit colour.
    colorTex = read("QEColorMap");
    normal = callFunction(unpackNormal, read("QENormalMap"));
    depth = callFunction(pass.unpackDepth, read("QEDepthMap"));
    pos = callFunction(getPosition, depth, frustumRay);
    s = callFunction(getShadow, pos);
    declareTarget(fragment, "my_FragColor", 0) = callFunction(calculateShading, colorTex, normal, s);
}

// A depth and its square, each blurred.
struct DepthMoments {
    ValueExpression value;
    ValueExpression depth;
    ValueExpression squaredDepth;
};

// The blur returns both moments in one vec2: x is the depth, y its square. Each is packed into a
// colour of its own, so `value` has to be assigned before the two targets read it.
void writeBlur(const FullScreenPass& pass, const FunctionReference& blur, const DepthMoments& moments) {
    moments.value = callFunction(blur, pass.textureCoords);
    moments.depth = callFunction(pass.packDepth, selectFloat(moments.value, ".x"));
    moments.squaredDepth = callFunction(pass.packDepth, selectFloat(moments.value, ".y"));
}

} // namespace

void writeShadowDepthProgram(const ProgramBase& program) {
    ShaderGenerator& vertex = program.vertex;
    const Varying depth = declareVarying(program, Type::Float, "vDepth");
    const auto maxView = vertex.getUniform("QEMaxView");
    const auto packDepth = program.fragment.link(qePackDepth);
    const auto length = vertex.declareFunction(lengthSignature);

    // The argument is evaluated first, so the statements for `viewPos` land in `main` ahead of
    // this assignment. Dividing the length by `QEMaxView` gives a share of the range: 5 over 20
    // becomes 0.25.
    depth.output = callFunction(length, writeViewPosition(program));
    depth.output /= maxView;
    declareTarget(program.fragment, "my_FragColor", 0) = callFunction(packDepth, depth.input);
    // `finalTransform` already holds the skin, which `writeViewPosition` multiplies into its own
    // matrix, so depth and outline both follow the bones.
    program.clipPosition = callFunction(program.project, program.finalTransform, program.positions);
}

void writeGBufferProgram(const ProgramBase& program) {
    ShaderGenerator& vertex = program.vertex;
    ShaderGenerator& fragment = program.fragment;
    const Varying depth = declareVarying(program, Type::Float, "vDepth");
    const auto normals = vertex.getAttribute("QENormals");
    const Varying normal = declareVarying(program, Type::Vec3, "vNormal");
    const auto zFar = vertex.getUniform("QEZFar");
    const auto packDepth = fragment.link(qePackDepth);
    const auto packNormal = fragment.link(qePackNormal);
    const auto calculateNormal = vertex.link(qeCalculateNormal);

    writeAlbedo(program);
    // A view looks along negative z by OpenGL convention, so visible points have a negative z. The
    // division changes `viewPos.z` itself, and the prefix then writes `-viewPos.z`: with `QEZFar`
    // 100, a z of -25 becomes -0.25 and is passed on as 0.25.
    const auto viewZ = selectFloat(writeViewPosition(program), ".z");
    viewZ /= zFar;
    depth.output = ValueExpression(viewZ, Type::Float, "-", "");
    normal.output = callFunction(calculateNormal, program.world, normals);
    declareTarget(fragment, "my_FragData1", 1) = callFunction(packNormal, normal.input);
    declareTarget(fragment, "my_FragData2", 2) = callFunction(packDepth, depth.input);
    program.clipPosition = callFunction(program.project, program.finalTransform, program.positions);
}

void writeFullScreenProgram(const ProgramBase& program) {
    ShaderGenerator& vertex = program.vertex;
    ShaderGenerator& fragment = program.fragment;
    const CachedProgramGenerator::Features& features = program.features;
    const Varying textureCoords = declareVarying(program, Type::Vec2, "vTextureCoords");
    const FullScreenPass pass{fragment, textureCoords.input, fragment.link(qePackDepth),
                              fragment.link(qeUnpackDepth)};
    if (features.hasInvMVPMatrix) {
        const Varying frustumRay = declareVarying(program, Type::Vec4, "vFrustumRay");
        writeFrustumRay(program, frustumRay.output);
        writeLighting(pass, frustumRay.input);
    }
    // The positions are used directly, without `finalTransform`: one function derives the texture
    // coordinates from them, the other the clip position.
    textureCoords.output = callFunction(vertex.link(qeQuadTextureCoords), program.positions);
    program.clipPosition = callFunction(vertex.link(qeProjectIdentity), program.positions);

    // The lit colour comes first.
    const unsigned location = features.hasInvMVPMatrix ? 1 : 0;
    // With lighting, `my_FragData0` sits at location 1 and `my_FragData1` at 2; without it, at 0
    // and 1. The numbers in the names therefore do not tell the location.
    const DepthMoments moments{declareLocal(fragment, Type::Vec2, "value"),
                               declareTarget(fragment, "my_FragData0", location),
                               declareTarget(fragment, "my_FragData1", location + 1)};
    if (features.hasPixelSizeY) {
        linkFunction(fragment, qeGetDepthY, {"QEShadowMap"});
        writeBlur(pass, linkFunction(fragment, qeGetBlurredY, {"QEPixelSizeY"}), moments);
    }
    if (features.hasPixelSizeX) {
        // The Y blur reads the single `QEShadowMap`; this one reads two maps, matching the depth
        // and squared depth that a blur writes to separate targets.
        linkFunction(fragment, qeGetDepth, {"QEDepthBlurredY", "QEDepthBlurredSquaredY"});
        writeBlur(pass, linkFunction(fragment, qeGetBlurred, {"QEPixelSizeX"}), moments);
    }
}

} // namespace Mirath::UIEngine
