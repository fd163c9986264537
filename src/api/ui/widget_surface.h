#pragma once

// The handle of a widget that shows the frames of a renderer. Owner and thread as for Widget, except that the
// renderer may call `updateTextureMatrix` on the render thread.

#include "api/render/render_callbacks.h"
#include "api/ui/widget_kind.h"
#include "ui/widgets/kinds/widget_video.h"

namespace Qenx {

class WidgetSurface : public WidgetKind<UIEngine::WidgetVideo> {
public:
    WidgetSurface(const Vector2f& size, SurfaceRenderer& renderer);

    using Widget::invalidate;
    void invalidate() override { hold()->WidgetVideo::invalidate(); }

    // Null removes it.
    void setRenderer(SurfaceRenderer* renderer) {
        hold()->setRenderer(SurfaceRenderer::getSurfaceRendererImpl(renderer));
    }
    void updateTextureMatrix(const Matrix4f& matrix) { engine().updateTextureMatrix(matrix); }
};

} // namespace Qenx
