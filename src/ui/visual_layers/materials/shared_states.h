#pragma once

// The render states that most layers of a surface have in common, so that its renderer keeps one cache for
// all of them. Nobody writes them. Part of the visual logic, and used under the model lock.

#include "ui/base/fwd.h"

#include <cstdint>
#include <vector>

namespace Mirath::UIEngine {

class SharedStates {
public:
    SharedStates();

    // How new materials blend, or those with colours that are multiplied by their alpha.
    [[nodiscard]] const SmartPtr<EngineModel::AlphaBlendProperty>& getBlending(bool premultiplied) const {
        return premultiplied ? premultipliedBlending : blending;
    }
    // Draws only where the stencil has that value.
    [[nodiscard]] const SmartPtr<EngineModel::StencilProperty>& getStencil(uint32_t level);

private:
    const SmartPtr<EngineModel::AlphaBlendProperty> blending;
    const SmartPtr<EngineModel::AlphaBlendProperty> premultipliedBlending;
    std::vector<SmartPtr<EngineModel::StencilProperty>> stencils; // by their levels
};

} // namespace Mirath::UIEngine
