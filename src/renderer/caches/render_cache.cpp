#include "renderer/caches/render_cache.h"

#include "renderer/opengl/render_opengl.h"

#include <atomic>

namespace Mirath::GraphicsEngine {

namespace {

std::uint64_t makeSerial() {
    static std::atomic<std::uint64_t> last = 0;
    return ++last;
}

} // namespace

RenderCacheImpl::RenderCacheImpl(RenderOpenGL& render)
    : serial(makeSerial()), link(render.getCaches().getLink()) {}

void RenderCacheImpl::handBack(bool modelLivesOn) {
    stillNamed = modelLivesOn;
    link->releaseCache(*this);
}

} // namespace Mirath::GraphicsEngine
