/*
 * Fills the two program storages from fixed tables that pair a vertex shader's name with a
 * fragment shader's. A program's number is its row in the table, counted from 0. Both constructors
 * pass their table to one helper, which registers a creator for each row, and the resource program
 * is made inside that creator. The enums in the header name some of these numbers, so a table and
 * its enum have to change together.
 */
#include "shader_generation/builtin_programs/program_storages.h"

#include "scene_model/properties/resource_program.h"

#include <span>

namespace Mirath::UIEngine {

namespace {

using namespace EngineModel;

// Names only, no sources. The tables fill both with string literals, so the pointers stay valid
// for the whole run.
struct ShaderNames {
    const char* vertex;
    const char* fragment;
};

// Where a name is not among the built-in sources, the application's render data provider has the shader.

constexpr ShaderNames transitionPrograms[] = {
    {"TransitionColor.vert", "TransitionColor.frag"},
    {"TransitionUV.vert", "TransitionUV.frag"},
    {"TransitionUV.vert", "TransitionUV_Premult.frag"},
    {"TransitionUV3D.vert", "TransitionUV3D.frag"},
    {"TransitionUV3D.vert", "TransitionSwipeVertical.frag"},
    {"TransitionUV3D.vert", "TransitionSwipeHorizontal.frag"},
    {"TransitionUV3D.vert", "TransitionSwipeRadial.frag"},
    {"TransitionUV3D.vert", "TransitionShadow.frag"},
    {"TransitionUV3D.vert", "TransitionLightSpot.frag"},
    {"TransitionUV3D.vert", "TransitionShining.frag"},
    {"TransitionUV3D.vert", "TransitionWizzle.frag"},
    {"TransitionUV3D.vert", "TransitionWave.frag"},
    {"TransitionUV3DTrColor.vert", "TransitionUV3DTrColor.frag"},
    {"ParticleEffect.vert", "ParticleEffect.frag"},
    {"TransitionUV3D_PTE.vert", "TransitionUV3D_PTE.frag"},
    {"TransitionUV3D_PTE.vert", "TransitionSwipe_PTE.frag"},
    {"Universal.vert", "Universal.frag"},
    {"TransitionUV.vert", "ProcessingFilm.frag"},
    {"TransitionUV3D.vert", "CustomShadow.frag"},
};

// New rows belong at the end, since a row put in or taken out renumbers all that follow. Counted
// from 0, "RectUVTransform.vert" with "TextureOpacity.frag" is row 6, which the enum calls
// Texture, and "VideoTexture.vert" is row 12, Video.
constexpr ShaderNames uiPrograms[] = {
    {"WorldViewProjection.vert", "Gray.frag"},
    {"ScreenSpace.vert", "Texture.frag"},
    {"WorldViewProjection.vert", "Color.frag"},
    {"RectUVTransform.vert", "Texture.frag"},
    {"RectUVTransform.vert", "TextureLinearLight.frag"},
    {"RectUVTransform.vert", "TextureSpotLight.frag"},
    {"RectUVTransform.vert", "TextureOpacity.frag"},
    {"RectUVTransform.vert", "TextureOpacityPremult.frag"},
    {"RectUVTransform.vert", "CursorTextureOpacity.frag"},
    {"RectUInvertVTransform.vert", "TextureOpacity.frag"},
    {"RectUInvertVTransform.vert", "TextureOpacityPremult.frag"},
    {"RectUInvertVTransform.vert", "Texture.frag"},
    {"VideoTexture.vert", "VideoTexture.frag"},
    {"WorldViewProjectionAA.vert", "GrayAA.frag"},
    {"WorldViewProjectionAA.vert", "ColorAA.frag"},
    {"RectUVTransformAA.vert", "TextureAA.frag"},
    {"RectUVTransformAA.vert", "TextureLinearLightAA.frag"},
    {"RectUVTransformAA.vert", "TextureSpotLightAA.frag"},
    {"RectUVTransformAA.vert", "TextureOpacityAA.frag"},
    {"RectUVTransformAA.vert", "TextureOpacityPremultAA.frag"},
    {"RectUVTransformAA.vert", "CursorTextureOpacityAA.frag"},
    {"RectUInvertVTransformAA.vert", "TextureOpacityAA.frag"},
    {"RectUInvertVTransformAA.vert", "TextureAA.frag"},
    {"RectUInvertVTransformAA.vert", "VideoTextureAA.frag"},
    {"RectUInvertVTransform.vert", "TextureOpacity3DAA.frag"},
    {"RectUVTransformAA.vert", "TextureShadow.frag"},
    {"ScreenSpace.vert", "TextureBlur.frag"},
    {"RectUVTransformLight.vert", "TextureLight.frag"},
};

// Counting restarts at 0 with each call, so a storage takes one table: a second call would
// register the same numbers again.
void registerPrograms(ProgramPropertyStorageImplFactory& storage, std::span<const ShaderNames> programs) {
    int32_t id = 0;
    // Each creator keeps a reference to its row, not a copy. The rows must therefore outlive the
    // storage, as the constexpr tables do.
    for (const ShaderNames& names : programs)
        storage.registerCreator(id++,
                                [&names] { return createResourceProgram(names.vertex, names.fragment); });
}

} // namespace

// Registers 0 to 18. Row 3, for example, is the pair for CurvedPicture.
TransitionProgramPropertyStorage::TransitionProgramPropertyStorage() {
    registerPrograms(*this, transitionPrograms);
}

// Registers 0 to 27, numbered apart from the transitions: 7 is PremultipliedTexture here and
// Shadow there.
UIProgramPropertyStorage::UIProgramPropertyStorage() {
    registerPrograms(*this, uiPrograms);
}

} // namespace Mirath::UIEngine
