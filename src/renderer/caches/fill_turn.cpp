/*
 * Passes a shared cache from one renderer to the next through its atomic filling state and an
 * optional GPU fence. The constructor claims the cache and orders this context after the last
 * upload, begin announces long work, finish leaves a fence for the others, and the destructor
 * opens the cache again.
 */
#include "renderer/caches/fill_turn.h"

#include "renderer/caches/render_cache.h"
#include "renderer/opengl/gpu_fence.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

// Once the other constructor is through, the destructor ends the turn, whatever happens here.
FillTurn::FillTurn(RenderCacheImpl& shared, RenderOpenGL& render) : FillTurn(render) {
    if (shared.registry == render.getOwnCaches())
        return;
    take(shared);
    // Set only once the claim holds: if take throws, the destructor must not end another
    // renderer's turn.
    cache = &shared;
    comeAfterUpload();
}

FillTurn::~FillTurn() {
    if (cache == nullptr)
        return;
    using Filling = RenderCacheImpl::Filling;
    cache->filling = cache->fence ? Filling::Fenced : Filling::Done;
    cache->filling.notify_all();
}

void FillTurn::take(RenderCacheImpl& shared) const {
    using Filling = RenderCacheImpl::Filling;
    Filling now = shared.filling;
    while (true) {
        if (now == Filling::Running && !render.mayWaitForOthers())
            throw Taken();
        if (now == Filling::Running || now == Filling::Checked) {
            shared.filling.wait(now);
            now = shared.filling;
        } else if (shared.filling.compare_exchange_weak(now, Filling::Checked)) {
            // A failed exchange puts the current state into now, and the loop judges it afresh.
            return;
        }
    }
}

void FillTurn::begin() {
    if (cache == nullptr)
        return;
    cache->filling = RenderCacheImpl::Filling::Running;
    // Wakes those waiting on Checked, so that a renderer that must not wait sees Running and gives
    // up.
    cache->filling.notify_all();
}

void FillTurn::comeAfterUpload() {
    std::unique_ptr<GpuFence>& fence = cache->fence;
    if (!fence || fence->isKnownIn(render.getWindowFrame()))
        return;
    if (!fence->isPassed()) {
        if (fence->holdBackGPU())
            return;
        if (!render.mayWaitForOthers())
            throw Taken();
        begin();
        fence->wait();
    }
    fence.reset();
}

void FillTurn::finish() {
    if (cache == nullptr)
        return;
    if (!cache->isMetByOthers()) {
        cache->lent = false; // whoever meets it next finds no fence
        return;
    }
    cache->fence = GpuFence::create(render);
    // Without a fence the others have nothing to wait for, so the upload is completed before the
    // turn ends.
    if (!cache->fence)
        glFinish();
}

} // namespace Mirath::GraphicsEngine
