#include "ui/visual_layers/visual_layer.h"

#include "core/math/transform.h"
#include "scene_model/nodes/drawable.h"
#include "ui/frame/visual_logic.h"
#include "ui/geometry/geometry_generator.h"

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
    generatorRemoved = !generator && (geometryGenerator || generatorRemoved);
    geometryGenerator = generator;
    GeometryGeneratorInvalidator::invalidate();
}

SmartPtr<VisualLayer::Geometry> VisualLayer::getGeometryWithoutGenerator() {
    return requireVisualLogic()->getDefaultGeometry();
}

SmartPtr<VisualLayer::Geometry> VisualLayer::generateGeometry(const SmartPtr<Geometry>& current) {
    if (!geometryGenerator)
        return current ? current : requireVisualLogic()->getDefaultGeometry();
    SmartPtr<Geometry> generated =
        poseParams ? geometryGenerator->generate(geometryGeneratorParam, current, size.y, size.x, *poseParams)
                   : geometryGenerator->generate(geometryGeneratorParam, current, size.y, size.x);
    if (!generated)
        throw Exception("VisualLayer: Generated geometry is null");
    return generated;
}

// All drawables share one geometry.
void VisualLayer::rebuildGeometry() {
    if (!addedToSurface || (!drawable && !clipGeometry))
        return;
    const SmartPtr<Geometry> current = drawable ? drawable->getGeometry() : clipGeometry;
    geometryChanged = !failures.guard("a layer's geometry", [&] {
        const SmartPtr<Geometry> geometry =
            generatorRemoved ? getGeometryWithoutGenerator() : generateGeometry(current);
        // The program depends on the buffers that the geometry has. A new generator may have failed at first.
        materialDirty |=
            geometry != current || (geometryGenerator && GeometryGeneratorInvalidator::isInvalid());
        if (clipGeometry)
            clipGeometry = geometry;
        if (drawable)
            drawable->setGeometry(geometry);
        if (clipPasses)
            clipPasses->setShape(geometry);
        if (geometryGenerator || generatorRemoved)
            setFilterGeometry(geometryGenerator ? geometry : VisualLayer::getGeometryWithoutGenerator());
        generatorRemoved = false;
    });
}

Matrix4f VisualLayer::getContentTransformation() const {
    return Math::scaling({size.x, size.y, 1});
}

void VisualLayer::computeFinalTransform() const {
    positionPivotOffset = getPivotOffset(positionPivot, size);
    rotationPivotOffset = getPivotOffset(rotationPivot, size);
    scalePivotOffset = getPivotOffset(scalePivot, size);
    transformation = {getPosition() - positionPivotOffset, scale, scalePivotOffset, getRotation(),
                      rotationPivotOffset};
    transformation.compose();
    finalTransform = transformation.matrix * localTransform;
    sizedFinalTransform = finalTransform * VisualLayer::getContentTransformation();
    finalTransformStale = false;
}

const Matrix4f& VisualLayer::getFinalTransform() const {
    if (finalTransformStale)
        computeFinalTransform();
    return finalTransform;
}

const Matrix4f& VisualLayer::getSizedFinalTransform() const {
    if (finalTransformStale)
        computeFinalTransform();
    return sizedFinalTransform;
}

void VisualLayer::setSizedFinalTransform(const Matrix4f& transform) {
    sizedFinalTransform = transform * VisualLayer::getContentTransformation();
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
    Rectangle box = getOwnBoundingBox();
    for (const SmartPtr<VisualLayer>& child : children) {
        if (child->visible)
            box = unite(box, child->getBoundingBox());
    }
    return box;
}

float VisualLayer::getEffectiveOpacity() const {
    return inheritOpacity && parent != nullptr ? opacity * parent->getEffectiveOpacity() : opacity;
}

Vector4f VisualLayer::getScaledTextureRect() const {
    Vector4f scaled;
    for (std::size_t edge = 0; edge < 4; ++edge) {
        const std::size_t axis = edge % 2;
        scaled[edge] =
            textureRect[edge] * textureScale[axis] + (1 - textureScale[axis]) * textureScalePivot[axis];
    }
    return scaled;
}

Vector4f VisualLayer::mapToBaseRect(const Vector4f& rect) const {
    Vector4f mapped;
    for (std::size_t edge = 0; edge < 4; ++edge) {
        const std::size_t axis = edge % 2;
        mapped[edge] = baseRect[axis] + (baseRect[axis + 2] - baseRect[axis]) * rect[edge];
    }
    return mapped;
}

} // namespace Mirath::UIEngine
