/*
 * Finds the layers that a ray meets. collectPickCandidates walks the visible subtree and pairs the
 * visual layer, which is tested, with a weak pointer to the widget layer, which is only passed
 * along. findPickHits sends a visitor to the drawable of each candidate to test its box and, if
 * the ray asks for it, the triangles of its geometry. appendLiveHits turns the weak hits into
 * strong ones. Each step keeps the order, so parents stay before children.
 */
#include "ui/frame/picking.h"

#include "scene_model/codes.h"
#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/property_names.h"
#include "ui/widget_layers/widget_layer.h"

#include <cmath>
#include <cstring>
#include <optional>

namespace Mirath::UIEngine {

namespace {

using EngineModel::BufferDataType;
using EngineModel::PrimitiveType;
using Indices = std::vector<uint32_t>;

// From both sides, and anywhere on the ray's line.
bool intersectsTriangle(const Vector3f& a, const Vector3f& b, const Vector3f& c, const Ray& ray) {
    // Solves for the barycentric coordinates u and v of the point where the line meets the plane.
    // With corners (0,0,0), (1,0,0), (0,1,0), origin (0.25,0.25,5) and direction (0,0,-1), the
    // determinant is 1 and u and v are both 0.25: their sum is 0.5, a hit. The distance isn't
    // computed.
    const Vector3f edge1 = b - a;
    const Vector3f edge2 = c - a;
    const Vector3f p = cross(ray.direction, edge2);
    const float determinant = dot(edge1, p);
    // Near zero, the line is parallel to the plane or the triangle has no area, and the divisions
    // below would give infinities or NaN.
    if (std::abs(determinant) < Math::epsilon)
        return false;
    const Vector3f s = ray.origin - a;
    const float u = dot(s, p) / determinant;
    const float v = dot(ray.direction, cross(s, edge1)) / determinant;
    return u >= 0 && v >= 0 && u + v <= 1;
}

template <typename Index>
Indices copyIndices(const EngineModel::IndexBuffer& buffer) {
    const auto* const first = static_cast<const Index*>(buffer.getBuffer());
    return Indices(first, first + buffer.getBufferSize() / sizeof(Index));
}

// A copy, so that no two buffers are locked at once.
Indices readIndices(const EngineModel::IndexBuffer& buffer) {
    const auto lock = buffer.lockData();
    if (buffer.getDataType() == BufferDataType::UnsignedShort)
        return copyIndices<uint16_t>(buffer);
    // An unknown index type gives an empty list, not a missing one, so walk() finds no corners
    // instead of reading the vertices as if they had no indices.
    return buffer.getDataType() == BufferDataType::UnsignedInt ? copyIndices<uint32_t>(buffer) : Indices();
}

class IntersectGeomBufferVisitor final : public EngineModel::BufferVisitor {
public:
    IntersectGeomBufferVisitor(const Ray& ray, const EngineModel::Geometry& geometry)
        : ray(ray), primitiveType(geometry.getPrimitiveType()) {
        if (const SmartPtr<EngineModel::IndexBuffer> buffer = geometry.getIndexBuffer())
            indices = readIndices(*buffer);
    }

    using BufferVisitor::visit;
    void visit(EngineModel::VertexBuffer& positions) override {
        if (holdsPoints(positions))
            walk(positions, 0, sizeof(Vector3f));
    }
    void visit(EngineModel::PartVertexBuffer& positions) override {
        // The point must end within its stride, or reading the last vertex could pass the end of
        // the buffer. Three floats at offset 24 would end at 36, too far for a stride of 32.
        if (holdsPoints(positions) && positions.getOffset() + sizeof(Vector3f) <= positions.getStride())
            walk(*positions.getCompositeBuffer(), positions.getOffset(), positions.getStride());
    }

    bool hit = false;

private:
    static bool holdsPoints(const auto& buffer) {
        return buffer.getComponentsPerElement() == 3 && buffer.getDataType() == BufferDataType::Float;
    }

    void walk(const EngineModel::SolidBufferStrategy& data, std::size_t offset, std::size_t stride) {
        if (primitiveType != PrimitiveType::Triangles && primitiveType != PrimitiveType::TriangleStrip)
            return;
        const auto lock = data.lockData();
        // The stride is at least the size of a point for both callers, so it can't be zero. A
        // partial vertex at the end isn't counted.
        const std::size_t vertexCount = data.getBufferSize() / stride;
        const auto read = [&](std::size_t corner, Vector3f& point) {
            const std::size_t vertex = indices ? (*indices)[corner] : corner;
            // An index past the last vertex drops only its own triangle; the walk goes on with the
            // next one.
            if (vertex >= vertexCount)
                return false;
            // Interleaved floats need not be aligned.
            std::memcpy(point.data(), static_cast<const char*>(data.getBuffer()) + offset + vertex * stride,
                        sizeof(point));
            return true;
        };
        const std::size_t cornerCount = indices ? indices->size() : vertexCount;
        // Six corners make two triangles in a list, starting at 0 and 3, but four in a strip,
        // starting at 0 to 3. The alternating winding of a strip doesn't matter, as both sides
        // count.
        const std::size_t step = primitiveType == PrimitiveType::Triangles ? 3 : 1;
        Vector3f a, b, c;
        for (std::size_t i = 0; i + 3 <= cornerCount && !hit; i += step)
            hit = read(i, a) && read(i + 1, b) && read(i + 2, c) && intersectsTriangle(a, b, c, ray);
    }

    const Ray ray;
    std::optional<Indices> indices;
    const uint32_t primitiveType;
};

bool intersectsGeometry(const EngineModel::Geometry& geometry, const Ray& ray) {
    SmartPtr<EngineModel::Buffer> positions = findBuffer(geometry, geometry.getBoundingBoxBufferName());
    if (!positions)
        positions = findBuffer(geometry, EngineModel::PROPERTY_NAME_POSITIONS);
    if (!positions)
        return false;
    IntersectGeomBufferVisitor visitor(ray, geometry);
    positions->accept(visitor);
    return visitor.hit;
}

class FindBoundBoxVisitor final : public EngineModel::Visitor {
public:
    FindBoundBoxVisitor(const Ray& ray, const VisualLayer& layer) : ray(ray), layer(layer) {}

    void onDrawable(EngineModel::Drawable& drawable) override {
        const SmartPtr<EngineModel::Geometry> geometry = drawable.getGeometry();
        // The bits are tested on the caller's ray, because the local one below keeps its default
        // mask.
        if (!geometry || (drawable.getVisibilityMask() & ray.objectVisibilityMask) == 0)
            return;
        // Box and vertices are in the layer's own coordinates, so the ray is moved there once
        // instead of moving each vertex out. Normalizing removes the scale of the layer from the
        // direction.
        const Matrix4f toLocal = layer.getSizedWorldTransform().inverted();
        Ray local;
        local.origin = toLocal.transformPoint(ray.origin);
        local.direction = normalized(toLocal.transformDirection(ray.direction));
        // The box comes first because it is cheap: geometry buffers are locked and read only after
        // it is met.
        if (boxIntersectsRay(drawable.getBoundingBox(), local))
            hit = !ray.isGeometryIntersect || intersectsGeometry(*geometry, local);
    }

    bool hit = false;

private:
    const Ray& ray;
    const VisualLayer& layer;
};

void collectVisible(WidgetLayer& layer, PickCandidates& candidates) {
    if (!layer.getVisibility())
        return;
    candidates.push_back({layer.getVisualLayer(), layer.getWeakThis()});
    for (std::size_t i = 0; i < layer.getLayersCount(); ++i)
        collectVisible(*layer.getLayer(i), candidates);
}

} // namespace

PickCandidates collectPickCandidates(WidgetLayer& root) {
    PickCandidates candidates;
    // Starts above the root, whose own visibility collectVisible checks.
    for (const WidgetLayer* ancestor = root.getParent(); ancestor != nullptr;
         ancestor = ancestor->getParent()) {
        if (!ancestor->getVisibility())
            return candidates;
    }
    collectVisible(root, candidates);
    return candidates;
}

WeakPickHits findPickHits(const PickCandidates& candidates, const Ray& ray) {
    WeakPickHits hits;
    for (const PickCandidate& candidate : candidates) {
        // A new visitor for each candidate, so that an earlier hit doesn't carry over to a layer
        // without a drawable.
        FindBoundBoxVisitor visitor(ray, *candidate.visual);
        if (const SmartPtr<EngineModel::Drawable> drawable = candidate.visual->getDrawableCopy())
            drawable->accept(visitor);
        if (visitor.hit)
            hits.push_back(candidate.layer);
    }
    return hits;
}

void appendLiveHits(const WeakPickHits& found, PickHits& hits) {
    for (const WeakPtr<WidgetLayer>& hit : found) {
        if (const SmartPtr<WidgetLayer> layer = hit.lock())
            hits.push_back(layer);
    }
}

} // namespace Mirath::UIEngine
