/*
 * Maps shader names to GLSL texts that were put together while compiling. Each row of one constant
 * table joins a name to a view of its text, so nothing is copied or allocated at run time. The
 * list and the lookup by name both read this table. Several names may share one text, so an edit
 * to a text can change more than one shader.
 */
#include "shader_generation/builtin_programs/shader_sources.h"

#include "shader_generation/builtin_programs/transition_shader_texts.h"
#include "shader_generation/builtin_programs/ui_shader_texts.h"

#include <array>

namespace Mirath::EngineModel {

namespace {

using namespace ShaderText;

// Takes the arrays that join returns; the shared pieces are plain char arrays and do not fit, so a
// piece cannot be listed as a shader by mistake. The view points into the text, which has to be a
// constant of static lifetime.
template <std::size_t size>
constexpr BuiltinShaderSources::Entry entry(std::string_view name, const std::array<char, size>& text) {
    // Leaves out the terminating zero that join keeps at the end: "ab" joined with "c" is an array
    // of 4, and the source is 3 long.
    return {name, {text.data(), size - 1}};
}

// Keep the rows in the order of their names, which getEntries promises. It goes by character code:
// "." comes before digits, digits before capitals, and "_" after capitals, so
// "TransitionUV3DTrColor.vert" stands before "TransitionUV3D_PTE.frag". Shared texts include
// particleVertex, listed under three names, and transitionUVFragment, which also serves
// "TransitionUV_Premult.frag".
constexpr std::array entries = {
    entry("Camera.frag", cameraFragment),
    entry("Camera.vert", cameraVertex),
    entry("Color.frag", colorFragment),
    entry("CursorTextureOpacity.frag", textureOpacityFragment),
    entry("Gray.frag", grayFragment),
    entry("ParticleColor.frag", particleColorFragment),
    entry("ParticleColor.vert", particleVertex),
    entry("ParticleEffect.frag", particleEffectFragment),
    entry("ParticleEffect.vert", particleVertex),
    entry("ParticleUV.frag", particleUVFragment),
    entry("ParticleUV.vert", particleVertex),
    entry("RectUInvertVTransform.vert", rectUInvertVTransformVertex),
    entry("RectUVTransform.vert", rectUVTransformVertex),
    entry("ScreenSpace.vert", screenSpaceVertex),
    entry("SkeletalAnimationColor.vert", skeletalAnimationColorVertex),
    entry("SkeletalAnimationTexture.vert", skeletalAnimationTextureVertex),
    entry("Texture.frag", textureFragment),
    entry("TextureGlyphAtlas.frag", textureGlyphAtlasFragment),
    entry("TextureGlyphAtlas.vert", textureGlyphAtlasVertex),
    entry("TextureGlyphAtlasRGBA.frag", textureGlyphAtlasRGBAFragment),
    entry("TextureLightLinear.frag", textureLightLinearFragment),
    entry("TextureLightSpot.frag", textureLightSpotFragment),
    entry("TextureOpacity.frag", textureOpacityFragment),
    entry("TextureOpacityBlendAdd.frag", textureOpacityBlendAddFragment),
    entry("TextureOpacityBlendMultiply.frag", textureOpacityBlendMultiplyFragment),
    entry("TextureOpacityBlendOne.frag", textureOpacityBlendOneFragment),
    entry("TextureOpacityPremult.frag", textureOpacityPremultFragment),
    entry("TextureOpacityPremultiplyBlendAdd.frag", textureOpacityPremultiplyBlendAddFragment),
    entry("TextureOpacityPremultiplyBlendMultiply.frag", textureOpacityPremultiplyBlendMultiplyFragment),
    entry("TextureOpacityPremultiplyBlendOne.frag", textureOpacityPremultiplyBlendOneFragment),
    entry("TransitionColor.frag", transitionColorFragment),
    entry("TransitionColor.vert", worldViewProjectionVertex),
    entry("TransitionLightSpot.frag", transitionLightSpotFragment),
    entry("TransitionShadow.frag", transitionShadowFragment),
    entry("TransitionShining.frag", transitionShiningFragment),
    entry("TransitionSwipeHorizontal.frag", transitionSwipeHorizontalFragment),
    entry("TransitionSwipeRadial.frag", transitionSwipeRadialFragment),
    entry("TransitionSwipeVertical.frag", transitionSwipeVerticalFragment),
    entry("TransitionSwipe_PTE.frag", transitionSwipePTEFragment),
    entry("TransitionUV.frag", transitionUVFragment),
    entry("TransitionUV.vert", transitionUVVertex),
    entry("TransitionUV3D.frag", transitionUV3DFragment),
    entry("TransitionUV3D.vert", transitionUV3DVertex),
    entry("TransitionUV3DTrColor.frag", transitionUV3DTrColorFragment),
    entry("TransitionUV3DTrColor.vert", transitionUV3DTrColorVertex),
    entry("TransitionUV3D_PTE.frag", transitionUV3DPTEFragment),
    entry("TransitionUV3D_PTE.vert", transitionUV3DPTEVertex),
    entry("TransitionUV_Premult.frag", transitionUVFragment),
    entry("TransitionWave.frag", transitionWaveFragment),
    entry("TransitionWizzle.frag", transitionWizzleFragment),
    entry("VideoTexture.frag", videoTextureFragment),
    entry("VideoTexture.vert", videoTextureVertex),
    entry("WorldViewProjection.vert", worldViewProjectionVertex),
};

} // namespace

// The span views the constant table itself, so it stays valid for the whole run.
std::span<const BuiltinShaderSources::Entry> BuiltinShaderSources::getEntries() {
    return entries;
}

// Compares row by row, with case and the ending included, and does not rely on the order.
// "Texture.frag" is found, "texture.frag" and "Texture" are not.
std::string_view BuiltinShaderSources::find(std::string_view name) {
    const auto found = std::ranges::find(entries, name, &Entry::name);
    return found == entries.end() ? std::string_view() : found->source;
}

} // namespace Mirath::EngineModel
