/*
 * Passes each frame's rate and surface size to an indicator and lets it draw, with or without an
 * overlay bitmap. `updateNode` stores the numbers under the mutex, calls `draw`, and returns the
 * overlay's node for the surface to show. Position and size set on other threads are picked up
 * when the next overlay is painted.
 */
#include "api/vi/fps_indicator.h"

#include "api/base/upcall_scope.h"
#include "api/vi/fps_overlay.h"
#include "core/runtime/lock_guard.h"

namespace Qenx {

using Mirath::Runtime::LockGuard;

FpsIndicator::State FpsIndicator::getState() const {
    const LockGuard lock(mutex);
    return state;
}

void FpsIndicator::setPosition(const Vector2f& position) {
    const LockGuard lock(mutex);
    state.position = position;
}

void FpsIndicator::setSize(const Vector2f& size) {
    const LockGuard lock(mutex);
    state.size = size;
}

void FpsIndicator::noteFrame(float fps, const Vector2i& surfaceSize) {
    const LockGuard lock(mutex);
    state.fps = fps;
    state.screenSize = {float(surfaceSize.x), float(surfaceSize.y)};
}

FPSIndicatorImpl::FPSIndicatorImpl(FpsIndicator& indicator)
    : adapter(indicator.getAdapter<Link>(indicator).share<Link>()) {}

FPSIndicatorImpl::~FPSIndicatorImpl() = default;

SmartPtr<EngineModel::Group> FPSIndicatorImpl::updateNode(const UIEngine::FrameStatistics& statistics,
                                                          const Vector2i& surfaceSize) {
    const bool answered = adapter->callInsideFrame([&](FpsIndicator& owner) {
        owner.noteFrame(statistics.averageFrameRate, surfaceSize);
        if (owner.hasOverlay)
            paintOverlay(owner);
        else
            owner.draw(nullptr);
    });
    // The overlay survives from earlier frames, so its existence alone is not enough: without an
    // answer from the owner the node must not be shown.
    return answered && overlay ? overlay->getNode() : nullptr;
}

void FPSIndicatorImpl::paintOverlay(FpsIndicator& owner) {
    const UpcallScope scope; // the bitmap is made and found in Java
    if (!overlay)
        overlay = std::make_unique<FpsOverlay>(owner.opacity);
    // The copy releases the mutex before `draw`, which can thus call the getters and setters
    // itself.
    const FpsIndicator::State now = owner.getState();
    // Comes first because it makes the buffer that `getBitmap` reads.
    overlay->place(now.position, now.size);
    owner.draw(overlay->getBitmap().get());
    overlay->showBitmap();
}

} // namespace Qenx
