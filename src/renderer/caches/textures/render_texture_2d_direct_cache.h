#pragma once

// The render cache of a texture that shows the platform buffer of its property: whatever is written into the
// buffer is there at the next draw, without an upload. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/native_buffer_image.h"
#include "renderer/caches/textures/render_texture_cache.h"

namespace Mirath::EngineModel {
class GraphicBuffer;
class Texture2DDirectProperty;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class RenderTexture2DDirectCache final
    : public ModelCache<EngineModel::Texture2DDirectProperty, RenderTextureCache> {
public:
    RenderTexture2DDirectCache(RenderOpenGL& render, EngineModel::Texture2DDirectProperty& property);

    void release(RenderOpenGL& render) override;

    void validateAt(RenderOpenGL& render, std::uint32_t unit) override;
    // Binds no texture as long as the cache was never validated.
    void bind(RenderOpenGL& render, std::uint32_t unit) override;

private:
    void createImage();

    System::SmartPtr<EngineModel::GraphicBuffer> buffer; // the one that `image` shows
    NativeBufferImage image;
};

template <>
struct CacheOf<EngineModel::Texture2DDirectProperty> : SharedCacheKind<RenderTexture2DDirectCache> {};

} // namespace Mirath::GraphicsEngine
