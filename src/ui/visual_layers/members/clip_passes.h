#pragma once

// What draws the clipping of a layer's children: before them the mask raises the stencil value inside the
// layer's shape by one, and after them the unmask lowers it again. A layer has one from when it first clips.
// Used on the thread that draws.

#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

class ClipPasses {
public:
    using Drawable = EngineModel::Drawable;

    explicit ClipPasses(VisualLogic& logic);

    [[nodiscard]] const SmartPtr<Drawable>& getMask() const { return mask.drawable; }
    [[nodiscard]] const SmartPtr<Drawable>& getUnmask() const { return unmask.drawable; }

    // The value that the children are drawn with.
    void setLevel(uint32_t level);
    // Both must cover the same pixels, or later siblings vanish.
    void setShape(const SmartPtr<EngineModel::Geometry>& shape);
    void setTransformation(const Matrix4f& transformation);

private:
    struct Pass {
        Pass(VisualLogic& logic, uint32_t operation);

        SmartPtr<Drawable> drawable;
        SmartPtr<EngineModel::StencilProperty> stencil; // none with simple clipping
    };

    Pass mask;
    Pass unmask;
};

} // namespace Mirath::UIEngine
