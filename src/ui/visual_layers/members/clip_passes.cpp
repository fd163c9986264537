/*
 * Builds the two drawables that mark a layer's clip shape before and after its children. Both get
 * the same geometry and transformation and differ in the stencil operation. With simple clipping
 * there is no stencil property, and the drawables carry start and end marks instead.
 */
#include "ui/visual_layers/members/clip_passes.h"

#include "scene_model/nodes/drawable.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"
#include "ui/visual_layers/members/stencil_test.h"

namespace Mirath::UIEngine {

using StencilTest::StencilOperation;

ClipPasses::Pass::Pass(VisualLogic& logic, uint32_t operation) : drawable(SmartPtr<Drawable>::make()) {
    const SmartPtr<UIMaterial> invisible = logic.createMaterial(UIProgramPropertyStorage::Gray);
    if (!logic.isSimpleClipping()) {
        stencil = StencilTest::make(0, operation);
        invisible->setProperty(PROPERTY_NAME_STENCIL_TEST, stencil);
    }
    invisible->setProperty(PROPERTY_NAME_COLOR_MASK, VisualLogic::createColorMaskProperty());
    drawable->addMaterial(invisible);
}

ClipPasses::ClipPasses(VisualLogic& logic)
    : mask(logic, StencilOperation::Increment), unmask(logic, StencilOperation::Decrement) {
    mask.drawable->setSimpleClipStart(logic.isSimpleClipping());
    unmask.drawable->setSimpleClipEnd(logic.isSimpleClipping());
}

// For level 1 the mask tests for 0 and raises it to 1, the children draw at 1, and the unmask
// tests for 1 and lowers it to 0. The level must be at least 1, as it is unsigned.
void ClipPasses::setLevel(uint32_t level) {
    if (!mask.stencil)
        return;
    StencilTest::testFor(*mask.stencil, level - 1);
    StencilTest::testFor(*unmask.stencil, level);
}

void ClipPasses::setShape(const SmartPtr<EngineModel::Geometry>& shape) {
    mask.drawable->setGeometry(shape);
    unmask.drawable->setGeometry(shape);
}

void ClipPasses::setTransformation(const Matrix4f& transformation) {
    mask.drawable->setLocalTransformation(transformation);
    unmask.drawable->setLocalTransformation(transformation);
}

} // namespace Mirath::UIEngine
