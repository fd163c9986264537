/*
 * Gives the application a camera whose calls are passed straight to an engine camera that the
 * handle shares. Setters forward their arguments and getters hand back values, so state lives in
 * the engine object alone. Handles and values of this layer are converted on the way: render
 * targets to shared pointers, boxes to two corners, colours to packed integers.
 */
#pragma once

// A camera of the application's own. It keeps nothing itself: every operation is one of the engine's camera.
// On the thread that owns the scene.

#include "api/base/value_types.h"
#include "api/render/render_target.h"
#include "scene_model/nodes/camera.h"

#include <cstdint>
#include <string>

namespace Qenx {

// Each operation goes through native(), which throws for an empty handle. The class is its own
// family, so no cast is checked at run time.
class Camera : public HandleOf<EngineModel::Camera> {
public:
    // Makes a new engine camera at once. Copying a Camera copies the handle, so both copies then
    // change the same engine object.
    Camera() : HandleOf(makeHandleOfNew<Native>()) {}

    [[nodiscard]] std::string getTechnicName() const { return native().getTechnicName(); }
    void setTechnicName(const std::string& name) { native().setTechnicName(name); }

    // The matrix is a copy; changing it does nothing to the camera until it goes back through
    // setProjection.
    [[nodiscard]] Matrix4f getProjection() const { return native().getProjection(); }
    void setProjection(const Matrix4f& matrix) { native().setProjection(matrix); }
    [[nodiscard]] Matrix4f getWorldTransformation() const { return native().getWorldTransformation(); }
    void setWorldTransformation(const Matrix4f& matrix) { native().setWorldTransformation(matrix); }
    [[nodiscard]] float getDistance() const { return native().getDistance(); }
    [[nodiscard]] Box3f getBoundingBox() const {
        // The corners are copied out, so the result stays as it is when the camera's box changes
        // later.
        const Mirath::BoundingBox& box = native().getBoundingBox();
        return {box.minimum, box.maximum};
    }

    void setViewport(const Vector2f& position, const Vector2f& size) { native().setViewport(position, size); }
    [[nodiscard]] Vector2f getViewportPosition() const { return native().getViewportPosition(); }
    [[nodiscard]] Vector2f getViewportSize() const { return native().getViewportSize(); }
    void setScissorsRect(const Vector2f& position, const Vector2f& size) {
        native().setScissorsRect(position, size);
    }
    [[nodiscard]] Vector2f getScissorsPosition() const { return native().getScissorsPosition(); }
    [[nodiscard]] Vector2f getScissorsSize() const { return native().getScissorsSize(); }
    void setScissors(bool enabled) { native().setScissors(enabled); }
    [[nodiscard]] bool isScissorsEnabled() const { return native().isScissorsEnabled(); }

    // Colours are 0xAARRGGBB.
    void setClearColor(std::uint32_t color) { native().setClearColor(Mirath::Image::Color(color)); }
    // An opaque blue, for example, reads 0xFF0000FF in this packing.
    [[nodiscard]] std::uint32_t getClearColor() const { return native().getClearColor().getValue(); }
    void setClearColorEnabled(bool enabled) { native().setClearColorEnabled(enabled); }
    [[nodiscard]] bool isClearColorEnabled() const { return native().isClearColorEnabled(); }
    // The argument is a switch, not a depth to clear to; setClearStencil takes a switch in the
    // same way.
    void setClearDepth(bool enabled) { native().setClearDepth(enabled); }
    [[nodiscard]] bool isClearDepthEnabled() const { return native().isClearDepthEnabled(); }
    void setClearStencil(bool enabled) { native().setClearStencil(enabled); }
    [[nodiscard]] bool isClearStencilEnabled() const { return native().isClearStencilEnabled(); }

    void setFrustumCulling(bool enabled) { native().setFrustumCulling(enabled); }
    [[nodiscard]] bool isFrustumCullingEnabled() const { return native().isFrustumCullingEnabled(); }
    void setPriority(std::uint32_t priority) { native().setPriority(priority); }
    [[nodiscard]] std::uint64_t getPriority() const { return native().getPriority(); }
    void setObjectVisibilityMask(std::uint64_t mask) { native().setObjectVisibilityMask(mask); }
    [[nodiscard]] std::uint64_t getObjectVisibilityMask() const { return native().getObjectVisibilityMask(); }

    // An empty target is not refused: toNative turns it into an empty pointer, which the engine's
    // camera receives.
    void setRenderTarget(const RenderTarget& target) {
        native().setRenderTarget(toNative<EngineModel::RenderTarget>(target));
    }
    // Empty when the camera draws to the window.
    [[nodiscard]] RenderTarget getRenderTarget() const { return RenderTarget(native().getRenderTarget()); }
};

} // namespace Qenx
