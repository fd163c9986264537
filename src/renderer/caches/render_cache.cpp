/*
 * Binds a cache to the registry of the renderer that made it, and returns it there when its model
 * object lets go.
 */
#include "renderer/caches/render_cache.h"

#include "renderer/opengl/gpu_fence.h"
#include "renderer/opengl/render_opengl.h"
#include "renderer/serial.h"

namespace Mirath::GraphicsEngine {

RenderCacheImpl::RenderCacheImpl(RenderOpenGL& render)
    : serial(makeSerial()), registry(render.getOwnCaches()) {}

// Defined here because the header only declares GpuFence, which its unique_ptr needs complete.
RenderCacheImpl::~RenderCacheImpl() = default;

void RenderCacheImpl::handBack(bool modelLivesOn) {
    registry->releaseCache(*this, modelLivesOn);
}

} // namespace Mirath::GraphicsEngine
