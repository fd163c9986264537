#include "api/vi/fps_indicator.h"

#include "api/base/upcall_scope.h"
#include "api/vi/fps_overlay.h"
#include "core/runtime/lock_guard.h"

namespace Qenx {

using Mirath::Runtime::LockGuard;

FPSIndicatorImpl::FPSIndicatorImpl(FpsIndicator& owner, bool hasOverlay, const Rect& rect, float opacity)
    : AdapterOf(owner), hasOverlay(hasOverlay), opacity(opacity) {
    state.position = {rect.x1, rect.y1};
    state.size = {rect.x2 - rect.x1, rect.y2 - rect.y1};
}

FPSIndicatorImpl::~FPSIndicatorImpl() = default;

FPSIndicatorImpl::State FPSIndicatorImpl::getState() const {
    const LockGuard lock(mutex);
    return state;
}

void FPSIndicatorImpl::setPosition(const Vector2f& position) {
    const LockGuard lock(mutex);
    state.position = position;
}

void FPSIndicatorImpl::setSize(const Vector2f& size) {
    const LockGuard lock(mutex);
    state.size = size;
}

SmartPtr<EngineModel::Group> FPSIndicatorImpl::updateNode(const UIEngine::FrameStatistics& statistics,
                                                          const Vector2i& surfaceSize) {
    const State now = noteFrame(statistics.averageFrameRate, surfaceSize);
    const bool answered = call([&](FpsIndicator& owner) {
        if (hasOverlay)
            paintOverlay(owner, now);
        else
            owner.draw(nullptr);
    });
    return answered && overlay ? overlay->getNode() : UIEngine::emptyPointer<EngineModel::Group>();
}

FPSIndicatorImpl::State FPSIndicatorImpl::noteFrame(float fps, const Vector2i& surfaceSize) {
    const LockGuard lock(mutex);
    state.fps = fps;
    state.screenSize = {float(surfaceSize.x), float(surfaceSize.y)};
    return state;
}

void FPSIndicatorImpl::paintOverlay(FpsIndicator& owner, const State& now) {
    const UpcallScope scope; // the bitmap is made and found in Java
    if (!overlay)
        overlay = std::make_unique<FpsOverlay>(opacity);
    overlay->place(now.position, now.size);
    owner.draw(overlay->getBitmap().get());
    overlay->showBitmap();
}

} // namespace Qenx
