/*
 * Fills a texture with an image that is looked up by name. The model gives just the name; the
 * image goes into a property made for this validation, from which the levels, filters and wrap
 * modes are taken. That property is gone afterwards, so the next validation loads the image again.
 */
#include "renderer/caches/textures/render_external_texture_2d_cache.h"

#include "image/image.h"
#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/caches/textures/texture_upload.h"
#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/image_texture_2d_property.h"

namespace Mirath::GraphicsEngine {

RenderExternalTexture2DCache::RenderExternalTexture2DCache(RenderOpenGL& render,
                                                           EngineModel::ExternalTexture2DProperty& property)
    : ModelCache(render, property, std::uint32_t(GL_TEXTURE_2D)) {}

void RenderExternalTexture2DCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith(render, [&] {
        bindTexture(render, unit);
        EngineModel::ImageTexture2DProperty image;
        image.setImage(render.getRenderDataProvider()->loadImage(model->getName()));
        TextureLevels levels;
        uploadLevels(render, image, levels);
        // Has to follow uploadLevels, which fills in the local levels.
        setFilters(render, target, image, levels.isComplete);
        setWrapModes(target, image.getWrapS(), image.getWrapT());
    });
}

} // namespace Mirath::GraphicsEngine
