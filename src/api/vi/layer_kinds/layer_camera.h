/*
 * Exposes a native camera layer to the API: projection, viewport, scissors, clearing, culling,
 * priority and render target. The methods forward to the native layer and keep no copy of a value
 * here, so a getter reports what that layer holds at the moment. Setters go through hold, which
 * gives a smart pointer for the length of the call, while getters use the plain reference from
 * native. Colours, rays and render targets are converted between API and engine types on the way;
 * the other values are passed on as they are or with a cast.
 */
#pragma once

// The handle of a camera layer. Owner and thread as for VILayer.

#include "api/render/render_target.h"
#include "api/vi/layer.h"
#include "ui/visual_layers/cameras/widget_layer_camera.h"

#include <cstdint>
#include <string>

namespace Qenx {

class VILayerCamera : public VILayer {
public:
    using Native = UIEngine::WidgetLayerCamera;

    // The base constructor runs first and takes the new native layer, so body() is ready for the
    // flag. The constructor below does not set Camera; it wraps a layer that already exists.
    VILayerCamera() : VILayer(makeBound<Native>()) { body().set(Camera, true); }
    // Unlike the others, a surface's camera takes children.
    explicit VILayerCamera(Native& surfaceOwned) : VILayer(surfaceOwned) {}

    void setProjection(const Matrix4f& value) { hold<Native>()->setProjection(value); }
    [[nodiscard]] Matrix4f getProjection() const { return native<Native>().getProjection(); }
    void setFovY(float value) { hold<Native>()->setFovY(value); }
    [[nodiscard]] float getFovY() const { return native<Native>().getFovY(); }
    void setAspect(float value) { hold<Native>()->setAspect(value); }
    [[nodiscard]] float getAspect() const { return native<Native>().getAspect(); }
    void setZNear(float value) { hold<Native>()->setZNear(value); }
    [[nodiscard]] float getZNear() const { return native<Native>().getZNear(); }
    void setZFar(float value) { hold<Native>()->setZFar(value); }
    [[nodiscard]] float getZFar() const { return native<Native>().getZFar(); }
    void setLeft(float value) { hold<Native>()->setLeft(value); }
    [[nodiscard]] float getLeft() const { return native<Native>().getLeft(); }
    void setRight(float value) { hold<Native>()->setRight(value); }
    [[nodiscard]] float getRight() const { return native<Native>().getRight(); }
    void setTop(float value) { hold<Native>()->setTop(value); }
    [[nodiscard]] float getTop() const { return native<Native>().getTop(); }
    void setBottom(float value) { hold<Native>()->setBottom(value); }
    [[nodiscard]] float getBottom() const { return native<Native>().getBottom(); }
    // The class has no setter for this one; here it can only be read.
    [[nodiscard]] float getDistance() const { return native<Native>().getDistance(); }

    void setViewport(const Vector2f& position, const Vector2f& size) {
        hold<Native>()->setViewport(position, size);
    }
    [[nodiscard]] Vector2f getViewportPosition() const { return native<Native>().getViewportPosition(); }
    [[nodiscard]] Vector2f getViewportSize() const { return native<Native>().getViewportSize(); }
    [[nodiscard]] Ray getRay(const Vector2f& point) const {
        // The native getRay writes its answer into this object, so it is created first and read
        // afterwards.
        UIEngine::Ray ray;
        native<Native>().getRay(point.x, point.y, ray);
        // The braces fill the API's Ray by position: origin, direction, visibility mask, geometry
        // flag. Changing the order here or in Ray without the other would mix the values up.
        return {ray.origin, ray.direction, ray.objectVisibilityMask, ray.isGeometryIntersect};
    }
    // Hands over the rectangle only. The switch is a separate native setting, which setScissors
    // passes on.
    void setScissorsRect(const Vector2f& position, const Vector2f& size) {
        hold<Native>()->setScissorsRect(position, size);
    }
    [[nodiscard]] Vector2f getScissorsPosition() const { return native<Native>().getScissorsPosition(); }
    [[nodiscard]] Vector2f getScissorsSize() const { return native<Native>().getScissorsSize(); }
    void setScissors(bool value) { hold<Native>()->setScissors(value); }
    [[nodiscard]] bool isScissorsEnabled() const { return native<Native>().isScissorsEnabled(); }

    // The colour crosses the API as one packed 32-bit number and becomes a Color only here;
    // getClearColor takes the number back out with getValue.
    void setClearColor(std::uint32_t argb) { hold<Native>()->setClearColor(Color(argb)); }
    [[nodiscard]] std::uint32_t getClearColor() const { return native<Native>().getClearColor().getValue(); }
    void setClearColorEnabled(bool value) { hold<Native>()->setClearColorEnabled(value); }
    [[nodiscard]] bool isClearColorEnabled() const { return native<Native>().isClearColorEnabled(); }
    void setClearDepth(bool value) { hold<Native>()->setClearDepth(value); }
    [[nodiscard]] bool isClearDepthEnabled() const { return native<Native>().isClearDepthEnabled(); }
    void setClearStencil(bool value) { hold<Native>()->setClearStencil(value); }
    [[nodiscard]] bool isClearStencilEnabled() const { return native<Native>().isClearStencilEnabled(); }
    void setClearStencilValue(int value) { hold<Native>()->setClearStencilValue(value); }
    [[nodiscard]] int getClearStencilValue() const { return native<Native>().getClearStencilValue(); }
    void enableClearColorPremultiply(bool value) { hold<Native>()->enableClearColorPremultiply(value); }
    [[nodiscard]] bool isClearColorPremultiply() const { return native<Native>().isClearColorPremultiply(); }
    void setSurfaceAlphaApplyMode(int value) { hold<Native>()->setSurfaceAlphaApplyMode(value); }
    [[nodiscard]] int getSurfaceAlphaApplyMode() const { return native<Native>().getSurfaceAlphaApplyMode(); }

    void setFrustumCulling(bool value) { hold<Native>()->setFrustumCulling(value); }
    [[nodiscard]] bool isFrustumCullingEnabled() const { return native<Native>().isFrustumCullingEnabled(); }
    void setPriority(std::uint32_t value) { hold<Native>()->setPriority(value); }
    // The cast makes the result an unsigned 32-bit number, so a negative integer from the native
    // getter, such as -1, would come out as 4294967295.
    [[nodiscard]] std::uint32_t getPriority() const { return std::uint32_t(native<Native>().getPriority()); }
    void setTechnicName(const std::string& value) { hold<Native>()->setTechnicName(value); }
    [[nodiscard]] std::string getTechnicName() const { return native<Native>().getTechnicName(); }
    void setRenderTarget(const RenderTarget& target) {
        hold<Native>()->setRenderTarget(toNative<EngineModel::RenderTarget>(target));
    }
    [[nodiscard]] RenderTarget getRenderTarget() const {
        // Wraps the native target in a new handle on each call, so two calls give two handle
        // objects even for the same target.
        return RenderTarget(native<Native>().getRenderTarget());
    }

private:
    using Color = Mirath::Image::Color;
};

} // namespace Qenx
