#include "scene_model/nodes/camera.h"

#include "core/math/transform.h"
#include "scene_model/nodes/group.h"

#include <cmath>

namespace Mirath::EngineModel {

using Math::Matrix4f;
using Math::Rectangle;
using Math::Vector2f;
using Math::Vector3f;

namespace {

constexpr double farPlane = 32000;

// All arithmetic is done in double and rounded once. `scaleX` and `scaleY` are the cotangents of half the
// field of view in either direction.
Matrix4f perspective(double scaleX, double scaleY, double near) {
    Matrix4f projection;
    projection[0] = static_cast<float>(scaleX);
    projection[5] = static_cast<float>(scaleY);
    projection[10] = static_cast<float>((farPlane + near) / (near - farPlane));
    projection[11] = static_cast<float>(2 * farPlane * near / (near - farPlane));
    projection[14] = -1;
    return projection;
}

// Shows the rectangle from (0, 0) to `size`.
Matrix4f orthographic(const Vector2f& size) {
    constexpr double nearPlane = 0.1;
    Matrix4f projection;
    projection[0] = 2 / size.x;
    projection[3] = size.x / -size.x;
    projection[5] = 2 / size.y;
    projection[7] = size.y / -size.y;
    projection[10] = static_cast<float>(2 / (nearPlane - farPlane));
    projection[11] = static_cast<float>((farPlane + nearPlane) / (nearPlane - farPlane));
    projection[15] = 1;
    return projection;
}

} // namespace

Camera::Camera() {
    const double scale = 1 / std::tan(static_cast<double>(defaultFieldOfView * 0.5F));
    settings.projection = perspective(scale, scale, 0.1);
}

Camera::Camera(const Camera& source)
    : Node(), ListenerHolder(source), Listener<MovableObject*>(), Listener<RotatableObject*>() {
    assign(source);
}

void Camera::assign(const SmartPtr<Camera>& source) {
    assign(*source);
}

void Camera::assign(const Camera& source) {
    if (&source == this)
        return;
    copyNodeState(source);
    settings = source.settings;
    frustum = source.frustum;
    frustumStale = source.frustumStale;
    updateLocalTransformation();
    updateWorldTransformation();
}

SmartPtr<Camera>& Camera::getRenderCopy() {
    if (renderCopy)
        renderCopy->assign(*this);
    else
        renderCopy.reset(new Camera(*this));
    return renderCopy;
}

void Camera::setLocalTransformation(const Matrix4f& transformation) {
    if (getLocalTransformation() == transformation)
        return;
    Node::setLocalTransformation(transformation);
    frustumStale = true;
    changed();
}

void Camera::setWorldTransformation(const Matrix4f& transformation) {
    if (getWorldTransformation() == transformation)
        return;
    Node::setWorldTransformation(transformation);
    frustumStale = true;
    changed();
}

const BoundingBox& Camera::getBoundingBox() const {
    return parent != nullptr ? parent->getBoundingBox() : Node::getBoundingBox();
}

BoundingBox Camera::getLocalBoundingBox() const {
    return getBoundingBox();
}

bool Camera::setParent(Group* group) {
    const bool accepted = Node::setParent(group);
    frustumStale |= accepted;
    return accepted;
}

bool Camera::resetParent(Group* group) {
    const bool accepted = Node::resetParent(group);
    frustumStale |= accepted;
    return accepted;
}

void Camera::parentTransformationChanged(Group* group) {
    Node::parentTransformationChanged(group);
    frustumStale = true;
}

void Camera::updateFrustum() const {
    frustum.update(settings.projection, getWorldTransformation());
    frustumStale = false;
}

const Frustum& Camera::getFrustum() const {
    if (frustumStale)
        updateFrustum();
    return frustum;
}

void Camera::onNotify(MovableObject* object) {
    Matrix4f world = getWorldTransformation();
    const Vector3f position = object->getPosition();
    for (size_t axis = 0; axis < 3; ++axis)
        world(axis, 3) = position[axis];
    setWorldTransformation(world);
    changed();
}

void Camera::onNotify(RotatableObject* object) {
    Matrix4f world = getWorldTransformation();
    setRotation(world, object->getRotation());
    setWorldTransformation(world);
    changed();
}

void Camera::changed() {
    notifyListeners(this);
    markChanged();
}

void Camera::setProjection(const Matrix4f& matrix) {
    if (settings.projection == matrix)
        return;
    settings.projection = matrix;
    frustumStale = true;
    changed();
}

void Camera::setTechnicName(const std::string& name) {
    settings.technicName = name;
    changed();
}

void Camera::setFrustumCulling(bool enabled) {
    settings.frustumCullingEnabled = enabled;
    changed();
}

float Camera::getDistance() {
    const Matrix4f& world = getWorldTransformation();
    const Matrix4f view = world.inverted();
    const Vector3f position(view[3], view[7], view[11]);
    const Vector3f axis(world[2], world[6], world[10]);
    const Math::Vector4f near = getFrustum().getPlane(Frustum::Near);
    const Vector3f normal(near.x, near.y, near.z);
    settings.distance = -dot(position, normal) / dot(normal, axis);
    return settings.distance;
}

bool Camera::comparePriority(const SmartPtr<Camera>& a, const SmartPtr<Camera>& b) {
    return a && (!b || a->getPriority() > b->getPriority());
}

SmartPtr<Camera> Camera::create(const Vector2f& viewportSize, const Matrix4f& projection,
                                const Matrix4f& world) {
    const SmartPtr<Camera> camera(new Camera);
    camera->setClearColor(Image::Color(0));
    camera->setViewport({}, viewportSize);
    camera->setProjection(projection);
    camera->setWorldTransformation(world);
    return camera;
}

SmartPtr<Camera> Camera::createOrthographic(const Vector2f& size, const Vector2f& viewportSize) {
    return create(viewportSize, orthographic(size), Math::translation({0, 0, 1}));
}

void Camera::setupScreenProjection(SmartPtr<Camera>& camera, const Rectangle& screen,
                                   const Rectangle& viewport, bool mirrorY, float distance) {
    constexpr double nearPlane = 20;
    const double width = std::fabs(screen.width());
    const double height = std::fabs(screen.height());
    const double fieldOfView = 2 * std::atan(height / (2.0 * distance));
    const double scale = 1 / std::tan(fieldOfView / 2);
    const Vector3f centre((screen.left + screen.right) / 2, (screen.top + screen.bottom) / 2, 0);
    const Matrix4f view = Math::lookAt({centre.x, centre.y, distance}, centre, {0, 1, 0});

    camera->setViewport({viewport.left, viewport.top},
                        {std::fabs(viewport.width()), std::fabs(viewport.height())});
    // The screen's y axis points down, that of clip space up.
    camera->setProjection(perspective(scale / (width / height), mirrorY ? scale : -scale, nearPlane));
    camera->setWorldTransformation(view.inverted());
    camera->setMirrorY(mirrorY);
}

void Camera::setupScreenProjection(SmartPtr<Camera>& camera, const Vector2f& screenSize,
                                   const Vector2f& viewportSize, bool mirrorY, float distance) {
    setupScreenProjection(camera, {0, 0, screenSize.x, screenSize.y}, {0, 0, viewportSize.x, viewportSize.y},
                          mirrorY, distance);
}

} // namespace Mirath::EngineModel
