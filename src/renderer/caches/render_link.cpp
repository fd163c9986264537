#include "renderer/caches/render_link.h"

#include "renderer/caches/render_cache.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void RenderLink::releaseCache(RenderCacheImpl& cache) {
    const Runtime::LockGuard lock(mutex);
    if (render == nullptr || cache.handedBack)
        return;
    cache.handedBack = true;
    render->releaseCache(&cache);
}

void RenderLink::close() {
    const Runtime::LockGuard lock(mutex);
    render = nullptr;
}

} // namespace Mirath::GraphicsEngine
