#pragma once

// The shape of a layer that is no plain quad: its generator, with the weights that animations give to it.
// Under the model lock, as the layer.

#include "ui/base/fwd.h"

#include <map>
#include <optional>
#include <string>

namespace Mirath::UIEngine {

struct ShapeSource {
    using Geometry = EngineModel::Geometry;

    SmartPtr<GeometryGenerator> generator;
    std::optional<std::map<std::string, float>> poseParams;
    bool generatorRemoved = false; // the drawables still have its shape
    SmartPtr<Geometry> latest;     // of a layer that draws nothing itself, but may clip and be filtered

    void setGenerator(const SmartPtr<GeometryGenerator>& newGenerator) {
        generatorRemoved = !newGenerator && (generator || generatorRemoved);
        generator = newGenerator;
    }
    void forgetDrawables() {
        generatorRemoved = false;
        latest.reset();
    }
    // Throws when the generator gives none.
    [[nodiscard]] SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                              const Vector2f& size) const;
};

} // namespace Mirath::UIEngine
