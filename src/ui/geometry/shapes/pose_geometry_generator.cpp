/*
 * Writes a weighted sum of stored poses into the base's position buffer. The constructor copies
 * the positions of the base and the targets, so a blend does not build on the one before. generate
 * turns the parameters into weights and sends itself as a visitor to the buffer, which leads
 * through visit to blendInto. The mutex is held along that whole path, because calls share the
 * weights.
 */
#include "ui/geometry/shapes/pose_geometry_generator.h"

#include "core/runtime/exception.h"
#include "ui/base/exception.h"
#include "ui/geometry/shapes/vertex_buffer_serializer.h"

#include <algorithm>
#include <numeric>

namespace Mirath::UIEngine {

using EngineModel::PROPERTY_NAME_POSITIONS;
using EngineModel::VertexBuffer;

namespace {

SmartPtr<VertexBuffer> copyPositions(const SmartPtr<EngineModel::Geometry>& geometry) {
    if (!geometry)
        throw Runtime::NullPointerException("PoseGeometryGenerator. Geometry is null");
    VertexBufferSerializer serializer;
    if (const SmartPtr<EngineModel::Buffer> positions = geometry->getBuffer(PROPERTY_NAME_POSITIONS))
        positions->accept(serializer);
    // A geometry without positions ends here too, as no buffer has met the serializer.
    if (!serializer.getResult())
        throw Exception("PoseGeometryGenerator. Positions are not a vertex buffer");
    return serializer.getResult();
}

const float* getFloats(const VertexBuffer& buffer) {
    return static_cast<const float*>(buffer.getBuffer());
}

} // namespace

PoseGeometryGenerator::PoseGeometryGenerator(const SmartPtr<Geometry>& base, const Targets& targets)
    : base(base), positionCopies{copyPositions(base)}, weights(targets.size() + 1) {
    for (const auto& [name, target] : targets) {
        // The size before the push is the index of the coming copy. Targets start at 1, after the
        // base.
        targetIndices[name] = positionCopies.size();
        positionCopies.push_back(copyPositions(target));
        // blendInto reads as many floats from a target as from the base, so a shorter copy would
        // be read past its end. What a longer one has beyond that is ignored.
        if (positionCopies.back()->getBufferSize() < positionCopies.front()->getBufferSize())
            throw Exception("PoseGeometryGenerator. Target " + name + " has fewer positions than the base");
    }
}

SmartPtr<EngineModel::Geometry> PoseGeometryGenerator::generate(float, const SmartPtr<Geometry>&, float,
                                                                float, const Parameters& parameters) {
    if (const SmartPtr<EngineModel::Buffer> positions = base->getBuffer(PROPERTY_NAME_POSITIONS)) {
        const Runtime::LockGuard lock(mutex);
        setWeights(parameters);
        positions->accept(*this);
    }
    base->invalidate();
    return base;
}

void PoseGeometryGenerator::setWeights(const Parameters& parameters) {
    // A target that the parameters leave out counts as 0 instead of keeping its last weight.
    // Unknown names are ignored.
    std::fill(weights.begin(), weights.end(), 0.0F);
    for (const auto& [name, weight] : parameters) {
        if (const auto target = targetIndices.find(name); target != targetIndices.end())
            weights[target->second] = weight;
    }
    // Weights of 0.25 and 0.5 leave 0.25 for the base. Nothing is clamped: 0.75 twice leaves -0.5.
    weights[0] = 1 - std::accumulate(weights.begin() + 1, weights.end(), 0.0F);
}

void PoseGeometryGenerator::visit(VertexBuffer& positions) {
    blendInto(positions);
    positions.invalidate();
}

void PoseGeometryGenerator::blendInto(VertexBuffer& positions) const {
    const auto lock = positions.lockData();
    // The application may have resized the base.
    const std::size_t count =
        std::min(positions.getBufferSize(), positionCopies[0]->getBufferSize()) / sizeof(float);
    auto* const blended = static_cast<float*>(positions.getBuffer());

    const float* const rest = getFloats(*positionCopies[0]);
    // This overwrites the last blend before the targets are added. With 2 in the base and 6 in a
    // target of weight 0.25, it writes 1.5 and the loop adds 1.5, which makes 3.
    std::transform(rest, rest + count, blended,
                   [weight = weights[0]](float value) { return weight * value; });
    for (std::size_t target = 1; target < positionCopies.size(); ++target) {
        const float weight = weights[target];
        if (Math::nearlyEqual(weight, 0.0F))
            continue;
        const float* const pose = getFloats(*positionCopies[target]);
        for (std::size_t i = 0; i < count; ++i)
            blended[i] += weight * pose[i];
    }
}

} // namespace Mirath::UIEngine
