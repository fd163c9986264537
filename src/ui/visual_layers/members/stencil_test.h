#pragma once

// How visual layers test the stencil buffer: whatever is clipped shows where the buffer holds one value. Used
// on the thread that draws.

#include "scene_model/properties/render_state_properties.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine::StencilTest {

using EngineModel::StencilFunction;
using EngineModel::StencilOperation;
using EngineModel::StencilProperty;

constexpr uint32_t allBits = ~uint32_t(0);

// The first two leave an unchanged test alone: each write would have the renderer draw its users again.
inline void testFor(StencilProperty& stencil, uint32_t level) {
    if (stencil.getFunction() != StencilFunction::Equal || stencil.getReference() != level)
        stencil.setFunction(StencilFunction::Equal, level, allBits);
}

inline void enable(StencilProperty& stencil, bool enabled) {
    if (stencil.isStencilPropertyEnabled() != enabled)
        stencil.setStencilPropertyEnabled(enabled);
}

// `operation` is done where the test has passed.
[[nodiscard]] inline SmartPtr<StencilProperty> make(uint32_t level, uint32_t operation) {
    SmartPtr<StencilProperty> stencil = SmartPtr<StencilProperty>::make();
    stencil->setStencilPropertyEnabled(true);
    stencil->setGlobalMask(allBits);
    stencil->setFunction(StencilFunction::Equal, level, allBits);
    stencil->setStencilOperation(StencilOperation::Keep, StencilOperation::Keep, operation);
    return stencil;
}

} // namespace Mirath::UIEngine::StencilTest
