#pragma once

// The GLSL functions, uniforms and built-ins that generated material programs are made of. All of it is built
// during static initialisation and never changes, so any thread may use it once the program runs.
// Each constant is called what it is called in GLSL. Whoever links a helper links those that it calls, too.

#include "shader_generation/code_generator/function.h"
#include "shader_generation/code_generator/shader_generator.h"

#include <string>

namespace Mirath::EngineModel::CodeGenerator {

// Positions, normals and texture coordinates.
extern const Function qeProject;
extern const Function qeProjectIdentity;
extern const Function qeCalculateNormal;
extern const Function qePackNormal;
extern const Function qeUnPackNormal;
extern const Function qeCalculateFrustumRay;
extern const Function qeQuadTextureCoords;
extern const Function qeUVwithTextureRect; // the rectangle holds two corners

// Ways to lay a texture's texel (image) over a colour.
extern const Function qeBlendAdd;
extern const Function qeBlendMultiply;
extern const Function qeBlendOne;

extern const Function qeTranspose;

// A depth in [0, 1) spread over the four channels of a colour, the coarsest part in w.
extern const Function qePackDepth;
extern const Function qeUnpackDepth;
extern const Function qeVSPositionFromDepth;

// Variance shadow maps: the depth and its square are blurred along y, then along x, and compared.
extern const Function qeLinstep;
extern const Function qeReduceLightBleeding;
extern const Function qeGetDepth;
extern const Function qeGetDepthY;
extern const Function qeGetBlurredY;
extern const Function qeGetBlurred;
extern const Function qeGetShadowVSM;
extern const Function qeCalculateShading;

// Skinning: the array "QEMatrixes" holds the first three rows of each bone's matrix.
extern const Function qeReconstructBoneMatrix;
extern const Function qeCalculateSkinMatrix;

extern const ShaderGenerator::Uniform QEWorldViewProjection;
extern const ShaderGenerator::Uniform QEWorld;
extern const ShaderGenerator::Uniform QEView;

extern const ShaderGenerator::BuiltinOutVariable gl_Position;
extern const ShaderGenerator::BuiltinOutVariable gl_FragColor;

// Signatures of functions that GLSL provides, for ShaderGenerator::declareFunction.
extern const std::string texture2DSignature;
extern const std::string externalTexture2DSignature;
extern const std::string textureSignature;
extern const std::string lengthSignature;

} // namespace Mirath::EngineModel::CodeGenerator
