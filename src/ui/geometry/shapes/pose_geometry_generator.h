#pragma once

// Blends the positions of a mesh between named poses. It writes into the base geometry, which it shares with
// the application, and always starts from the copies of the positions that it took when it was made. No point
// lies on it. Any thread may use it.

#include "core/runtime/fast_mutex.h"
#include "scene_model/geometry/buffer.h"
#include "ui/geometry/geometry_generator.h"

#include <cstddef>
#include <unordered_map>

namespace Mirath::UIEngine {

class PoseGeometryGenerator : public GeometryGenerator, private EngineModel::BufferVisitor {
public:
    using Targets = std::unordered_map<std::string, SmartPtr<Geometry>>;

    // Throws for a geometry without positions, and for a target with fewer of them than the base.
    PoseGeometryGenerator(const SmartPtr<Geometry>& base, const Targets& targets);

    // The base as the last blend left it.
    [[nodiscard]] SmartPtr<Geometry> generate(float, const SmartPtr<Geometry>&, float, float) override {
        return base;
    }
    // The parameters are the weights of the targets; the base gets what they leave of 1. An interleaved base
    // stays as it is.
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              float height, float width,
                                              const Parameters& parameters) override;
    [[nodiscard]] bool isBelongsToGeometry(const Math::Vector2f&) override { return false; }

private:
    void setWeights(const Parameters& parameters);
    using BufferVisitor::visit;
    void visit(EngineModel::VertexBuffer& positions) override;
    void blendInto(EngineModel::VertexBuffer& positions) const;

    const SmartPtr<Geometry> base;
    std::vector<SmartPtr<EngineModel::VertexBuffer>> positionCopies; // the base's, then the targets'
    std::unordered_map<std::string, std::size_t> targetIndices;      // into the copies
    std::vector<float> weights;                                      // one for each copy
    Runtime::FastMutex mutex; // for the weights; the positions' lock comes after it
};

} // namespace Mirath::UIEngine
