#pragma once

// The two built-in ways in which a layer's matrices change just before it is drawn. They have no state; the
// renderer calls them on its thread.

#include "scene_model/nodes/node.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// The layer is seen in perspective as if it were in the middle of the window.
class WidgetCenterTransformationModification final : public EngineModel::TransformationModification {
public:
    bool modify(GraphicsEngine::Render& render, const Matrix4f& world, Matrix4f& drawn, Matrix4f& camera,
                Matrix4f& projection) override;
    [[nodiscard]] bool isAppliedLate() const override { return false; }
};

// The layer stands on whole pixels.
class PixelAlignTransformationModification final : public EngineModel::TransformationModification {
public:
    bool modify(GraphicsEngine::Render& render, const Matrix4f& world, Matrix4f& drawn, Matrix4f& camera,
                Matrix4f& projection) override;
    [[nodiscard]] bool isAppliedLate() const override { return true; }
};

} // namespace Mirath::UIEngine
