/*
 * Brings a texture with a single level up to date on the texture unit it is asked for, taking
 * format, size and pixels from the model object.
 */
#include "renderer/caches/buffers/render_pixel_buffer_cache.h"

#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/caches/textures/texture_upload.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

RenderPixelBufferCache::RenderPixelBufferCache(RenderOpenGL& render,
                                               EngineModel::PixelBufferProperty& property)
    : ModelCache(render, property, std::uint32_t(GL_TEXTURE_2D)) {}

void RenderPixelBufferCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith(render, [&] {
        const TexelFormat format =
            getTexelFormat(model->getInternalFormat(), model->getDataFormat(), model->getDataType());
        // Comes first, since the steps below name only the target and so reach whichever texture
        // is bound there.
        bindTexture(render, unit);
        setFilters(render, target, *model, false);
        setLastLevel(render, target, 0);
        // Lives to the end of the lambda, so the pixels stay locked throughout the upload.
        const PixelsLock lock(*model, std::size_t(0));
        uploadImage(target, 0, model->getWidth(0), model->getHeight(0), format, lock.get());
    });
}

} // namespace Mirath::GraphicsEngine
