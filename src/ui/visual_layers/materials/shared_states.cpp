/*
 * Makes the two blend states at once and the stencil states on demand, and then hands out the same
 * objects again.
 */
#include "ui/visual_layers/materials/shared_states.h"

#include "scene_model/properties/shared_property.h"
#include "ui/visual_layers/members/stencil_test.h"

namespace Mirath::UIEngine {

using EngineModel::BlendFactor;
using EngineModel::SharedProperty;
using EngineModel::StencilProperty;

namespace {

using Blending = SharedProperty<EngineModel::AlphaBlendProperty>;

SmartPtr<StencilProperty> makeStencil(uint32_t level) {
    const auto stencil = SmartPtr<SharedProperty<StencilProperty>>::make();
    StencilTest::enable(*stencil, true);
    StencilTest::testFor(*stencil, level);
    return stencil;
}

} // namespace

SharedStates::SharedStates()
    : blending(SmartPtr<Blending>::make()), premultipliedBlending(SmartPtr<Blending>::make()) {
    // The colour already contains its alpha, so multiplying it again would darken it.
    premultipliedBlending->setFactors(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
}

// Fills the lower levels too: asking an empty list for 2 makes 0, 1 and 2. Copy the result before
// asking for a higher level, since growth may move the elements.
const SmartPtr<StencilProperty>& SharedStates::getStencil(uint32_t level) {
    while (stencils.size() <= level)
        stencils.push_back(makeStencil(uint32_t(stencils.size())));
    return stencils[level];
}

} // namespace Mirath::UIEngine
