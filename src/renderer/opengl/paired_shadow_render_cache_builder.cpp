#include "renderer/opengl/paired_shadow_render_cache_builder.h"

#include "renderer/caches/cache_creation.h"
#include "renderer/caches/textures/render_texture_2d_cache.h"

namespace Mirath::GraphicsEngine {

void PairedShadowRenderCacheBuilder::build(const System::SmartPtr<EngineModel::Texture2DProperty>& texture) {
    // A surface's renderer may have deleted the texture that is bound here, and this one may get its name.
    shadowRender.forgetTextureBindings();
    createCache(shadowRender, *texture);
}

} // namespace Mirath::GraphicsEngine
