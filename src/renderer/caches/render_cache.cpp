#include "renderer/caches/render_cache.h"

#include "renderer/opengl/render_opengl.h"
#include "renderer/serial.h"

namespace Mirath::GraphicsEngine {

RenderCacheImpl::RenderCacheImpl(RenderOpenGL& render)
    : serial(makeSerial()), link(render.getCaches().getLink()) {}

void RenderCacheImpl::handBack(bool modelLivesOn) {
    stillNamed = modelLivesOn;
    link->releaseCache(*this);
}

} // namespace Mirath::GraphicsEngine
