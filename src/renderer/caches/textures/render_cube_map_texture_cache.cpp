/*
 * Uploads the six faces of a cube map and sets up its sampling. validateAt binds the texture, has
 * uploadFace send the stored levels of one face after another, and then either generates mipmaps
 * for the whole cube or makes the last stored level the last one. The model is told to discard its
 * data once the last face is up.
 */
#include "renderer/caches/textures/render_cube_map_texture_cache.h"

#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/caches/textures/texture_upload.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/textures/cube_map_texture_property.h"

namespace Mirath::GraphicsEngine {

using EngineModel::CubeMapTextureProperty;

RenderCubeMapTextureCache::RenderCubeMapTextureCache(RenderOpenGL& render, CubeMapTextureProperty& property)
    : ModelCache(render, getPictureOf(property), std::uint32_t(GL_TEXTURE_CUBE_MAP)) {}

void RenderCubeMapTextureCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith(render, [&] {
        model->takeChanges();
        bindTexture(render, unit);
        bool isGenerating = model->isGenerateMipmapsEnabled();
        // One face whose format the driver can't make mipmaps of rules them out for the whole
        // cube. The &= does not short-circuit, so the remaining faces are still uploaded.
        for (std::uint32_t face = 0; face < CubeMapTextureProperty::faceCount; ++face)
            isGenerating &= uploadFace(render, face);
        if (isGenerating)
            generateMipmaps(render, target);
        else
            setLastLevel(render, target, static_cast<std::int32_t>(model->getNumMipmaps()) - 1);
        model->discardData();

        setFilters(render, target, *model, isGenerating);
        setWrapModes(target, model->getWrapS(), model->getWrapT());
    });
}

// Returns whether the driver can make mipmaps of it.
bool RenderCubeMapTextureCache::uploadFace(RenderOpenGL& render, std::uint32_t face) {
    const TexelFormat format =
        getTexelFormat(model->getInternalFormat(face), model->getDataFormat(face), model->getDataType(face));
    for (std::size_t level = 0; level < model->getNumMipmaps(); ++level) {
        // Face 1 goes to GL_TEXTURE_CUBE_MAP_NEGATIVE_X, as the six targets have consecutive
        // values. A level without pixels is skipped.
        const PixelsLock lock(*model, face, level);
        if (lock)
            uploadImage(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, level, model->getSize(level),
                        model->getSize(level), format, lock.get());
    }
    return canGenerateMipmaps(render, format);
}

} // namespace Mirath::GraphicsEngine
