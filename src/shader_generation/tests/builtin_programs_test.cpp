/*
 * Checks which shader names the program storages and the ProgramPropertyManager hand out, and
 * whether the built-in sources behind these names work together. A program property carries names
 * instead of source text, so the tests read them back with namesOf and look the text up in
 * BuiltinShaderSources themselves. Storages are asked by number and refuse an unknown one with an
 * exception, which errorFor turns into text. The manager is asked by a pair of names and shares a
 * shader among the programs that name it.
 */
#include "core/runtime/exception.h"
#include "shader_generation/builtin_programs/program_property_manager.h"
#include "shader_generation/builtin_programs/program_storages.h"
#include "shader_generation/builtin_programs/shader_sources.h"
#include "testing/shader_bench.h"

#include <gtest/gtest.h>

#include <set>

namespace Mirath::UIEngine {

namespace {

using namespace EngineModel;
using ShaderNames = std::pair<std::string, std::string>;

// The vertex shader's name comes first. The data of an ExternalResource shader is taken as its
// name, and its size is passed along, so nothing here relies on a closing null.
ShaderNames namesOf(const SmartPtr<ProgramProperty>& program) {
    ShaderNames names;
    for (const auto& [type, name] :
         {std::pair(ShaderType::Vertex, &names.first), std::pair(ShaderType::Fragment, &names.second)}) {
        const SmartPtr<ShaderProperty> shader = program->getShader(type);
        EXPECT_EQ(shader->getShaderType(), type);
        EXPECT_EQ(shader->getDataType(), ShaderDataType::ExternalResource);
        name->assign(shader->getData(), shader->getDataSize());
    }
    return names;
}

// Gives the exception's message, or an empty string for a number that the storage knows.
// Exceptions of other types pass through and fail the test.
std::string errorFor(ProgramPropertyStorage& storage, int32_t id) {
    try {
        storage.getProgramProperty(id);
        return "";
    } catch (const Runtime::Exception& error) {
        return error.what();
    }
}

} // namespace

TEST(BuiltinPrograms, CompileFromBuiltinSources) {
    TransitionProgramPropertyStorage transitions;
    UIProgramPropertyStorage materials;
    // Pairs written out by hand, to which the loop below adds those of the storages. A pair that
    // occurs in both is compiled once, since this is a set.
    std::set<ShaderNames> programs = {{"TextureGlyphAtlas.vert", "TextureGlyphAtlas.frag"},
                                      {"TextureGlyphAtlas.vert", "TextureGlyphAtlasRGBA.frag"},
                                      {"Camera.vert", "Camera.frag"},
                                      {"ParticleColor.vert", "ParticleColor.frag"},
                                      {"ParticleUV.vert", "ParticleUV.frag"},
                                      {"SkeletalAnimationColor.vert", "Color.frag"},
                                      {"SkeletalAnimationTexture.vert", "TextureOpacity.frag"}};
    for (auto* const storage : std::initializer_list<ProgramPropertyStorage*>{&transitions, &materials}) {
        // Counts from 0 up to the first number that is refused. The numbers must therefore have no
        // gaps: a program behind a gap would go unchecked without a failure.
        for (int32_t id = 0; errorFor(*storage, id).empty(); ++id)
            programs.insert(namesOf(storage->getProgramProperty(id)));
    }

    // A set again, because several programs name the same absent shader.
    std::set<std::string> missing;
    for (const auto& [vertexName, fragmentName] : programs) {
        const std::string vertex(BuiltinShaderSources::find(vertexName));
        const std::string fragment(BuiltinShaderSources::find(fragmentName));
        if (vertex.empty())
            missing.insert(vertexName);
        if (fragment.empty())
            missing.insert(fragmentName);
        // A program with one absent half is not compiled. Its other half is checked here only if
        // it also occurs in a complete pair.
        if (!vertex.empty() && !fragment.empty()) {
            EXPECT_EQ(zel_testing::findProgramErrors(vertex, fragment), "");
        }
    }
    // What only an application can bring.
    const std::set<std::string> expected = {"ColorAA.frag",
                                            "CursorTextureOpacityAA.frag",
                                            "CustomShadow.frag",
                                            "GrayAA.frag",
                                            "ProcessingFilm.frag",
                                            "RectUInvertVTransformAA.vert",
                                            "RectUVTransformAA.vert",
                                            "RectUVTransformLight.vert",
                                            "TextureAA.frag",
                                            "TextureBlur.frag",
                                            "TextureLight.frag",
                                            "TextureLinearLight.frag",
                                            "TextureLinearLightAA.frag",
                                            "TextureOpacity3DAA.frag",
                                            "TextureOpacityAA.frag",
                                            "TextureOpacityPremultAA.frag",
                                            "TextureShadow.frag",
                                            "TextureSpotLight.frag",
                                            "TextureSpotLightAA.frag",
                                            "Universal.frag",
                                            "Universal.vert",
                                            "VideoTextureAA.frag",
                                            "WorldViewProjectionAA.vert"};
    // Holds in both directions: a built-in source that gets lost fails here, and so does a name in
    // the list for which a source has since been added.
    EXPECT_EQ(missing, expected);
}

TEST(BuiltinPrograms, AreKnownByNumber) {
    TransitionProgramPropertyStorage transitions;
    UIProgramPropertyStorage materials;
    struct Case {
        // A reference to the base class, so that one table serves both kinds of storage.
        ProgramPropertyStorage& storage;
        int32_t id;
        ShaderNames names;
    };
    // Asking for a program needs no source text: transition 16 answers with Universal.vert and
    // Universal.frag, both of which the test above lists as missing. The entries with plain
    // numbers pin down the numbering itself, which a renumbered enum would otherwise carry along
    // unnoticed.
    const Case cases[] = {
        {transitions, 0, {"TransitionColor.vert", "TransitionColor.frag"}},
        {transitions, TransitionProgramPropertyStorage::Picture, {"TransitionUV.vert", "TransitionUV.frag"}},
        {transitions,
         TransitionProgramPropertyStorage::FadingPicture,
         {"TransitionUV.vert", "TransitionUV_Premult.frag"}},
        {transitions,
         TransitionProgramPropertyStorage::CurvedPicture,
         {"TransitionUV3D.vert", "TransitionUV3D.frag"}},
        {transitions,
         TransitionProgramPropertyStorage::SwipeVertical,
         {"TransitionUV3D.vert", "TransitionSwipeVertical.frag"}},
        {transitions,
         TransitionProgramPropertyStorage::SwipeHorizontal,
         {"TransitionUV3D.vert", "TransitionSwipeHorizontal.frag"}},
        {transitions,
         TransitionProgramPropertyStorage::Shadow,
         {"TransitionUV3D.vert", "TransitionShadow.frag"}},
        {transitions, TransitionProgramPropertyStorage::Wave, {"TransitionUV3D.vert", "TransitionWave.frag"}},
        {transitions,
         TransitionProgramPropertyStorage::ColoredGrid,
         {"TransitionUV3DTrColor.vert", "TransitionUV3DTrColor.frag"}},
        {transitions, 16, {"Universal.vert", "Universal.frag"}},
        {transitions, 17, {"TransitionUV.vert", "ProcessingFilm.frag"}},
        {transitions, 18, {"TransitionUV3D.vert", "CustomShadow.frag"}},
        {materials, UIProgramPropertyStorage::Gray, {"WorldViewProjection.vert", "Gray.frag"}},
        {materials, UIProgramPropertyStorage::Color, {"WorldViewProjection.vert", "Color.frag"}},
        {materials, UIProgramPropertyStorage::Texture, {"RectUVTransform.vert", "TextureOpacity.frag"}},
        {materials,
         UIProgramPropertyStorage::PremultipliedTexture,
         {"RectUVTransform.vert", "TextureOpacityPremult.frag"}},
        {materials,
         UIProgramPropertyStorage::InvertedTexture,
         {"RectUInvertVTransform.vert", "TextureOpacity.frag"}},
        {materials,
         UIProgramPropertyStorage::OpaqueInvertedTexture,
         {"RectUInvertVTransform.vert", "Texture.frag"}},
        {materials, UIProgramPropertyStorage::Video, {"VideoTexture.vert", "VideoTexture.frag"}},
        {materials, 1, {"ScreenSpace.vert", "Texture.frag"}},
        {materials, 3, {"RectUVTransform.vert", "Texture.frag"}},
        {materials, 8, {"RectUVTransform.vert", "CursorTextureOpacity.frag"}},
        {materials, 10, {"RectUInvertVTransform.vert", "TextureOpacityPremult.frag"}},
        {materials, 22, {"RectUInvertVTransformAA.vert", "TextureAA.frag"}},
        {materials, 24, {"RectUInvertVTransform.vert", "TextureOpacity3DAA.frag"}},
        {materials, 27, {"RectUVTransformLight.vert", "TextureLight.frag"}},
    };
    for (const Case& test : cases)
        EXPECT_EQ(namesOf(test.storage.getProgramProperty(test.id)), test.names) << test.id;

    // Both ends are tried, a number far too large and a negative one.
    const std::pair<ProgramPropertyStorage&, int32_t> unknown[] = {
        {transitions, 1000}, {materials, 1000}, {materials, -1}};
    for (const auto& [storage, id] : unknown) {
        // Searched for within the message, which may hold more than this. The number is part of
        // it, so an error about another number does not pass.
        const std::string message =
            "FactoryErrorPolicyException - onUnknownType, aId - " + std::to_string(id);
        EXPECT_NE(errorFor(storage, id).find(message), std::string::npos) << errorFor(storage, id);
    }
}

TEST(BuiltinPrograms, ShareShadersOnlyByName) {
    UIProgramPropertyStorage storage;
    // A storage keeps what it has made, so the same number gives the same object. Programs 6 and 7
    // nevertheless have separate vertex shader objects, unlike those that the manager hands out
    // below.
    const auto texture = storage.getProgramProperty(6);
    EXPECT_EQ(storage.getProgramProperty(6), texture);
    EXPECT_NE(storage.getProgramProperty(7)->getShader(0), texture->getShader(0));

    ProgramPropertyManager manager;
    const std::string vertexName = "TextureGlyphAtlas.vert";
    const auto glyphs = manager.getProgramProperty(vertexName, "TextureGlyphAtlas.frag");
    const auto emoji = manager.getProgramProperty(vertexName, "TextureGlyphAtlasRGBA.frag");
    EXPECT_EQ(namesOf(emoji), ShaderNames(vertexName, "TextureGlyphAtlasRGBA.frag"));
    EXPECT_EQ(manager.getProgramProperty(vertexName, "TextureGlyphAtlas.frag"), glyphs);
    // Both programs name the same vertex shader and so share one object. That is why two programs
    // need three shaders and not four.
    EXPECT_EQ(glyphs->getShader(0), emoji->getShader(0));
    EXPECT_EQ(manager.getProgramCount(), 2u);
    EXPECT_EQ(manager.getShaderCount(), 3u);
    // The order of the names counts. This request also adds a third program, which the count after
    // the removals includes.
    EXPECT_NE(manager.getProgramProperty("TextureGlyphAtlas.frag", vertexName), glyphs);

    // What was handed out stays as it was.
    const auto vertex = glyphs->getShader(0);
    // Removing a shader leaves the programs that use it in place, and names that are not there are
    // passed over.
    manager.removeShader(vertexName);
    manager.removeShader("absent");
    manager.removeProgram(vertexName, "TextureGlyphAtlasRGBA.frag");
    manager.removeProgram("absent", vertexName);
    // Three programs, with the swapped one, less the one removed.
    EXPECT_EQ(manager.getProgramCount(), 2u);
    // The two fragment shaders are left: removing a program does not remove its shaders.
    EXPECT_EQ(manager.getShaderCount(), 2u);
    // The removed program is built anew, and its vertex shader as well. The old shader is still
    // held by `vertex`, so the new one cannot get the same address by chance.
    EXPECT_NE(manager.getProgramProperty(vertexName, "TextureGlyphAtlasRGBA.frag")->getShader(0), vertex);
    EXPECT_EQ(glyphs->getShader(0), vertex);

    manager.clear();
    EXPECT_EQ(manager.getProgramCount() + manager.getShaderCount(), 0u);
    // A new object again, while `glyphs` keeps the old one alive and readable after the manager
    // has let go of it.
    EXPECT_NE(manager.getProgramProperty(vertexName, "TextureGlyphAtlas.frag"), glyphs);
    EXPECT_EQ(namesOf(glyphs), ShaderNames(vertexName, "TextureGlyphAtlas.frag"));
}

} // namespace Mirath::UIEngine
