/*
 * Works out where a layer lies, in an ancestor, in the world or in the window, and which layer a
 * window point falls on. Placement matrices are cached in `transforms`, rebuilt when their dirty
 * flag is set, and multiplied up the parent chain by combineUpTo. Bounds come from mapping the
 * four corners through such a product. Hit tests go the other way: a window point becomes a ray,
 * the ray meets the layer's z = 0 plane, and the local point found there is tested against the
 * rectangle or the geometry generator. getLayerAtPoint does this for a whole subtree with one
 * shared ray.
 */
#include "ui/widget_layers/widget_layer.h"

#include "core/math/transform.h"
#include "core/runtime/exception.h"
#include "scene_model/geometry/geometry.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/visual_layers/cameras/widget_layer_camera.h"
#include "ui/widget_layers/window_ray.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Mirath::UIEngine {

using Math::matrixCast;
using Math::preciseInverse;
using Math::Rectangle;

namespace {

// Slack for the plain rectangle test, in layer units: with a width of 100, x = 100.0005 still hits
// and x = 100.002 does not.
constexpr float borderTolerance = 0.001F;

// Around what `map` makes of a layer's corners.
template <typename Map>
Rectangle encloseCorners(const Vector2f& size, Map map) {
    constexpr float far = std::numeric_limits<float>::infinity();
    // Starts inside out, so the first corner replaces all four sides. Every corner has to be
    // looked at, since a rotation can make any of them the outermost. A 100 x 50 layer moved by
    // (10, 20) gives 10, 20, 110, 70.
    Rectangle bounds{far, far, -far, -far};
    for (const Vector2f& corner : {Vector2f(0, 0), Vector2f(size.x, 0), Vector2f(0, size.y), size}) {
        const Vector2f point = map(Vector4f(corner.x, corner.y, 0, 1));
        bounds = {std::min(bounds.left, point.x), std::min(bounds.top, point.y),
                  std::max(bounds.right, point.x), std::max(bounds.bottom, point.y)};
    }
    return bounds;
}

// Turns a ray that runs along the layer's plane into an exception. hitsRawPoint leaves this out,
// so a layer seen edge-on does not end the walk of getLayerAtPoint.
PlanePoint requireCrossing(const PlanePoint& found) {
    if (found.parallel)
        throw Exception("Hit test impossible! Ray in the z = 0 plain");
    return found;
}

Vector3f toLocal(const PlanePoint& found) {
    return {found.local.x, found.local.y, 0};
}

} // namespace

LayerPlacement WidgetLayer::getPlacement() const {
    return {WidgetLayer::getSize(), getPosition(), getPositionPivot3f(), getRotation(),
            getRotationPivot3f(),   getScale3f(),  getScalePivot3f(),    getLocalTransform()};
}

const Matrix4f& WidgetLayer::getFullTransform() const {
    // The placement is gathered only on a rebuild. The 2D form below has a flag of its own, so
    // either can be stale while the other is current.
    if (transforms.fullTransformDirty)
        transforms.rebuildFullTransform(getPlacement());
    return transforms.fullTransform;
}

const Transform2D& WidgetLayer::getFullTransform2D() const {
    if (transforms.locationRectDirty)
        transforms.rebuildLocationRect(getPlacement());
    return transforms.locationRect;
}

template <typename Transform>
Transform WidgetLayer::combineUpTo(const WidgetLayer* ancestor, const Transform& (WidgetLayer::*own)() const,
                                   const char* notFound) const {
    // Each parent is multiplied in from the left, and the ancestor's own transform stays out. For
    // A > B > C, C up to A gives B * C, and C up to null gives A * B * C with the root included. A
    // layer is not its own ancestor: passing `this` climbs past the root and throws.
    Transform combined = (this->*own)();
    for (const WidgetLayer* above = parent; above != ancestor; above = above->parent) {
        if (above == nullptr)
            throw Exception(notFound);
        combined = (above->*own)() * combined;
    }
    return combined;
}

Matrix4f WidgetLayer::getRelativeTransform(const WidgetLayer* ancestor) const {
    return combineUpTo(ancestor, &WidgetLayer::getFullTransform,
                       "WidgetLayer getRelativeTransform error, - requested parent was not found");
}

Transform2D WidgetLayer::getRelativeTransform2D(const WidgetLayer* ancestor) const {
    return combineUpTo(ancestor, &WidgetLayer::getFullTransform2D,
                       "WidgetLayer getRelativeTransform2D error, - requested parent was not found");
}

Matrix4f WidgetLayer::getRelativeToAnotherParentTransform(const WidgetLayer* other) const {
    // A null `other` stands for the world itself. If the full transform is T * local, then local *
    // inverse(T * local) is inverse(T), and the result is the local transform that, behind the
    // same T, keeps the layer at its world place under `other`.
    const Matrix4f fromWorld =
        other != nullptr ? preciseInverse(other->getWorldTransform()) : Matrix4f::identity();
    return getLocalTransform() * preciseInverse(getFullTransform()) * fromWorld * getWorldTransform();
}

Rectangle WidgetLayer::getRelativeBounds(const WidgetLayer* ancestor) const {
    const LayersSurface& surface =
        requireSurface("Can not get screen bounds, there is no glue logic in this layer.",
                       "Can not get screen bounds, layer not on any surface.");
    const Matrix4f relative =
        combineUpTo(ancestor, &WidgetLayer::getFullTransform, "getRelativeBounds(): not a parent");
    // Within an ancestor the result is in that ancestor's units and z is dropped. Without one the
    // corners go on through the camera to window pixels.
    if (ancestor != nullptr) {
        return encloseCorners(getSize(), [&](const Vector4f& corner) {
            const Vector4f point = relative * corner;
            return Vector2f(point.x, point.y);
        });
    }
    // Multiplied in double and rounded to float once, at the end.
    const Matrix4f toClip =
        matrixCast<float>(surface.getDefaultCamera()->getViewProjection() * matrixCast<double>(relative));
    return encloseCorners(getSize(), [&](const Vector4f& corner) {
        const Vector4f clip = toClip * corner;
        // Division by w gives -1 to 1, which is stretched over the surface with y turned over, as
        // window y grows downwards. On an 800 x 600 surface (0.5, 0.5) becomes (600, 150).
        return Vector2f((clip.x / clip.w + 1) * 0.5F * surface.getSize().x,
                        (1 - clip.y / clip.w) * 0.5F * surface.getSize().y);
    });
}

Rectangle WidgetLayer::getParentBounds() const {
    // getRelativeBounds would take a null parent as a request for window pixels.
    if (parent == nullptr)
        throw Runtime::NullPointerException("Layer doesn't belong to any parental layer.");
    return getRelativeBounds(parent);
}

const BoundingBox& WidgetLayer::getBoundingBox() const {
    if (!transforms.fullTransformDirty)
        return transforms.bounds;
    const Vector2f size = getSize();
    // The flat unit square stands for a layer without a generator, and for a generator that
    // returns no geometry. Boxes are in units of the layer's size until the scaling below, which
    // is applied before the world transform: a 200 x 100 layer gets a 200 x 100 x 0 box.
    BoundingBox box{{0, 0, 0}, {1, 1, 0}};
    if (const SmartPtr<GeometryGenerator> generator = geometryGenerator) { // it may take itself off the layer
        const DrawControllerLock lock(getSurface()); // the partner may be generating too
        if (const auto geometry = generator->generate(getGeometryGeneratorParam(), nullptr, size.y, size.x))
            box = geometry->getBoundingBox();
    }
    transforms.bounds =
        EngineModel::transformBox(box, getWorldTransform() * Math::scaling({size.x, size.y, 1}));
    return transforms.bounds;
}

PlanePoint WidgetLayer::findPoint(const Vector2f& point, bool use2D) const {
    if (use2D) {
        // Undoes the scale and translation of the whole parent chain. With translation (100, 50)
        // and scale 2, the point (140, 90) gives (20, 20). No ray is involved, so the point counts
        // as a crossing in front.
        const auto [translation, scale] = getRelativeTransform2D(nullptr);
        return {{(point.x - translation.x) / scale.x, (point.y - translation.y) / scale.y}, false, true};
    }
    return getWindowRay(point).crossLayer(getWorldTransform());
}

WindowRay WidgetLayer::getWindowRay(const Vector2f& point) const {
    const WidgetLayerCamera& camera = *getSurfaceChecked()->getDefaultCamera();
    const Vector2f inViewport = point - camera.getViewportPosition();
    const Vector2f& viewport = camera.getViewportSize();
    // The reverse of the pixel mapping in getRelativeBounds: in an 800 x 600 viewport at the
    // origin, (600, 150) gives (0.5, 0.5).
    return {camera.getViewProjection(), 2.0 * inViewport.x / viewport.x - 1,
            1 - 2.0 * inViewport.y / viewport.y};
}

// Gives the point in the layer's own coordinates with z = 0, whether or not it lies inside the
// layer.
void WidgetLayer::getLocationInWindow(const Vector2f& point, Vector3f& local, bool use2D) const {
    local = toLocal(requireCrossing(findPoint(point, use2D)));
}

bool WidgetLayer::isRawPointOnLayer(const Vector2f& point, Vector3f& local, bool use2D) const {
    const PlanePoint found = requireCrossing(findPoint(point, use2D));
    // Written before the test, so the caller gets the local point on a miss too. If
    // requireCrossing throws, `local` is left as it was.
    local = toLocal(found);
    return found.inFront && isLocalPointOnLayer(found.local);
}

bool WidgetLayer::isRawPointOnLayer(const Vector2f& point, bool use2D) const {
    Vector3f local;
    return isRawPointOnLayer(point, local, use2D);
}

bool WidgetLayer::hitsRawPoint(const Vector2f& point, Vector3f& local) const {
    const PlanePoint found = findPoint(point, false);
    local = toLocal(found);
    return found.inFront && isLocalPointOnLayer(found.local);
}

bool WidgetLayer::isLocalPointOnLayer(const Vector2f& point) const {
    // The rectangle test would refuse NaN by itself; this keeps it from the generator.
    if (std::isnan(point.x) || std::isnan(point.y))
        return false;
    const Vector2f& size = WidgetLayer::getSize();
    // The generator is asked in fractions of the size, without the border tolerance: (50, 25) on a
    // 200 x 100 layer is asked as (0.25, 0.25).
    if (geometryGenerator) // as a copy, since it may take itself off the layer
        return getGeometryGenerator()->isBelongsToGeometry({point.x / size.x, point.y / size.y});
    return point.x >= -borderTolerance && point.y >= -borderTolerance &&
           point.x <= size.x + borderTolerance && point.y <= size.y + borderTolerance;
}

WidgetLayer* WidgetLayer::getLayerAtPoint(const Vector2f& point) {
    return findFrontMost(point, getWindowRay(point), getWorldTransform());
}

// Children are tried from the last to the first and before the layer itself, so a child is found
// even where it sticks out of its parent. A hidden child is skipped with all that is below it, but
// the visibility of the layer the walk starts from is not looked at.
WidgetLayer* WidgetLayer::findFrontMost(const Vector2f& point, const WindowRay& ray, const Matrix4f& world) {
    for (std::size_t i = children.size(); i-- > 0;) {
        // A generator of the application's may remove any layer. One that has left may end with the walk.
        if (i >= children.size() || !children[i]->getVisibility())
            continue;
        // This copy keeps the child alive while its subtree is walked, even if a generator removes
        // it from the list.
        const SmartPtr<WidgetLayer> child = children[i];
        WidgetLayer* const found = child->findFrontMost(point, ray, world * child->getFullTransform());
        if (found != nullptr && hasLayer(child))
            return found;
    }
    // The ray and the matrices of the walk rule most layers out; the kind has the last word on the others.
    if (!geometryGenerator && !isLocalPointOnLayer(ray.crossLayer(world).local))
        return nullptr;
    // A layer with a generator comes here without the quick test, so that its generator is not
    // asked twice for one point. The quick test also ignores whether the crossing is in front;
    // hitsRawPoint checks that.
    Vector3f local;
    return hitsRawPoint(point, local) ? this : nullptr;
}

} // namespace Mirath::UIEngine
