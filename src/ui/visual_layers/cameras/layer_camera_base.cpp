/*
 * Stores camera settings as properties and derives the frustum from the projection and the full
 * transform. The render target and the technic name are plain fields, so their setters report a
 * change through CameraInvalidator instead. The frustum is computed when it is asked for and kept
 * until it is marked stale.
 */
#include "ui/visual_layers/cameras/layer_camera_base.h"

namespace Mirath::UIEngine {

void LayerCameraBase::setRenderTarget(const SmartPtr<EngineModel::RenderTarget>& target) {
    if (target == renderTarget)
        return;
    renderTarget = target;
    CameraInvalidator::invalidate();
}

void LayerCameraBase::setTechnicName(const std::string& name) {
    technicName = name;
    CameraInvalidator::invalidate();
}

// Tests the kind of the current matrix, so a value for the other kind is dropped without an error.
void LayerCameraBase::writePerspective(const std::string& name, float value) {
    if (isPerspective(getProjection()))
        writeValue(name, value);
}

void LayerCameraBase::writeOrthographic(const std::string& name, float value) {
    if (!isPerspective(getProjection()))
        writeValue(name, value);
}

ProjectionParameters LayerCameraBase::readProjectionParameters() const {
    return {getFovY(), getAspect(), getLeft(), getRight(), getTop(), getBottom(), getZNear(), getZFar()};
}

void LayerCameraBase::setViewport(const Vector2f& position, const Vector2f& size) {
    writeValue(PROPERTY_NAME_VIEWPORT_POSITION, position);
    writeValue(PROPERTY_NAME_VIEWPORT_SIZE, size);
}

void LayerCameraBase::setScissorsRect(const Vector2f& position, const Vector2f& size) {
    writeValue(PROPERTY_NAME_SCISSOR_POSITION, position);
    writeValue(PROPERTY_NAME_SCISSOR_SIZE, size);
}

void LayerCameraBase::setClearAlpha(float alpha) {
    // The colour is one property, so the whole vector is read and written back to change its last
    // component.
    Vector4f color = readValue<Vector4f>(PROPERTY_NAME_CLEAR_COLOR);
    color.w = alpha;
    writeValue(PROPERTY_NAME_CLEAR_COLOR, color);
}

void LayerCameraBase::updateFrustum() {
    frustum.update(getProjection(), getFullTransform());
    frustumStale = false;
}

const EngineModel::Frustum& LayerCameraBase::getFrustum() {
    if (frustumStale)
        updateFrustum();
    return frustum;
}

float LayerCameraBase::getDistance() {
    const Matrix4f world = getFullTransform();
    const Matrix4f view = world.inverted();
    // The normal stands above and below the fraction, so its length and sign cancel. For an
    // unrotated camera at z = 5, view[11] is -5 and world[10] is 1, which gives 5.
    const Vector4f nearPlane = getFrustum().getPlane(EngineModel::Frustum::Near);
    const Vector3f normal(nearPlane.x, nearPlane.y, nearPlane.z);
    return -dot(normal, Vector3f(view[3], view[7], view[11])) /
           dot(normal, Vector3f(world[2], world[6], world[10]));
}

bool isProjectionParameter(const std::string& name) {
    // The matrix itself is not among these names; callers handle it apart.
    return name == PROPERTY_NAME_FOV_Y || name == PROPERTY_NAME_ASPECT || name == PROPERTY_NAME_Z_NEAR ||
           name == PROPERTY_NAME_Z_FAR || name == PROPERTY_NAME_LEFT || name == PROPERTY_NAME_RIGHT ||
           name == PROPERTY_NAME_TOP || name == PROPERTY_NAME_BOTTOM;
}

} // namespace Mirath::UIEngine
