#include "renderer/opengl/paired_shadow_render_cache_builder.h"

#include "renderer/caches/textures/render_texture_2d_cache.h"

namespace Mirath::GraphicsEngine {

void PairedShadowRenderCacheBuilder::build(const System::SmartPtr<EngineModel::Texture2DProperty>& texture) {
    const System::SmartPtr<RenderTexture2DCache> cache(new RenderTexture2DCache(shadowRender, *texture));
    // Before anybody can release it, and before the upload, which may fail.
    pairedRender.getCaches().registerDedicatedCache(cache);
    texture->setCache(cache);
    // The surface's renderer may have deleted the texture that is bound here, and this one may get its name.
    shadowRender.forgetTextureBindings();
    cache->validate(shadowRender);
}

} // namespace Mirath::GraphicsEngine
