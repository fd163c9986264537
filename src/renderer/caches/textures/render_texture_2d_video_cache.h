#pragma once

// The render cache of a texture that the application's updater fills, once for each frame of the video or
// camera. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/render_texture_cache.h"

namespace Mirath::EngineModel {
class ExternalVideoTextureUpdaterInterface;
class Texture2DVideoProperty;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class RenderTexture2DVideoCache final
    : public ModelCache<EngineModel::Texture2DVideoProperty, RenderTextureCache> {
public:
    RenderTexture2DVideoCache(RenderOpenGL& render, EngineModel::Texture2DVideoProperty& property);

    void release(RenderOpenGL& render) override;

    void validateAt(RenderOpenGL& render, std::uint32_t unit) override;

    // Before each frame: lets the updater draw when there is something new.
    void refresh(RenderOpenGL& render, std::uint32_t unit);

private:
    using Updater = System::SmartPtr<EngineModel::ExternalVideoTextureUpdaterInterface>;

    void changeUpdater(const Updater& next);

    Updater updater; // the one that was told of the texture
    bool updatePending = true;
};

template <>
struct CacheOf<EngineModel::Texture2DVideoProperty> : ExclusiveCacheKind<RenderTexture2DVideoCache> {};

} // namespace Mirath::GraphicsEngine
