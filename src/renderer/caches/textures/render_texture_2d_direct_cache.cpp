/*
 * Keeps an external OES texture showing the platform buffer that its property currently has, by
 * way of an EGL image. Validation binds the texture, compares the held buffer with the property's
 * and makes a new image when they differ. An image that can't be made or attached is logged and
 * not thrown.
 */
#include "renderer/caches/textures/render_texture_2d_direct_cache.h"

#include "core/logging/log_always.h"
#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/textures/texture_2d_direct_property.h"

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

namespace {

void reportImageError(std::int32_t error) {
    if (error != EGL_SUCCESS)
        Logging::logAlways(Logging::Priority::Error, "Core",
                           "RenderTexture2DDirectCache: a buffer can't be shown: error code %d", error);
}

} // namespace

RenderTexture2DDirectCache::RenderTexture2DDirectCache(RenderOpenGL& render,
                                                       EngineModel::Texture2DDirectProperty& property)
    : ModelCache(render, getPictureOf(property), std::uint32_t(GL_TEXTURE_EXTERNAL_OES)) {
    createImage();
}

void RenderTexture2DDirectCache::createImage() {
    // Kept even when the image fails, so that the same buffer is not tried and logged again at
    // each validation.
    buffer = model->getGraphicBuffer();
    image.reset();
    if (buffer)
        reportImageError(image.create(*buffer));
    else
        Logging::logAlways(Logging::Priority::Error, "Core",
                           "RenderTexture2DDirectCache: a texture has no buffer");
}

void RenderTexture2DDirectCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    image.reset();
}

void RenderTexture2DDirectCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith(render, [&] {
        model->takeChanges();
        const bool isNew = bindTexture(render, unit);
        if (isNew)
            setFilters(render, target, *model, false);
        // A copy of another texture brings its buffer along.
        const bool isReplaced = buffer != model->getGraphicBuffer();
        if (isReplaced)
            createImage();
        // The image from the constructor waits here for its texture, hence `isNew`. A replaced
        // buffer has to be attached again although the texture name stays the same.
        if (image && (isNew || isReplaced))
            reportImageError(image.showIn(target));
    });
}

void RenderTexture2DDirectCache::bind(RenderOpenGL& render, std::uint32_t unit) {
    if (textureName != 0 || isBeingFilled())
        validateAt(render, unit);
    render.bindTexture(unit, target, textureName);
}

} // namespace Mirath::GraphicsEngine
