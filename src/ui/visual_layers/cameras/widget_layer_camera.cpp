/*
 * Keeps the linked properties of a camera layer in step on the widget side and turns screen
 * positions into rays. A change arrives in onNotify: a new matrix rewrites the eight projection
 * parameters, a changed parameter rebuilds the matrix, and a changed opacity goes into the alpha
 * of the clear colour. The field propertySyncGuard stops such a derived write from starting the
 * opposite one. Render target and technic name are handed to the visual partner during
 * synchronisation, and the surface learns of the camera when the layer is added or removed.
 */
#include "ui/visual_layers/cameras/widget_layer_camera.h"

#include "core/system/scope_exit.h"
#include "scene_model/nodes/camera.h"
#include "ui/frame/layers_surface.h"
#include "ui/visual_layers/cameras/visual_layer_camera.h"

#include <cmath>
#include <limits>
#include <utility>

namespace Mirath::UIEngine {

namespace {

constexpr float farPlane = 32000;
constexpr float defaultNearPlane = 0.1F;
// A screen camera shows its plane only if its distance is greater than this and less than
// farPlane.
constexpr float screenNearPlane = 20;

} // namespace

WidgetLayerCamera::WidgetLayerCamera() : visualLayerCamera(new VisualLayerCamera) {
    CameraInvalidator::attach(this, true);
    registerCameraProperties();
}

void WidgetLayerCamera::registerCameraProperties() {
    for (std::size_t i = 0; i < getPropertyCount(); ++i)
        static_cast<void>(getProperty(i)); // `onNotify` links them
    constexpr float fovY = EngineModel::Camera::defaultFieldOfView;
    constexpr float unused = std::numeric_limits<float>::quiet_NaN();
    // The type of the value becomes the type of the property, so it has to be the one the getter
    // reads; hence 0ULL for the priority and the cast to int for the apply mode.
    const auto add = [this](const std::string& name, const auto& value) {
        registerDefaultProperty(name, makeProperty(value));
    };
    add(PROPERTY_NAME_CLEAR_COLOR, Vector4f(1, 1, 1, 1));
    add(PROPERTY_NAME_STENCIL_CLEAR_VALUE, 0);
    add(PROPERTY_NAME_VIEWPORT_POSITION, Vector2f());
    add(PROPERTY_NAME_VIEWPORT_SIZE, Vector2f());
    add(PROPERTY_NAME_SCISSOR_POSITION, Vector2f());
    add(PROPERTY_NAME_SCISSOR_SIZE, Vector2f());
    add(PROPERTY_NAME_ENABLE_CLEAR_COLOR, true);
    add(PROPERTY_NAME_ENABLE_CLEAR_DEPTH, true);
    add(PROPERTY_NAME_ENABLE_CLEAR_STENCIL, true);
    add(PROPERTY_NAME_ENABLE_SCISSOR_TEST, false);
    add(PROPERTY_NAME_PRIORITY, 0ULL);
    add(PROPERTY_NAME_SURFACE_ALPHA, 1.0F);
    add(PROPERTY_NAME_SURFACE_ALPHA_APPLY_MODE, int(SurfaceAlphaApplyMode::Multiply));
    add(PROPERTY_NAME_ENABLE_CLEAR_COLOR_PREMULTIPLY, true);
    add(PROPERTY_NAME_BATCHING_ENABLED, false);
    add(PROPERTY_NAME_ENABLE_FRUSTUM_CULLING, false);
    // The matrix and the eight parameters after it must describe the same projection, with NaN for
    // the four that perspective does not use.
    add(PROPERTY_NAME_PROJECTION, makePerspective(fovY, 1, defaultNearPlane, farPlane));
    add(PROPERTY_NAME_FOV_Y, fovY);
    add(PROPERTY_NAME_ASPECT, 1.0F);
    add(PROPERTY_NAME_Z_NEAR, defaultNearPlane);
    add(PROPERTY_NAME_Z_FAR, farPlane);
    add(PROPERTY_NAME_LEFT, unused);
    add(PROPERTY_NAME_RIGHT, unused);
    add(PROPERTY_NAME_TOP, unused);
    add(PROPERTY_NAME_BOTTOM, unused);
}

void WidgetLayerCamera::setName(const std::string& newName) {
    // The layer's name is at the same time the technic whose materials the camera draws.
    setTechnicName(newName);
    WidgetLayer::setName(newName);
}

SmartPtr<VisualLayer> WidgetLayerCamera::getVisualLayer() {
    return visualLayerCamera;
}

void WidgetLayerCamera::syncWithVisualModel() {
    if (CameraInvalidator::isInvalid()) {
        // These setters invalidate the partner in turn, and that makes it pass both values on to
        // the scene model's camera.
        visualLayerCamera->setTechnicName(getTechnicName());
        visualLayerCamera->setRenderTarget(getRenderTarget());
    }
    WidgetLayer::syncWithVisualModel();
}

void WidgetLayerCamera::invalidateTransformCache() {
    // The frustum lies in world space, so it goes stale with the transform.
    invalidateFrustum();
    WidgetLayer::invalidateTransformCache();
}

void WidgetLayerCamera::setAddedToSurface(bool added) {
    // A repeated call with the same state must not add or remove the camera twice.
    if (added == isAddedToSurface())
        return;
    if (LayersSurface* const surface = getSurface()) {
        // Built from the layer's own weak pointer, so the surface shares in the existing
        // ownership.
        const SmartPtr<WidgetLayerCamera> self(getWeakThis().lock(), this);
        if (added)
            surface->addCamera(self);
        else
            surface->removeCamera(self);
    }
    WidgetLayer::setAddedToSurface(added);
}

void WidgetLayerCamera::onNotify(Property* property) {
    // The linked properties are brought up to date before the base class hears of the change.
    updateLinkedProperties(*property);
    WidgetLayer::onNotify(property);
}

void WidgetLayerCamera::updateLinkedProperties(const Property& changed) {
    for (std::size_t i = 0; i < getPropertyCount(); ++i) {
        // The notification carries no name, so the property is found by its address.
        if (getProperty(i).get() != &changed)
            continue;
        const std::string& name = getPropertyName(i);
        if (name == PROPERTY_NAME_PROJECTION)
            return writeProjectionParameters();
        // Example: setFovY rebuilds the matrix, whose own notification writes all eight parameters
        // back with the guard up. Those writes end here, and the chain stops.
        if (!propertySyncGuard && isProjectionParameter(name))
            return setProjection(makeProjection(readProjectionParameters(), getProjection()));
        if (name == PROPERTY_NAME_OPACITY)
            followOpacity();
        else if (name == PROPERTY_NAME_COLOR)
            writeUnlinked(
                [this] { setOpacity(WidgetLayer::readValue<Vector4f>(PROPERTY_NAME_CLEAR_COLOR).w); });
    }
}

// Not when it was only written again.
void WidgetLayerCamera::followOpacity() {
    const float opacity = getOpacity();
    // The exchange stands first so that the opacity is remembered even while the guard is up.
    // Otherwise a later write of the same value would look like a change.
    if (std::exchange(linkedOpacity, opacity) != opacity && !propertySyncGuard)
        setClearAlpha(opacity);
}

template <typename Write>
void WidgetLayerCamera::writeUnlinked(Write write) {
    // Puts back the former value and not simply false, so that nested calls keep the guard up
    // until the outermost ends. It also does so when the write throws.
    const System::ScopeExit restore(
        [this, before = std::exchange(propertySyncGuard, true)] { propertySyncGuard = before; });
    write();
}

void WidgetLayerCamera::writeProjectionParameters() {
    writeUnlinked([this, derived = getProjectionParameters(getProjection())] {
        // Written directly, because the setters would refuse the parameters of the other kind, and
        // those must become NaN after a change of kind.
        WidgetLayer::writeValue(PROPERTY_NAME_FOV_Y, derived.fovY);
        WidgetLayer::writeValue(PROPERTY_NAME_ASPECT, derived.aspect);
        WidgetLayer::writeValue(PROPERTY_NAME_LEFT, derived.left);
        WidgetLayer::writeValue(PROPERTY_NAME_RIGHT, derived.right);
        WidgetLayer::writeValue(PROPERTY_NAME_TOP, derived.top);
        WidgetLayer::writeValue(PROPERTY_NAME_BOTTOM, derived.bottom);
        WidgetLayer::writeValue(PROPERTY_NAME_Z_NEAR, derived.zNear);
        WidgetLayer::writeValue(PROPERTY_NAME_Z_FAR, derived.zFar);
    });
}

void WidgetLayerCamera::setupScreenCamera(const SmartPtr<WidgetLayerCamera>& camera,
                                          const Math::Rectangle& screen, const Math::Rectangle& viewport,
                                          float distance) {
    // The field of view is chosen so that the screen's height just fits at this distance: a height
    // of 720 seen from 360 gives 90 degrees. A screen without height leaves the camera as it was.
    const float height = std::abs(screen.height());
    if (height <= Math::epsilon)
        return;
    // Both negative: y points down, and x still to the right.
    const auto fovY = -float(2 * std::atan(double(height) / (2 * double(distance))));
    // The two minus signs cancel in the x factor, cotangent / aspect, while the y factor stays
    // negative.
    const float aspect = -(std::abs(screen.width()) / height);
    camera->setProjection(makePerspective(fovY, aspect, screenNearPlane, farPlane));
    camera->setViewport({viewport.left, viewport.top},
                        {std::abs(viewport.width()), std::abs(viewport.height())});
    // Clears an earlier rotation or scale first; the position comes after it, over the middle of
    // the screen.
    camera->setLocalTransform(Matrix4f::identity());
    camera->setPosition(
        Vector3f((screen.left + screen.right) / 2, (screen.top + screen.bottom) / 2, distance));
}

void WidgetLayerCamera::setupScreenCamera(const SmartPtr<WidgetLayerCamera>& camera,
                                          const Vector2f& screenSize, const Vector2f& viewportSize,
                                          float distance) {
    setupScreenCamera(camera, Math::Rectangle{0, 0, screenSize.x, screenSize.y},
                      Math::Rectangle{0, 0, viewportSize.x, viewportSize.y}, distance);
}

Math::Matrix4d WidgetLayerCamera::getViewProjection() const {
    // Worked out in double, since the planes lie far apart and getRay inverts the product once
    // more.
    return Math::matrixCast<double>(getProjection()) *
           Math::preciseInverse(Math::matrixCast<double>(getFullTransform()));
}

void WidgetLayerCamera::getRay(float x, float y, Ray& ray) const {
    const Vector2f& viewport = getViewportSize();
    // Without an area there is nothing to divide by. Origin and direction stay untouched, so
    // callers must look at the mask.
    if (viewport.x == 0 || viewport.y == 0) {
        ray.objectVisibilityMask = 0;
        return;
    }
    const Math::Matrix4d toWorld = Math::preciseInverse(getViewProjection());
    const auto pointAt = [&](double depth) {
        // Maps the viewport to -1..1 with y turned over: in 800 by 600 the point (400, 150)
        // becomes (0, 0.5). The viewport's position is not subtracted, so x and y count from its
        // corner.
        const Math::Vector4d p =
            toWorld * Math::Vector4d(2.0 * x / viewport.x - 1, 1 - 2.0 * y / viewport.y, depth, 1);
        return Vector3f(float(p.x / p.w), float(p.y / p.w), float(p.z / p.w));
    };
    // Depth -1 is the near plane, so the ray starts there and not at the camera; depth 1, on the
    // far plane, gives its direction.
    ray.origin = pointAt(-1);
    ray.direction = normalized(pointAt(1) - ray.origin);
    ray.objectVisibilityMask = getVisibilityMask();
}

} // namespace Mirath::UIEngine
