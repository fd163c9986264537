/*
 * Gives both camera layers one set of typed accessors over named properties, so that widget side
 * and visual side read a setting in the same way. Setters go through writeValue and getters
 * through readValue, which makes the type in each pair part of the property's contract. Projection
 * setters first look at the current matrix to learn its kind. The render target, the technic name
 * and the cached frustum are fields of the object and not properties, so the derived classes have
 * to carry the first two across themselves.
 */
#pragma once

// The camera half of the widget camera layer and of its visual partner: typed access to the camera's
// settings, which are properties of the layer, and its frustum. It belongs to its layer's thread, also for
// reading.

#include "core/system/color.h"
#include "scene_model/nodes/view_frustum.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/property_invalidator.h"
#include "ui/base/property_value.h"
#include "ui/visual_layers/cameras/projection.h"

namespace Mirath::UIEngine {

// How the surface's opacity enters the alpha of the clear colour. Other numbers multiply too.
struct SurfaceAlphaApplyMode {
    // With a clear alpha of 0.8 and a surface alpha of 0.5, Multiply gives 0.4, Replace gives 0.5
    // and Ignore keeps 0.8.
    enum Code : int { Multiply = 0, Replace = 1, Ignore = 2 };
};

// The derived layer supplies the transform; this class adds the projection to it.
class LayerCameraBase : public CameraInvalidator, public PropertyValue {
public:
    virtual void onTransformationChanged() = 0;
    // Leads from camera space to world space; its inverse is the view matrix.
    [[nodiscard]] virtual Matrix4f getFullTransform() const = 0;

    // Setting the target that is already there does not invalidate the camera.
    void setRenderTarget(const SmartPtr<EngineModel::RenderTarget>& target);
    [[nodiscard]] const SmartPtr<EngineModel::RenderTarget>& getRenderTarget() const { return renderTarget; }
    // The camera draws the materials of this technic.
    void setTechnicName(const std::string& name);
    // Starts as "default" and is replaced on the widget side whenever the layer gets a name.
    [[nodiscard]] const std::string& getTechnicName() const { return technicName; }

    // A parameter that the kind of the projection does not have is not written.
    void setProjection(const Matrix4f& value) { writeValue(PROPERTY_NAME_PROJECTION, value); }
    // Also decides the kind: a non-zero element 14 means perspective.
    [[nodiscard]] const Matrix4f& getProjection() const {
        return readValue<Matrix4f>(PROPERTY_NAME_PROJECTION);
    }
    // In radians. To change from orthographic to perspective, set a perspective matrix first,
    // since this call does nothing before that.
    void setFovY(float value) { writePerspective(PROPERTY_NAME_FOV_Y, value); }
    [[nodiscard]] float getFovY() const { return readValue<float>(PROPERTY_NAME_FOV_Y); }
    void setAspect(float value) { writePerspective(PROPERTY_NAME_ASPECT, value); }
    [[nodiscard]] float getAspect() const { return readValue<float>(PROPERTY_NAME_ASPECT); }
    // Both kinds of projection have the two depth planes, so these writes are not filtered.
    void setZNear(float value) { writeValue(PROPERTY_NAME_Z_NEAR, value); }
    [[nodiscard]] float getZNear() const { return readValue<float>(PROPERTY_NAME_Z_NEAR); }
    void setZFar(float value) { writeValue(PROPERTY_NAME_Z_FAR, value); }
    [[nodiscard]] float getZFar() const { return readValue<float>(PROPERTY_NAME_Z_FAR); }
    // On the widget side each single write rebuilds the matrix, which divides by right - left. The
    // two must therefore differ after every step: to go from 0..10 to 10..20, set right before
    // left. The same holds for top and bottom.
    void setLeft(float value) { writeOrthographic(PROPERTY_NAME_LEFT, value); }
    [[nodiscard]] float getLeft() const { return readValue<float>(PROPERTY_NAME_LEFT); }
    void setRight(float value) { writeOrthographic(PROPERTY_NAME_RIGHT, value); }
    [[nodiscard]] float getRight() const { return readValue<float>(PROPERTY_NAME_RIGHT); }
    void setTop(float value) { writeOrthographic(PROPERTY_NAME_TOP, value); }
    [[nodiscard]] float getTop() const { return readValue<float>(PROPERTY_NAME_TOP); }
    void setBottom(float value) { writeOrthographic(PROPERTY_NAME_BOTTOM, value); }
    [[nodiscard]] float getBottom() const { return readValue<float>(PROPERTY_NAME_BOTTOM); }
    // What the current kind does not use comes back as NaN, so compare two results with their own
    // operator.
    [[nodiscard]] ProjectionParameters readProjectionParameters() const;

    void setViewport(const Vector2f& position, const Vector2f& size);
    [[nodiscard]] const Vector2f& getViewportPosition() const {
        return readValue<Vector2f>(PROPERTY_NAME_VIEWPORT_POSITION);
    }
    // A width or height of zero makes WidgetLayerCamera::getRay give a ray with an empty
    // visibility mask.
    [[nodiscard]] const Vector2f& getViewportSize() const {
        return readValue<Vector2f>(PROPERTY_NAME_VIEWPORT_SIZE);
    }
    void setScissorsRect(const Vector2f& position, const Vector2f& size);
    [[nodiscard]] const Vector2f& getScissorsPosition() const {
        return readValue<Vector2f>(PROPERTY_NAME_SCISSOR_POSITION);
    }
    [[nodiscard]] const Vector2f& getScissorsSize() const {
        return readValue<Vector2f>(PROPERTY_NAME_SCISSOR_SIZE);
    }
    void setScissors(bool value) { writeValue(PROPERTY_NAME_ENABLE_SCISSOR_TEST, value); }
    [[nodiscard]] bool isScissorsEnabled() const {
        return readValue<bool>(PROPERTY_NAME_ENABLE_SCISSOR_TEST);
    }

    // The alpha given here is also what a change of the layer's opacity overwrites.
    void setClearColor(const Image::Color& color) {
        writeValue(PROPERTY_NAME_CLEAR_COLOR, color.toVector4f());
    }
    [[nodiscard]] Image::Color getClearColor() const {
        return Image::Color(readValue<Vector4f>(PROPERTY_NAME_CLEAR_COLOR));
    }
    void setClearColorEnabled(bool value) { writeValue(PROPERTY_NAME_ENABLE_CLEAR_COLOR, value); }
    [[nodiscard]] bool isClearColorEnabled() const {
        return readValue<bool>(PROPERTY_NAME_ENABLE_CLEAR_COLOR);
    }
    void setClearDepth(bool value) { writeValue(PROPERTY_NAME_ENABLE_CLEAR_DEPTH, value); }
    [[nodiscard]] bool isClearDepthEnabled() const {
        return readValue<bool>(PROPERTY_NAME_ENABLE_CLEAR_DEPTH);
    }
    void setClearStencil(bool value) { writeValue(PROPERTY_NAME_ENABLE_CLEAR_STENCIL, value); }
    [[nodiscard]] bool isClearStencilEnabled() const {
        return readValue<bool>(PROPERTY_NAME_ENABLE_CLEAR_STENCIL);
    }
    void setClearStencilValue(int value) { writeValue(PROPERTY_NAME_STENCIL_CLEAR_VALUE, value); }
    [[nodiscard]] int getClearStencilValue() const {
        return readValue<int>(PROPERTY_NAME_STENCIL_CLEAR_VALUE);
    }
    // Multiplies red, green and blue by the final alpha, after the surface alpha has been applied.
    void enableClearColorPremultiply(bool value) {
        writeValue(PROPERTY_NAME_ENABLE_CLEAR_COLOR_PREMULTIPLY, value);
    }
    [[nodiscard]] bool isClearColorPremultiply() const {
        return readValue<bool>(PROPERTY_NAME_ENABLE_CLEAR_COLOR_PREMULTIPLY);
    }
    void setSurfaceAlpha(float value) { writeValue(PROPERTY_NAME_SURFACE_ALPHA, value); }
    [[nodiscard]] float getSurfaceAlpha() const { return readValue<float>(PROPERTY_NAME_SURFACE_ALPHA); }
    // Takes an int, as the property holds one; the codes are those of SurfaceAlphaApplyMode.
    void setSurfaceAlphaApplyMode(int value) { writeValue(PROPERTY_NAME_SURFACE_ALPHA_APPLY_MODE, value); }
    [[nodiscard]] int getSurfaceAlphaApplyMode() const {
        return readValue<int>(PROPERTY_NAME_SURFACE_ALPHA_APPLY_MODE);
    }

    void setFrustumCulling(bool value) { writeValue(PROPERTY_NAME_ENABLE_FRUSTUM_CULLING, value); }
    [[nodiscard]] bool isFrustumCullingEnabled() const {
        return readValue<bool>(PROPERTY_NAME_ENABLE_FRUSTUM_CULLING);
    }
    void setPriority(unsigned long long value) { writeValue(PROPERTY_NAME_PRIORITY, value); }
    [[nodiscard]] unsigned long long getPriority() const {
        return readValue<unsigned long long>(PROPERTY_NAME_PRIORITY);
    }

    // Only marks the frustum, so several moves in a row cost one computation at the next
    // getFrustum.
    void invalidateFrustum() { frustumStale = true; }
    void updateFrustum();
    // Not const, because it may have to refresh the cached frustum first.
    [[nodiscard]] const EngineModel::Frustum& getFrustum();
    // From the camera to the plane z = 0, on which layers lie.
    [[nodiscard]] float getDistance();

protected:
    // Lets a derived layer carry its opacity into the clear colour without touching red, green and
    // blue.
    void setClearAlpha(float alpha);

private:
    void writePerspective(const std::string& name, float value);
    void writeOrthographic(const std::string& name, float value);

    SmartPtr<EngineModel::RenderTarget> renderTarget;
    std::string technicName = "default";
    EngineModel::Frustum frustum;
    // True from the start, so the first getFrustum computes the planes.
    bool frustumStale = true;
};

// Whether the property of this name is one of the ProjectionParameters.
[[nodiscard]] bool isProjectionParameter(const std::string& name);

} // namespace Mirath::UIEngine
