#include "renderer/caches/fill_turn.h"

#include "renderer/caches/render_cache.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

FillTurn::FillTurn(RenderCacheImpl& shared, RenderOpenGL& render) : render(render) {
    if (shared.registry == render.getOwnCaches())
        return;
    while (shared.beingFilled.exchange(true)) {
        if (!render.waitsForOthers)
            throw Taken();
        shared.beingFilled.wait(true);
    }
    cache = &shared;
}

FillTurn::~FillTurn() {
    if (cache == nullptr)
        return;
    cache->beingFilled = false;
    cache->beingFilled.notify_all();
}

void FillTurn::finish() {
    if (cache != nullptr && cache->isMetByOthers() && cache->registry->isUsedByOthers(render))
        glFinish();
}

} // namespace Mirath::GraphicsEngine
