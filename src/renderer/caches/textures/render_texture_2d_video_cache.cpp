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
    tellThatTextureGoes();
    ModelCache::release(render);
}

void RenderTexture2DVideoCache::onDetach() {
    tellThatTextureGoes();
    ModelCache::onDetach();
}

void RenderTexture2DVideoCache::tellThatTextureGoes() {
    EngineModel::ExternalVideoTextureUpdaterInterface* updater = nullptr;
    {
        const auto lock = lockModel();
        if (model != nullptr && textureName != 0)
            updater = model->getUpdater();
        model = nullptr;
    }
    if (updater != nullptr)
        updater->onDestroyTexture();
}

void RenderTexture2DVideoCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith([&] {
        if (textureName != 0) {
            updatePending =
                true; // a frame came in while the texture was drawn with: the next refresh shows it
            return;
        }
        bindTexture(render, unit);
        setFilters(render, target, *model, false);
        setWrapModes(target, model->getWrapS(), model->getWrapT());
        if (model->getUpdater() != nullptr)
            model->getUpdater()->onCreateTexture(textureName);
    });
}

void RenderTexture2DVideoCache::refresh(RenderOpenGL& render, std::uint32_t unit) {
    if (model == nullptr || model->getUpdater() == nullptr || (isValid() && !updatePending))
        return;
    bind(render, unit);
    updatePending = false;
    model->getUpdater()->onDraw(textureName);
}

} // namespace Mirath::GraphicsEngine
