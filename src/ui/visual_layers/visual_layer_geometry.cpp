/*
 * Chooses the geometry that a layer is drawn with and works out its transforms, bounds, opacity
 * and texture rectangles. rebuildGeometry() asks the generator or falls back to a default, and
 * setShape() hands the result to the drawable, the clip passes and the filter chain. The
 * transforms start from a unit square: the size scales it, the final transform places it in the
 * parent, and the walk up the parents places it in the world. These values are computed from the
 * members at each call, so they follow a change at once.
 */
#include "ui/visual_layers/visual_layer.h"

#include "core/math/transform.h"
#include "scene_model/nodes/drawable.h"
#include "ui/frame/visual_logic.h"

#include <algorithm>

namespace Mirath::UIEngine {

using Math::Rectangle;

namespace {

Rectangle unite(const Rectangle& a, const Rectangle& b) {
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
            std::max(a.bottom, b.bottom)};
}

} // namespace

void VisualLayer::setGeometrySource(const SmartPtr<GeometryGenerator>& generator) {
    // A null generator on a layer that had none allocates nothing.
    if (generator && !shapeSource)
        shapeSource = std::make_unique<ShapeSource>();
    if (shapeSource)
        shapeSource->setGenerator(generator);
    GeometryGeneratorInvalidator::invalidate();
}

SmartPtr<VisualLayer::Geometry> VisualLayer::getGeometryWithoutGenerator() {
    return requireVisualLogic()->getDefaultGeometry();
}

SmartPtr<VisualLayer::Geometry> VisualLayer::generateGeometry(const SmartPtr<Geometry>& current) {
    if (hasGeometryGenerator())
        return shapeSource->generate(geometryGeneratorParam, current, size);
    // Without a generator the present geometry is kept, and the default serves only a layer that
    // has none yet.
    return current ? current : requireVisualLogic()->getDefaultGeometry();
}

SmartPtr<VisualLayer::Geometry> VisualLayer::getShape() const {
    if (drawable && drawable->getGeometry())
        return drawable->getGeometry();
    // This copy is written only while there is no drawable, which otherwise holds the geometry
    // itself.
    if (shapeSource && shapeSource->latest)
        return shapeSource->latest;
    return requireVisualLogic()->getDefaultGeometry();
}

void VisualLayer::rebuildGeometry() {
    if (!addedToSurface || (!drawable && !groupNode))
        return;
    const SmartPtr<Geometry> current = drawable ? drawable->getGeometry() : getShape();
    // The flag takes the opposite of the guard's result, so a failed attempt leaves the geometry
    // marked for another one.
    geometryChanged = !failures.guard("a layer's geometry", [&] {
        const bool generatorRemoved = shapeSource && shapeSource->generatorRemoved;
        const SmartPtr<Geometry> geometry =
            generatorRemoved ? getGeometryWithoutGenerator() : generateGeometry(current);
        // The program depends on the buffers that the geometry has. A new generator may have failed at first.
        materialDirty |=
            geometry != current || (hasGeometryGenerator() && GeometryGeneratorInvalidator::isInvalid());
        setShape(geometry);
    });
}

// All drawables share one geometry.
void VisualLayer::setShape(const SmartPtr<Geometry>& geometry) {
    if (drawable)
        drawable->setGeometry(geometry);
    if (clipPasses)
        clipPasses->setShape(geometry);
    if (!shapeSource)
        return;
    if (!drawable)
        shapeSource->latest = geometry;
    // Without a generator the filters use the default shape, which does not change. A removed
    // generator counts once more, to bring that default back.
    if (filterChain && (shapeSource->generator || shapeSource->generatorRemoved))
        filterChain->setShape(getFilterShape());
    // Cleared last, since the condition above still reads it.
    shapeSource->generatorRemoved = false;
}

// A filter's passes draw the whole picture, whatever grid it is on.
SmartPtr<VisualLayer::Geometry> VisualLayer::getFilterShape() const {
    return hasGeometryGenerator() ? getShape() : requireVisualLogic()->getDefaultGeometry();
}

Matrix4f VisualLayer::getContentTransformation() const {
    // With a size of 200 by 50, the corner (1, 1) of the unit square lands on (200, 50).
    return Math::scaling({size.x, size.y, 1});
}

Matrix4f VisualLayer::getFinalTransform() const {
    LayerTransform transform{getPosition() - getPivotOffset(positionPivot, size), scale,
                             getPivotOffset(scalePivot, size), getRotation(),
                             getPivotOffset(rotationPivot, size)};
    transform.compose();
    // The local transform stands on the right, so it acts on the content before scale, rotation
    // and position do.
    return localTransform ? transform.matrix * *localTransform : transform.matrix;
}

Matrix4f VisualLayer::getSizedFinalTransform() const {
    return getFinalTransform() * VisualLayer::getContentTransformation();
}

const Matrix4f& VisualLayer::getLocalTransform() const {
    static const Matrix4f identity = Matrix4f::identity();
    return localTransform ? *localTransform : identity;
}

void VisualLayer::setLocalTransform(const Matrix4f& transform) {
    // The identity is stored as no matrix at all, which spares getFinalTransform() a
    // multiplication.
    if (transform.elements == Matrix4f::identity().elements)
        localTransform.reset();
    else if (localTransform)
        *localTransform = transform;
    else
        localTransform = std::make_unique<Matrix4f>(transform);
}

Matrix4f VisualLayer::getSizedWorldTransform() const {
    Matrix4f transform = getSizedFinalTransform();
    for (const VisualLayer* ancestor = parent; ancestor != nullptr; ancestor = ancestor->parent)
        transform = ancestor->getFinalTransform() * transform;
    return transform;
}

Rectangle VisualLayer::getOwnBoundingBox() const {
    const BoundingBox box = EngineModel::transformBox({{0, 0, 0}, {1, 1, 1}}, getSizedWorldTransform());
    return {box.minimum.x, box.minimum.y, box.maximum.x, box.maximum.y};
}

Rectangle VisualLayer::getBoundingBox() const {
    // The layer's own box counts even if it is hidden, whereas a hidden child is left out with its
    // whole subtree. Boxes {0, 0, 10, 10} and {5, -5, 20, 8} unite to {0, -5, 20, 10}.
    Rectangle box = getOwnBoundingBox();
    for (const SmartPtr<VisualLayer>& child : children) {
        if (child->visible)
            box = unite(box, child->getBoundingBox());
    }
    return box;
}

float VisualLayer::getEffectiveOpacity() const {
    // The walk up ends at the first layer that does not inherit. An opacity of 0.5 under a
    // parent's effective 0.5 gives 0.25.
    return inheritOpacity && parent != nullptr ? opacity * parent->getEffectiveOpacity() : opacity;
}

Vector4f VisualLayer::getScaledTextureRect() const {
    Vector4f scaled;
    for (std::size_t edge = 0; edge < 4; ++edge) {
        const std::size_t axis = edge % 2;
        // Even edges lie on x and odd ones on y. With scale 0.5 and pivot 0.5, the edges 0 and 1
        // become 0.25 and 0.75.
        scaled[edge] =
            textureRect[edge] * textureScale[axis] + (1 - textureScale[axis]) * textureScalePivot[axis];
    }
    return scaled;
}

Vector4f VisualLayer::mapToBaseRect(const Vector4f& rect) const {
    Vector4f mapped;
    for (std::size_t edge = 0; edge < 4; ++edge) {
        const std::size_t axis = edge % 2;
        // The rectangle is relative to the base one: with a base from 0.2 to 0.6 on x, an edge at
        // 0.5 maps to 0.2 + 0.4 * 0.5 = 0.4.
        mapped[edge] = baseRect[axis] + (baseRect[axis + 2] - baseRect[axis]) * rect[edge];
    }
    return mapped;
}

} // namespace Mirath::UIEngine
