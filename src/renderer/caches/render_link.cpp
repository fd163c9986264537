/*
 * Lets caches on any thread go back to their renderer under one mutex, until close cuts the way.
 * It also marks both renderers once one borrows a cache from the other, so that caches that lose
 * their renderer invalidate command lists only where a foreign list could name them. The recall
 * count and the epoch are shared by the whole process.
 */
#include "renderer/caches/render_link.h"

#include "renderer/caches/render_cache.h"
#include "renderer/exception.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/recording_epoch.h"

namespace Mirath::GraphicsEngine {

namespace {

std::atomic<std::uint64_t> recallCount = 0;

} // namespace

void RenderLink::releaseCache(RenderCacheImpl& cache) {
    const Runtime::LockGuard lock(mutex);
    if (render == nullptr || cache.handedBack)
        return;
    // Set under the lock and before the call, so a second release of the same cache stops at the
    // check above, whichever thread it comes from.
    cache.handedBack = true;
    render->releaseCache(&cache);
}

void RenderLink::close() {
    const Runtime::LockGuard lock(mutex);
    render = nullptr;
}

void RenderLink::borrowFrom(RenderLink& owner) {
    if (owner.shareGroup != shareGroup)
        throw Exception(
            Exception::IllegalState,
            "It uses an object that is shown on another surface, whose context shares nothing with this one");
    owner.mingled = true;
    mingled = true; // it may record its own caches into the lists of a borrowed drawable
}

void RenderLink::recallLentCaches() const {
    if (mingled)
        recallCommandLists();
}

void RenderLink::recallCommandLists() {
    ++recallCount;
    EngineModel::RecordingEpoch::advance();
}

std::uint64_t RenderLink::getRecallCount() {
    return recallCount;
}

} // namespace Mirath::GraphicsEngine
