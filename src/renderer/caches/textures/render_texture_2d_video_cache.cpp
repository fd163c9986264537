/*
 * Lends an external OES texture to the application's updater, which draws into it. validateAt()
 * creates the texture and announces its name; refresh() binds it and asks the updater to draw when
 * a frame is pending or the updater has changed. changeUpdater() tells the old updater of the end
 * before the new one hears of the texture.
 */
#include "renderer/caches/textures/render_texture_2d_video_cache.h"

#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/textures/texture_2d_video_property.h"

#include <utility>

namespace Mirath::GraphicsEngine {

RenderTexture2DVideoCache::RenderTexture2DVideoCache(RenderOpenGL& render,
                                                     EngineModel::Texture2DVideoProperty& property)
    : ModelCache(render, property, std::uint32_t(GL_TEXTURE_EXTERNAL_OES)) {}

void RenderTexture2DVideoCache::release(RenderOpenGL& render) {
    // The updater has to be told before the base class gives the texture up.
    changeUpdater({});
    ModelCache::release(render);
}

// An updater whose onCreateTexture throws is not kept: it is asked again before it would draw.
void RenderTexture2DVideoCache::changeUpdater(const Updater& next) {
    // `updater` is emptied before the call, so that an updater whose callback throws is not told a
    // second time.
    if (const Updater before = std::exchange(updater, {}))
        before->onDestroyTexture();
    if (next)
        next->onCreateTexture(textureName);
    updater = next;
    updatePending = true;
}

void RenderTexture2DVideoCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith(render, [&] {
        if (textureName != 0) {
            updatePending =
                true; // a frame came in while the texture was drawn with: the next refresh shows it
            return;
        }
        bindTexture(render, unit);
        setFilters(render, target, *model, false);
        setWrapModes(target, model->getWrapS(), model->getWrapT());
        changeUpdater(model->getUpdater());
    });
}

void RenderTexture2DVideoCache::refresh(RenderOpenGL& render, std::uint32_t unit) {
    if (model == nullptr)
        return;
    const Updater wanted = model->getUpdater();
    if (wanted == updater && (!updater || (isValid() && !updatePending)))
        return;
    bind(render, unit);
    if (wanted != updater)
        changeUpdater(wanted);
    // Cleared only after bind() and changeUpdater(), because both can set it.
    updatePending = false;
    if (updater)
        updater->onDraw(textureName);
}

} // namespace Mirath::GraphicsEngine
