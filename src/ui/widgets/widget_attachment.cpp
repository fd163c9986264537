/*
 * Links a widget to whatever its root layer is attached to: glue logic, surface, screen, camera
 * and animation events. The surface is looked up through the root layer on each call; methods that
 * cannot work without one throw through requireSurface, while the cursor methods just record the
 * state and skip the drawing. Animation changes arrive in onVisualLayerAnimationsStateChanged and
 * leave as a task posted to the surface, with the listener guarded by animationListenerMutex.
 */
#include "ui/widgets/widget.h"

#include "core/runtime/exception.h"
#include "ui/base/exception.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/frame/glue_logic.h"
#include "ui/visual_layers/cameras/widget_layer_camera.h"
#include "ui/widget_layers/animation_state_task.h"
#include "ui/widgets/surface.h"

#include <utility>

namespace Mirath::UIEngine {

using OnWidgetAnimationsStateChanged =
    AnimationStateTask<WeakLink<Widget>, &Widget::getWidgetAnimationListener>;

// Only a weak link is kept, so the logic can be set again once the earlier one has died. An
// expired or null link throws.
void Widget::setGlueLogic(const WeakPtr<GlueLogic>& logic) {
    const SmartPtr<GlueLogic> alive = logic.lock();
    if (!alive || glueLogic.lock())
        throw Exception("Widget::setGlueLogic: try to reset glueLogic or set NULL glueLogic");
    // Comes before both assignments, so a throw here leaves widget and layer as they were.
    rootLayer->requireGlueLogic(alive.get());
    glueLogic.set(logic);
    rootLayer->setGlueLogic(logic);
}

// Null both when the root layer has no surface and when its surface is not a Surface.
Surface* Widget::getSurface() const {
    return dynamic_cast<Surface*>(rootLayer->getSurface());
}

Surface* Widget::requireSurface() const {
    if (Surface* const surface = getSurface())
        return surface;
    throw Runtime::NullPointerException(rootLayer->getGlueLogic().lock() ? "Widget has no Surface"
                                                                         : "Widget has no Glue logic");
}

SmartPtr<Screen> Widget::getDefaultScreen() const {
    return requireSurface()->getDefaultScreen();
}

void Widget::syncUIAndVisualModels() const {
    requireSurface()->forceSynchronization();
}

void Widget::showMagnifier(const Vector2f& local) const {
    // With w = 1 the translation counts: a shift by (10, 20) takes local (3, 4) to (13, 24).
    const Vector4f point = getRelativeTransform(nullptr) * Vector4f(local.x, local.y, 0, 1);
    requireSurface()->showMagnifier({point.x, point.y});
}

void Widget::hideMagnifier() const {
    requireSurface()->hideMagnifier();
}

// The same object is refilled on each call, so values read from it earlier may change. Without a
// surface this throws before the old values are touched.
SmartPtr<CameraSnapshot>& Widget::getCameraSnapshot() {
    const WidgetLayerCamera& camera = *requireSurface()->getDefaultCamera();
    if (!cameraSnapshot)
        cameraSnapshot.reset(new CameraSnapshot);
    *cameraSnapshot = {camera.getProjection(), camera.getFullTransform(), camera.getViewportPosition(),
                       camera.getViewportSize()};
    return cameraSnapshot;
}

void Widget::showCursor(const Vector2f& size, const Vector2f& position, const Image::Color& color) {
    const SmartPtr<Widget> self = holdSelf();
    // Recorded even without focus or surface; only the call to the surface depends on them.
    cursor = CursorInfo{size, position, color, true};
    if (isInFocus() && hasSurface())
        getSurface()->showCursor(this, size, position, color);
}

void Widget::moveCursor(const Vector2f& size, const Vector2f& position, const Image::Color& color) {
    if (!cursor)
        return;
    const SmartPtr<Widget> self = holdSelf();
    // The shown flag is carried over, so moving a hidden cursor does not mark it as shown.
    cursor = CursorInfo{size, position, color, cursor->shown};
    if (isInFocus() && hasSurface())
        getSurface()->moveCursor(this, size, position, color);
}

void Widget::hideCursor() {
    if (cursor)
        cursor->shown = false;
    hideSurfaceCursor();
}

// Leaves the cursor record alone, so a cursor hidden only here still counts as shown.
void Widget::hideSurfaceCursor() {
    if (Surface* const surface = getSurface())
        surface->hideCursor(this);
}

void Widget::setWidgetAnimationListener(WidgetAnimationStateListener* listener) {
    // In this order: the thread that draws holds the first when it takes the second.
    const DrawControllerLock modelLock(rootLayer->getSurface());
    const Runtime::LockGuard lock(animationListenerMutex);
    animationStateListener = listener;
    rootLayer->getVisualLayer()->setAnimationStateListener(&partnerRelay);
    // Tells leavePartner that there is a relay to take out.
    listensToPartner = true;
    rootLayer->setAnimationStateListener(nullptr);
}

Widget::WidgetAnimationStateListener* Widget::getWidgetAnimationListener() const {
    const Runtime::LockGuard lock(animationListenerMutex);
    return animationStateListener;
}

void Widget::leavePartner() noexcept {
    if (!std::exchange(listensToPartner, false))
        return;
    const DrawControllerLock lock(rootLayer->getSurface());
    const SmartPtr<VisualLayer> partner = rootLayer->getVisualLayer();
    // Another listener may have replaced the relay since; that one must stay.
    if (partner->getAnimationStateListener() == &partnerRelay)
        partner->setAnimationStateListener(nullptr);
}

void Widget::onVisualLayerAnimationsStateChanged(bool started) {
    // No cast to Surface: that part of it may be ending on the UI thread.
    LayersSurface* const surface =
        getWidgetAnimationListener() != nullptr ? rootLayer->getSurface() : nullptr;
    if (surface == nullptr)
        return;
    // The lambda's scope frees the mutex before postTask runs, so the surface is never called with
    // it held. The task gets a weak link and does not keep the widget alive.
    const auto makeTask = [&] {
        const Runtime::LockGuard lock(animationListenerMutex);
        return SmartPtr<Runtime::Runnable>(new OnWidgetAnimationsStateChanged(weakThis, started));
    };
    surface->postTask(makeTask());
}

} // namespace Mirath::UIEngine
